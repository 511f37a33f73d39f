#pragma once

namespace game {

/// The handlers of the quiz's and the wheel's messages. A visit's answer is the scene's, which passes it on.
void registerNpcServices();

} // namespace game
