/*
 * Keeps the list of received quests in step with what the server sends: new records, changes of
 * state and changes of single values. Each change is written to the list first, then the marks of
 * the NPCs concerned are renewed, because those are computed from the list. Copies of a record are
 * kept where its old targets are needed after it was changed or removed.
 */
#include "game/activities/celebrations/celebrations.h"
#include "game/npc/guide/guide.h"
#include "game/npc/quests/quest_data.h"
#include "game/npc/quests/task_manager.h"
#include "game/npc/talk/npc_tips_dialog.h"
#include "game/scene/game_scene.h"
#include "ui/tips/tips.h"

using namespace quests;

namespace {

constexpr int kRoadClearedTip = 142150;
constexpr int kGarrisonOfficer = 11407;

void closeQuestTalk()
{
    // Leaves a talk that isn't about a quest open.
    if (const CNpcTipsDialog* talk = CNpcTipsDialog::GetSingleton(); talk && talk->IsQuestTalk())
        CNpcTipsDialog::OnExit();
}

} // namespace

void CTaskManager::AddReceiveQuest(const ReceivedQuest& sent)
{
    guideQuest(sent.questid);
    if (ReceivedQuest* quest = held(m_received, sent.questid))
        refreshTargetMarks(std::exchange(*quest, sent));
    else
        addNewReceivedQuest(sent);
    tellOfChange(sent.questid);
    refreshTargetMarks(sent);
}

void CTaskManager::addNewReceivedQuest(const ReceivedQuest& quest)
{
    const int id = quest.questid;
    m_received.push_back(quest);
    AddNewQuestToTraceList(id);
    AddQuestReceiveTimes(id);
    // Quests with a counter and those of WuJueLing stay acceptable, as they can be offered again;
    // any other leaves the offers once received.
    if (!IsWuJueLingQuest(id) && !m_times.contains(id))
        RemoveAcceptQuest(id);
}

void CTaskManager::RefreshReceiveQuestState(int id, int state)
{
    ReceivedQuest* current = held(m_received, id);
    if (!current)
        return;
    current->queststate = state;
    // Removing the quest below would leave the pointer dangling, so the rest works on this copy.
    const ReceivedQuest quest = *current;
    const bool gathers = isOneOf(id, {Id::shengsixiangsuiid, Id::huangyeshiyiid});

    switch (state) {
    case State::SUCCESS:
        if (id == Id::qingchuluzhangid)
            ShowTip(kRoadClearedTip);
        if (id == Id::qihuaquestid)
            SetBoSiQuestTime(allowanceOf(id)->limit);
        if (id == Id::huaxiaziquestid)
            m_times[id] = allowanceOf(id)->limit;
        celebrateFinishedQuest(IsRecievedTaskPlayFinishEffect(id));
        break;
    case State::FAIL:
        if (id == Id::techanquestid)
            stopMainCharacter();
        if (id == Id::huangyeshiyiid)
            GetScene()->RemoveFossicNpcCoolingState(quest.dstnpcid);
        break;
    case State::ABANDONED:
        if (isOneOf(id, {Id::beginxiangshiid, Id::huishiid}))
            closeQuestTalk();
        [[fallthrough]];
    case State::DONE:
        // Reached by abandoned quests too, through the fallthrough above.
        if (gathers)
            GetScene()->RemoveFossicNpcCoolingState(quest.dstitemid);
        break;
    }
    if (endsQuest(state))
        remove(m_received, id);

    const bool isLost = state == State::FAIL || state == State::ABANDONED;
    // The officer gives this family's quests, so losing one may change his mark. If he is the
    // target himself, the last line renews him.
    if (isLost && traitsOf(id).countedUnder == Id::veskatask && quest.dstnpcid != kGarrisonOfficer)
        RefreshNpcState(0, kGarrisonOfficer);
    refreshTargetMarks(quest);
}

void CTaskManager::refreshReceivedData(int id, const std::map<int, int64_t>& values)
{
    if (values.contains(kState))
        RefreshReceiveQuestState(id, static_cast<int>(values.at(kState)));
    // Looked up only now, since a final state handled above has already removed the quest.
    // setTarget ignores kState, so the loop can't apply it twice.
    ReceivedQuest* quest = held(m_received, id);
    if (!quest)
        return;

    const ReceivedQuest old = *quest;
    for (const auto& [kind, value] : values)
        setTarget(*quest, kind, value);
    refreshTargetMarks(old);
    refreshTargetMarks(*quest);
}
