/*
 * Watches items with a time limit and manages the locks that protect belongings. Each update walks
 * every bag, warns the player as an item's end approaches and reports its expiry to the server
 * once. The item's expiry stage remembers what has been said, so repeated updates stay quiet.
 * Switching the protection off clears the locks in the bag, the equipment and the depot.
 */
#include "app/frame/application.h"
#include "config/item.h"
#include "game/role/items/bag_walks.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;

namespace {

using Expiry = CRoleItem::Expiry;

constexpr int64_t kMinute = 60'000;
constexpr int kSafetyMinutes = 10;

struct Warning {
    Expiry stage;
    int64_t within;
    int tip;
};
// The later stage stands first. With 5 minutes left and no warning given, it fires and raises the
// stage, so the 30-minute tip is skipped, provided that warned ranks below warnedAgain.
constexpr Warning kWarnings[] = {{Expiry::warnedAgain, 10 * kMinute, 143933}, {Expiry::warned, 30 * kMinute, 143932}};

void checkTimeLimit(CRoleItem& item, int64_t now)
{
    const int64_t end = item.GetData().loseeffecttime;
    if (CToolTipsDlg* tooltip = CToolTipsDlg::GetSingleton();
        tooltip && tooltip->IsVisible() && tooltip->IsShowing(item) && !item.isOutofTime())
        tooltip->RefreshTips();
    if (!item.HasFlag(Item::TIMEOUT) || item.expiry == Expiry::reported)
        return;
    if (end < now) {
        // Set before sending, so the next update doesn't report the item again.
        item.expiry = Expiry::reported;
        return sendAbout<item::CItemLoseEffect>(item);
    }
    for (const Warning& warning : kWarnings) {
        if (item.expiry < warning.stage && end - now < warning.within) {
            item.expiry = warning.stage;
            ShowTip(warning.tip, {item.GetName()});
        }
    }
}

} // namespace

void CRoleItemManager::UpdateTimeLimitItems()
{
    for (const auto& [type, bag] : m_bags)
        for (const auto& [key, item] : bag)
            if (item::GetCTimelinesspropTableInstance().getRecorder(item->GetBaseID()).id != XMLCONFIG::kNoId)
                checkTimeLimit(*item, GetServerTime());
}

void CRoleItemManager::SetProtectBelogingsState(int state)
{
    m_protection = static_cast<int8_t>(state);
    if (m_protection == 0)
        ClearProtectBelogings();
}

void CRoleItemManager::ClearProtectBelogings()
{
    for (const int bag : {BagTypes::BAG, BagTypes::EQUIP, BagTypes::DEPOT})
        ClearItemsLockState(bag);
}

void CRoleItemManager::ClearItemsLockState(int bag)
{
    for (CRoleItem* item : all(bag, &CRoleItem::isLock)) {
        // Reset before SetFlag, which redraws the lock mark from this data.
        item->GetObject()->data.timeout = 0;
        item->SetFlag(item->GetData().flags & ~Item::LOCK);
    }
}

int CRoleItemManager::GetLeftSafetyTime() const
{
    const int64_t minutes = (GetServerTime() - forceClearTime) / kMinute;
    // Counts full minutes passed: 3.5 minutes after the forced clearing, 3 are taken off and 7
    // remain. It is 0 without protection or once ten minutes are over.
    return m_protection != 0 && minutes < kSafetyMinutes ? static_cast<int>(kSafetyMinutes - minutes) : 0;
}

void CRoleItemManager::RequestClearPassword(bool force)
{
    sendWith(&item::security::CClearProtectPassword::action, force ? 0 : 3);
}
