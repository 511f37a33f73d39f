/*
 * Receives the server's messages about items and passes them to the item manager, then brings the
 * dialogs, effects and tips around it up to date. The handlers are free functions that take the
 * manager and one message; `handleItemMessages` registers them. Where a handler compares old with
 * new, it reads the manager before changing it; where a dialog shows the result, it is refreshed
 * afterwards.
 */
#include "app/frame/application.h"
#include "app/script/calls.h"
#include "app/settings/game_config.h"
#include "config/item.h"
#include "game/handling.h"
#include "game/panels/pet/property/property_dialog.h"
#include "game/role/bag/bag_dialog.h"
#include "game/role/bag/temporary_pack.h"
#include "game/role/cards/replace_card.h"
#include "game/role/cards/use_reminder_card.h"
#include "game/role/data/attributes.h"
#include "game/role/flights/item_flights.h"
#include "game/role/items/item_manager.h"
#include "game/role/registration.h"
#include "game/ui/cells/float_item_dialog.h"
#include "protocol/common.h"
#include "protocol/item.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;

namespace {

using Manager = CRoleItemManager;

constexpr int kMoneyIcon = 1262;
constexpr int kInTemporaryPackTip = 120057;
constexpr int kMoveFailedText = 1177;

// A pack that exists but is hidden counts as closed.
bool isTemporaryPackOpen()
{
    return CTemporaryPack::GetSingleton() && CTemporaryPack::GetSingleton()->IsVisible();
}

void showTemporaryPackButton(bool shown)
{
    CallScriptFunction("MainControl.setTemporaryPackBtnVisible", shown);
}

void hideTemporaryPack()
{
    CTemporaryPack::OnExit();
    showTemporaryPackButton(false);
}

void installBag(Manager& items, const item::SGetBagInfo& sent)
{
    // Comes first, since the score and the pets' items below are to reflect the new contents.
    items.ReplaceBag(sent.bagid, sent.baginfo);
    if (CMainPackDlg* dialog = CMainPackDlg::GetSingleton(); dialog && sent.bagid == BagTypes::EQUIP)
        dialog->UpdateEquipTotalScore();
    if (CPetPropertyDlg* pets = CPetPropertyDlg::GetSingleton();
        pets && pets->IsVisible() && sent.bagid == BagTypes::BAG)
        pets->InitPetItems();
}

void addItems(Manager& items, const item::SAddItem& added)
{
    // Whatever is being dragged goes back before the bag changes, because item pointers hold only
    // until the next message.
    CFloatItemDlg::PutBack();
    // First, since it learns the count from the adding.
    if (const int id = added.data.empty() ? 0 : added.data.front().id;
        added.bagid == BagTypes::BAG && CRemindUseItemDlg::IsRemindItem(id))
        CRemindUseItemDlg::NewInstance(id)->AddRemindItem(id);
    // True, unlike when a whole bag arrives: equipment gained in play may be offered for wearing.
    for (const Item& item : added.data)
        items.AddItem(added.bagid, item, true);
    if (added.bagid == BagTypes::TEMP) {
        ShowTip(kInTemporaryPackTip);
        if (!isTemporaryPackOpen())
            showTemporaryPackButton(true);
    }
}

void removeItem(Manager& items, const item::SRemoveItem& removed)
{
    items.RemoveItem(removed.bagid, removed.itemkey);
    // Asked after the removal, so taking out the last item closes the pack and its button.
    if (removed.bagid == BagTypes::TEMP && items.IsTemporyPackEmpty())
        hideTemporaryPack();
}

// An entry with count -1 loses the whole stack; 0 or more is the new count, and anything lower is
// ignored. With key 4 at -1 and key 9 at 3, item 9 is set to 3 and item 4 removed.
void removeItems(Manager& items, const item::SRemoveItems& removed)
{
    Manager::Keys gone;
    for (const item::DeleteItemInfo& entry : removed.items) {
        if (entry.curnum == Manager::kWholeStack)
            gone.push_back(entry.itemkey);
        else if (entry.curnum >= 0)
            items.ChangeItemNum(removed.bagid, entry.itemkey, entry.curnum);
    }
    // Called even when nothing is gone, as its script refresh also covers the counts changed
    // above.
    items.RemoveItemList(removed.bagid, gone);
}

void changeCount(Manager& items, const item::SModItemNum& changed)
{
    CFloatItemDlg::PutBack();
    // `ChangeItemNum` doesn't refresh the scripts itself; for an unknown item there is nothing to
    // refresh.
    if (items.ChangeItemNum(changed.bagid, changed.itemkey, changed.curnum))
        CallScriptFunction("BagItemsChangeManager.RefreshBagItems");
}

void moveItem(Manager& items, const item::SModItemPos& moved)
{
    CFloatItemDlg::PutBack();
    items.ChangeItemPos(moved.bagid, moved.itemkey, moved.pos);
}

void takeMoney(Manager& items, const item::SRefreshMoney& sent)
{
    if (sent.bagid == BagTypes::DEPOT)
        items.SetDeportMoney(sent.money);
    if (sent.bagid != BagTypes::BAG)
        return;
    // Must be worked out before `SetPackMoney` overwrites the old balance. Going from 100 to 130
    // shows a gain of 30; a smaller or equal balance shows nothing.
    if (const double gain = static_cast<double>(sent.money) - static_cast<double>(items.GetPackMoney()); gain > 0) {
        CAddNewItemsEffect::NewInstance()->PlayAddItemsEffect({kMoneyIcon}, {truncated(gain)});
        if (GetGameConfigManager()->isPlayEffect())
            CGameApplication::PlayEffectSoundUtil("/sound/ui/coins.mp3");
    }
    items.SetPackMoney(sent.money);
}

void showGains(Manager&, const item::SNotifyNewItemAdded& gained)
{
    std::vector<int> icons, counts;
    for (const item::AddItemInfo& gain : gained.items) {
        // A kind missing from the table is left out of both lists, so that an icon and its count
        // keep the same index.
        if (const auto& row = item::GetCItemAttrTableInstance().getRecorder(gain.itemid); row.id != XMLCONFIG::kNoId) {
            icons.push_back(row.icon);
            counts.push_back(gain.num);
        }
    }
    CAddNewItemsEffect::NewInstance()->PlayAddItemsEffect(icons, counts);
}

void compareEquipment(Manager& items, const item::SSendEquipTips& sent)
{
    CRoleItem* described = items.FindItemByBagAndThisID(sent.itemkey, sent.bagid);
    if (!described)
        return;
    // The data has to be in place before `IsBetterThanWorn` compares the items.
    described->GetObject()->MakeTips(GNET::OctetsStream(sent.tips));
    // If the data describes a worn item, the one to offer is the bag item named by `cmpitemkey`:
    // data for worn item 12 with `cmpitemkey` 40 has item 40 judged. Otherwise the described item
    // is itself the candidate.
    CRoleItem* candidate = sent.bagid == BagTypes::EQUIP ? items.GetBagItem(sent.cmpitemkey) : described;
    // An item described in another bag, such as the depot, gets its data but no offer.
    if (candidate && candidate->GetBag() == BagTypes::BAG && candidate->IsEquip() && items.IsBetterThanWorn(*candidate))
        CEquipReplaceDialog::Offer(*candidate);
}

void cleanTemporaryPack(Manager& items, const item::SCleanTempBag&)
{
    items.ClearBag(BagTypes::TEMP);
    hideTemporaryPack();
}

void showMoveFailure(Manager&, const item::SMoveItemFail& failure)
{
    CFloatItemDlg::PutBack();
    // Codes outside the table get the general text: -2 shows 1174, -3 shows 1177.
    ShowText(valueOr<int>({{-1, 1173}, {-2, 1174}, {-4, 1175}, {-6, 1176}}, failure.errcode, kMoveFailedText));
}

void showError(const SError& error)
{
    // A code without an entry gives 0 and shows no tip: 3 shows 100068, 6 nothing.
    if (const int tip =
            valueOr<int>({{1, 100001}, {2, 100003}, {3, 100068}, {4, 100065}, {5, 100066}}, error.errorcode))
        ShowTip(tip);
}

} // namespace

// `SError` is registered directly because its handler needs no manager. For the others, the type
// of the second parameter says which message they take, so a new handler only has to be added to
// the list.
void game::handleItemMessages()
{
    ProtocolHandlers::instance().on<SError>(showError);
    onMessages(
        installBag, addItems, removeItem, removeItems, changeCount, moveItem, takeMoney, cleanTemporaryPack,
        showMoveFailure, showGains, compareEquipment,
        [](Manager& items, const SRefSmoney& sent) { items.SetSMoney(sent.smoney); },
        [](Manager& items, const item::SRefreshBagCapacity& sent) { items.SetBagCapacity(sent.bagid, sent.capacity); },
        [](Manager& items, const item::SEquipStarMap& sent) { items.SetEquipStarNumMap(sent.starnums); });
}
