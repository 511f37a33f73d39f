/*
 * Keeps the keys of the bag's books and shows them a page at a time. Filling the list sets the
 * pager, whose page change fills the cells and drops the choice; only then is the wanted book
 * chosen. Each choice, also that of none, ends in the owner's callback.
 */
#include "game/panels/pet/skills/books.h"

#include "config/item.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/ui/cells/item_view.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"

bool PetSkillBooks::isBook(int baseId)
{
    return kestal::gsp::item::GetCItemAttrTableInstance().getRecorder(baseId).itemtypeid == kBookType;
}

void PetSkillBooks::setUp(const gui::String& layout)
{
    if (gui::findWindow("PetSkill/books/page"))
        m_buttons.bindWindows(layout);
}

void PetSkillBooks::InitBookList(int bookKey)
{
    CRoleItemManager::Items books;
    GetRoleItemManager()->GetItemListByType(books, kBookType);
    m_keys.clear();
    for (const CRoleItem* book : books)
        m_keys.push_back(book->GetKey());
    const auto wanted = std::ranges::find(m_keys, bookKey);
    const bool isThere = wanted != m_keys.end();
    // This takes an index, not a page: with four cells to a page, a book at index 5 is on the
    // second page, in its second cell.
    m_pager.reset(static_cast<int>(m_keys.size()), isThere ? static_cast<int>(wanted - m_keys.begin()) : 0);
    if (isThere)
        choose(bookKey);
}

void PetSkillBooks::HandlePageBtnClick()
{
    for (int index = 0; index < kBooksPerPage; ++index) {
        gui::ItemCell& cell = *m_cells[index];
        const auto entry = m_pager.entryAt(index);
        // A key whose item has left the bag gives an empty cell, just like an entry past the end.
        if (CRoleItem* book = entry ? bagItem(m_keys[*entry]) : nullptr) {
            ItemView::show(cell, *book);
            cell.setID(book->GetKey());
            gui::of(*m_names[index]).SetTextColor(book->GetNameColour(), gui::fromWide(book->GetName()));
        } else {
            cell.Clear();
            m_names[index]->setText({});
        }
    }
    choose(0);
}

void PetSkillBooks::chooseCell(int cell)
{
    choose(static_cast<int>(m_cells[cell]->getID()));
}

void PetSkillBooks::choose(int bookKey)
{
    m_chosen = bookKey;
    // Without the test for 0, choosing none could select a cell whose id is 0.
    for (const auto& cell : m_cells)
        cell->SetSelected(bookKey != 0 && static_cast<int>(cell->getID()) == bookKey);
    m_onChoice();
}
