/*
 * Applies commands from quests, cut-scenes, instances and faction bosses to the NPCs on the map.
 * Most walk the NPC table with forEach and act on those whose base id matches. Only the boss's
 * shape and base id are remembered, for AddSceneNpc to use on later arrivals; the other commands
 * reach just the NPCs present at the time.
 */
#include "engine/core/engine.h"
#include "engine/world/iworld.h"
#include "game/activities/zone/zone_strip.h"
#include "game/npc/quests/task_manager.h"
#include "game/scene/crowd/crowd.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/objects/npcs/npc.h"

namespace game {
namespace {

constexpr int kFirstBossPickup = 14566;
constexpr int kLastBossPickup = 14595;

} // namespace

void SceneCrowd::refreshQuestMark(CNpc& npc, bool hides) const
{
    int mark = eNpcNoQuest;
    // The partner dialog has precedence: the task manager is asked only when that dialog makes no
    // claim to the NPC.
    if (CPartnerMiniDlg::isNpcSouldShow(npc.GetNpcBaseID()))
        mark = CPartnerMiniDlg::kPartnerMark;
    else
        mark = GetTaskManager()->GetNpcStateByID(npc.GetID(), npc.GetNpcBaseID());
    npc.SetQuestState(static_cast<enumNpcQuestState>(mark), hides);
}

void SceneCrowd::UpdateSceneNpcQuestState(int64_t id, int state, bool byBaseId)
{
    forEach<CNpc>(eSceneNpc, [=](CNpc& npc) {
        // By base id this may change several NPCs, by id at most one. An id that matches nothing
        // changes nothing.
        if ((byBaseId ? npc.GetNpcBaseID() : npc.GetID()) == id)
            npc.SetQuestState(static_cast<enumNpcQuestState>(state), false);
    });
}

void SceneCrowd::UpdateNpcStateAfterEndMovie()
{
    // Lifts only the cut-scene reason; objects hidden for the story or by the shield stay hidden.
    HideOrShowAllSprite(true);
    forEach<CNpc>(eSceneNpc, [this](CNpc& npc) { refreshQuestMark(npc, false); });
    if (const auto hero = GetMainCharacter())
        hero->OnNpcsInView();
}

void SceneCrowd::UpdateInstanceNpcVisible(int baseId, bool show)
{
    // Nothing is stored, so an NPC of this row that arrives later is not affected.
    forEach<CNpc>(eSceneNpc, [=](CNpc& npc) {
        if (npc.GetNpcBaseID() == baseId)
            npc.SetVisible(show);
    });
}

bool SceneCrowd::AttachCameraToNPC(int64_t id) const
{
    // An unknown id leaves the camera as it was.
    const CNpc* npc = FindNpcByID(id);
    if (!npc)
        return false;
    Lorivane::IWorld& world = *Lorivane::GetEngine()->GetWorld();
    world.AttachCameraTo(npc->GetSprite());
    world.SetViewport(npc->GetLocation(), true);
    return true;
}

void SceneCrowd::SetFactionBossInfo(int64_t, int shape, int baseId)
{
    // Stored before the update, so the order of events does not matter: a boss already here
    // changes now, a later one in AddSceneNpc.
    m_bossShape = shape;
    m_bossBaseId = baseId;
    UpdateFactionBossShape();
}

void SceneCrowd::UpdateFactionBossShape()
{
    // A negative shape skips the search. If several NPCs share the base id, only the one with the
    // lowest id changes.
    if (CNpc* boss = m_bossShape >= 0 ? FindNpcByBaseID(m_bossBaseId) : nullptr) {
        boss->SetVisible(true);
        boss->ChangeCharacterModle(m_bossShape, boss->GetName());
    }
}

void SceneCrowd::showFactionBossPickups(bool show)
{
    forEach<CNpc>(eSceneNpc, [=](CNpc& npc) {
        // Both ends belong to the range, which makes 30 base ids.
        if (npc.GetNpcBaseID() >= kFirstBossPickup && npc.GetNpcBaseID() <= kLastBossPickup)
            npc.SetVisible(show);
    });
}

void SceneCrowd::AddFossicNpcEffect()
{
    forEach<CNpc>(eSceneNpc, [](CNpc& npc) { npc.AddEffect(); });
}

void SceneCrowd::RemoveFossicNpcCoolingState(int baseId)
{
    forEach<CNpc>(eSceneNpc, [=](CNpc& npc) { npc.EndCoolingState(baseId); });
}

} // namespace game
