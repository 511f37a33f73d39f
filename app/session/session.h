#pragma once

namespace app {

/// Fills the login manager's slot, and the handlers of the role list, of role creation and of entering the world.
void registerSession();

} // namespace app
