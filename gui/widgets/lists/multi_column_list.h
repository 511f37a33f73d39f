#pragma once

#include "gui/widgets/lists/list_item.h"
#include "gui/widgets/painter.h"
#include "gui/widgets/scrolling/scrollbar.h"

#include <optional>

namespace gui {

/// A table that scrolls by a finger, and selects only on a completed tap.
class MultiColumnList : public ActingAtTaps<CEGUI::MultiColumnList> {
public:
    /// The finger has come to another row, or to none. All three carry MouseEventArgs.
    static inline const String EventSelectRowChange{"SelectRowChange"};
    /// A pull past the start or the end was let go.
    static inline const String& EventPrePage = gui::EventPrePage;
    static inline const String& EventNextPage = gui::EventNextPage;

    MultiColumnList(const String& type, const String& name);

    // The library's crash on an empty cell. These start behind `start`, or at the first cell without one.
    CEGUI::ListboxItem* findColumnItemWithText(const String& text, unsigned column,
                                               const CEGUI::ListboxItem* start) const;
    CEGUI::ListboxItem* findRowItemWithText(const String& text, unsigned row, const CEGUI::ListboxItem* start) const;
    CEGUI::ListboxItem* findListItemWithText(const String& text, const CEGUI::ListboxItem* start) const;
    using Extended::setItemSelectState;
    /// An empty cell stands for its row or column if those are selected whole.
    void setItemSelectState(const CEGUI::MCLGridRef& cell, bool on);

    void setMouseOnForItemsInRow(unsigned row, bool on);
    bool onMouseDrag(Recognizer* pan) override;
    void draw(const Painter& painter);

protected:
    void onMouseMove(MouseEventArgs& e) override;
    void onMouseLeaves(MouseEventArgs& e) override;
    void onListContentsChanged(WindowEventArgs& e) override;

private:
    /// The first item, row by row, that `matches(item, cell)`.
    template <class Matches>
    CEGUI::ListboxItem* findItem(Matches&& matches) const;
    /// Says whether it is another row than before.
    bool hover(std::optional<unsigned> row);
    void drawCells(const ListRow& row, const Rectf& rowArea, const Rectf& listArea);

    std::optional<unsigned> m_hoveredRow;
};

} // namespace gui
