/*
 * Keeps the place of each player and moves him between maps. Steps that the client reports go
 * through `noteStep`, which stores the position and then either sends the player through a gate or
 * tells the `onWalk` features. Entry to the world and `sendTo` both end in `showScene`, which
 * finds a free spot, sends the scene and then runs the `onEnterMap` features in their order.
 */
#include "samples/server/game/scene/scene.h"

#include "protocol/move.h"

namespace sample {
namespace {

using namespace kestal::gsp;

constexpr int kCellSide = 16;
constexpr int kFirstEntry = 516015;
constexpr int kGateReach = 2;

struct Gate {
    int map;
    Pos pos;
    Whereabouts leadsTo;
};

// Each arrival lies outside the reach of the gates on its map, or the next step would send the
// player on. In the hills he arrives at column 11, seven cells from the gate at column 4, and the
// reach is two.
const Gate kGates[] = {{kVillage, cell(101, 50), {kHills, cell(11, 50)}},
                       {kHills, cell(4, 50), {kVillage, cell(94, 50)}},
                       {kFeudHills, cell(4, 50), {kVillage, cell(50, 48)}}};

/// Nobody arrives on the very spot where another player stands.
void stepAside(Player& player)
{
    Whereabouts& here = player.state<Whereabouts>();
    const auto isTaken = [&] {
        bool taken = false;
        player.server.forEachPlayer([&](const Player& other) {
            taken |= &other != &player && other.inWorld && whereIs(other).map == here.map &&
                     isNear(whereIs(other).pos, here.pos, 0);
        });
        return taken;
    };
    // Every shift calls for a new look at all players, as the next spot may be taken too. From
    // cell (44, 54), which is (712, 872), the first shift leads to (744, 888).
    while (isTaken()) {
        here.pos.x += 2 * kCellSide;
        here.pos.y += kCellSide;
    }
}

void showScene(Player& player, int enterType)
{
    stepAside(player);
    const Whereabouts here = whereIs(player);
    move::SRoleEnterScene scene;
    scene.sceneid = here.map;
    scene.pos = here.pos;
    scene.entertype = enterType;
    player.send(scene);
    // After the scene itself, since the features fill it. They get the map from a copy, which
    // stays the same even if one of them moves the player.
    for (const auto& feature : player.server.onEnterMap)
        feature(player, here.map);
}

void noteStep(Player& player, int64_t scene, Pos pos)
{
    Whereabouts& here = player.state<Whereabouts>();
    if (scene != here.map) // it was on its way when the map changed
        return;
    here.pos = pos;
    for (const Gate& gate : kGates) {
        if (gate.map == here.map && isNear(gate.pos, pos, kGateReach))
            return sendTo(player, gate.leadsTo.map, gate.leadsTo.pos);
    }
    for (const auto& feature : player.server.onWalk)
        feature(player);
}

} // namespace

Pos cell(int column, int row)
{
    Pos pos;
    // The middle of column 44 is 44 * 16 + 8 = 712. Columns and rows up to 2047 fit into 16 bits.
    pos.x = static_cast<int16_t>(column * kCellSide + kCellSide / 2);
    pos.y = static_cast<int16_t>(row * kCellSide + kCellSide / 2);
    return pos;
}

bool isNear(Pos a, Pos b, int cells)
{
    return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)) <= cells * kCellSide;
}

const Whereabouts& whereIs(const Player& player)
{
    return player.state<Whereabouts>();
}

void sendTo(Player& player, int map, Pos pos)
{
    // This also clears the aim, so no walk is carried over to the new place.
    player.state<Whereabouts>() = {map, pos};
    showScene(player, 0);
}

void teachScene(GameServer& server)
{
    server.afterEntry.push_back([](Player& player) { showScene(player, kFirstEntry); });
    server.on<move::CCheckMove>(
        [](Player& player, const move::CCheckMove& report) { noteStep(player, report.sceneid, report.curpos); });
    server.on<move::CRoleStop>([](Player& player, const move::CRoleStop& report) {
        // Before `noteStep`, which may send the player through a gate: the stop is for the
        // onlookers on the map he is leaving.
        if (report.sceneid == whereIs(player).map)
            showWalk(player, report.pos);
        noteStep(player, report.sceneid, report.pos);
    });
    teachNpcs(server);
    teachTravellers(server);
    teachPlayers(server);
    teachHerbs(server);
    teachBundles(server);
}

} // namespace sample
