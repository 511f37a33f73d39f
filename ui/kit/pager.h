#pragma once

#include "ui/framework/child.h"

#include <optional>

namespace ui {

/// Leafs through a list that is shown a page at a time, and keeps its two buttons and its "2/5" right:
///
///     ui::Pager m_pager{this, kCellCount, {"Shop/Up", "Shop/Down", "Shop/Page"}, &CShop::ShowPage};
///
///     m_pager.reset(std::ssize(m_goods));            // calls ShowPage, as every turn does
///     if (const auto entry = m_pager.entryAt(cell))  // in ShowPage, and when a cell is tapped
class Pager {
public:
    struct Windows {
        const char* previous;
        const char* next;
        const char* label = nullptr;
    };

    template <class Handler>
    Pager(WindowOwner* owner, int pageSize, Windows windows, Handler showPage)
        : m_pageSize(pageSize), m_showPage(owner->reaction(showPage)),
          m_previous(owner, windows.previous, [this] { turnTo(m_page - 1); }),
          m_next(owner, windows.next, [this] { turnTo(m_page + 1); })
    {
        if (windows.label)
            m_label.emplace(owner, windows.label);
    }

    /// Another list, opened at the page of that entry.
    void reset(int entryCount, int shownEntry = 0);
    /// The list has grown or shrunk: the page stays if it is still there.
    void resize(int entryCount) { reset(entryCount, m_page * m_pageSize); }
    /// Pages count from 0. Stops at the first and the last.
    void turnTo(int page);

    int page() const { return m_page; }
    /// At least 1.
    int pageCount() const;
    /// The entry that a cell of this page shows; none for a cell past the end of the list.
    std::optional<int> entryAt(int cell) const;

private:
    int m_pageSize;
    int m_entryCount = 0;
    int m_page = 0;
    WindowOwner::Reaction m_showPage;
    Button m_previous;
    Button m_next;
    std::optional<Child<>> m_label;
};

} // namespace ui
