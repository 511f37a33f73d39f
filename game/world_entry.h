#pragma once

namespace kestal::gsp {
class RoleDetail;
}

namespace game {

/// Hands the role that enters the world to the managers, which have just been made.
void enterWorld(const kestal::gsp::RoleDetail& role);

} // namespace game
