/*
 * Gives the map tests a common base: a game window of a chosen size, short ways to the hero and
 * the scene, and helpers that either tap as a player does or hand in a message as the server does.
 * Places are written as cells, which cell() turns into logic points; the helpers turn these back
 * into protocol positions. hero() and scene() dereference unchecked, so the world must be entered
 * first.
 */
#pragma once

#include "engine/core/engine.h"
#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/map/positions.h"
#include "game/scene/objects/npcs/npc.h"
#include "protocol/move.h"
#include "samples/server/game/scene/scene.h"
#include "tests/game/fixture/in_world.h"

namespace Lorivane {
inline void PrintTo(CPOINT point, std::ostream* out)
{
    *out << '(' << point.x << ", " << point.y << ')';
}
} // namespace Lorivane

namespace test {

namespace move = kestal::gsp::move;
using Lorivane::CPOINT;

class OnMap : public InWorld {
protected:
    /// Long frames: walks take many seconds.
    explicit OnMap(int width = 960, int height = 640) : InWorld(width, height) { frameTime = 100; }

    static CMainCharacter& hero() { return *GetMainCharacter(); }
    static CGameScene& scene() { return *GetScene(); }
    static CPOINT cell(int column, int row) { return game::pointOf(sample::cell(column, row)); }

    /// Only what has been drawn can be tapped.
    void showFigures()
    {
        step();
        finishReads();
        step();
    }
    void tapOnMap(CPOINT logic)
    {
        const Lorivane::CRECT view = Lorivane::GetEngine()->GetViewport();
        // Logic x is stretched by 3/2 while y stays as it is; then the view's corner is taken off.
        // With the view at (300, 200), logic (400, 500) is tapped at (300, 300).
        tapAt(gui::Vector2f(logic.x * 3 / 2 - view.left, logic.y - view.top));
    }
    void tapOnFigure(const CSceneObject& figure) { tapOnMap(figure.GetLogicLocation() - CPOINT(0, 20)); }

    bool finishWalk()
    {
        // A lost path counts as arrival, even if the walk was stopped short, so callers compare
        // the place themselves.
        const bool arrived = playUntil([] { return !hero().hasPath(); });
        playFor(600); // the last report
        return arrived;
    }

    void changeMap(int map, CPOINT to)
    {
        move::SRoleEnterScene change;
        change.sceneid = map;
        change.pos = game::posOf(to);
        receive(change);
    }

    static move::RoleBasicOctets stranger(int64_t id)
    {
        move::RoleBasicOctets looks;
        looks.roleid = id;
        looks.rolename = L"Stranger";
        looks.shape = 6;
        return looks;
    }
    static move::RoleBasicOctets strangerWithPet(int64_t id)
    {
        move::ShowPetOctets pet;
        pet.petbaseid = 201;
        pet.petname = L"Cinder";
        auto looks = stranger(id);
        looks.extradata[1] = sample::encoded(pet);
        return looks;
    }
    void meet(const move::RoleBasicOctets& looks, CPOINT at = cell(40, 56))
    {
        move::SAddUserScreen view;
        view.roles = {sample::roleInView(looks, game::posOf(at))};
        receive(view);
    }
    void setTeam(int64_t role, int index, int state = 1)
    {
        move::SSetRoleTeamInfo team;
        team.roleid = role;
        // The fixed number puts whoever is named here into the same team.
        team.teamid = 77;
        team.teamindex = index;
        team.teamstate = state;
        receive(team);
    }
};

} // namespace test
