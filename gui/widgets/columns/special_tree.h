#pragma once

#include "gui/richtext/links.h"
#include "gui/widgets/columns/column.h"

#include <memory>
#include <vector>

namespace gui {

/// A caption and, while it is open, one row of rich text below it.
class SpecialTreeItem : public base::Life, public Caption {
public:
    SpecialTreeItem(const String& text, unsigned id, int64_t time, const CEGUI::Font* font = nullptr,
                    void* userData = nullptr);

    unsigned getID() const { return m_id; }
    void* getUserData() const { return m_userData; }
    /// Its tree isn't sorted anew.
    void setTime(int64_t time) { m_time = time; }
    void setTextColours(const Colour& topLeft, const Colour& topRight, const Colour& bottomLeft,
                        const Colour& bottomRight);
    void setIcon(const CEGUI::Image* icon) { change(m_icon, icon); }
    bool getIsOpen() const { return m_isOpen; }
    /// The tree only asks for it, by EventOpenInfo and EventCloseInfo.
    void setInfoOpen(bool open) { change(m_isInfoOpen, open); }

    /// Replaces the row. Of the mark-up it knows texts, pictures and go-to links.
    void ParseChildrenCompentText(const String& markup);
    void addChildCompent(ComponentPtr piece);
    /// Null beyond the last.
    RichEditboxComponent* getCompentFromIndex(size_t index) const
    {
        return index < m_pieces.size() ? m_pieces[index].get() : nullptr;
    }

private:
    friend class SpecialTree;

    float captionHeight() const { return getPixelSize().d_height + 2; }
    void drawCaption(const Painter& painter, Vector2f pen, const Rectf& clip) const;

    unsigned m_id;
    int64_t m_time;
    void* m_userData;
    ColourRect m_colours{Colour(kOpaqueWhite)};
    const CEGUI::Image* m_icon = nullptr;
    std::vector<ComponentPtr> m_pieces;
    bool m_isOpen = true;
    bool m_isInfoOpen = false;
};

struct SpecialTreeEventArgs : WindowEventArgs {
    SpecialTreeEventArgs(Window* tree, SpecialTreeItem* item) : WindowEventArgs(tree), treeItem(item) {}

    SpecialTreeItem* treeItem;
};

/// The entry whose button was pressed; null for an event of another kind.
inline SpecialTreeItem* specialTreeItemOf(const EventArgs& args)
{
    const auto* ours = dynamic_cast<const SpecialTreeEventArgs*>(&args);
    return ours ? ours->treeItem : nullptr;
}

/// Entries, the newest first, each with a button that folds it and one that asks for more about it. It doesn't scroll.
/// The events of both buttons come with SpecialTreeEventArgs.
class SpecialTree : public Column {
public:
    static inline const String WidgetTypeName{"CEGUI/SpecialTree"}, EventNamespace{"SpecialTree"};
    static inline const String EventOpenInfo{"OpenInfo"}, EventCloseInfo{"CloseInfo"},
        EventVertScrollbarModeChanged{"VertScrollModeChanged"}, EventHorzScrollbarModeChanged{"HorzScrollModeChanged"};

    SpecialTree(const String& type, const String& name);

    /// Refuses an entry without pieces.
    void addItem(std::shared_ptr<SpecialTreeItem> item);
    /// Null when `markup` gives no piece.
    SpecialTreeItem* addItem(const String& text, unsigned id, int64_t time, const String& markup);
    void removeItem(const SpecialTreeItem* item);
    void resetList();
    /// Null when there is none.
    SpecialTreeItem* findItemWithIDFromList(unsigned id) const;
    /// By its id.
    bool isTreeItemInList(const SpecialTreeItem* item) const { return item && findItemWithIDFromList(item->getID()); }
    void setSortingEnabled(bool on);
    void reSort();
    void handleUpdatedItemData() { invalidate(); }

    // Only kept and told.
    void setShowVertScrollbar(bool on);
    void setShowHorzScrollbar(bool on);
    bool isVertScrollbarAlwaysShown() const { return m_wantsVerticalBar; }
    bool isHorzScrollbarAlwaysShown() const { return m_wantsHorizontalBar; }

    /// Of the open entries; null when there is none.
    RichEditboxGoToComponent* getFirstGoToCompent() const;
    /// Where the first entry has its first go-to link, for the guide to point at.
    Rectf getFirstGoToCompentPos() const;

    void onTap(MouseEventArgs& e) override;
    ~SpecialTree() override;

protected:
    void configureScrollbars(bool) override {}
    void drawItemList(const Painter& painter, const Rectf& area) override;
    void onMouseMove(MouseEventArgs& e) override;
    void onMouseLeaves(MouseEventArgs& e) override;

private:
    /// Either the caption of an entry, or a piece.
    struct Hit {
        std::shared_ptr<SpecialTreeItem> item;
        float top = 0;
        ComponentPtr piece;
    };

    Hit hitAt(const Vector2f& point) const;
    void hover(ComponentPtr piece);

    /// Shared only so that an entry outlives a handler that removes it.
    std::vector<std::shared_ptr<SpecialTreeItem>> m_items;
    ComponentPtr m_hovered;
    bool m_sorts = true;
    bool m_wantsVerticalBar = false;
    bool m_wantsHorizontalBar = false;
};

} // namespace gui
