#pragma once

// From the role list into the world, and back to the login screen.

#include "samples/server/game/game_server.h"

namespace sample {

/// The request to create a role has no class; the scripts write it: name (wide text), school, shape (32 bits each).
inline constexpr uint32_t kCreateRole = 0xC0003;

/// Of a hero or a pet.
inline constexpr size_t kLongestName = 12;

// Why a role is not created.
inline constexpr int kBadName = 3;
inline constexpr int kNameTaken = 4;

/// The client takes ids up to 100 for the staff's, whom other players cannot tap.
kestal::gsp::RoleInfo makeRole(int64_t id, std::wstring name, int level = 1);
/// It has two roles, and so gets to see the role list: with only one, the client enters the world at once.
Account veteranAccount();

void teachRoles(GameServer& server);
void sendRoleList(const Player& player);

} // namespace sample
