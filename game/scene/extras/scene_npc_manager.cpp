/*
 * Creates and removes a map's passers-by according to how near the player is to their homes.
 * InitSceneNpc sets the list of ids, and each UpdateSceneNpc compares it with the player's
 * position. The NPCs belong to the scene, so the manager keeps only ids and looks objects up
 * whenever it needs them.
 */
#include "game/scene/extras/scene_npc_manager.h"

#include "config/rules/scene.h"
#include "game/scene/extras/scene_npc.h"
#include "game/scene/game_scene.h"
#include "game/scene/map/coordinates.h"

namespace {

// In logic units.
constexpr int kSightOfHome = 576;
constexpr float kKneelingReach = 200;

} // namespace

void CSceneNpcManager::InitSceneNpc(int mapId)
{
    m_idsOnMap = rules::sceneNpcsOn(mapId);
}

void CSceneNpcManager::UpdateSceneNpc(Lorivane::CPOINT player)
{
    for (const int id : m_idsOnMap) {
        const auto& row = kestal::gsp::npc::GetCSceneNPCConfigTableInstance().getRecorder(id);
        // Measured from the configured home, so pacing makes no difference. At 576 the NPC exists,
        // at 577 it goes. Both calls do nothing if the state is already right.
        game::axisDistance({row.posx, row.posy}, player) <= kSightOfHome ? AddSceneNpc(id) : RemoveSceneNpc(id);
    }
}

void CSceneNpcManager::AddSceneNpc(int configId)
{
    // Without this, AddSceneObject would replace the standing NPC at each update and lose its
    // place and timers.
    if (FindSceneNpcByID(configId))
        return;
    auto npc = std::make_unique<CSceneNpc>();
    // Must come first: it sets the id under which AddSceneObject files the NPC.
    npc->SetAttribute(configId);
    GetScene()->AddSceneObject(std::move(npc));
}

void CSceneNpcManager::RemoveSceneNpc(int configId)
{
    GetScene()->RemoveSceneObjectByID(eSceneClientNpc, configId);
}

void CSceneNpcManager::ClearSceneNpc()
{
    // Emptied as well, or the next UpdateSceneNpc would bring them back.
    m_idsOnMap.clear();
    if (const auto scene = GetScene())
        scene->RemoveSceneObject(eSceneClientNpc);
}

CSceneNpc* CSceneNpcManager::FindSceneNpcByID(int64_t id) const
{
    return static_cast<CSceneNpc*>(GetScene()->FindSceneObjectByTypeID(eSceneClientNpc, static_cast<int32_t>(id)));
}

void CSceneNpcManager::SetUnDeadSceneNpcKneel(const std::map<int, int>& defeated)
{
    GetScene()->forEach<CSceneNpc>(eSceneClientNpc, [&](CSceneNpc& npc) {
        // Only a standing NPC is told to kneel, so one already going down or kneeling does not
        // start again. CSceneNpc::UpdateAction keeps it kneeling once the movement ends.
        if (npc.GetBase().type == CSceneNpc::kKneels && npc.GetCurAction() == eActionStand &&
            defeated.contains(npc.GetBase().id) && npc.distanceTo(mainCharacterPosition()) <= kKneelingReach)
            npc.SetNpcKneelDown();
    });
}
