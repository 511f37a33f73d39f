// The files of a map's folder that only the game reads.

#include "config/npc.h"
#include "config/texts.h"
#include "engine/core/engine.h"
#include "engine/io/resource_document.h"
#include "engine/world/iworld.h"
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
constexpr int kCoachmanType = 2;

bool isIndoorMap(int map)
{
    return map >= 1300 && map <= 1399;
}

std::vector<XMLIO::CINode> elementsOf(const Lorivane::ResourceDocument& file)
{
    std::vector<XMLIO::CINode> elements = file.root().GetChildren();
    std::erase_if(elements, [](const XMLIO::CINode& node) { return !node.isElement(); });
    return elements;
}

const kestal::gsp::npc::CNPCConfig& npcRow(int id)
{
    return kestal::gsp::npc::GetCNPCConfigTableInstance().getRecorder(id);
}

} // namespace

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
    for (size_t first = 0; first + kCellsOfJumpPoint <= cells.size(); first += kCellsOfJumpPoint) {
        const XMLIO::CINode& middle = cells[first + kCellsOfJumpPoint / 2];
        const bool indoor = isIndoorMap(middle.GetIntAttribute(L"destmap")) || isIndoorMap(GetMapID());
        m_jumpPoints.push_back(GetEngine()->GetWorld()->SetEffect(
            VARQ_UTILS::GetEffectPath(indoor ? kIndoorJumpEffect : kOutdoorJumpEffect), Lorivane::QZEL_GROUND,
            middle.GetIntAttribute(L"posx") * 24, middle.GetIntAttribute(L"posy") * 16, true));
    }
}

void SceneMap::releaseJumpPoints()
{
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
        const NpcPlace place{.id = npc.GetIntAttribute(L"id"),
                             .dir = npc.GetIntAttribute(L"dir"),
                             .pos = {npc.GetIntAttribute(L"posx"), npc.GetIntAttribute(L"posy")}};
        m_npcPlaces.push_back(place);
        if (!npcRow(place.id).minimapquery.empty())
            m_listedNpcs[place.id] = place;
    }
}

void SceneMap::forgetNpcPlaces()
{
    m_npcPlaces.clear();
    m_listedNpcs.clear();
}

std::vector<int> SceneMap::GetSceneNpcIDs() const
{
    std::vector<int> ids;
    for (const NpcPlace& place : m_npcPlaces)
        ids.push_back(place.id);
    return ids;
}

int SceneMap::GetClientConfigNpcDirByBaseID(int baseId) const
{
    const auto place = std::ranges::find(m_npcPlaces, baseId, &NpcPlace::id);
    return place != m_npcPlaces.end() ? place->dir : Lorivane::QZDIR_BOTTOMLEFT;
}

template <class Test>
int SceneMap::findNpcPlace(CPOINT& point, Test test) const
{
    const auto place = std::ranges::find_if(m_npcPlaces, [&](const NpcPlace& each) { return test(npcRow(each.id)); });
    if (place == m_npcPlaces.end())
        return 0;
    point = place->pos;
    return place->id;
}

int SceneMap::GetFamilyManagerPosition(CPOINT& point) const
{
    return findNpcPlace(point, [](const auto& npc) { return npc.id == kFamilyManager; });
}

int SceneMap::GetLinanChefuPosition(CPOINT& point) const
{
    return findNpcPlace(point, [](const auto& npc) { return npc.id == kLinanCoachman; });
}

int SceneMap::GetMySchoolChefuPosition(CPOINT& point) const
{
    return findNpcPlace(point, [](const auto& npc) { return npc.npctype == kCoachmanType; });
}

} // namespace game
