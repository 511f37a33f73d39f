#pragma once

#include "gui/widgets/cells/item_cell.h"
#include "ui/kit/pager.h"

/// The skill panel's list of the bag's books, of which one can be chosen; as a member.
class PetSkillBooks {
public:
    /// The books' `itemtypeid`.
    static constexpr int kBookType = 49;
    static bool isBook(int baseId);

    /// `onChoice` is also told when there is no chosen book any more.
    template <class Handler>
    PetSkillBooks(ui::WindowOwner* owner, Handler onChoice)
        : m_cells(owner, "PetSkill/skill", 0, gui::ItemCell::EventCellClick, [this](int cell) { chooseCell(cell); }),
          m_names(owner, "PetSkill/name", 0), m_onChoice(owner->callback(onChoice))
    {
    }
    void setUp(const gui::String& layout);

    /// Turns to that book and chooses it. One that the bag lacks leads to the first page, with none chosen.
    void InitBookList(int bookKey);
    /// 0 for none.
    int chosen() const { return m_chosen; }

private:
    static constexpr int kBooksPerPage = 4;

    void HandlePageBtnClick();
    void chooseCell(int cell);
    void choose(int bookKey);

    /// A cell's id is the key of its book.
    ui::Children<gui::ItemCell, kBooksPerPage> m_cells;
    ui::Children<gui::Window, kBooksPerPage> m_names;
    std::function<void()> m_onChoice;

    /// Not every layout has page buttons.
    ui::WindowOwner m_buttons;
    ui::Pager m_pager{&m_buttons,
                      kBooksPerPage,
                      {"PetSkill/books/previous", "PetSkill/books/next", "PetSkill/books/page"},
                      [this] { HandlePageBtnClick(); }};
    std::vector<int> m_keys;
    int m_chosen = 0;
};
