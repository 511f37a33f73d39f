/*
 * Builds the bag's pages and translates between positions, cells and tabs. fitPages is the centre:
 * it reads the capacity, adds missing pages through addTable, keeps the quest tab last and locks
 * the cells beyond the capacity. It runs at creation and again from ExpendPackCapacity when the
 * bag grows. The lookups rely on m_pages standing in tab order, with position = page *
 * kCellsPerPage + index in the page.
 */
#include "app/session/send.h"
#include "game/role/bag/bag_dialog.h"
#include "game/role/items/item_manager.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"
#include "protocol/game.h"
#include "ui/tips/tips.h"

using gui::ItemCell;

namespace {

constexpr int kPageSide = 5;
constexpr int kFewestPages = 2;
constexpr int kExpansionEffect = 10193;
constexpr int kExpansionStep = 5;

/// The strings that name the tabs, by the number of pages from two on.
struct TabTitles {
    int pages[4]; ///< after the first
    int quest;
    // When the bag has grown to that many.
    int grownPage;
    int grownQuest;
};
// One row for each number of pages from two to five, so the row index is pages - kFewestPages.
constexpr TabTitles kTabTitles[] = {{{1944}, 1945, 0, 0},
                                    {{1946, 1947}, 1948, 1953, 1954},
                                    {{1949, 1950, 1951}, 1952, 1955, 1956},
                                    {{1949, 1950, 1951, 3496}, 1952, 3496, 1956}};

void setTitle(const CGameItemTable& page, int text)
{
    page.GetTable()->setText(gui::fromWide(StringText(text)));
}

ItemCell* cellOfKind(std::span<ItemCell* const> cells, int baseId)
{
    for (ItemCell* cell : cells)
        if (itemIn(*cell) && itemIn(*cell)->GetBaseID() == baseId)
            return cell;
    return nullptr;
}

} // namespace

// Without a table a new one is made and added as the last tab; the first page brings its own from
// the layout. The position in first tells the item manager which place the table's first cell
// stands for.
void CMainPackDlg::addTable(CGameItemTable& wrapper, stObjLocation first, gui::ItemTable* table)
{
    if (!table) {
        table = &dynamic_cast<gui::ItemTable&>(ui::createWindow({"TaharezLook/ItemTable"}));
        m_tabs->addTab(table);
        table->setProperty("UnifiedAreaRect", "{{0,9},{0,10},{0,396},{0,399}}");
    }
    table->SetType(first.tableType);
    wrapper.SetItemTable(table, kPageSide, kPageSide, true);
    subscribe(*table, gui::ItemTable::EventTableClick, &CMainPackDlg::HandleTableClick);
    subscribe(*table, gui::ItemTable::EventTableDoubleClick, &CMainPackDlg::HandleTableDoubleClick);
    for (ItemCell* cell : table->cells()) {
        allowDragging(*cell);
        gui::of(cell).subscriberEventDrag(Reaction(callback(reaction(&CMainPackDlg::HandleSwipe))));
    }
    GetRoleItemManager()->AttachTable(first, *table);
}

// The page after the last full one is shown too, with its cells locked.
void CMainPackDlg::fitPages()
{
    CRoleItemManager& items = *GetRoleItemManager();
    m_capacity = std::clamp(items.GetBagCapacity(), 0, kMostPages * kCellsPerPage);
    // With 25 cells a page, a capacity of 50 gives 50 / 25 + 1 = 3 pages, the third wholly locked.
    // A capacity of 125 would give 6 and is held to 5. Pages are only added: a smaller capacity
    // locks cells but removes no tab.
    const int pages = std::clamp(m_capacity / kCellsPerPage + 1, kFewestPages, kMostPages);
    // The quest page gets its table on the first run, so having one means that the bag was built
    // before.
    const bool grows = m_questPage.GetTable() != nullptr;

    if (pages > std::ssize(m_pages)) {
        if (grows)
            m_tabs->removeTab(m_questPage.GetTable()->getName());
        const TabTitles& titles = kTabTitles[pages - kFewestPages];
        for (int page = static_cast<int>(m_pages.size()); page < pages; ++page) {
            CGameItemTable& added = m_pages.emplace_back();
            addTable(added, {page * kCellsPerPage, BagTypes::BAG}, page == 0 ? &*m_firstTable : nullptr);
            // Each added page takes the title of the size at which it appears. Growing from two
            // pages to four names the third from row 1 (1953) and the fourth from row 2 (1955).
            if (page > 0)
                setTitle(added, grows ? kTabTitles[page + 1 - kFewestPages].grownPage : titles.pages[page - 1]);
        }
        if (grows)
            m_tabs->addTab(m_questPage.GetTable());
        else
            addTable(m_questPage, {0, BagTypes::QUEST});
        setTitle(m_questPage, grows ? titles.grownQuest : titles.quest);
        // The new tables are empty until the item manager fills them.
        items.InitBagItem(BagTypes::BAG);
        items.InitBagItem(BagTypes::QUEST);
    }
    // Runs even when no page was added, as a larger capacity may just unlock cells on a page that
    // exists.
    for (ItemCell* cell : cellsBefore(kMostPages * kCellsPerPage))
        cell->SetLockState(GetCellLoc(*cell).position >= m_capacity);
}

void CMainPackDlg::ExpendPackCapacity()
{
    const int before = m_capacity;
    fitPages();
    // No celebration if the bag didn't grow, or if it still fits on the first page.
    if (m_capacity <= std::max(before, kCellsPerPage))
        return;
    m_tabs->setSelectedTabAtIndex((m_capacity - 1) / kCellsPerPage);
    // The middle of the five new cells: growing from 25 to 30 opens positions 25 to 29, and 30 - 1
    // - 2 = 27.
    if (ItemCell* cell = GetItemCellByPos(m_capacity - 1 - kExpansionStep / 2, BagTypes::BAG))
        ui::playEffect(*cell, kExpansionEffect);
}

std::vector<ItemCell*> CMainPackDlg::cellsBefore(int end) const
{
    std::vector<ItemCell*> cells;
    for (int position = 0; position < end; ++position)
        if (ItemCell* cell = GetItemCellByPos(position, BagTypes::BAG))
            cells.push_back(cell);
    return cells;
}

const CGameItemTable* CMainPackDlg::GetItemTableByPos(int position, int bag) const
{
    if (bag == BagTypes::QUEST)
        return &m_questPage;
    // The sign is tested first because -1 / kCellsPerPage rounds to 0 and would pass for the first
    // page. The pointer leads into m_pages, so it must not be kept across fitPages, which may move
    // the elements.
    return position >= 0 && position / kCellsPerPage < std::ssize(m_pages) ? &m_pages[position / kCellsPerPage]
                                                                           : nullptr;
}

ItemCell* CMainPackDlg::GetItemCellByPos(int position, int bag) const
{
    const CGameItemTable* table = GetItemTableByPos(position, bag);
    return table ? table->GetCell(bag == BagTypes::QUEST ? position : position % kCellsPerPage) : nullptr;
}

stObjLocation CMainPackDlg::GetCellLoc(const gui::Window& cell) const
{
    for (int slot = 0; slot < m_equipment.cells().size(); ++slot)
        if (m_equipment.GetCell(slot) == &cell)
            return {slot, BagTypes::EQUIP};
    const auto* inTable = dynamic_cast<const ItemCell*>(&cell);
    // An index repeats on every page, so a page counts as the right one only if its cell at that
    // index is this very cell. With 25 cells a page, index 3 on the third page gives 2 * 25 + 3 =
    // 53.
    for (int page = 0; inTable && page < std::ssize(m_pages); ++page)
        if (m_pages[page].GetCell(inTable->GetIndex()) == inTable)
            return {page * kCellsPerPage + inTable->GetIndex(), BagTypes::BAG};
    if (inTable && m_questPage.GetCell(inTable->GetIndex()) == inTable)
        return {inTable->GetIndex(), BagTypes::QUEST};
    return {};
}

int CMainPackDlg::GetFirstEmptyCell() const
{
    const std::vector<ItemCell*> cells = usableCells();
    const auto empty = std::ranges::find_if(cells, [](const ItemCell* cell) { return !itemIn(*cell); });
    // The position is asked of the cell, because cellsBefore skips missing cells and the place in
    // the vector may then be lower.
    return empty == cells.end() ? -1 : GetCellLoc(**empty).position;
}

bool CMainPackDlg::IsPageFull(int page) const
{
    // A page that doesn't exist counts as full, and so does one whose free cells are all locked.
    return page < 1 || page > std::ssize(m_pages) ||
           std::ranges::all_of(m_pages[page - 1].GetTable()->cells(),
                               [](const ItemCell* cell) { return cell->IsLock() || itemIn(*cell); });
}

void CMainPackDlg::SetQuestTabSelected()
{
    m_tabs->setSelectedTabAtIndex(m_pages.size());
}

void CMainPackDlg::SetItemPageSelected(int baseId)
{
    if (baseId == 0)
        return;
    ItemCell* inQuestBag = cellOfKind(m_questPage.GetTable()->cells(), baseId);
    // The old highlight goes even if the new item isn't in the quest bag. It goes before the new
    // one is set, so that choosing the same cell twice leaves it selected.
    if (auto* before = static_cast<ItemCell*>(std::exchange(m_selectedQuestCell, inQuestBag).get()))
        before->SetSelected(false);
    if (inQuestBag) {
        inQuestBag->SetSelected(true);
        SetQuestTabSelected();
    } else if (const ItemCell* cell = cellOfKind(usableCells(), baseId)) {
        m_tabs->setSelectedTabAtIndex(GetCellLoc(*cell).position / kCellsPerPage);
    }
}

void CMainPackDlg::SwitchTab(bool forward)
{
    // Stops at either end instead of wrapping round; the upper limit is the quest tab.
    m_tabs->setSelectedTabAtIndex(std::clamp(selectedTab() + (forward ? 1 : -1), 0, static_cast<int>(m_pages.size())));
    ui::removeEffect(m_hand.get());
    // Only the first switch reports the tip as finished; m_swiped also keeps SetVisible from
    // bringing the hand back.
    if (!std::exchange(m_swiped, true))
        Send(kestal::gsp::game::CTipFinish(kSwipeTip));
}
