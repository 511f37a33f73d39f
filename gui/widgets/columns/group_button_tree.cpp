/*
 * Holds the buttons under a hidden root, and walks them depth first to search, hit-test, measure
 * and draw, entering open groups alone where only shown buttons matter. A tap goes to pressGroup
 * for a button with children and to select for the others. Selection, last opened group and
 * hovered button are weak records, read through own where the button must still belong to this
 * tree. Handlers of the events may delete buttons, so code that runs after an event must not rely
 * on them.
 */
#include "gui/widgets/columns/group_button_tree.h"

namespace gui {

GroupBtnTree::GroupBtnTree(const String& type, const String& name) : Column(type, name, "GroupBtnTree")
{
    // insert hands this list on to the buttons added below the root.
    m_root.m_list = this;
    EnableDrag(true);
}

// Tests a parent before its children and stops at the first match. Some callers count or add up
// inside `matches`, so it must run once per visited button, in the order of the rows.
template <class Matches>
GroupBtnItem* GroupBtnTree::find(const GroupBtnItem& parent, bool onlyShown, Matches&& matches)
{
    for (GroupBtnItem* item : parent.m_children) {
        if (matches(*item))
            return item;
        if (GroupBtnItem* inner = item->m_isOpen || !onlyShown ? find(*item, onlyShown, matches) : nullptr)
            return inner;
    }
    return nullptr;
}

void GroupBtnTree::addItem(GroupBtnItem* item)
{
    if (!item)
        return;
    m_root.addItem(item);
    onListContentsChanged();
}

GroupBtnItem* GroupBtnTree::addItem(const String& text, unsigned id, const Colour& outline, void* userData)
{
    // Weak, because a handler of the event below may delete the new button; the caller gets null
    // then.
    const Record item = m_root.addItem(text, id, outline, userData);
    onListContentsChanged();
    return item.get();
}

void GroupBtnTree::insertItem(GroupBtnItem* item, const GroupBtnItem* position)
{
    if (position && !isTreeItemInList(position))
        throw CEGUI::InvalidRequestException(
            "GroupBtnTree::insertItem - the specified TreeItem for parameter 'position' "
            "is not attached to this GroupBtnTree.");
    if (!item)
        return;
    // Without a position the button goes before the present first one; in an empty tree that is
    // null, which appends.
    m_root.insert(*item, position ? position : m_root.getTreeItemFromIndex(0));
    onListContentsChanged();
}

void GroupBtnTree::removeItem(const GroupBtnItem* item)
{
    if (!isTreeItemInList(item))
        return;
    // The destructor unlinks the button from the root and deletes its children too.
    delete item;
    onListContentsChanged();
}

void GroupBtnTree::resetList()
{
    if (m_root.m_children.empty())
        return;
    m_root.RemoveChildrenItems();
    onListContentsChanged();
}

GroupBtnItem* GroupBtnTree::findNextItemWithID(unsigned id, const GroupBtnItem* start) const
{
    bool counts = !start;
    return find(m_root, false, [&](const GroupBtnItem& item) {
        // exchange yields the value from before this button, so `start` itself doesn't match but
        // those after it do. With two buttons of ID 7 and the first as `start`, the second is
        // found.
        return std::exchange(counts, counts || &item == start) && item.getID() == id;
    });
}

GroupBtnItem* GroupBtnTree::getItemAtPoint(const Vector2f& point) const
{
    // The 1 is the gap that drawChildren leaves above the first row.
    float y = contentTop() + 1;
    if (!getListRenderArea().isPointInRect(point) || point.d_y < y)
        return nullptr;
    // y moves to the bottom of each row in turn. With y at 1 and rows of 32, the bottoms are 33
    // and 65, so a point at 40 hits the second.
    return find(m_root, true, [&](const GroupBtnItem& item) { return point.d_y < (y += item.rowHeight()); });
}

void GroupBtnTree::SetLastOpenItem(GroupBtnItem* group, unsigned index)
{
    if (own(group))
        openGroup(*group, index);
}

void GroupBtnTree::SetLastSelectItem(GroupBtnItem* item)
{
    if (!own(item))
        return;
    // The old button is switched off before the new one is switched on, so selecting the same one
    // again leaves it selected.
    if (GroupBtnItem* before = own(std::exchange(m_selected, item)))
        before->setSelected(false);
    item->setSelected(true);
}

void GroupBtnTree::setItemSelectState(GroupBtnItem* item, bool)
{
    // A null item matches nothing and throws as well.
    if (!find(m_root, true, [&](const GroupBtnItem& shown) { return &shown == item; }))
        throw CEGUI::InvalidRequestException(
            "GroupBtnTree::setItemSelectState - the specified TreeItem is not attached "
            "to this GroupBtnTree or not visible.");
    const GroupBtnItem* before = getSelectedItem();
    if (before == item)
        return;
    // The old parent may be highlighted in place of its child. For a button at the top level this
    // is the root, which isn't drawn.
    if (before && before->m_parent != item->m_parent)
        before->m_parent->setSelected(false);
    SetLastSelectItem(item);
    tell(EventSelectionChanged, GroupBtnTreeEventArgs(this, item));
}

void GroupBtnTree::closeLastOpened()
{
    // The record is emptied even if the group has been deleted or has left the tree.
    if (GroupBtnItem* group = own(std::exchange(m_lastOpened, {})); group && group->m_isOpen)
        group->toggleIsOpen();
}

void GroupBtnTree::openGroup(GroupBtnItem& group, unsigned index)
{
    closeLastOpened();
    // Follows the closing, so that a group which was itself the last opened ends up open.
    group.change(group.m_isOpen, true);
    m_lastOpened = &group;
    // A group that stands for its selected child keeps that selection instead of moving it to
    // `index`.
    if (GroupBtnItem* child = group.getTreeItemFromIndex(index); child && &group != own(m_selectedGroup))
        select(*child);
}

void GroupBtnTree::select(GroupBtnItem& item)
{
    if (&item == getSelectedItem())
        return;
    // The group that stood for the former selection gives up its highlight.
    if (GroupBtnItem* group = own(std::exchange(m_selectedGroup, {})))
        group->setSelected(false);
    SetLastSelectItem(&item);
    tell(EventSelectionChanged, GroupBtnTreeEventArgs(this, &item));
}

void GroupBtnTree::pressGroup(GroupBtnItem& group)
{
    // Made first: a handler of the selection may remove the group.
    GroupBtnTreeEventArgs args(this, &group);
    if (group.m_isOpen) {
        group.toggleIsOpen();
        // Closing hides the selected child, so the group takes over the highlight until select
        // clears it.
        if (getSelectedItem() && getSelectedItem()->m_parent == &group) {
            group.setSelected(true);
            m_selectedGroup = &group;
        }
        m_lastOpened = {};
        tell(EventBranchClosed, std::move(args));
    } else {
        // May tell the selection of the first child, which handlers then get before the opening of
        // the branch.
        openGroup(group, 0);
        tell(EventBranchOpened, std::move(args));
    }
    // Opening or closing changes the total height, so the position is clamped to the new range.
    configureScrollbars(true);
}

void GroupBtnTree::handleUpdatedItemData()
{
    configureScrollbars(true);
    invalidate();
}

void GroupBtnTree::configureScrollbars(bool clamp)
{
    const Sizef area = getListRenderArea().getSize();
    Scrollbar* bar = getVertScrollbar();
    if (!bar || area.d_width < 1 || area.d_height < 1)
        return;
    float total = 0;
    // The comma makes the test false, so the search visits all shown rows and adds up their
    // heights.
    find(m_root, true, [&](const GroupBtnItem& item) { return total += item.rowHeight(), false; });
    // Read before the sizes change and set again after them, when `clamp` can be applied to the
    // new range.
    const float position = bar->getScrollPosition();
    bar->setDocumentSize(total);
    bar->setPageSize(area.d_height);
    // An area of 320 with a first row of 32 gives a step of 10. rowHeight adds 2 to the picture's
    // height, so the divisor isn't 0 even without a picture.
    bar->setStepSize(
        std::max(1.f, area.d_height / (m_root.m_children.empty() ? 10 : m_root.m_children[0]->rowHeight())));
    bar->setScrollPosition(position, clamp);
}

void GroupBtnTree::drawItemList(const Painter& painter, const Rectf& area)
{
    Vector2f pen(area.left(), contentTop());
    drawChildren(m_root, painter, area, pen);
}

// The pen is shared by the recursion: its y runs on past nested rows, while its x is put back
// after each open group.
void GroupBtnTree::drawChildren(const GroupBtnItem& parent, const Painter& painter, const Rectf& area,
                                Vector2f& pen) const
{
    constexpr float kIndent = 2;
    pen.d_y += !parent.m_children.empty();
    for (const GroupBtnItem* item : parent.m_children) {
        const Rectf row(pen, Sizef(area.getWidth(), item->rowHeight()));
        // Rows outside the area aren't drawn, but the pen still moves past them.
        if (const Rectf clip = row.getIntersection(area); clip.getHeight() > 0)
            item->draw(painter, row, clip, item == m_hovered.get());
        pen.d_y = row.bottom();
        if (item->m_isOpen) {
            pen.d_x += kIndent;
            drawChildren(*item, painter, area, pen);
            pen.d_x -= kIndent;
        }
    }
}

bool GroupBtnTree::onMouseDrag(Recognizer* pan)
{
    return !getVertScrollbar() || getVertScrollbar()->onMouseDrag(pan);
}

void GroupBtnTree::onTap(MouseEventArgs& e)
{
    if (e.button != CEGUI::LeftButton && !m_takesAnyButton)
        return;
    GroupBtnItem* item = getItemAtPoint(pointOf(e));
    if (!item)
        return;
    OnPlayClickSound();
    if (item->getItemCount() > 0)
        return pressGroup(*item);
    // A childless button at the top level shuts the open group; one inside a group leaves it open.
    if (item != getSelectedItem() && isTreeItemInList(item))
        closeLastOpened();
    select(*item);
}

void GroupBtnTree::hover(GroupBtnItem* item)
{
    // Mouse moves within the same button end here and cause no redrawing.
    if (std::exchange(m_hovered, item).get() == item)
        return;
    invalidate();
    if (m_hasItemTooltips)
        setTooltipText("");
}

void GroupBtnTree::onMouseMove(MouseEventArgs& e)
{
    hover(getItemAtPoint(pointOf(e)));
    Column::onMouseMove(e);
}

void GroupBtnTree::onMouseLeaves(MouseEventArgs& e)
{
    Column::onMouseLeaves(e);
    hover(nullptr);
}

} // namespace gui
