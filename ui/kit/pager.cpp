/*
 * Tracks the current page of a list; reset and both buttons go through turnTo, which sets buttons
 * and label before it calls the page handler.
 */
#include "ui/kit/pager.h"

#include <algorithm>

namespace ui {

void Pager::reset(int entryCount, int shownEntry)
{
    m_entryCount = entryCount;
    turnTo(shownEntry / m_pageSize);
}

void Pager::turnTo(int page)
{
    m_page = std::clamp(page, 0, pageCount() - 1);
    m_previous->setEnabled(m_page > 0);
    m_next->setEnabled(m_page < pageCount() - 1);
    if (m_label)
        setText(**m_label, std::to_string(m_page + 1) + "/" + std::to_string(pageCount()));
    m_showPage({});
}

int Pager::pageCount() const
{
    // Rounds up: 11 entries at 5 a page give 15 / 5 = 3 pages.
    return std::max(1, (m_entryCount + m_pageSize - 1) / m_pageSize);
}

std::optional<int> Pager::entryAt(int cell) const
{
    const int entry = m_page * m_pageSize + cell;
    return entry < m_entryCount ? std::optional(entry) : std::nullopt;
}

} // namespace ui
