/*
 * Shows an item's tooltip, either for a real item or for a row of the item table. SetTipsItem
 * keeps a weak link to the item, a copy in case it ends, and a weak link to the role's own item
 * for the buttons. If the item's data is there it calls RefreshTips at once; otherwise the tooltip
 * stays hidden until RefreshTips is called later. Both kinds of tooltip pass through beginTips,
 * which clears the old content, and finishTips, which sizes, places and shows the window. An empty
 * m_copy means that no real item is shown.
 */
#include "game/ui/tooltips/item_tooltip.h"

#include "app/script/calls.h"
#include "config/item.h"
#include "config/rules/text_fields.h"
#include "game/role/bag/bag_dialog.h"
#include "game/role/items/bag_walks.h"
#include "game/ui/icons/icon_manager.h"
#include "game/ui/item_tips/tips_maker.h"
#include "gui/text/strings.h"
#include "gui/widgets/cells/item_cell.h"
#include "ui/effects/ui_effects.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;

namespace {

constexpr int kEquipCaption = 2666, kUnequipCaption = 2667, kUseCaption = 2668;
constexpr int kDiscardCaption = 2915, kTakeCaption = 2916;

// For the other bags no request goes out, so an item there that lacks its data stays without a
// tooltip until RefreshTips is called.
bool hasTipsOnServer(int bag)
{
    return (bag >= 1 && bag <= 6) || bag == 9;
}

int useCaptionOf(const CRoleItem& item)
{
    switch (item.GetBag()) {
    case BagTypes::BAG: return item.IsEquip() ? kEquipCaption : kUseCaption;
    case BagTypes::EQUIP: return kUnequipCaption;
    case BagTypes::TEMP: return kTakeCaption;
    default: return kUseCaption;
    }
}

// Finds the role's item with the same key and bag, and compares the base id too, since an item
// from elsewhere may carry the same key. Without a match the result is empty, and the buttons then
// have nothing to act on.
ItemRef ownedAs(const CRoleItem& item)
{
    const auto items = GetRoleItemManager(); // a shown item needn't be anybody's, nor the world there
    CRoleItem* own = items ? items->FindItemByBagAndThisID(item.GetKey(), item.GetBag()) : nullptr;
    return own && own->GetBaseID() == item.GetBaseID() ? own->weak_from_this() : ItemRef();
}

} // namespace

CToolTipsDlg::CToolTipsDlg() : CSingletonDialog("ItemTipsDialog.layout", DEFAULT_FLAGS | CLOSE_BEFORE_BATTLE)
{
    m_hideOnly = true;
}

void CToolTipsDlg::OnCreate()
{
    m_box->SetLineSpace(3);
    m_box->SetEmotionScale({0.6f, 0.6f});
    m_box->setReadOnly(true);
    m_use->setText(gui::fromWide(StringText(kUseCaption)));
    m_lock->hide();
    m_bind->hide();
    // Kept because showButtonsFor overwrites the button's text for temporary items and has to put
    // it back for others.
    m_deleteCaption = m_delete->getText();
    // The layout's sizes are the base for each later fit; starting from the current size would
    // make the tooltip grow with each item.
    m_boxSize = m_box->getSize();

    gui::Window& window = *GetWindow();
    m_dialogSize = window.getSize();
    window.setMousePassThroughEnabled(false);
    window.setAlwaysOnTop(true);
    window.hide();
    gui::of(window).setTopMost(true);
}

void CToolTipsDlg::OnClose()
{
    forget();
    CDialog::OnClose();
}

void CToolTipsDlg::HideToolTipsDialog()
{
    forget();
    m_anchor = {0, 0};
    SetVisible(false);
}

void CToolTipsDlg::SetButtonsVisible(bool visible)
{
    if (m_copy)
        showButtonsFor(*m_copy, !visible);
}

// With the copy gone, a RefreshTips that comes late returns 0 and shows nothing.
void CToolTipsDlg::forget()
{
    m_source = {};
    m_copy.reset();
    m_owned.reset();
    keepsOpen = false;
}

void CToolTipsDlg::SetTipsItem(const CRoleItem* item, float x, float y, bool hideButtons)
{
    if (!item || !item->GetObject())
        return OnClose();
    ui::removeEffects(*m_box);
    if (item->isGradedAntique())
        return;

    m_anchor = {x, y};
    m_source = item;
    m_owned = ownedAs(*item);
    // The object is cloned, so the tooltip can still be written after the item itself has ended.
    m_copy = std::make_shared<CRoleItem>();
    m_copy->SetObjectID(item->GetBaseID());
    m_copy->SetObject(item->GetObject()->Clone());
    keepsOpen = false;
    showButtonsFor(*item, hideButtons);

    if (!item->IsNeedRequireData()) {
        RefreshTips();
        return;
    }
    SetVisible(false); // the last item's text mustn't stand over this one's buttons
    // Comes after the item is stored, so that RefreshTips has something to show once the data is
    // there.
    if (hasTipsOnServer(item->GetBag()))
        sendAbout<item::CItemTips>(*item);
}

// Temporary items keep both buttons even when the caller hides them, as take and discard; worn
// items never get the delete button.
void CToolTipsDlg::showButtonsFor(const CRoleItem& item, bool hideButtons)
{
    const bool isTemporary = item.GetBag() == BagTypes::TEMP;
    const bool shown = isTemporary || !hideButtons;
    ui::setText(*m_use, gui::fromWide(StringText(useCaptionOf(item))));
    ui::setText(*m_delete, isTemporary ? gui::fromWide(StringText(kDiscardCaption)) : m_deleteCaption);
    m_use->setVisible(shown);
    m_delete->setVisible(shown && item.GetBag() != BagTypes::EQUIP);
}

int CToolTipsDlg::RefreshTips()
{
    // The script that writes the tips may hide the tooltip, or end it.
    const auto held = hold();
    // A second owner for the copy: if the script hides the tooltip, forget resets m_copy, and the
    // item being written must outlive that.
    const std::shared_ptr copy = m_copy;
    if (!copy)
        return 0;
    // The source is preferred while it lives, as it may have received data since the copy was
    // made.
    const CRoleItem& item = m_source ? *m_source.get() : *copy;
    beginTips(item.GetName(), item.GetNameColour(), item.GetIcon());
    if (item.isLock())
        m_lock->setProperty("Image",
                            item.isTimeLock() ? "set:MainControl5 image:TimeLock" : "set:MainControl5 image:Locked");
    m_lock->setVisible(item.isLock());
    m_bind->setVisible(item.isBind());
    Tip::Item::CTipsMaker::MakeTips(item, *m_box, true);
    // A missing window or copy means that the tooltip was ended or hidden meanwhile, and
    // finishTips would show it again. The result is 1 all the same.
    if (GetWindow() && m_copy)
        finishTips(30);
    return 1;
}

int CToolTipsDlg::RefreshItemTipsByBaseID(int itemId, float x, float y, bool, int parameter, bool hideButtons)
{
    // Leaves m_copy empty, which makes both buttons do nothing while a kind of item is shown.
    forget();
    m_anchor = {x, y};
    const item::CItemAttr row = item::GetCItemAttrTableInstance().getRecorder(itemId);
    if (row.id == XMLCONFIG::kNoId) {
        SetVisible(false);
        return 0;
    }
    beginTips(row.name, rules::colourIn(row.colour), row.icon);
    m_lock->hide();
    m_bind->hide();
    m_use->setVisible(!hideButtons);
    m_delete->setVisible(!hideButtons);
    Tip::Item::writeKindOfItem(*m_box, row, parameter);
    finishTips(0);
    return 1;
}

void CToolTipsDlg::beginTips(const std::wstring& name, uint32_t colour, int icon)
{
    keepsOpen = false;
    ui::removeEffects(*m_box);
    m_box->Clear();
    m_colour->setProperty("Image", "");
    // Escaped, so that characters in an item's name aren't read as markup.
    gui::of(*m_name).SetTextColor(colour, name.empty() ? " " : gui::escapeMarkup(gui::fromWide(name)));
    m_icon->setProperty("Image", GetIconManager()->GetItemIconPathByID(icon));
}

void CToolTipsDlg::finishTips(float boxMargin)
{
    // Has to come before the text's size is read in the next line.
    m_box->Refresh();
    const float extra = std::max(m_box->GetExtendSize().d_height - m_boxSize.d_height.d_offset, 0.f);
    const float display = CEGUI::System::getSingleton().getRenderer()->getDisplaySize().d_height;
    const CEGUI::UDim limit = GetWindow()->getMaxSize().d_height;
    // The maximum height is part of the display's height plus pixels: a scale of 0.8 on a display
    // 720 high gives 576.
    const float stated = std::round(display * limit.d_scale) + limit.d_offset;
    const float most = stated > 0 ? stated : display; // to the library, 0 is no limit

    // The look's border takes room too; without it the last line would be cut.
    const float border = m_box->getPixelSize().d_height - m_box->getTextRenderArea().getHeight();

    CEGUI::USize dialog = m_dialogSize, box = m_boxSize;
    // What doesn't fit is taken from dialog and box alike. With a dialog of 300, a box of 200,
    // text of 320 and a limit of 400, extra is 120 and over is 30: the dialog gets 400, and the
    // box 290 plus its margin.
    const float over = std::max(dialog.d_height.d_offset + extra + 10 - most, 0.f);
    dialog.d_height.d_offset += extra + 10 - over;
    box.d_height.d_offset += extra - over + std::max(boxMargin, border);
    m_box->setSize(box);
    GetWindow()->setSize(dialog);
    // After the resize, because the place is worked out for the window as it now stands.
    ResetPostion();
    m_box->HandleTop();
    // Being activated, it would take the touch from the picture that it explains, and so be hidden again.
    GetWindow()->show();
    GetWindow()->moveToFront();
}

void CToolTipsDlg::ResetPostion()
{
    gui::of(GetWindow()).setTopLeftPosOnParent(placeBeside(m_anchor, *GetWindow(), kBesideItem));
}

void CToolTipsDlg::SetWindowShowtips(gui::ItemCell& cell)
{
    GetSingletonDialog();
    // The mark on the cell keeps a second call from subscribing it twice.
    if (cell.isUserStringDefined("showsTips"))
        return;
    cell.setUserString("showsTips", {});
    cell.subscribeEvent(gui::Window::EventMouseClick, &CToolTipsDlg::HandleShowTip);
}

bool CToolTipsDlg::HandleShowTip(const gui::EventArgs& args)
{
    const gui::Window& cell = *static_cast<const gui::WindowEventArgs&>(args).window;
    // Looked up at the tap, so the cell may change its item freely after it was subscribed.
    const CRoleItem* item = itemIn(cell);
    if (item) {
        const gui::Vector2f corner = gui::of(cell).GetScreenPos();
        GetSingletonDialog()->SetTipsItem(item, corner.d_x, corner.d_y, !item->showsButtons);
    }
    return item != nullptr;
}

void CToolTipsDlg::HandleClickUseButton()
{
    if (!m_copy) // it shows a kind of item
        return;
    // Empty when the item is gone or was never the role's; the press then just hides the tooltip.
    // The lock also keeps the item alive during the calls below.
    const auto item = m_owned.lock();
    // This item isn't used here: the world map opens, and the item's key is left with the item
    // manager for the flight.
    if (item && item->GetBaseID() == kFlyRune) {
        CallScriptFunction("WorldMapdlg.GetSingletonDialogAndShowIt", 0);
        GetRoleItemManager()->EnableUseFlyFlagToFly(true);
        GetRoleItemManager()->flyItemKey = item->GetKey();
        return;
    }
    // Using or taking off the item may end the tooltip, which is still needed for the last line.
    const auto held = hold();
    if (CMainPackDlg* bag = CMainPackDlg::GetSingleton(); bag && item) {
        switch (item->GetBag()) {
        case BagTypes::BAG:
        case BagTypes::QUEST:
        case BagTypes::YAN_WU_BAG: bag->HandleUseItem(*item); break;
        case BagTypes::EQUIP: bag->HandleUnequip(*item); break;
        case BagTypes::TEMP:
            // Moves the whole stack.
            GetRoleItemManager()->MoveItem(item.get(), item->GetNum(), BagTypes::BAG, CRoleItemManager::kAnyPosition);
        }
    }
    HideToolTipsDialog();
}

void CToolTipsDlg::HandleClickDestroyButton()
{
    if (!m_copy)
        return;
    // Acts on the role's own item, never on the copy shown.
    if (const auto item = m_owned.lock())
        GetRoleItemManager()->DestroyItem(true, item.get());
    HideToolTipsDialog();
}
