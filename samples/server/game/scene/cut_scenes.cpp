#include "protocol/common.h"
#include "samples/server/game/quests/quests.h"
#include "samples/server/game/scene/scene.h"

namespace sample {
namespace {

struct CutScenesSeen {
    bool hills = false;
};

} // namespace

void teachCutScenes(GameServer& server)
{
    // First: else whoever has come to visit somebody there would have set out already, and would stop for it.
    server.onEnterMap.insert(server.onEnterMap.begin(), [](Player& player, int map) {
        // Not after a flight deep into the hills: a fight may be waiting there.
        const bool isAtGate = map == kHills && isNear(whereIs(player).pos, cell(11, 50), 12);
        if (!isAtGate || isVillageSafe(player) || std::exchange(player.state<CutScenesSeen>().hills, true))
            return;
        kestal::gsp::SStartPlayCG start;
        start.movieid = kHillsCutScene;
        player.send(start);
    });
}

} // namespace sample
