#pragma once

// Each fills the slots of its managers, and the handlers of their messages.
namespace game {

void registerChat();
void registerTeam();
void registerFriends();

} // namespace game
