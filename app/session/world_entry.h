#pragma once

#include "app/session/main_character_data.h"

namespace app {

/// What the server says of the role that enters the world; valid during the call that hands it over.
struct WorldEntry {
    const kestal::gsp::RoleDetail& role;
    stMainCharacterData character;
};

/// Shows the loading screen and asks the server for that role: now, or as soon as the tables are ready.
void requestWorldEntry(int64_t roleId);

/// The server's answer: starts the game and hands the role to `hooks().worldEntry`.
void enterWorld(const kestal::gsp::RoleDetail& role);

} // namespace app
