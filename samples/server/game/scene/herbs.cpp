// Herbs to gather: a visit starts the client's bar, and its end is answered with the herb.

#include "protocol/item.h"
#include "protocol/npc.h"
#include "protocol/task.h"
#include "samples/server/game/quests/quests.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"

namespace sample {
namespace {

using namespace kestal::gsp;

/// The kind of the client's bar.
constexpr int kDiggingBar = 3;

struct Patch {
    int map;
    int column;
    int row;
};

// A patch's place in this list is its key, counted from kFirstHerbKey, so both maps share one
// numbering. The first in the hills, at 20, 30, has index 3.
constexpr Patch kPatches[] = {{kVillage, 14, 50}, {kVillage, 84, 30}, {kVillage, 92, 70}, {kHills, 20, 30},
                              {kHills, 46, 78},   {kHills, 62, 26},   {kHills, 97, 48}};

struct Gathering {
    int64_t patchKey = 0;
};

void growHerbs(Player& player, int map)
{
    // Work begun before the map change is forgotten, so a late report of its end brings no herb.
    player.state<Gathering>() = {};
    for (int64_t key = kFirstHerbKey; const Patch& patch : kPatches) {
        if (patch.map == map)
            showNpc(player, key, kHerbPatch, cell(patch.column, patch.row));
        // Counts patches of other maps too; otherwise finishPicking would look up the wrong row.
        ++key;
    }
}

Visit beginPicking(Player& player, int baseId, npc::SVisitNpc& offer)
{
    if (baseId != kHerbPatch)
        return Visit::goesOn;
    // The end is judged by this remembered key, and a visit to another patch replaces it.
    player.state<Gathering>().patchKey = offer.npckey;
    task::SRequestFossick work;
    work.npckey = offer.npckey;
    work.progresskey = kHerbPatch;
    player.send(work);
    return Visit::taken;
}

void finishPicking(Player& player, const task::CTreasuremapEnd& report)
{
    if (report.actiontype != kDiggingBar)
        return;
    // Cleared as it is read, so one visit yields one herb. The range test then keeps the index
    // into kPatches within bounds.
    const int64_t key = std::exchange(player.state<Gathering>().patchKey, 0);
    if (key < kFirstHerbKey || key >= kFirstHerbKey + std::ssize(kPatches))
        return;
    task::SFinishFossick result;
    result.npckey = key;
    result.result = 1;
    player.send(result);

    item::SAddCaijiItem flight;
    flight.itemid = kHerb;
    flight.x = kPatches[key - kFirstHerbKey].column;
    flight.y = kPatches[key - kFirstHerbKey].row;
    player.send(flight);
    // The flight message has already shown the herb, so giveItem is told not to.
    giveItem(player, kHerb, 1, false);
    noteHerbGathered(player);
}

} // namespace

void teachHerbs(GameServer& server)
{
    server.onEnterMap.push_back(growHerbs);
    server.onVisitNpc.insert(server.onVisitNpc.begin(), beginPicking);
    server.on<task::CTreasuremapEnd>(finishPicking);
}

} // namespace sample
