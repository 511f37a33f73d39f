#pragma once

#include "base/singleton.h"

#include <map>
#include <vector>

/// What the native companion dialogs show. The server's messages go to the scripts, and those fill it. Each update
/// refreshes the dialog that shows it.
class CXiaKeDataManager : public CSingleton<CXiaKeDataManager> {
public:
    /// By attr::AttrType.
    using Attributes = std::map<int, float>;

    struct stXiakeInfo {
        int xiakeid = 0;
        int64_t exp = 0;
        Attributes datas;
    };

    /// One that is owned already is ignored.
    void AddXiaKe(int id);
    void RefreshXiakeList(std::vector<int> ids) { m_owned = std::move(ids); }
    /// Gives the companion a record, or replaces it.
    void RefreshXiakeInfo(const stXiakeInfo& info);
    /// Changes some values of a companion that has a record.
    void RefreshXiakeData(int id, const Attributes& values);
    /// The values that the companion would have after its practice.
    void RefreshXiuxingResult(const stXiakeInfo& result);
    void RefreshBattleOrder(std::vector<int> ids);

    const std::vector<int>& GetXiakeList() const { return m_owned; }
    const std::vector<int>& GetBattleOrder() const { return m_battleOrder; }
    // False, with the output untouched, when there is no record.
    bool GetXiaKeInfo(int id, stXiakeInfo& info) const;
    bool GetXiuxingResult(int id, stXiakeInfo& result) const;

    /// What the study dialog showed last before a practice.
    stXiakeInfo baseline;

private:
    std::vector<int> m_owned;
    std::map<int, stXiakeInfo> m_infos;
    std::map<int, stXiakeInfo> m_practiceResults;
    std::vector<int> m_battleOrder;
};

using stXiakeInfo = CXiaKeDataManager::stXiakeInfo;

inline base::Maybe<CXiaKeDataManager> GetXiaKeDataManager()
{
    return CXiaKeDataManager::GetInstance();
}
