#pragma once

// The menus of the NPCs. A service takes a row of npc.CNpcServerConfig, whose `severStr` is its line in the menu, and
//
//     addService(server, kHealer, kCurePets, [](Player& player, int64_t npcKey) { ... });
//
// One that the client runs by itself, natively or in a script (samples/features/npc/services.lua), needs no function.

#include "samples/server/game/game_server.h"

namespace sample {

/// Offers it at every visit to an NPC of that row, in the order of the calls. An offer that depends on the player goes
/// through `GameServer::onVisitNpc`; a line of a sub-menu only needs its entry in `GameServer::onService`.
void addService(GameServer& server, int npcBaseId, int service, GameServer::Service serve = {});

/// The villagers' own services. Before the features that add theirs.
void teachServices(GameServer& server);
void teachShops(GameServer& server);

/// What the exchanges call the scores that buy prizes.
enum Score : int8_t {
    kLiteraryScore = 1,
    kArenaScore = 2,
    kMeritScore = 3,
    kFestivalScore = 5,
    kContestScore = 6,
    kDiligenceScore = 7
};
int& scoreOf(const Player& player, int8_t kind);
void teachExchanges(GameServer& server);

} // namespace sample
