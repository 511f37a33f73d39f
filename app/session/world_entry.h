#pragma once

#include "app/frame/hooks.h"
#include "app/session/main_character_data.h"

namespace app {

/// What the server says of the role that enters the world; valid during the call that hands it over.
struct WorldEntry {
    const kestal::gsp::RoleDetail& role;
    stMainCharacterData character;
};

/// Who takes a share of it, in the order in which they are called. The game's managers exist by then.
struct WorldEntryReceivers {
    using Receiver = Hook<void(const WorldEntry&)>;

    /// The scene goes into its phase of entering the world.
    Hook<void()> beginScene;
    /// The role's data takes the character.
    Receiver character;
    /// The scene adds the main character, dresses it and notes it for this server.
    Receiver mainCharacter;
    Receiver formations;
    /// The bags, the money and the item flag.
    Receiver items;
    /// The pets, their column's capacity, `field61` and the titles.
    Receiver petsAndTitles;
    /// Only for a role that is past the first levels.
    Hook<void()> beginAutoOperate;
};

WorldEntryReceivers& worldEntryReceivers();

/// Shows the loading screen and asks the server for that role: now, or as soon as the tables are ready.
void requestWorldEntry(int64_t roleId);

/// The server's answer: starts the game and hands the role to the receivers.
void enterWorld(const kestal::gsp::RoleDetail& role);

} // namespace app
