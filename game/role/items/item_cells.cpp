/*
 * Draws items into cells and keeps the two linked: a cell's user data points to its item, and the
 * item holds weak references to the cells it has occupied. An item has one location of its own and
 * a list of mirrors, and changes to it are redrawn at these through OnUpdate. Locations become
 * cells through the manager's map, so one without an attached cell is skipped. Before an item
 * touches a cell it has already drawn in, it checks that the cell still shows it, since another
 * item may have moved in. Moving or removing an item clears the old cells first.
 */
#include "game/role/items/item_cells.h"

#include "app/services/operate_state.h"
#include "config/item.h"
#include "config/texts.h"
#include "game/role/bag/bag_dialog.h"
#include "game/role/items/item_manager.h"
#include "game/ui/cells/float_item_dialog.h"
#include "game/ui/cells/item_view.h"
#include "game/ui/icons/icon_manager.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "gui/text/strings.h"
#include "gui/widgets/cells/item_cell.h"
#include "ui/effects/ui_effects.h"

using namespace kestal::gsp;
using gui::ItemCell;
using Slot = item::EquipItemType;

namespace {

constexpr int kMissingIcon = 1001;
constexpr int kNewItemGlow = 10256;
constexpr int kLockedText = 1169;
constexpr int kOnCounterText = 1170;
constexpr int kOnStallText = 1171;
constexpr CEGUI::argb_t kRed = 0xFFFF0000, kYellow = 0xFFFFFF00, kWhite = 0xFFFFFFFF;

ItemCell* cellOf(stObjLocation location)
{
    const auto items = GetRoleItemManager();
    // Null both when there is no manager and when no cell is attached at the location.
    return items ? items->GetItemCellByLoc(location) : nullptr;
}

void setBackground(ItemCell& cell, const char* image, const char* imageset = "BaseControl")
{
    cell.SetBackGroundImage(CIconManager::GetImageByName(imageset, image));
}

/// Text 0 is none.
void setMark(ItemCell& cell, int text, CEGUI::argb_t colour = kWhite)
{
    // The top left corner holds one text, shared by the lock, counter and stall marks, so the last
    // call wins.
    cell.SetTextUnit(text ? gui::fromWide(VARQ_UTILS::GETSTRING(text)) : gui::String(), ItemCell::TopLeft, colour);
}

void showLock(ItemCell& cell, const CRoleItem& item)
{
    // A lock with a timeout set is marked in red, one without in yellow.
    if (item.isLock())
        setMark(cell, kLockedText, item.GetData().timeout != 0 ? kRed : kYellow);
    else
        setMark(cell, 0);
}

void setLoopingEffect(ItemCell& cell, const std::wstring& path)
{
    // Old effects go first, so repeated updates don't pile them up; an empty path just removes
    // them.
    ui::removeEffects(cell);
    if (!path.empty())
        ui::playEffect(cell, path, {.loops = true});
}

const CEGUI::Image* iconOf(const CRoleItem& item)
{
    const CEGUI::Image* icon = GetIconManager()->FindImageByID(item.GetIcon());
    return icon ? icon : GetIconManager()->GetImageByID(kMissingIcon);
}

/// What a table shows of an item besides its icon, count and lock.
void applyTableRule(ItemCell& cell, const CRoleItem& item, int tableType)
{
    if (TableType::isCounter(tableType)) {
        const bool offered = item.HasFlag(Item::ONCOFCSELL);
        // Replaces the text from showLock even when the item isn't offered, so a counter table
        // shows no lock mark.
        setMark(cell, offered ? kOnCounterText : 0, offered ? kRed : kWhite);
        return cell.SetAshy(offered);
    }
    switch (tableType) {
    // Sets the state both ways, as the cell may have been disabled for an earlier item.
    case TableType::kForPet: return cell.setEnabled(item.CanUseToPet());
    case TableType::kBattleBag:
    case TableType::kBattleQuestBag: return cell.setEnabled(item.CanUseInBattle());
    case TableType::kForRepair:
    case TableType::kWornForRepair: return cell.setEnabled(item.CanRepair());
    case TableType::kForAntiques: return cell.setEnabled(item.isAntique());
    case BagTypes::EQUIP:
        setBackground(cell, "Single");
        return setLoopingEffect(cell, item.GetEquipEffectPathByColor());
    case TableType::kForStall:
        if (item.GetData().flags == Item::ONSTALL) {
            setMark(cell, kOnStallText, kRed);
            cell.SetAshy(true);
        }
        return;
    case TableType::kForSale:
        if (!item.CanStallSale())
            cell.SetAshy(true);
        return;
    case TableType::kKeepsBackground: return;
    default: cell.SetBackGroundImage(nullptr);
    }
}

/// A veil lies in the first mask cell and covers the second too.
void crossOutCoveredMask()
{
    const ItemCell* first = cellOf({Slot::VEIL, BagTypes::EQUIP});
    ItemCell* second = cellOf({Slot::RESPIRATOR, BagTypes::EQUIP});
    // An item in the second cell needs no background picture, so the cell is left alone.
    if (!first || !second || itemIn(*second))
        return;
    if (const CRoleItem* mask = itemIn(*first); mask && mask->GetEquipSlot() == Slot::VEIL)
        setBackground(*second, "EquipX", "MainControl5");
    else
        setBackground(*second, GetEquipTabBackImage(Slot::RESPIRATOR));
}

} // namespace

const char* GetEquipTabBackImage(int slot)
{
    constexpr const char* kImages[] = {"Weapon", "Cuff", "Accessories", "Armour", "Belt", "Shoe",
                                       "Head",   "Back", "Mask",        "Mask",   "Mask", "Fashion"};
    return slot >= 0 && slot < std::ssize(kImages) ? kImages[slot] : "";
}

// Cells outlive their items, so the pointer back must go or it would dangle. A cell that another
// item has taken over keeps its new owner.
CRoleItem::~CRoleItem()
{
    for (const ui::WindowRef& occupied : m_occupiedCells)
        if (gui::Window* cell = occupied.get(); cell && itemIn(*cell) == this)
            cell->setUserData(nullptr);
}

void CRoleItem::AttachTo(gui::Window& cell)
{
    // Drops references to closed windows and to this same cell, so the list holds no duplicates
    // and doesn't grow with each redraw.
    std::erase_if(m_occupiedCells, [&](const ui::WindowRef& other) { return !other.get() || other.get() == &cell; });
    m_occupiedCells.emplace_back(&cell);
    cell.setUserData(this);
}

void CRoleItem::occupy(ItemCell& cell)
{
    AttachTo(cell);
    cell.SetImage(iconOf(*this));
}

// Draws into a given cell without recording a location for it, so later changes to the item don't
// reach the cell through updateAllCells.
void CRoleItem::ShowIn(ItemCell& cell)
{
    occupy(cell);
    cell.setID(GetBaseID());
    ItemView::setCount(cell, GetNum());
    showLock(cell, *this);
}

// Null when the cell shows another item, which keeps callers from greying, selecting or clearing
// what isn't theirs.
ItemCell* CRoleItem::cellAt(stObjLocation location) const
{
    ItemCell* cell = cellOf(location);
    return cell && itemIn(*cell) == this ? cell : nullptr;
}

bool CRoleItem::SetItemDataByCell(ItemCell& cell, int baseId)
{
    // On failure the cell is left as it was.
    if (!SetItemBaseData(baseId, TableType::kNone))
        return false;
    m_object->data.number = 1;
    occupy(cell);
    cell.SetTextUnitText({}, ItemCell::BottomRight);
    return true;
}

// The parts choose whether icon and count are redrawn. The lock mark and the table's rule are
// applied on every call, whatever the parts.
void CRoleItem::OnUpdate(stObjLocation location, int parts)
{
    ItemCell* cell = cellOf(location);
    if (!cell)
        return;
    if (parts & kIcon) {
        // Two items that change places meet in one cell, which mustn't keep the other's grey or glow.
        if (CRoleItem* before = itemIn(*cell); before && before != this)
            before->ClearItemByLoc(location);
        occupy(*cell);
        const bool inBattle =
            location.tableType == TableType::kBattleBag || location.tableType == TableType::kBattleQuestBag;
        // Battle tables identify a cell by the item's key, which names one instance, and other
        // tables by its base id.
        cell->setID(inBattle ? GetKey() : GetBaseID());
    }
    if (parts & kCount)
        ItemView::setCount(*cell, GetNum());
    showLock(*cell, *this);
    applyTableRule(*cell, *this, location.tableType);

    // Has to follow applyTableRule, which sets or removes the background and would wipe out this
    // picture.
    if (HasFlag(Item::TIMEOUT) && isOutofTime() &&
        item::GetCTimelinesspropTableInstance().getRecorder(GetBaseID()).id != XMLCONFIG::kNoId)
        setBackground(*cell, "EquipBroken");
    // Whatever changes among the worn items may cover or uncover the second mask cell, so its
    // background is worked out again.
    if (location.tableType == BagTypes::EQUIP)
        crossOutCoveredMask();
}

void CRoleItem::ClearItemByLoc(stObjLocation location)
{
    ItemCell* cell = cellAt(location);
    if (!cell)
        return;
    cell->Clear();
    if (location.tableType == BagTypes::EQUIP) {
        setBackground(*cell, GetEquipTabBackImage(location.position));
        ui::removeEffects(*cell);
        crossOutCoveredMask();
    } else {
        cell->SetBackGroundImage(nullptr);
    }
    // The flood light tells that MarkAsNew started a glow here, which would otherwise go on in the
    // emptied cell.
    if (cell->HasFloodLight()) {
        ui::removeEffects(*cell);
        cell->SetFloodLight(false);
    }
    cell->CheckGuideEnd(CEGUI::RightButton);
    SetAshy(false);
    SetSelected(false);
}

void CRoleItem::updateAllCells(int parts)
{
    OnUpdate(GetLocation(), parts);
    UpdateAllMirrorItem(parts);
}

void CRoleItem::UpdateAllMirrorItem(int parts)
{
    for (const stObjLocation mirror : m_mirrors)
        OnUpdate(mirror, parts);
}

void CRoleItem::CopyTo(stObjLocation mirror)
{
    // A mirror is listed once but redrawn on every call. It is recorded even without an attached
    // cell, so it can be drawn by a later update.
    if (std::ranges::count(m_mirrors, mirror) == 0)
        m_mirrors.push_back(mirror);
    OnUpdate(mirror);
}

void CRoleItem::RemoveMirrorItemLoc(stObjLocation mirror)
{
    // Clears the cell only if the mirror was recorded, so removing an unknown one changes nothing.
    if (std::erase(m_mirrors, mirror) > 0)
        ClearItemByLoc(mirror);
}

void CRoleItem::RemoveAllMirrorItem()
{
    // Empties the list before the walk, because ClearItemByLoc comes back to it through SetAshy.
    for (const stObjLocation mirror : std::exchange(m_mirrors, {}))
        ClearItemByLoc(mirror);
}

void CRoleItem::ChangeMirrorItemLoc(int position)
{
    // Walks the old list while CopyTo fills the new one; appending to the list being walked would
    // break the loop. On a move to position 7, a mirror at 3 in table 22 becomes 7 in table 22.
    for (const stObjLocation mirror : std::exchange(m_mirrors, {})) {
        ClearItemByLoc(mirror);
        CopyTo({position, mirror.tableType});
    }
}

void CRoleItem::ChangeNum(int number)
{
    if (!m_object)
        return;
    m_object->data.number = number;
    SetAshy(false);
    updateAllCells(kCount);
}

void CRoleItem::ChangePos(int position)
{
    if (!m_object)
        return;
    SetAshy(false);
    // Must run before the position changes, since afterwards GetLocation would no longer lead to
    // the old cell.
    ClearItemByLoc(GetLocation());
    m_object->loc.position = m_object->data.position = position;
    OnUpdate(GetLocation());
    ChangeMirrorItemLoc(position);
}

void CRoleItem::SetFlag(int flags)
{
    if (!m_object)
        return;
    m_object->data.flags = flags;
    // The flags show in the lock mark and the table's rule, which any update refreshes, so the
    // icon needn't be redrawn.
    updateAllCells(kCount);
}

void CRoleItem::OnRemove()
{
    // The floating item, the cursor, the bag dialog and the tooltip may still refer to this item,
    // so they let go of it before its cells are cleared.
    if (CFloatItemDlg::GetUserData() == this)
        CFloatItemDlg::ResetCell();
    if (const auto cursor = GetGameOperateState(); cursor && cursor->GetUserData() == this)
        cursor->ResetCursor();
    if (CMainPackDlg* bag = CMainPackDlg::GetSingleton(); bag && bag->IsUsing(*this))
        bag->EndUseTaskItem();
    if (CToolTipsDlg* tooltip = CToolTipsDlg::GetSingleton(); tooltip && tooltip->IsShowing(*this)) {
        // A tooltip that is kept open survives the removal only for items of the bag or the worn
        // equipment.
        if (!tooltip->keepsOpen || (GetBag() != BagTypes::BAG && GetBag() != BagTypes::EQUIP))
            tooltip->HideToolTipsDialog();
    }
    ClearItemByLoc(GetLocation());
    RemoveAllMirrorItem();
}

void CRoleItem::SetAshy(bool ashy)
{
    // The state belongs to the item, not to a cell, and an unchanged value does no work.
    if (std::exchange(m_ashy, ashy) == ashy)
        return;
    SetMirrorItemAshy(GetLocation(), ashy);
    // Greying touches only the item's own cell, while ending it also reaches the mirrors.
    if (!ashy)
        for (const stObjLocation mirror : m_mirrors)
            SetMirrorItemAshy(mirror, false);
}

void CRoleItem::SetMirrorItemAshy(stObjLocation mirror, bool ashy)
{
    if (ItemCell* cell = cellAt(mirror))
        cell->SetAshy(ashy);
}

bool CRoleItem::IsSelected() const
{
    const ItemCell* cell = cellAt(GetLocation());
    return cell && cell->isSelected();
}

void CRoleItem::SetSelected(bool selected)
{
    if (ItemCell* cell = cellAt(GetLocation()))
        cell->SetSelected(selected);
}

void CRoleItem::ClearSelectedState()
{
    SetSelected(false);
    for (const stObjLocation mirror : m_mirrors)
        if (ItemCell* cell = cellAt(mirror))
            cell->SetSelected(false);
}

void CRoleItem::MarkAsNew()
{
    if (ItemCell* cell = cellAt(GetLocation())) {
        ui::playEffect(*cell, kNewItemGlow, {.loops = true});
        // Lets ClearItemByLoc know that there is a glow to remove.
        cell->SetFloodLight(true);
    }
}

void CRoleItem::UpdateEquipColor()
{
    SetEquipColor(GetEquipColor());
}

// Changes only the effect in the item's own cell; the item's colour stays as configured. Nothing
// happens while a tooltip is kept open.
void CRoleItem::SetEquipColor(int colour)
{
    if (const CToolTipsDlg* tooltip = CToolTipsDlg::GetSingleton(); tooltip && tooltip->keepsOpen)
        return;
    if (ItemCell* cell = IsEquip() ? cellAt(GetLocation()) : nullptr)
        setLoopingEffect(*cell, item::GetCEquipColorConfigTableInstance().getRecorder(colour).effectshow);
}
