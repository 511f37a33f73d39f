/*
 * Keeps the companions' records, practice results and battle order, and tells an open dialog of a
 * change. Data is stored before the dialog is called, so that a dialog reading it back finds the
 * new state. A closed dialog is skipped and has to read the manager when it opens.
 */
#include "game/activities/companions/companion_data.h"

#include "game/activities/companions/battle_order.h"
#include "game/activities/companions/study_dialog.h"

#include <algorithm>

namespace {

bool copyRecord(const std::map<int, stXiakeInfo>& records, int id, stXiakeInfo& copy)
{
    const auto found = records.find(id);
    if (found != records.end())
        copy = found->second;
    return found != records.end();
}

} // namespace

void CXiaKeDataManager::AddXiaKe(int id)
{
    if (!std::ranges::count(m_owned, id))
        m_owned.push_back(id);
}

void CXiaKeDataManager::RefreshXiakeInfo(const stXiakeInfo& info)
{
    // The whole record is replaced, so older attributes do not survive. The call with no values
    // then only refreshes the study dialog.
    m_infos[info.xiakeid] = info;
    RefreshXiakeData(info.xiakeid, {});
}

// Attributes that are not named keep their values. Without a record nothing is stored, yet the
// study dialog is still refreshed.
void CXiaKeDataManager::RefreshXiakeData(int id, const Attributes& values)
{
    if (const auto record = m_infos.find(id); record != m_infos.end())
        for (const auto& [attribute, value] : values)
            record->second.datas[attribute] = value;
    if (CDaxiaStudyDlg* study = CDaxiaStudyDlg::GetSingleton())
        study->RefreshXiake(id);
}

void CXiaKeDataManager::RefreshXiuxingResult(const stXiakeInfo& result)
{
    m_practiceResults[result.xiakeid] = result;
    if (CDaxiaStudyDlg* study = CDaxiaStudyDlg::GetSingleton())
        study->RefreshXiakeXiuxing(result.xiakeid);
}

void CXiaKeDataManager::RefreshBattleOrder(std::vector<int> ids)
{
    m_battleOrder = std::move(ids);
    companions::traceOrder("receive", m_battleOrder);
    if (CDaxiaBattleOrderDlg* dialog = CDaxiaBattleOrderDlg::GetSingleton())
        dialog->RefreshBattleOrder();
}

bool CXiaKeDataManager::GetXiaKeInfo(int id, stXiakeInfo& info) const
{
    return copyRecord(m_infos, id, info);
}

bool CXiaKeDataManager::GetXiuxingResult(int id, stXiakeInfo& result) const
{
    return copyRecord(m_practiceResults, id, result);
}
