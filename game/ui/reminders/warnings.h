#pragma once

#include "base/singleton.h"
#include "game/role/items/role_item.h"
#include "game/role/notify.h"

#include <deque>
#include <set>

enum eWarning : int {
    ePetXuemaiWarning = 1,
    eLearnSkillWarning = 2,
    eWorkshopQhWarning = 3, ///< worn equipment can be strengthened
    eYaoqianTreeWarning = 4,
    eWorkshopCxWarning = 5, ///< equipment can get a star
    eCiqiWarning = 6,       ///< porcelain can be handed in
    eXiakeWarning = 7,
    eHpReserveWarning = 10,
    eMpReserveWarning = 12,
    eAvailableQuestWarning = 13,
    ePKWarning = 17,
    ePetAwakeWarning = 19,
};

/// A notice that is lit while something about the role holds. The scripts draw it, and are told when it comes and goes.
class CWarning : public base::Life, private CItemNumChangeNotify {
public:
    /// What a condition and a click can know besides the role.
    struct Memory {
        int id = 0;
        bool shown = false; ///< as `SetShow` said
        int64_t reserve = 9'999'999;
        ItemRef item;
    };

    /// A row of warning_rules.cpp.
    struct Rule {
        enum Trigger { kLevel = 1, kMoney = 2, kBloodline = 4, kAnyPet = 8, kShown = 16 };

        eWarning id;
        bool (*isMet)(Memory&);
        void (*onClick)(const Memory&);
        /// What has it checked again: the triggers, and changes of the items that interest it.
        int triggers = 0;
        bool (*isInteresting)(int baseId) = nullptr;
    };

    explicit CWarning(const Rule& rule);

    int GetID() const { return m_rule.id; }
    bool IsLit() const { return m_lit; }
    void RefreshState();
    void OnLevelChanged();
    void OnClicked() const { m_rule.onClick(m_memory); }
    /// Ignored by those that know their condition themselves.
    void SetShow(bool show);
    void RefreshReserved(int64_t reserve);

private:
    void OnItemNumChangeNotify(const ItemIDParameter& item) override;

    const Rule& m_rule;
    Memory m_memory;
    bool m_lit = false;
};

/// The twelve reminders. An id that none has is ignored. It ends with the role's managers.
class CWarningManager : public CSingleton<CWarningManager> {
public:
    CWarningManager();

    CWarning* GetWarning(int id);
    bool IsLit(int id) { return GetWarning(id) && GetWarning(id)->IsLit(); }
    bool HasWarning() const { return std::ranges::any_of(m_warnings, &CWarning::IsLit); }

    /// For those that know no condition of their own: the money tree, the tavern, quests and the arena.
    void SetShow(int id, bool show);
    void RefreshState(int id);
    void RefreshAllState();
    void OnLevelChanged();
    void RefreshHpReserved(int64_t reserve) { GetWarning(eHpReserveWarning)->RefreshReserved(reserve); }
    void RefreshMpReserved(int64_t reserve) { GetWarning(eMpReserveWarning)->RefreshReserved(reserve); }
    /// Its icon was tapped.
    void Click(int id);

private:
    std::deque<CWarning> m_warnings;
};

/// Made on first use.
inline CWarningManager* GetWarningManager()
{
    return CWarningManager::NewInstance();
}
