#include "protocol/minigame.h"
#include "samples/server/game/activities/activities.h"
#include "samples/server/game/role/role.h"

void sample::teachMoneyTree(GameServer& server)
{
    constexpr int kCoinsOfShake = 88;
    server.on<kestal::gsp::minigame::CReqMoneyTree>(
        [](Player& player, const auto&) { giveMoney(player, kCoinsOfShake); });
}
