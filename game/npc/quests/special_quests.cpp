/*
 * Keeps the list of special quests in step with the server, one record to a family such as the
 * school's. A whole record comes through RefreshSpecialQuest, which adds, replaces or removes it;
 * single values come through refreshSpecialData, and a new state through RefreshSpecialQuestState.
 * Each path changes the list first and refreshes the NPCs' marks afterwards, for the old target as
 * well where it may have moved.
 */
#include "game/activities/celebrations/celebrations.h"
#include "game/npc/guide/guide.h"
#include "game/npc/quests/quest_data.h"
#include "game/npc/quests/quest_rows.h"
#include "game/npc/quests/task_manager.h"
#include "ui/tips/tips.h"

using namespace quests;

namespace {

constexpr int kAbandonedTip = 141160, kSchoolQuestRecycledTip = 142431;

} // namespace

// Appends without looking for a record of the same family, so the caller must know that none is
// held, as RefreshSpecialQuest does.
void CTaskManager::AddSpecialQuest(const stSpecialQuest& quest)
{
    m_special.push_back(quest);
    if (quest.questid == Id::schoolquestid)
        SetSchoolQuestTime(quest.sumnum);
    // A quest that is held leaves the acceptable ones; the family zhenshouquestid stays among
    // them.
    if (quest.questid != Id::zhenshouquestid)
        RemoveAcceptQuest(quest.questid);
    guideQuest(quest.questid);
}

void CTaskManager::RefreshSpecialQuest(stSpecialQuest sent)
{
    const int family = sent.questid;
    if (!IsSpecialQuest(family))
        return;
    // The day's count comes also when no errand is held.
    if (family == Id::schoolquestid)
        SetSchoolQuestTime(sent.sumnum);
    sent.tracename = stepOf(sent.questtype).questname;

    if (stSpecialQuest* quest = held(m_special, family)) {
        // A copy, because the record is overwritten or removed below while its old target NPC is
        // still needed for the marks.
        const stSpecialQuest old = *quest;
        if (sent.questtype == 0) {
            remove(m_special, family);
        } else {
            *quest = sent;
            // A new step puts the family back on the trace list if it was taken off; if it is
            // still there, its entry stays as it is.
            if (sent.questtype != old.questtype)
                AddNewQuestToTraceList(family);
        }
        // If the target moves from one NPC to another, the old one is refreshed here and the new
        // one at the end.
        if (sent.dstnpckey != old.dstnpckey || sent.dstnpcid != old.dstnpcid)
            RefreshNpcState(old.dstnpckey, old.dstnpcid);
    } else if (sent.queststate == State::SUCCESS || sent.questtype == 0) {
        // It has ended before it was known.
        if (family == Id::schoolquestid)
            tellOfChange(family);
        return;
    } else {
        AddNewQuestToTraceList(family);
        AddSpecialQuest(sent);
    }

    tellOfChange(family);
    RefreshNpcState(sent.dstnpckey, sent.dstnpcid);
}

void CTaskManager::RefreshSpecialQuestState(int family, int state)
{
    stSpecialQuest* quest = held(m_special, family);
    if (!quest)
        return;
    quest->queststate = state;
    // Taken out before the removal below, after which the pointer is no longer valid.
    const int step = quest->questtype, npcId = quest->dstnpcid;
    // With key 0 the marks are refreshed by the NPC's row alone.
    const int64_t npcKey = state == State::SUCCESS && step == Step::FactionBuildFight ? 0 : quest->dstnpckey;

    if (state == State::ABANDONED && !isOneOf(family, {Id::zhenshouquestid, Id::factionbuildquestid}))
        ShowTip(kAbandonedTip);
    if (state == State::RECYCLE && family == Id::schoolquestid)
        ShowTip(kSchoolQuestRecycledTip);
    if (state == State::SUCCESS)
        celebrateFinishedQuest(true);
    if (endsQuest(state))
        remove(m_special, family);

    // Comes after the removal, so that the marks no longer count a quest that has ended. Telling
    // the rest of the change is left to RefreshQuestState and RefreshQuestData.
    RefreshNpcState(npcKey, npcId);
}

void CTaskManager::refreshSpecialData(int family, const std::map<int, int64_t>& values)
{
    // The state goes first because it can end the quest and remove its record. The lookup below
    // must therefore come after it, and finds null in that case.
    if (values.contains(kState))
        RefreshSpecialQuestState(family, static_cast<int>(values.at(kState)));
    stSpecialQuest* quest = held(m_special, family);
    if (!quest)
        return;

    const int oldNpc = quest->dstnpcid;
    for (const auto& [kind, value] : values) {
        switch (kind) {
        case kItemCount: quest->dstitemnum = static_cast<int>(value); break;
        case kItem2: quest->dstitemid2 = static_cast<int>(value); break;
        case kItem2Count: quest->dstitemidnum2 = static_cast<int>(value); break;
        case kStep: quest->questtype = static_cast<int>(value); break;
        default: setTarget(*quest, kind, value);
        }
    }
    // Waits for the end of the loop, since the step may be among the new values and the name
    // depends on it.
    quest->tracename = stepOf(quest->questtype).questname;
    if (family == Id::schoolquestid && values.contains(kSum))
        SetSchoolQuestTime(quest->sumnum);

    // Only the row of the former target was kept, so key 0 refreshes the NPCs of that row.
    if (values.contains(kNpcId))
        RefreshNpcState(0, oldNpc);
    RefreshNpcState(quest->dstnpckey, quest->dstnpcid);
}
