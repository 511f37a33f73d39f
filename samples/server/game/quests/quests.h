#pragma once

// The elder's chain of quests, and the hunter's bounty. Their words stand in samples/features/quests.

#include "samples/server/game/game_server.h"

namespace sample {

inline constexpr int kSummonsQuest = 100001; ///< only for a new role
inline constexpr int kHealerQuest = 200001;
inline constexpr int kPotionQuest = 200002;
inline constexpr int kHerbQuest = 200003;
inline constexpr int kWolvesQuest = 200004;
inline constexpr int kThanksQuest = 200005;

/// The wolves are beaten.
bool isVillageSafe(const Player& player);

// Other features tell of every such deed; one that no quest waits for is ignored.
void noteItemGained(const Player& player, int item);
void noteHerbGathered(const Player& player);
/// After the battle's end was sent. Only one in the hills counts.
void noteFightWon(const Player& player, int beasts);

/// Also keeps which guides a role has been shown.
void teachQuests(GameServer& server);

/// What the hunter's notice does when it is used. False while a hunt is on.
bool beginHunt(const Player& player);
void countForHunt(const Player& player, int beasts);
void teachBounty(GameServer& server);

} // namespace sample
