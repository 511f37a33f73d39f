/*
 * Puts the fixed residents of a map before whoever enters it, and answers visits and requests to
 * travel. Each player has his own record of NPC keys in view: `showNpc` writes a key there as it
 * sends the NPC, `removeNpc` takes it out, and `npcBaseOf` turns a key back into its row. A visit
 * to a key outside that record goes no further. `welcome` empties the record on every change of
 * map, so it has to run before other features show their NPCs.
 */
#include "protocol/move.h"
#include "protocol/npc.h"
#include "protocol/task.h"
#include "samples/server/game/scene/scene.h"

namespace sample {
namespace {

using namespace kestal::gsp;

struct Resident {
    int map;
    int baseId;
    Pos pos;
    int direction;
};

const Resident kResidents[] = {
    {kVillage, kElder, cell(43, 40), 4},  {kVillage, kMerchant, cell(27, 43), 3}, {kVillage, kHerald, cell(52, 46), 5},
    {kVillage, kHealer, cell(61, 42), 5}, {kVillage, kFarmer, cell(31, 75), 3},   {kHills, kHunter, cell(18, 47), 5},
};

struct NpcsInView {
    std::map<int64_t, int> baseIds;
};

void welcome(Player& player, int map)
{
    player.state<NpcsInView>() = {};
    for (const Resident& resident : kResidents) {
        if (resident.map == map)
            showNpc(player, npcKeyOf(resident.baseId), resident.baseId, resident.pos, resident.direction);
    }
}

void visit(Player& player, const npc::CVisitNpc& request)
{
    const int baseId = npcBaseOf(player, request.npckey);
    if (baseId == 0)
        return;
    npc::SVisitNpc offer;
    offer.npckey = request.npckey;
    for (const auto& feature : player.server.onVisitNpc) {
        // The features are asked in the order they joined, and each may add to `offer`. The first
        // that returns `taken` ends the visit, and the offer is then not sent.
        if (feature(player, baseId, offer) == Visit::taken)
            return;
    }
    player.send(offer);
}

/// Who flies to a resident lands in front of it, where both can be seen; who flies to the wolf, at the hills' gate.
void fly(Player& player, const task::CReqGoto& request)
{
    if (request.mapid != kVillage && request.mapid != kHills)
        return;
    const Pos aim = cell(request.xpos, request.ypos);
    // With 0 cells only the very same point counts, so this is the request for column 63 and row
    // 54.
    if (request.mapid == kHills && isNear(aim, kWolfPlace, 0))
        return sendTo(player, kHills, cell(11, 50));
    const bool isTaken = std::ranges::any_of(kResidents, [&](const Resident& resident) {
        // Within one cell each way: for the resident at (43, 40), an aim of (42, 41) counts too,
        // and the player lands at (43, 45).
        return resident.map == request.mapid && isNear(resident.pos, aim, 1);
    });
    sendTo(player, request.mapid, isTaken ? cell(request.xpos + 1, request.ypos + 4) : aim);
}

} // namespace

int npcBaseOf(const Player& player, int64_t npcKey)
{
    const auto& known = player.state<NpcsInView>().baseIds;
    const auto npc = known.find(npcKey);
    return npc != known.end() ? npc->second : 0;
}

void showNpc(Player& player, int64_t npcKey, int baseId, Pos pos, int direction)
{
    player.state<NpcsInView>().baseIds[npcKey] = baseId;
    move::SAddUserScreen view;
    move::NpcBasic& npc = view.npcs.emplace_back();
    npc.npckey = npcKey;
    npc.npcbaseid = baseId;
    npc.pos = pos;
    npc.dir = direction;
    player.send(view);
}

void removeNpc(Player& player, int64_t npcKey)
{
    player.state<NpcsInView>().baseIds.erase(npcKey);
    move::SRemoveUserScreen view;
    view.npcs = {npcKey};
    player.send(view);
}

void teachNpcs(GameServer& server)
{
    // First: the other features' NPCs come into an empty view.
    server.onEnterMap.insert(server.onEnterMap.begin(), welcome);
    server.on<npc::CVisitNpc>(visit);
    server.on<task::CReqGoto>(fly);
}

} // namespace sample
