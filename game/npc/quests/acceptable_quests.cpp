/*
 * Keeps the quests the role could accept and how often each was taken. Changes to the offered list
 * pass on to the marks over the quest givers, the script's task dialog and the reminder for
 * available quests. The counts in m_times come from the server's tables or grow by one per
 * accepted quest, and IsAcceptQuestFinished compares such a count with the quest's limit.
 */
#include "app/script/calls.h"
#include "config/rules/quests.h"
#include "game/npc/quests/quest_rows.h"
#include "game/npc/quests/task_manager.h"
#include "game/role/role.h"
#include "game/ui/reminders/warnings.h"

#include <algorithm>

using namespace quests;

bool CTaskManager::IsAcceptableTask(int quest) const
{
    return std::ranges::count(m_acceptable, quest) > 0;
}

bool CTaskManager::IsAcceptQuestNpc(int npcBaseId) const
{
    return std::ranges::any_of(m_acceptable, [=](int quest) { return offerOf(quest).destnpcid == npcBaseId; });
}

void CTaskManager::AddAcceptableQuest(const std::list<int>& offered)
{
    if (offered == m_acceptable)
        return;
    // The new list has to be in place before the marks are refreshed. The loop takes care of
    // quests that dropped out, which refreshGiverMarks no longer finds in the list.
    const std::list<int> before = std::exchange(m_acceptable, offered);
    CallScriptFunction("CTaskDialog.UpdateAcceptableTaskList");
    for (const int quest : before) // offered no longer, perhaps
        refreshGiverMark(quest);
    refreshGiverMarks();
    refreshAvailableWarning();
    SetCiqiWarningShow();
}

void CTaskManager::RemoveAcceptQuest(int quest)
{
    // The mark and the script follow only if the quest was listed; the reminder is refreshed
    // either way.
    if (m_acceptable.remove(quest) > 0) {
        refreshGiverMark(quest);
        const auto callback = m_scriptCallbacks.find("CTaskDialog.RemoveAcceptableQuest");
        if (callback != m_scriptCallbacks.end())
            base::ScriptHandler{callback->second}(quest); // a copy: it may register its successor
    }
    refreshAvailableWarning();
}

void CTaskManager::refreshAvailableWarning() const
{
    GetWarningManager()->SetShow(eAvailableQuestWarning, std::ranges::any_of(m_acceptable, IsTaskVisible));
}

void CTaskManager::SetCiqiWarningShow()
{
    GetWarningManager()->RefreshState(eCiqiWarning);
}

int CTaskManager::GetTaskTimes(int quest) const
{
    const auto found = m_times.find(quest);
    return found != m_times.end() ? found->second : 0;
}

void CTaskManager::SetBoSiQuestTime(int times)
{
    m_times[Id::qihuaquestid] = times;
    SetCiqiWarningShow();
}

void CTaskManager::AddQuestReceiveTimes(int quest)
{
    // A quest with a counter of its own uses that, any other the one its traits name; 0 means that
    // it is not counted.
    const int counter = m_times.contains(quest) ? quest : traitsOf(quest).countedUnder;
    if (counter == 0 || isOneOf(quest, {Id::huaxiaziquestid, Id::qihuaquestid}))
        return;
    // Stops at the largest int, since one more would overflow.
    if (int& times = m_times[counter]; times < std::numeric_limits<int>::max())
        ++times;
}

void CTaskManager::RefreshAccecptableQuestTimes(const std::map<int, int>& times)
{
    // A map with several entries replaces all counts, while a single entry changes only its own:
    // {5: 2} sets quest 5 to 2 and keeps the rest.
    if (times.size() > 1)
        m_times.clear();
    for (const auto& [quest, count] : times)
        m_times[quest] = count;
    if (times.contains(Id::qihuaquestid))
        SetCiqiWarningShow();
    refreshGiverMarks();
    CallScriptFunction("CTaskDialog.UpdateAcceptableTaskList");
}

bool CTaskManager::IsAcceptQuestFinished(int quest, int times)
{
    // The limit of the school quest depends on the role's level, so it does not come from the
    // allowances.
    if (quest == Id::schoolquestid)
        return times >= rules::schoolQuestLimit(mainRoleLevel());
    const Allowance* allowance = allowanceOf(quest);
    // A quest without an allowance counts as finished; with a limit of 3, two times are not enough
    // and three are.
    return !allowance || times >= allowance->limit;
}
