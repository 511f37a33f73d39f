/*
 * Turns presses, double clicks, long presses and swipes on the bag into item actions. m_state
 * decides what a press means: choosing a target, picking up an item to carry, or using it. The
 * carried item lives in CFloatItemDlg, so the handlers ask there first, while an item that waits
 * for a target is held weakly in m_itemInUse between BeginUseItem and EndUseTaskItem. A long press
 * begins a drag and its end decides where the item goes.
 */
#include "app/script/calls.h"
#include "app/services/operate_state.h"
#include "app/session/send.h"
#include "game/role/bag/bag_dialog.h"
#include "game/role/bag/split_dialog.h"
#include "game/role/items/item_manager.h"
#include "game/social/chat/chat.h"
#include "game/social/chat/windows/chat_window.h"
#include "game/ui/cells/float_item_dialog.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "gui/system/system.h"
#include "gui/window/window_extras.h"
#include "protocol/item.h"
#include "ui/boxes/ask.h"

#include <CEGUI/widgets/TabButton.h>

using gui::ItemCell;

namespace {

constexpr int kTrumpets[] = {36701, kTrumpetItem};
constexpr int kLastPlainAntiqueGrade = 3;
constexpr int kKeepAntiqueQuestion = 142027;
/// The names of the grades count down from this string.
constexpr int kAntiqueGradeText = 2469;
constexpr int kNothingToSplitTip = 141176;

/// Otherwise it tells why.
bool canBeRepaired(const CRoleItem* item)
{
    constexpr int kNoItemTip = 140509, kNotRepairableTip = 143143, kUnidentifiedTip = 142290;
    if (!item)
        ChatTip(kNoItemTip);
    else if (!item->CanRepair())
        ChatTip(kNotRepairableTip);
    else if (!item->IsIdentified())
        ChatTip(kUnidentifiedTip);
    else
        return true;
    return false;
}

/// Otherwise it tells why.
bool canBeSupplied(const CRoleItem* item)
{
    constexpr int kNoItemText = 1960, kNoFlagText = 1961, kUsedUpTip = 142864;
    if (!item)
        ShowText(kNoItemText);
    else if (!item->CanSupplyFly())
        ShowText(kNoFlagText);
    else if (item->GetObjectAs<GroceryObject>()->suppliesLeft <= 0)
        ChatTip(kUsedUpTip);
    else
        return true;
    return false;
}

// The pair of tables picks the request. A pair with no branch does nothing, such as one worn item
// dropped on another worn slot, or something that is no equipment dropped on the worn cells.
void dropOn(CRoleItem& item, stObjLocation target)
{
    CRoleItemManager& items = *GetRoleItemManager();
    const int from = item.GetBag(), to = target.tableType;
    if (from == BagTypes::BAG && to == BagTypes::EQUIP && item.IsEquip())
        items.EquipItem(item, false);
    else if (from == BagTypes::EQUIP && to == BagTypes::BAG)
        items.UnEquipItem(item.GetKey(), target.position);
    else if (from == to && from != BagTypes::EQUIP)
        items.MoveItem(&item, item.GetNum(), to, target.position);
}

} // namespace

// Cells keep marks that belong to a state, so the former state is needed to know which ones to
// take off.
void CMainPackDlg::SetDialogType(DialogState state)
{
    const DialogState before = std::exchange(m_state, state);
    const auto chooses = [](DialogState of) { return of == eChoosingRepair || of == eChoosingFlyFlag; };
    const auto sells = [](DialogState of) { return of == eAllForSale || of == eNoneForSale; };

    for (ItemCell* cell : cellsBefore(kMostPages * kCellsPerPage)) {
        const CRoleItem* item = itemIn(*cell);
        // Empty cells stay enabled while a target is chosen, so a press on one still reaches
        // useOnTarget, which tells the player that no item is there.
        if (chooses(state))
            cell->setEnabled(!item || (state == eChoosingRepair ? item->CanRepair() : item->CanSupplyFly()));
        else if (chooses(before))
            cell->enable();
        // Marks are set on entering eAllForSale, and taken off on entering eNoneForSale or on
        // going from either back to eNormal. Locked items and those that no NPC buys are passed
        // over.
        if (item && !cell->IsLock() && item->CanSellToNpc() && (sells(state) || (sells(before) && state == eNormal)))
            cell->SetMutiSelected(state == eAllForSale);
    }
}

// The former use is ended first: EndUseTaskItem empties m_itemInUse and sets eNormal, so after the
// new values it would wipe them out. Only eUsingTaskItem greys the item.
void CMainPackDlg::BeginUseItem(CRoleItem& item, DialogState state)
{
    EndUseTaskItem();
    m_itemInUse = item.weak_from_this();
    item.SetAshy(state == eUsingTaskItem);
    SetDialogType(state);
}

void CMainPackDlg::EndUseTaskItem()
{
    SetDialogType(eNormal);
    // The member is emptied and the item kept alive to the end of the method. With nothing in use,
    // or an item that has since gone, only the state is reset.
    const auto item = std::exchange(m_itemInUse, {}).lock();
    if (!item)
        return;
    item->SetAshy(false);
    // Else touches on the map would go on waiting for a target.
    if (const auto cursor = GetGameOperateState(); cursor && cursor->GetUserData() == item.get())
        cursor->ResetCursor();
}

// An unsuitable target leaves the choosing state on, so the player can press another item. If the
// item in use has gone meanwhile, choosing ends without a question.
void CMainPackDlg::useOnTarget(CRoleItem* target)
{
    // This and the state are read before EndUseTaskItem, which clears both.
    const auto used = m_itemInUse.lock();
    const bool repairs = m_state == eChoosingRepair;
    if (!(repairs ? canBeRepaired(target) : canBeSupplied(target)))
        return;
    EndUseTaskItem();
    if (used && repairs)
        GetRoleItemManager()->AddPearlRepairConfirmDlg(*target, *used, target->GetBag());
    else if (used)
        GetRoleItemManager()->AddFlyFlagSupplyConfirmDlg(*target, *used);
}

void CMainPackDlg::HandleTableClick(const gui::MouseEventArgs& press)
{
    if (press.button != CEGUI::LeftButton || CSplitItemDialog::GetSingleton())
        return;
    CRoleItem* item = itemIn(*press.window);
    const CRoleItem* dragged = CFloatItemDlg::GetUserData();
    // splitItemNum above 0 means that part of a stack is carried, as CSplitItemDialog leaves it.
    // With 5 of 20 carried, a press on an empty cell asks for the 5 to go there, while a press on
    // the stack itself falls through and puts them back.
    if (dragged && dragged != item && CFloatItemDlg::splitItemNum > 0) {
        const stObjLocation target = GetCellLoc(*press.window);
        GetRoleItemManager()->SplitItem(target.tableType, target.position);
        return CFloatItemDlg::PutBack();
    }

    const bool carries = m_state == eCarrying || m_state == eCarryingToo;
    // The pointer read above is not refreshed after PutBack, so the test for !dragged below fails
    // and the press that puts one item back does not pick up another.
    if (dragged && (dragged == item || carries))
        CFloatItemDlg::PutBack();
    if (m_state == eChoosingRepair || m_state == eChoosingFlyFlag) {
        useOnTarget(item);
    } else if (carries && !dragged && item && !item->IsAshy()) {
        CFloatItemDlg::Carry(*item, item->GetNum());
        item->SetAshy(true);
    }
}

void CMainPackDlg::HandleTableDoubleClick(const gui::MouseEventArgs& tap)
{
    if (CRoleItem* item = itemIn(*tap.window); item && !item->IsAshy() && !CFloatItemDlg::GetUserData())
        HandleUseItem(*item);
}

// The script gets the first say and ends the matter by returning something other than 0. After it
// come the items that only close the bag or open the chat, and the rest go to
// HandleRightClickItem.
void CMainPackDlg::HandleUseItem(CRoleItem& item)
{
    // Keeps the dialog alive until the method returns, as the script may close it and the lines
    // below still use it.
    const auto held = hold();
    if (CallScriptFunction("UseItemHandler.useItem", item.GetBag(), item.GetKey()))
        return;
    if (item.GetBaseID() == kDiggingSpade) {
        OnClose();
        return CToolTipsDlg::OnExit();
    }
    if (std::ranges::count(kTrumpets, item.GetBaseID()) > 0) {
        CChatOutputDialog::GetSingletonDialogAndShowIt()->ChangeInputChangel(talk::kTrumpet);
        return OnClose();
    }

    if (const int grade = item.GetAntiqueGrade(); item.isGradedAntique() && grade > kLastPlainAntiqueGrade) {
        // The grade is taken off the base number: grade 4 is named by string 2469 - 4 = 2465.
        const std::wstring question =
            TipText(kKeepAntiqueQuestion, {item.GetName(), StringText(kAntiqueGradeText - grade)});
        Ask(this, eConfirmSaveAntique, question, [] {}, {.id = item.GetKey()});
    }
    HandleRightClickItem(item);
}

void CMainPackDlg::HandleRightClickItem(CRoleItem& item)
{
    const auto held = hold();
    CRoleItemManager::PlayItemSound(&item, CRoleItemManager::ePickUpSound);
    // In these states the item is not used, though its sound has been played already.
    if (m_state == eAllForSale || m_state == eCarrying || m_state == eNoneForSale || m_state == eNoUsing)
        return;
    if (GetRoleItemManager()->RightClickItem(item) && item.GetBag() == BagTypes::QUEST)
        OnClose();
}

// The split dialog only puts the chosen part on the drag cell. The split is asked for by the next
// press on another cell, in HandleTableClick, which ignores presses while that dialog is open.
void CMainPackDlg::HandleSpliteItem(CRoleItem& item)
{
    if (item.GetNum() == 1)
        ShowTip(kNothingToSplitTip);
    else
        CSplitItemDialog::GetSingletonDialog()->SetSplitItem(&item);
}

// The tab's target window tells which page it stands for. Pages count from 1 in the message but
// tabs from 0: the third tab is found at index 2, so the item goes to page 3, or tab 2 is selected
// if that page is full.
void CMainPackDlg::MoveItemOnClickTabBtn(gui::Window& tabButton)
{
    auto* button = dynamic_cast<CEGUI::TabButton*>(&tabButton);
    const CRoleItem* dragged = CFloatItemDlg::GetUserData();
    if (!button || !dragged)
        return;
    const auto found = std::ranges::find(m_pages, button->getTargetWindow(), &CGameItemTable::GetTable);
    if (found == m_pages.end())
        return;
    const int page = static_cast<int>(found - m_pages.begin()) + 1;
    // A part taken off by the split dialog moves alone; otherwise the whole stack goes.
    const int count = CFloatItemDlg::splitItemNum >= 1 ? CFloatItemDlg::splitItemNum : dragged->GetNum();
    if (IsPageFull(page))
        m_tabs->setSelectedTabAtIndex(page - 1);
    else
        Send(kestal::gsp::item::CMoveItem(dragged->GetBag(), dragged->GetKey(), count, BagTypes::BAG,
                                          CRoleItemManager::kAnyPosition, page, 0));
}

void CMainPackDlg::allowDragging(ItemCell& cell)
{
    gui::of(cell).EnableLongPress(true);
    // Each new press starts afresh, or a swipe after an earlier drag would still be ignored.
    subscribe(cell, gui::Window::EventMouseButtonDown, [this] { m_fingerCarried = false; });
    subscribe(cell, ItemCell::EventCellLongPressBegan, [this, &cell] { HandleLongPressBegan(cell); });
    subscribe(cell, ItemCell::EventCellLongPressEnded, [this, &cell] { HandleLongPressEnded(cell); });
}

void CMainPackDlg::HandleLongPressBegan(ItemCell& cell)
{
    if (!itemIn(cell))
        CRoleItemManager::PlayItemSound(CFloatItemDlg::GetUserData(), CRoleItemManager::ePutDownSound);
    // HandleSwipe reads this, so dragging an item sideways does not switch the tab as well.
    m_fingerCarried =
        CRoleItemManager::HandleDefaultTableDown(cell, 0, 0, static_cast<int>(gui::Gesture::Phase::Began));
}

void CMainPackDlg::HandleLongPressEnded(const ItemCell& pressed)
{
    CRoleItem* item = CFloatItemDlg::GetUserData();
    if (!item)
        return;
    CRoleItemManager::PlayItemSound(item, CRoleItemManager::ePutDownSound);
    gui::Window* target = gui::system().getTargetWndAtPosition(gui::system().pointerPosition());
    // Cells are tested before the tabs, since the pages lie within m_tabs too and isAncestor would
    // match their cells. A release on the pressed cell itself only puts the item back.
    if (dynamic_cast<const ItemCell*>(target)) {
        if (target != &pressed)
            dropOn(*item, GetCellLoc(*target));
    } else if (target && target->isAncestor(&*m_tabs)) {
        if (item->GetBag() == BagTypes::BAG)
            MoveItemOnClickTabBtn(*target);
    } else if (!pressed.isEffectiveDisabled()) {
        // The host's own end of the gesture would ask too, but it may come after the release, or not at all.
        GetRoleItemManager()->DestroyItem(true);
    }
    // Comes last, because MoveItemOnClickTabBtn still reads the carried item and its count from
    // CFloatItemDlg.
    CFloatItemDlg::PutBack();
}

// Acts only when the pan has ended, so one swipe switches one tab. The cast is unchecked, so this
// handler must be subscribed to pan gestures alone.
void CMainPackDlg::HandleSwipe(const gui::GestureEventArgs& swipe)
{
    using Pan = gui::Gesture::CEGUIPanGestureRecognizer;
    const auto& pan = static_cast<const Pan&>(*swipe.d_Recognizer);
    const Pan::Direction direction = pan.GetPanDirection();
    if (pan.phase() == gui::Gesture::Phase::Ended && !m_fingerCarried &&
        (direction == Pan::Left || direction == Pan::Right))
        SwitchTab(direction == Pan::Left);
}
