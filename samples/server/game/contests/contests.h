#pragma once

// The herald's contests, games and gifts. Their rows stand in samples/features/{contests,antiques,gifts}.

#include "samples/server/game/game_server.h"

namespace sample {

void teachArena(GameServer& server);
void teachRace(GameServer& server);
void teachDigging(GameServer& server);
void teachGifts(GameServer& server);

} // namespace sample
