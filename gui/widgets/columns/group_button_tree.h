#pragma once

#include "base/weak.h"
#include "gui/widgets/columns/group_button_item.h"

namespace gui {

struct GroupBtnTreeEventArgs : WindowEventArgs {
    GroupBtnTreeEventArgs(Window* tree, GroupBtnItem* item) : WindowEventArgs(tree), m_item(item) {}

    /// Null once an earlier handler has removed it.
    GroupBtnItem* treeItem() const { return m_item.get(); }

private:
    base::Weak<GroupBtnItem> m_item;
};

/// The button that the event is about; null for an event of another kind.
inline GroupBtnItem* treeItemOf(const EventArgs& args)
{
    const auto* ours = dynamic_cast<const GroupBtnTreeEventArgs*>(&args);
    return ours ? ours->treeItem() : nullptr;
}

/// A column of buttons, one of them selected. Tapping a group opens it, selects its first child, and closes the group
/// that was open. The events of selections and branches come with GroupBtnTreeEventArgs.
class GroupBtnTree : public Column {
public:
    static inline const String WidgetTypeName{"CEGUI/GroupBtnTree"}, EventNamespace{"GroupBtnTree"};

    GroupBtnTree(const String& type, const String& name);

    // The top level. Null is ignored.
    void addItem(GroupBtnItem* item);
    GroupBtnItem* addItem(const String& text, unsigned id = 0, const Colour& outline = Colour(0u),
                          void* userData = nullptr);
    /// Before `position`, or first. Throws for a position that isn't at the top level.
    void insertItem(GroupBtnItem* item, const GroupBtnItem* position);
    /// Deletes it.
    void removeItem(const GroupBtnItem* item);
    void resetList();
    bool isTreeItemInList(const GroupBtnItem* item) const { return item && item->m_parent == &m_root; }

    // Parents before their children, through closed groups too. Null when there is none.
    GroupBtnItem* findFirstItemWithID(unsigned id) const { return findNextItemWithID(id, nullptr); }
    GroupBtnItem* findNextItemWithID(unsigned id, const GroupBtnItem* start) const;
    GroupBtnItem* getItemAtPoint(const Vector2f& point) const;

    GroupBtnItem* getSelectedItem() const { return own(m_selected); }
    /// Opens the group and selects its child of that index; only the selection is told.
    void SetLastOpenItem(GroupBtnItem* group, unsigned index);
    /// Tells nobody.
    void SetLastSelectItem(GroupBtnItem* item);
    /// Selects it whatever the flag says. Throws unless it is shown.
    void setItemSelectState(GroupBtnItem* item, bool = true);

    /// Buttons have no tooltips of their own, so this only empties the tree's.
    void setItemTooltipsEnabled(bool on) { m_hasItemTooltips = on; }
    /// Lets the other buttons act as the left one does.
    void SetRightButtonEnbale(bool on) { m_takesAnyButton = on; }
    void handleUpdatedItemData();
    // Scripts call these two, which do nothing.
    void clearAllSelections() {}
    void ensureItemIsVisible() {}

    bool onMouseDrag(Recognizer* pan) override;
    void onTap(MouseEventArgs& e) override;

protected:
    void configureScrollbars(bool clamp) override;
    void drawItemList(const Painter& painter, const Rectf& area) override;
    void onMouseMove(MouseEventArgs& e) override;
    void onMouseLeaves(MouseEventArgs& e) override;

private:
    using Record = base::Weak<GroupBtnItem>;

    template <class Matches>
    static GroupBtnItem* find(const GroupBtnItem& parent, bool onlyShown, Matches&& matches);
    /// Null once the button has left this tree.
    GroupBtnItem* own(const Record& item) const { return item && item->m_list == this ? item.get() : nullptr; }
    void drawChildren(const GroupBtnItem& parent, const Painter& painter, const Rectf& area, Vector2f& pen) const;

    void pressGroup(GroupBtnItem& group);
    void closeLastOpened();
    void openGroup(GroupBtnItem& group, unsigned index);
    void select(GroupBtnItem& item);
    void hover(GroupBtnItem* item);

    GroupBtnItem m_root{""};
    Record m_selected, m_lastOpened, m_hovered;
    Record m_selectedGroup; ///< closed, and standing for its selected child
    bool m_hasItemTooltips = false;
    bool m_takesAnyButton = false;
};

} // namespace gui
