#include "app/frame/application.h"
#include "app/script/calls.h"
#include "app/settings/game_config.h"
#include "game/role/data/attributes.h"
#include "game/role/handling.h"
#include "game/role/items/item_manager.h"
#include "game/role/registration.h"
#include "protocol/common.h"
#include "protocol/item.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;

namespace {

using Manager = CRoleItemManager;

constexpr int kWholeStack = -1;
constexpr int kInTemporaryPackTip = 120057;
constexpr int kMoveFailedText = 1177;

void showTemporaryPackButton(bool shown)
{
    CallScriptFunction("MainControl.setTemporaryPackBtnVisible", shown);
}

void installBag(Manager& items, const item::SGetBagInfo& sent)
{
    items.ClearBag(sent.bagid);
    items.AddBagItem(sent.bagid, sent.baginfo);
}

void addItems(Manager& items, const item::SAddItem& added)
{
    for (const Item& item : added.data)
        items.AddItem(added.bagid, item, true);
    if (added.bagid == BagTypes::TEMP) {
        ShowTip(kInTemporaryPackTip);
        showTemporaryPackButton(true);
    }
}

void removeItem(Manager& items, const item::SRemoveItem& removed)
{
    items.RemoveItem(removed.bagid, removed.itemkey);
    if (removed.bagid == BagTypes::TEMP && items.IsTemporyPackEmpty())
        showTemporaryPackButton(false);
}

void removeItems(Manager& items, const item::SRemoveItems& removed)
{
    Manager::Keys gone;
    for (const item::DeleteItemInfo& entry : removed.items) {
        if (entry.curnum == kWholeStack)
            gone.push_back(entry.itemkey);
        else if (entry.curnum >= 0)
            items.ChangeItemNum(removed.bagid, entry.itemkey, entry.curnum);
    }
    items.RemoveItemList(removed.bagid, gone);
}

void changeCount(Manager& items, const item::SModItemNum& changed)
{
    if (items.ChangeItemNum(changed.bagid, changed.itemkey, changed.curnum))
        CallScriptFunction("BagItemsChangeManager.RefreshBagItems");
}

void moveItem(Manager& items, const item::SModItemPos& moved)
{
    items.ChangeItemPos(moved.bagid, moved.itemkey, moved.pos);
}

void takeMoney(Manager& items, const item::SRefreshMoney& sent)
{
    if (sent.bagid == BagTypes::DEPOT)
        items.SetDeportMoney(sent.money);
    if (sent.bagid != BagTypes::BAG)
        return;
    if (sent.money > items.GetPackMoney() && GetGameConfigManager()->isPlayEffect())
        CGameApplication::PlayEffectSoundUtil("/sound/ui/coins.mp3");
    items.SetPackMoney(sent.money);
}

void cleanTemporaryPack(Manager& items, const item::SCleanTempBag&)
{
    items.ClearBag(BagTypes::TEMP);
    showTemporaryPackButton(false);
}

void showMoveFailure(Manager&, const item::SMoveItemFail& failure)
{
    ShowText(valueOr<int>({{-1, 1173}, {-2, 1174}, {-4, 1175}, {-6, 1176}}, failure.errcode, kMoveFailedText));
}

void showError(const SError& error)
{
    if (const int tip = valueOr<int>({{1, 100001}, {2, 100003}, {3, 100068}, {4, 100065}, {5, 100066}}, error.errorcode))
        ShowTip(tip);
}

} // namespace

void game::handleItemMessages()
{
    ProtocolHandlers::instance().on<SError>(showError);
    onMessages(
        installBag, addItems, removeItem, removeItems, changeCount, moveItem, takeMoney, cleanTemporaryPack,
        showMoveFailure, [](Manager& items, const SRefSmoney& sent) { items.SetSMoney(sent.smoney); },
        [](Manager& items, const item::SRefreshBagCapacity& sent) { items.SetBagCapacity(sent.bagid, sent.capacity); },
        [](Manager& items, const item::SEquipStarMap& sent) { items.SetEquipStarNumMap(sent.starnums); });
}
