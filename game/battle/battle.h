#pragma once

#include <functional>

class CDialog;

// The commonest questions about the battle. Outside the world they answer false. The events of its begin and end are
// `GetBattleManager()->EventBeginBattle` and `EventEndBattle` (game/battle/live/battle_manager.h).

/// Also while one is only watched, and during a little game.
bool isInBattle();
/// A battle proper, fought or watched; a little game is none.
bool isBattleRunning();
bool isWatchingBattle();
bool isInPvpBattle();
/// The player is choosing the pet's command.
bool isCommandingPet();

/// Does it now, or when the battle that runs is over. What has been put off is done in its order.
void outsideBattle(std::function<void()> work);

/// Hides the dialog during the present battle and all to come, and shows it again after each. `onBegin` is called after
/// it has hidden for a new one.
void hideInBattles(CDialog& dialog, std::function<void()> onBegin = {});
