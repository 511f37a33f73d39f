/*
 * Fills two tables from the role's bags and turns a press on an item into the choice of a target.
 * UpdateItemCellState sets the user and refills both tables; a change in the number of items
 * refills the one concerned. Either way each cell goes through SetCellItem, which asks mayUse
 * whether to enable it. The press handler leaves the chosen item with the battle manager and the
 * kind of choice with the cursor.
 */
#include "game/battle/dialogs/battle_bag.h"

#include "app/services/operate_state.h"
#include "config/item.h"
#include "config/rules/battle.h"
#include "game/battle/live/battle_manager.h"
#include "game/role/items/item_cells.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/ui/icons/icon_manager.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "gui/text/strings.h"
#include "ui/tips/tips.h"

namespace {

using kestal::gsp::item::BagTypes;

constexpr int kTableSide = 5;
/// The bit of `battleuser`; any other lets the character use the item.
constexpr int kUsedByPet = 2;
// Compared with the item's full type id, whereas the dart type below is compared with the first
// type.
constexpr int kSummonItemType = 57;
/// The `battlestyle` of a summoning item that only needs a free place.
constexpr int kSummonsAnywhere = 1;
constexpr int kDartFirstType = 4;

constexpr int kLockMarkText = 1390;
constexpr CEGUI::argb_t kTimeLockColour = 0xFFFF0000, kLockColour = 0xFFFFFF00;

bool maySummonWith(int item)
{
    const auto& row = kestal::gsp::item::GetCBattleiniNpcTableInstance().getRecorder(item);
    const CBattleManager& battle = *GetBattleManager();
    // The limit is an upper one and includes its own value: with a limit of 50, a role of level 50
    // may summon and one of level 51 may not.
    if (row.id == XMLCONFIG::kNoId || row.battleslimit < mainRoleLevel())
        return false;
    if (row.battlestyle == kSummonsAnywhere)
        return battle.CanUseYuFengZhen();
    // One such summoning bars the next, and the item must also be meant for this battle. Items
    // that summon anywhere have returned above and skip both conditions.
    return !battle.HaveAlreadyUseSummonNpcItem() && rules::isSummonItemForBattle(item, battle.GetBattleID());
}

const CEGUI::Image* remedyMarkOf(const CRoleItem& item)
{
    // Health is tested first, so an item that restores both health and mana gets the green mark.
    if (item.CanAddHp() || item.CanResumeInjury() || item.CanAddPetHp())
        return CIconManager::GetImageByName("MainControl", "GreenPlus");
    if (item.CanAddMp() || item.CanAddPetMp())
        return CIconManager::GetImageByName("MainControl", "BluePlus");
    return nullptr;
}

} // namespace

void CBattleBagDialog::OnCreate()
{
    const auto setUp = [](CGameItemTable& wrapper, gui::ItemTable& table, int type, int location) {
        table.setMousePassThroughEnabled(true);
        table.SetType(type);
        wrapper.SetItemTable(&table, kTableSide, kTableSide, false);
        // The location tells the manager which table this is; the type set above need not equal
        // it, as the first table shows.
        GetRoleItemManager()->AttachTable({0, location}, table);
    };
    setUp(m_items, *m_itemTable, BagTypes::BAG, TableType::kBattleBag);
    setUp(m_questItems, *m_questTable, TableType::kBattleQuestBag, TableType::kBattleQuestBag);
    m_defaultText->hide();
    if (m_tabs->getTabCount() > 0)
        m_tabs->setSelectedTabAtIndex(0);
}

void CBattleBagDialog::UpdateItemCellState(bool forCharacter)
{
    m_forCharacter = forCharacter;
    InitTableItem(m_items, BagTypes::BAG);
    // The contents come from the role's quest bag, although the table itself carries the type of
    // the battle's quest bag.
    InitTableItem(m_questItems, BagTypes::QUEST);
}

void CBattleBagDialog::OnItemNumChangeNotify(const ItemIDParameter& item)
{
    // Changes in other bags do not touch these tables.
    if (item.bag == BagTypes::BAG || item.bag == BagTypes::QUEST)
        InitTableItem(item.bag == BagTypes::BAG ? m_items : m_questItems, item.bag);
}

void CBattleBagDialog::InitTableItem(const CGameItemTable& table, int bag) const
{
    // The table's size is not needed here: the loop ends at the first position without a cell.
    for (int position = 0; gui::ItemCell* cell = table.GetCell(position); ++position) {
        if (CRoleItem* item = GetRoleItemManager()->FindItemByBagIDAndPos(bag, position)) {
            SetCellItem(*cell, *item);
        } else {
            cell->Clear();
            // The item that was here before may have disabled the cell.
            cell->enable();
        }
    }
}

void CBattleBagDialog::SetCellItem(gui::ItemCell& cell, CRoleItem& item) const
{
    const bool usable = mayUse(item);
    item.ShowIn(cell);
    cell.setID(item.GetKey());
    // A lock does not disable the cell. It is marked below, and the press is answered with a tip.
    cell.setEnabled(usable);
    // The mark depends on the present user, so an item that this user may not use shows none.
    cell.SetCornerImage(usable ? remedyMarkOf(item) : nullptr);
    // Red marks a lock on an item that has a timeout, yellow one without.
    if (item.isLock())
        cell.SetTextUnit(gui::fromWide(StringText(kLockMarkText)), gui::ItemCell::TopLeft,
                         item.GetData().timeout != 0 ? kTimeLockColour : kLockColour);
}

bool CBattleBagDialog::mayUse(const CRoleItem& item) const
{
    const int users = item.GetItemAttr().battleuser;
    if (!m_forCharacter)
        return users >= kUsedByPet;
    // For the character a summoning item follows its own rules, whatever `battleuser` says. For
    // others a bit besides the pet's must be set: 3 leaves 1 and is usable, 2 leaves 0 and is not.
    return item.GetItemTypeID() == kSummonItemType ? maySummonWith(item.GetBaseID()) : (users & ~kUsedByPet) != 0;
}

bool CBattleBagDialog::HandleTableClick(const gui::WindowEventArgs& press)
{
    CRoleItem* item = press.window ? itemIn(*press.window) : nullptr;
    CBattleManager& battle = *GetBattleManager();
    // Between the commands nothing would bring back the controls, which the choice of a target hides.
    if (!item || !battle.IsInBattleOperate())
        return false;
    // The press counts as handled, but cursor, selection and bag stay as they were.
    if (item->isLock())
        return ShowTip(kThatIsLockedTip), true;

    CGameOperateState& cursor = *GetGameOperateState();
    // From here the choice lives outside the dialog, in the cursor and in the battle manager's
    // selected item, so the bag can hide before a target is pressed.
    cursor.ChangeGameCursorType(eCursorBattleItem);
    cursor.SetOperateState(item->GetFirstType() == kDartFirstType ? eCursorStateDart : eCursorStateItem);
    battle.SetSelectedItem(item);
    SetVisible(false);
    // The tooltip is a window of its own and is hidden separately from the bag.
    if (CToolTipsDlg* tooltip = CToolTipsDlg::GetSingleton())
        tooltip->HideToolTipsDialog();
    return true;
}
