#pragma once

#include <cstdint>

namespace kestal::gsp {
class RoleDetail;
}

namespace app {

/// Where the loading bar stands until the server has sent the scene.
inline constexpr float kBarWaitingForServer = 20;

/// Shows the loading screen and asks the server for that role: now, or as soon as the tables are ready.
void requestWorldEntry(int64_t roleId);

/// The server's answer: makes the game's managers and hands them the role.
void enterWorld(const kestal::gsp::RoleDetail& role);

} // namespace app
