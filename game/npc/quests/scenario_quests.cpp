/*
 * Handles scenario quests from their arrival to their last words, and watches for those that
 * depend on where the player stands. The server's messages change the list, after which marks,
 * tracing and guide follow. A success leads through speakLastWords, either to a talk, to a note or
 * straight to FinishScenarioQuest. CheckAreaQuest and CheckUseItemQuest compare the held quests
 * with the player's position.
 */
#include "app/frame/application.h"
#include "app/script/calls.h"
#include "config/npc.h"
#include "config/rules/quests.h"
#include "game/activities/celebrations/celebrations.h"
#include "game/battle/battle.h"
#include "game/npc/guide/guide.h"
#include "game/npc/quests/quest_requests.h"
#include "game/npc/quests/quest_rows.h"
#include "game/npc/quests/task_manager.h"
#include "game/npc/talk/npc_tips_dialog.h"
#include "game/role/bag/bag_dialog.h"
#include "game/role/bag/bag_label.h"
#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/objects/npcs/npc.h"
#include "game/social/team/team.h"
#include "ui/tips/tips.h"

#include <algorithm>

using namespace quests;

namespace {

/// Hands out the next chain of side quests.
constexpr int kChainGiver = 10073;

// Uses the first that the mission has: a closing talk, else a note, else the finish without words.
void speakLastWords(int quest)
{
    const auto& mission = missionOf(quest);
    if (!mission.ScenarioInfoFinishConversationList.empty())
        CNpcTipsDialog::GetSingletonDialogAndShowIt()->FinishScenarioQuestTalk(quest);
    else if (!mission.NoteInfo.empty())
        ShowMessage(mission.NoteInfo);
    else
        CTaskManager::FinishScenarioQuest(mission);
}

// True for a side quest whose only follower ends in 99: 300105 with the single follower 300199
// qualifies, with two followers it doesn't.
bool endsChain(const CTaskManager::Mission& mission)
{
    const auto& next = mission.PostMissionList;
    return kDummyBranch.has(mission.id) && next.size() == 1 && next.front() % 100 == 99;
}

bool standsInAreaOf(int quest)
{
    const Lorivane::CPOINT at = mainCharacterPosition();
    return rules::isInQuestArea(quest, {currentMapId(), at.x, at.y});
}

// A member who follows the team is moved by its leader, so only a lone player, the leader or a
// member marked absent counts.
bool walksByOwnWill()
{
    const stTeamMember* self = ownTeamMember();
    return !isOnTeam() || isTeamLeader() || (self && self->eMemberState == eTeamMemberAbsent);
}

} // namespace

void CTaskManager::AddScenarioQuest(const ScenarioQuest& quest)
{
    const int id = quest.questid;
    // A quest that is already held is left untouched; its state and value change only through the
    // refresh methods.
    if (GetScenarioQuest(id))
        return;
    // The quest enters the list and leaves the offers before any mark is renewed, since the marks
    // are read from both.
    m_scenario.push_back(quest);
    RemoveAcceptQuest(id);

    const Mission& mission = missionOf(id);
    RefreshNpcState(quest.dstnpckey, mission.ActiveInfoNpcID);
    refreshDisplayMarks(mission);
    AddNewQuestToTraceList(id);
    tellOfChange(id);
    // The tracing dialog is opened only for the main quest, and not over an NPC's talk or during a
    // change of map.
    if (!CNpcTipsDialog::GetSingleton() && !GetScene()->isOnJumpMapState() && id == GetMainScenarioQuestId())
        CallScriptFunction("CTaskTracingDialog.getSingletonDialog");
    guideQuest(id);
}

void CTaskManager::RefreshScenarioQuestState(int id, int state)
{
    ScenarioQuest* quest = held(m_scenario, id);
    if (!quest) {
        // A quest can succeed without having been held; it then still gets its last words and
        // leaves the offers.
        if (state == State::SUCCESS) {
            outsideBattle([id] { speakLastWords(id); });
            RemoveAcceptQuest(id);
        }
        return;
    }

    quest->queststatus = state;
    if (state == State::SUCCESS || state == kGivenUp)
        remove(m_scenario, id);
    if (state == State::SUCCESS)
        celebrateFinishedQuest(false);
    const Mission& mission = missionOf(id);
    RefreshNpcState(0, mission.ActiveInfoNpcID);
    if (state != State::DONE || !clearsDisplayNpcsWhenDone(id))
        refreshDisplayMarks(mission);
    if (state == State::SUCCESS) // the server doesn't wait until a fight's last blow is shown
        outsideBattle([id] { speakLastWords(id); });
}

void CTaskManager::RefreshScenarioQuestValue(int id, int value, int round)
{
    // A value for a quest that isn't held is dropped.
    if (ScenarioQuest* quest = held(m_scenario, id)) {
        quest->questvalue = value;
        quest->round = round;
        tellOfChange(id);
    }
}

void CTaskManager::FinishScenarioQuest(const Mission& mission)
{
    // The NPC may not be in the scene, in which case there is nobody to send away.
    if (CNpc* npc = sceneNpcOfBase(mission.ActiveInfoNpcID))
        npc->BeginLeaveScene();
    const auto& giver = kestal::gsp::npc::GetCNPCConfigTableInstance().getRecorder(kChainGiver);
    // Without a row for the giver there is no position to go to, so the player stays where he is.
    if (endsChain(mission) && giver.id != XMLCONFIG::kNoId)
        GetMainCharacter()->FlyOrWarkToPos(giver.mapid, giver.xPos, giver.yPos, kChainGiver);
}

void CTaskManager::CheckAreaQuest() const
{
    if (isInBattle() || GetGameApplication()->IsLittleGameState() || !walksByOwnWill())
        return;
    for (const ScenarioQuest& quest : m_scenario) {
        if (isAreaMission(missionOf(quest.questid).MissionType) && standsInAreaOf(quest.questid))
            return commitQuest(quest.questid, 0);
    }
}

// The result says that an item is due at this place, even if the bag is closed and no tab was
// switched.
bool CTaskManager::CheckUseItemQuest() const
{
    const auto isDueHere = [](int id) { return kUseItemMissions.has(missionOf(id).MissionType) && standsInAreaOf(id); };
    if (std::ranges::none_of(m_scenario, isDueHere, &ScenarioQuest::questid))
        return false;
    if (CMainPackDlg::GetSingleton())
        CMainPackLabelDlg::GetSingletonDialog()->Show(0);
    if (CMainPackDlg* bag = CMainPackDlg::GetSingleton())
        bag->SetQuestTabSelected();
    return true;
}
