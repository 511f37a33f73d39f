// The files of a map's folder that only the game reads.

#include "config/texts.h"
#include "engine/core/engine.h"
#include "engine/io/resource_document.h"
#include "engine/world/iworld.h"
#include "game/scene/map/coordinates.h"
#include "game/scene/map/scene_map.h"

namespace game {
namespace {

using Lorivane::GetEngine;

constexpr int kIndoorJumpEffect = 10062;
constexpr int kOutdoorJumpEffect = 10063;
/// A jump point is written as a square of five cells by five.
constexpr size_t kCellsOfJumpPoint = 25;

constexpr int kFamilyManager = 10057;
constexpr int kLinanCoachman = 10122;

bool isIndoorMap(int map)
{
    return map >= 1300 && map <= 1399;
}

// Only element nodes count. Text or comments between them would shift the counting by 25 in
// LoadJumpMapPointInf.
std::vector<XMLIO::CINode> elementsOf(const Lorivane::ResourceDocument& file)
{
    std::vector<XMLIO::CINode> elements = file.root().GetChildren();
    std::erase_if(elements, [](const XMLIO::CINode& node) { return !node.isElement(); });
    return elements;
}

} // namespace

// Needs the map already loaded in the world, since GetMapSize sizes the four cell tables for files
// that are missing. The two loaders at the end empty their own lists first, so calling this again
// for the same map doubles nothing.
void SceneMap::loadDataFiles()
{
    CPOINT size;
    GetEngine()->GetWorld()->GetMapSize(size);
    m_regionTypes.LoadOrEmpty(MapFile(m_config, L"regiontypeinfo.dat"), size);
    m_jumpBlocks.LoadOrEmpty(MapFile(m_config, L"JumpBlock.dat"), size);
    m_islands.LoadOrEmpty(MapFile(m_config, L"Island.dat"), size);
    m_upperIslands.LoadOrEmpty(MapFile(m_config, L"Island2.dat"), size);
    LoadJumpMapPointInf();
    LoadClientNpcInfo();
}

void SceneMap::LoadJumpMapPointInf()
{
    releaseJumpPoints();
    const Lorivane::ResourceDocument file(*GetEngine(), MapFile(m_config, L"goto.dat"));
    const std::vector<XMLIO::CINode> cells = elementsOf(file);
    // An incomplete square at the end is dropped: 60 elements give squares starting at 0 and 25,
    // and the last ten are ignored. An empty file gives none.
    for (size_t first = 0; first + kCellsOfJumpPoint <= cells.size(); first += kCellsOfJumpPoint) {
        // 25 / 2 is 12, which is the centre cell whether the square is written by rows or by
        // columns. The second square's centre is element 37.
        const XMLIO::CINode& middle = cells[first + kCellsOfJumpPoint / 2];
        // One indoor end is enough, be it the map the jump leads to or the one it starts from.
        const bool indoor = isIndoorMap(middle.GetIntAttribute(L"destmap")) || isIndoorMap(GetMapID());
        // Cells become world pixels, as SetEffect places the effect there: cell (10, 20) gives
        // (240, 320).
        const auto [x, y] = pixelOfCell(middle.GetIntAttribute(L"posx"), middle.GetIntAttribute(L"posy"));
        m_jumpPoints.push_back(GetEngine()->GetWorld()->SetEffect(
            VARQ_UTILS::GetEffectPath(indoor ? kIndoorJumpEffect : kOutdoorJumpEffect), Lorivane::QZEL_GROUND, x, y,
            true));
    }
}

void SceneMap::releaseJumpPoints()
{
    // The list is emptied before the first effect goes, so m_jumpPoints never holds a handle to an
    // effect already removed here.
    for (const Lorivane::EffectHandle& effect : std::exchange(m_jumpPoints, {})) {
        if (effect)
            GetEngine()->GetWorld()->RemoveEffect(effect.get());
    }
}

void SceneMap::LoadClientNpcInfo()
{
    forgetNpcPlaces();
    const Lorivane::ResourceDocument file(*GetEngine(), MapFile(m_config, L"npc.dat"));
    for (const XMLIO::CINode& npc : elementsOf(file)) {
        m_npcPlaces.push_back({.id = npc.GetIntAttribute(L"id"),
                               .dir = npc.GetIntAttribute(L"dir"),
                               .pos = {npc.GetIntAttribute(L"posx"), npc.GetIntAttribute(L"posy")}});
    }
}

std::vector<int> SceneMap::GetSceneNpcIDs() const
{
    std::vector<int> ids;
    for (const NpcPlace& place : m_npcPlaces)
        ids.push_back(place.id);
    return ids;
}

// The first entry with that id wins if the file names it twice. An NPC that the file doesn't name
// faces bottom left.
int SceneMap::GetClientConfigNpcDirByBaseID(int baseId) const
{
    const auto place = std::ranges::find(m_npcPlaces, baseId, &NpcPlace::id);
    return place != m_npcPlaces.end() ? place->dir : Lorivane::QZDIR_BOTTOMLEFT;
}

int SceneMap::findNpcPlace(int baseId, CPOINT& point) const
{
    const auto place = std::ranges::find(m_npcPlaces, baseId, &NpcPlace::id);
    if (place == m_npcPlaces.end())
        return 0;
    point = place->pos;
    return place->id;
}

int SceneMap::GetFamilyManagerPosition(CPOINT& point) const
{
    return findNpcPlace(kFamilyManager, point);
}

int SceneMap::GetLinanChefuPosition(CPOINT& point) const
{
    return findNpcPlace(kLinanCoachman, point);
}

} // namespace game
