/*
 * Keeps the reminders up to date and reports to the scripts when one is lit or goes out. On
 * construction a CWarning subscribes to the events that its trigger flags name; level changes,
 * item changes, SetShow and reserves reach it through its methods. All of them end in
 * RefreshState, which runs the rule's condition on the reminder's Memory. The manager makes one
 * reminder per rule and passes calls on by id.
 */
#include "game/ui/reminders/warnings.h"

#include "app/script/calls.h"
#include "app/session/send.h"
#include "game/activities/money_tree/money_tree.h"
#include "game/role/data/role_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/ui/reminders/warning_rules.h"
#include "protocol/common.h"

CWarning::CWarning(const Rule& rule) : m_rule(rule), m_memory{.id = rule.id}
{
    // It accepts any arguments, so the same lambda fits events of different signatures.
    const auto refresh = [this](auto...) { RefreshState(); };
    if (rule.triggers & Rule::kMoney)
        GetRoleItemManager()->EventPackMoneyChange.subscribe(*this, refresh);

    CMainRoleDataManager& role = *GetMainRoleDataManager();
    if (rule.triggers & Rule::kBloodline) {
        for (CBroadcastEvent* event : {&role.EventBattlePetStateChange, &role.EventXuemaiChange, &role.EventSRsqStar})
            event->subscribe(*this, refresh);
        // The event names the pet that changed; others than the fighting one can't affect this
        // condition.
        role.EventPetDataChange.subscribe(*this, [this](int key) {
            if (fightingPet() && fightingPet()->key == key)
                RefreshState();
        });
    }
    if (rule.triggers & Rule::kAnyPet) {
        role.EventStarUp.subscribe(*this, refresh);
        role.EventPetDataChange.subscribe(*this, refresh);
    }
}

void CWarning::RefreshState()
{
    const bool met = m_rule.isMet(m_memory);
    // The new state is stored before the script is called, so IsLit already agrees with it, and a
    // check with an unchanged result calls nothing.
    if (std::exchange(m_lit, met) != met)
        CallScriptFunction(met ? "WaringButtonDlg.InsertWarning" : "WaringButtonDlg.RemoveWarning", GetID());
}

void CWarning::OnLevelChanged()
{
    if (m_rule.triggers & Rule::kLevel)
        RefreshState();
}

// It is also told of items that come and go.
void CWarning::OnItemNumChangeNotify(const ItemIDParameter& item)
{
    if (m_rule.isInteresting && m_rule.isInteresting(item.baseid))
        RefreshState();
}

void CWarning::SetShow(bool show)
{
    if (!(m_rule.triggers & Rule::kShown))
        return;
    m_memory.shown = show;
    if (GetID() == eYaoqianTreeWarning)
        GetYaoQianShuManager()->setNoMoreTimes(false);
    RefreshState();
}

void CWarning::RefreshReserved(int64_t reserve)
{
    m_memory.reserve = reserve;
    RefreshState();
}

CWarningManager::CWarningManager()
{
    // A deque doesn't move its elements when it grows at the end, so the `this` that each reminder
    // gave to the events stays valid.
    for (const CWarning::Rule& rule : warningRules())
        m_warnings.emplace_back(rule);
    Send(kestal::gsp::CReqRoleInfo()); // the answer tells the reserves
}

CWarning* CWarningManager::GetWarning(int id)
{
    const auto found = std::ranges::find(m_warnings, id, &CWarning::GetID);
    return found == m_warnings.end() ? nullptr : &*found;
}

void CWarningManager::SetShow(int id, bool show)
{
    if (CWarning* warning = GetWarning(id))
        warning->SetShow(show);
}

void CWarningManager::RefreshState(int id)
{
    if (CWarning* warning = GetWarning(id))
        warning->RefreshState();
}

// It doesn't ask whether the reminder is lit; the action works with what Memory holds at that
// moment.
void CWarningManager::Click(int id)
{
    if (const CWarning* warning = GetWarning(id))
        warning->OnClicked();
}

void CWarningManager::RefreshAllState()
{
    std::ranges::for_each(m_warnings, &CWarning::RefreshState);
}

void CWarningManager::OnLevelChanged()
{
    std::ranges::for_each(m_warnings, &CWarning::OnLevelChanged);
}
