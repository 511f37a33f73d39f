#include "protocol/minigame.h"
#include "samples/server/game/activities/activities.h"
#include "samples/server/game/npc/services.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"

void sample::teachMoneyTree(GameServer& server)
{
    constexpr int kShowTree = 9130, kCoinsOfShake = 88;
    addService(server, kHerald, kShowTree);
    server.on<kestal::gsp::minigame::CReqMoneyTree>(
        [](Player& player, const auto&) { giveMoney(player, kCoinsOfShake); });
}
