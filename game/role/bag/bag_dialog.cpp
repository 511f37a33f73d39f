/*
 * Runs the bag dialog as a whole: its creation, showing, hiding and closing, the money displays,
 * the shop buttons, tidying and the hint that teaches swiping. OnCreate ties the item manager's,
 * role data's and scene's events to the methods here, so that the amounts and marks follow the
 * data without polling. Showing and hiding the window lead to HandleShow and HandleHide, which
 * reset the tab and end what was half done. m_state, shared with the touch handling, decides
 * whether tidying is allowed.
 */
#include "game/role/bag/bag_dialog.h"

#include "app/script/calls.h"
#include "app/session/send.h"
#include "engine/base/milliseconds.h"
#include "game/npc/shop/sell_dialog.h"
#include "game/npc/shop/shop_dialog.h"
#include "game/role/bag/money_colour.h"
#include "game/role/bag/split_dialog.h"
#include "game/role/data/role_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/scene/game_scene.h"
#include "game/ui/cells/float_item_dialog.h"
#include "game/ui/tooltips/star_suit_tips.h"
#include "gui/window/window_extras.h"
#include "protocol/item.h"
#include "ui/boxes/message_manager.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kBusyTip = 141565;
constexpr int kTidiedJustNowTip = 142109;
constexpr int kTidyPauseMs = 3000;
constexpr int kMoneyFlashEffect = 10203;
constexpr int kSwipeHandEffect = 10574;

void showAmount(gui::Window& window, int64_t amount)
{
    gui::of(window).SetTextColor(GetMoneyColor(amount), std::to_string(amount));
}

} // namespace

CMainPackDlg::CMainPackDlg() : TabPage("mainpackdlg1.layout", DEFAULT_FLAGS | CLOSE_BEFORE_BATTLE | CENTRED)
{
    m_hideOnly = true;
}

void CMainPackDlg::OnCreate()
{
    CRoleItemManager& items = *GetRoleItemManager();
    listen(items.EventPackMoneyChange, &CMainPackDlg::showMoney);
    listen(items.EventDepotMoneyChange, &CMainPackDlg::showMoney);
    listen(items.EventEquipItemAdded, &CMainPackDlg::RemoveEquipEffect);
    listen(GetMainRoleDataManager()->EventYuanBaoNumberChange, &CMainPackDlg::showYuanbao);
    listen(GetScene()->EventMapChange, &CMainPackDlg::OnClose);
    subscribe(*GetWindow(), gui::Window::EventShown, &CMainPackDlg::HandleShow);
    subscribe(*GetWindow(), gui::Window::EventHidden, &CMainPackDlg::HandleHide);

    m_equipment.OnCreate(GetLayoutFileName());
    for (const auto& cell : m_equipment.cells()) {
        allowDragging(*cell);
        subscribe(*cell, gui::ItemCell::EventCellClick, &CMainPackDlg::HandleTableClick);
    }
    // Creates the page tabs and attaches their tables to the item manager, so it comes before a
    // tab is selected.
    fitPages();
    m_tabs->setSelectedTabAtIndex(0);
    showYuanbao();
    showMoney();
    items.CheckMoneyOverLimit(); // has the dialog warn of little money
    CallScriptFunction("LuaNotifyMainPackDlgCreated");
}

void CMainPackDlg::OnClose()
{
    // Keeps the dialog alive to the end, as its window is still needed after the boxes and the
    // strip have been closed.
    const auto held = hold();
    for (const eConfirmType type : {eConfirmDropItem, eConfirmPearlRepair, eConfirmSupplyFlag})
        GetMessageManager()->CloseConfirmBox(type, false);
    // The strip closes only the pages that it has opened itself.
    CloseLabel();
    if (GetWindow() && GetWindow()->isVisible())
        CDialog::OnClose();
    if (CStarSuitTipsDlg* tips = CStarSuitTipsDlg::GetSingleton())
        tips->SetVisible(false);
}

void CMainPackDlg::SetVisible(bool visible)
{
    const auto held = hold();
    TabPage::SetVisible(visible);
    if (!visible || !GetWindow())
        return;
    m_equipment.Refresh();
    if (m_wantsSwipeHint && !m_swiped)
        TipFinish();
}

void CMainPackDlg::DestroyDialog()
{
    // Read beforehand, because the singleton may be gone after the base call. From there on only
    // this local is used, not the dialog's members.
    const bool wasTheOne = GetSingleton() == this;
    TabPage::DestroyDialog();
    if (wasTheOne)
        CallScriptFunction("LuaNotifyMainPackDlgDestory");
}

void CMainPackDlg::HandleShow()
{
    glowExpansionsIfFull();
    // The quest tab comes after the pages, so its index equals their number: with three pages at 0
    // to 2 it is 3. A bag left on the quest tab thus opens on its first page again.
    if (selectedTab() == std::ssize(m_pages))
        m_tabs->setSelectedTabAtIndex(0);
    CallScriptFunction("MainControl.SetPackBtnFlash");
    m_equipment.RefreshInscriptionBtn();
}

void CMainPackDlg::HandleHide()
{
    CSplitItemDialog::OnExit();
    CFloatItemDlg::PutBack();
    // A task item whose timed bar is running stays in use while the bag is hidden; a choice of a
    // target doesn't.
    if (m_state != eNormal && m_state != eUsingTaskItem)
        EndUseTaskItem();
    // The reference is emptied in the same step, so the next hiding doesn't touch this cell again.
    if (auto* cell = static_cast<gui::ItemCell*>(std::exchange(m_selectedQuestCell, {}).get()))
        cell->SetSelected(false);
}

void CMainPackDlg::showMoney()
{
    showAmount(*m_money, packMoney());
}

void CMainPackDlg::showYuanbao()
{
    showAmount(*m_yuanbao, GetMainRoleDataManager()->GetYuanBaoNumber());
}

void CMainPackDlg::SetMoneyBackFlash(bool on)
{
    gui::WindowExtras& back = gui::of(*m_moneyBack);
    // Repeated calls with the same value do nothing, which keeps a second looping effect from
    // being laid over the first.
    if (on == back.isFlashing())
        return;
    if (!on) {
        back.StopFlash();
        return ui::removeEffects(*m_moneyBack);
    }
    back.StartFlash();
    ui::playEffect(*m_moneyBack, kMoneyFlashEffect, {.loops = true});
    m_money->setTooltipText("");
    m_moneyCaption->setTooltipText("");
}

void CMainPackDlg::openRepairShop()
{
    constexpr int kFirstList = 1;
    CNpcSellItemDlg::GetSingletonDialogAndShowIt()->AddNpcSellItem(kFirstList, GetWindow()->getName(), 0,
                                                                   eNpcSellRepair);
}

void CMainPackDlg::openSale()
{
    CSellItemToNpcDlg::GetSingletonDialogAndShowIt()->SetNpcID(0, GetWindow()->getName());
}

void CMainPackDlg::HandleTidyBtnClick()
{
    if (m_state != eNormal && m_state != eNormalToo && m_state != eTidyingAllowed)
        return ShowTip(kBusyTip);
    // An item hangs on the finger, so the bag must not be rearranged under it.
    if (CFloatItemDlg::GetUserData())
        return;
    const int now = Lorivane::GetMilliSeconds();
    // The first tidying passes because m_tidiedAt is still empty. After that, a click 3000 ms
    // later is refused and one 3001 ms later goes through.
    if (m_tidiedAt && Lorivane::elapsedBetween(*m_tidiedAt, now) <= kTidyPauseMs)
        return ShowTip(kTidiedJustNowTip);
    m_tidiedAt = now;
    Send(kestal::gsp::item::CArrangeBag(BagTypes::BAG, 0));
    // The marks belong to cells, not to items, and would stay behind on the wrong ones once the
    // items move.
    RemoveAllEquipEffect();
}

void CMainPackDlg::TipInfoFlag(const std::map<int, int>& finishedTips)
{
    m_swipeTipFinished = valueOr(finishedTips, kSwipeTip) == 1;
    // Once wanted, the hint stays wanted. Nothing is drawn here: the hand appears when SetVisible
    // next shows the bag.
    m_wantsSwipeHint |= !m_swipeTipFinished;
}

void CMainPackDlg::TipFinish()
{
    // Despite the name, this also starts the hand while the tip is unfinished. A hand that is
    // already there is kept, so showing the bag again doesn't add another.
    if (m_swipeTipFinished)
        ui::removeEffect(m_hand.get());
    else if (!m_hand)
        m_hand = ui::playEffect(*m_handPlace, kSwipeHandEffect, {.loops = true});
}
