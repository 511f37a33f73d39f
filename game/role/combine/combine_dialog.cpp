/*
 * Lists the bag's stacks that have a recipe, shows the chosen one beside its result and cost, and
 * asks the server to combine it. Stacks are remembered by key and looked up in the bag at each
 * use, so a stack that has gone is noticed rather than kept. Select fills the display and
 * UnselectItem clears it, while bag and money events lead back to these, to showCost or to
 * Reposition. Nothing is combined here: CheckCombine only decides whether the request is sent.
 */
#include "game/role/combine/combine_dialog.h"

#include "app/session/send.h"
#include "config/item.h"
#include "config/rules/text_fields.h"
#include "game/role/items/item_cells.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/social/chat/chat.h"
#include "game/ui/cells/item_view.h"
#include "gui/text/strings.h"
#include "protocol/item.h"

namespace {

constexpr int kNothingChosenTip = 144836;
constexpr int kLevelTooLowTip = 144860;
constexpr int kTooPoorTip = 144802;
constexpr int kTooFewTip = 144799;
constexpr uint32_t kAffordable = 0xFF00FF00, kUnaffordable = 0xFFFF0000;

const kestal::gsp::item::CEquipCombin& recipeOf(const CRoleItem& item)
{
    return kestal::gsp::item::GetCEquipCombinTableInstance().getRecorder(item.GetBaseID());
}

int combinationsOf(const CRoleItem& item)
{
    // The test also keeps a recipe that needs 0 from dividing by zero. With 3 needed, a stack of 7
    // gives 2 combinations.
    const int needed = recipeOf(item).equipnum;
    return needed > 0 ? item.GetNum() / needed : 0;
}

/// What can be combined comes first.
auto placeInList(const std::unique_ptr<CItemcommoncellDlg>& row)
{
    // The item is used without a null test, so rows whose stack has left the bag must be removed
    // before sorting.
    const CRoleItem& item = *bagItem(row->GetKey());
    // False sorts before true, which puts the combinable stacks on top. The key comes last and
    // settles the order of stacks of the same kind.
    return std::tuple(combinationsOf(item) == 0, recipeOf(item).listid, item.GetBaseID(), item.GetKey());
}

} // namespace

void CQuickcombinDlg::OnCreate()
{
    CRoleItemManager& items = *GetRoleItemManager();
    UnselectItem();
    kestal::notifySet<CItemDelNotify>().InsertNotify(*this);
    listen(items.EventBagItemAdded, &CQuickcombinDlg::OnAddPackItem);
    listen(items.EventPackMoneyChange, &CQuickcombinDlg::showCost);

    CRoleItemManager::Items carried;
    items.GetItemListByBag(carried);
    for (CRoleItem* item : carried)
        addRow(*item);
    Reposition();
}

bool CQuickcombinDlg::addRow(CRoleItem& item)
{
    if (recipeOf(item).id == XMLCONFIG::kNoId)
        return false;
    // The tap keeps the key and not the item, so a tap on a row whose stack has gone ends in
    // UnselectItem.
    m_rows.push_back(std::make_unique<CItemcommoncellDlg>(*m_list, item, [this, key = item.GetKey()] { Select(key); }));
    return true;
}

void CQuickcombinDlg::Reposition()
{
    // Dead rows go first because placeInList needs the item of each row that is left.
    std::erase_if(m_rows, [](const auto& row) { return !bagItem(row->GetKey()); });
    std::ranges::sort(m_rows, {}, placeInList);
    for (int place = 0; const auto& row : m_rows)
        row->MoveToRow(place++);
}

void CQuickcombinDlg::OnAddPackItem(int key)
{
    // A key that is sent again stands for a new item.
    const bool replaces = std::erase_if(m_rows, [key](const auto& row) { return row->GetKey() == key; }) > 0;
    // The new row is tried in either case. When the new item has no recipe but an old row was
    // removed, the list still has to close the gap.
    if (CRoleItem* item = bagItem(key); (item && addRow(*item)) || replaces)
        Reposition();
}

void CQuickcombinDlg::OnClearBag(int bag)
{
    if (bag != BagTypes::BAG)
        return;
    m_rows.clear();
    UnselectItem();
}

void CQuickcombinDlg::OnItemDelNotify(const ItemIDParameter& gone)
{
    if (gone.bag != BagTypes::BAG || !GetWindow())
        return;
    // The selection is cleared by the key alone, without asking the bag.
    if (gone.key == m_selectedKey)
        UnselectItem();
    Reposition();
}

void CQuickcombinDlg::OnItemNumChangeNotify(const ItemIDParameter&)
{
    if (m_selectedKey == 0 || !GetWindow())
        return;
    // Selecting the same key again refreshes the number of combinations, or clears the display if
    // the stack has gone. The order is renewed afterwards because a stack may have become
    // combinable or stopped being so.
    Select(m_selectedKey);
    Reposition();
}

void CQuickcombinDlg::Select(int key)
{
    for (const auto& row : m_rows)
        row->SetSelected(row->GetKey() == key);
    CRoleItem* source = bagItem(key);
    if (!source || recipeOf(*source).id == XMLCONFIG::kNoId)
        return UnselectItem();
    // This must be set before showCost, which finds the stack by this key.
    m_selectedKey = key;
    const auto& recipe = recipeOf(*source);
    ItemView::show(*m_sourceCell, *source);
    gui::of(*m_sourceName).SetTextColor(source->GetNameColour(), gui::fromWide(source->GetName()));
    showCost();

    // The result is a local item built from the recipe for display; the bag doesn't hold it.
    m_result = std::make_shared<CRoleItem>();
    m_result->SetItemBaseData(recipe.nextequipid, TableType::kNone);
    ItemView::show(*m_resultCell, *m_result);
    m_resultCell->SetTextUnitText(std::to_string(combinationsOf(*source)), gui::ItemCell::BottomRight);
    m_resultName->setText("");
    gui::of(*m_resultName)
        .SetTextColor(rules::colourIn(m_result->GetItemAttr().colour), gui::fromWide(m_result->GetName()));
}

void CQuickcombinDlg::showCost()
{
    // Without a chosen stack the cost stays as it is. Having exactly the cost is enough, here as
    // in CheckCombine.
    if (const CRoleItem* source = bagItem(m_selectedKey)) {
        const int cost = recipeOf(*source).yinliang;
        gui::of(*m_cost).SetTextColor(packMoney() < cost ? kUnaffordable : kAffordable, std::to_string(cost));
    }
}

void CQuickcombinDlg::UnselectItem()
{
    m_selectedKey = 0;
    m_sourceCell->Clear();
    m_resultCell->Clear();
    m_sourceName->setText("");
    m_resultName->setText("");
    m_cost->setText("0");
    m_secondCost->setText("0");
}

bool CQuickcombinDlg::CheckCombine() const
{
    // The tests run in a fixed order and the first that fails gives the only tip. The missing
    // stack must come first, since the others read its recipe.
    const CRoleItem* source = bagItem(m_selectedKey);
    if (!source)
        ChatTip(kNothingChosenTip);
    else if (mainRoleLevel() < recipeOf(*source).characterlevel)
        ChatTip(kLevelTooLowTip);
    else if (packMoney() < recipeOf(*source).yinliang)
        ChatTip(kTooPoorTip);
    else if (combinationsOf(*source) == 0)
        ChatTip(kTooFewTip);
    else
        return true;
    return false;
}

void CQuickcombinDlg::HandleCombineClicked(int button)
{
    kestal::gsp::item::CCombineItem request;
    request.field1 = 1;
    request.button = static_cast<int8_t>(button);
    request.itemkey = m_selectedKey;
    if (CheckCombine())
        Send(request);
}
