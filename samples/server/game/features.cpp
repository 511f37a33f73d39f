#include "samples/server/game/features.h"

#include "samples/server/game/role/role.h"

void sample::teachFeatures(GameServer& server)
{
    teachBelongings(server);
}
