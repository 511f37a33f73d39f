/*
 * Answers questions about places on the current map and has the engine load it. Ground, size and
 * blocking come from the engine's world, so the static methods speak of whatever map is loaded
 * there, while jump blocks come from the scene's own tables and the map's row from m_config.
 * MapFile builds the path for the maze variants as well as for the data files.
 */
#include "game/scene/map/scene_map.h"

#include "app/log/logger.h"
#include "app/script/calls.h"
#include "base/memory.h"
#include "base/utf8.h"
#include "engine/core/engine.h"
#include "engine/io/resource_file.h"
#include "engine/world/iworld.h"
#include "game/scene/map/coordinates.h"

namespace game {

using Lorivane::CPOINT;
using Lorivane::GetEngine;

bool SceneMap::IsInFuben() const
{
    return CallScriptFunction("ShowHide.IsSpecialFuben", GetMapID()) != 0 || m_config.dynamic != 0;
}

CPOINT SceneMap::MousePointToPixel(CPOINT onScreen)
{
    const Lorivane::CRECT view = GetEngine()->GetViewport();
    return onScreen + CPOINT(view.left, view.top);
}

int SceneMap::GetGridDistanceByPixel(CPOINT a, CPOINT b)
{
    return static_cast<int>(Lorivane::distance(PixelToGrid(a), PixelToGrid(b)));
}

CPOINT SceneMap::insideMap(CPOINT point)
{
    CPOINT size(1, 1);
    GetEngine()->GetWorld()->GetMapSize(size);
    const CPOINT end = pixelToLogic(size);
    // The inner max keeps the upper bound at 0 or more, since clamp is undefined when its bounds
    // are reversed.
    return {std::clamp(point.x, 0, std::max(end.x - 1, 0)), std::clamp(point.y, 0, std::max(end.y - 1, 0))};
}

bool SceneMap::IsMoveBlock(CPOINT point, int moveMask)
{
    return (GetEngine()->GetWorld()->GetMazeMask(point.x, point.y) & moveMask) != 0;
}

int SceneMap::GetGroundType(CPOINT point)
{
    // Bits 6 and 7 of the mask hold the type, 0 to 3: a mask of 0x40 gives 1, 0xC0 gives 3.
    return GetEngine()->GetWorld()->GetMazeMask(point.x, point.y) >> 6 & 3;
}

void SceneMap::SetSceneMapMaze(int, int variant) const
{
    const std::wstring name = L"maze" + (variant != 0 ? std::to_wstring(variant) : L"") + L".dat";
    if (const auto file = Lorivane::readResource(MapFile(m_config, name)))
        GetEngine()->GetWorld()->SetMapMaze(file->bytes());
}

bool SceneMap::IsJumpBlock(CPOINT point, int level) const
{
    constexpr int kHighestLevel = 8;
    // A stored value blocks each level whose bit it reaches: 4 blocks levels 1 to 3, but not level
    // 4, which takes 8. Levels below 1 count as 1.
    return level <= kHighestLevel && m_jumpBlocks.At(point) >= 1 << (std::max(level, 1) - 1);
}

std::wstring SceneMap::MapFile(const Config& map, std::wstring_view name)
{
    return (L"/map/" + map.resdir + L"/").append(name);
}

bool SceneMap::showMap(const Config& map, CPOINT start, bool asStage)
{
    const auto [x, y] = logicToPixel(start);
    const Lorivane::QZLoadmapParam camera{x, y, asStage};
    Lorivane::IWorld* world = GetEngine()->GetWorld();
    if (world && world->LoadMap(map.resdir, map.resdir + L"/maze.dat", &camera, false))
        return true;
    app::logError("map " + std::to_string(map.id) + " cannot be loaded from " + base::toUtf8(MapFile(map, {})));
    // A true answer therefore doesn't prove that the world has a map; loadMissingMap asks the
    // world itself.
    return base::isMemoryShort();
}

} // namespace game
