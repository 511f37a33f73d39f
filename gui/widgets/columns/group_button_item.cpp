/*
 * Links nested buttons both ways, through m_parent and m_children, and draws a single one. insert
 * and detach keep the two links in step and pass the list on to the whole subtree. A parent
 * deletes its children, so a button must be detached before somebody else takes it over. Drawing
 * chooses the picture and the caption's colours from the button's state.
 */
#include "gui/widgets/columns/group_button_item.h"

#include <CEGUI/CentredRenderedString.h>

#include <cmath>

namespace gui {

GroupBtnItem::GroupBtnItem(const String& text, unsigned id, const Colour& outline, void* userData)
    : Caption(text), m_id(id), m_userData(userData), m_normal(findImage("MainControl3", "TrackNormal")),
      m_hover(findImage("MainControl3", "TrackPushed")), m_selection(findImage("MainControl3", "TrackLittleNormal")),
      m_open(findImage("MainControl3", "TrackLittlePushed"))
{
    m_outline = outline;
}

GroupBtnItem::~GroupBtnItem()
{
    // Comes first, so that the parent isn't left with a pointer to a deleted button.
    detach();
    RemoveChildrenItems();
}

void GroupBtnItem::setSelectionColours(const Colour& topLeft, const Colour& topRight, const Colour& bottomLeft,
                                       const Colour& bottomRight)
{
    change(m_selectionColours, {topLeft, topRight, bottomLeft, bottomRight});
}

void GroupBtnItem::setTextColours(const Colour& topLeft, const Colour& topRight, const Colour& bottomLeft,
                                  const Colour& bottomRight)
{
    change(m_textColours, {topLeft, topRight, bottomLeft, bottomRight});
}

void GroupBtnItem::addItem(GroupBtnItem* child)
{
    if (child)
        insert(*child, nullptr);
}

GroupBtnItem* GroupBtnItem::addItem(const String& text, unsigned id, const Colour& outline, void* userData)
{
    auto* child = new GroupBtnItem(text, id, outline, userData);
    insert(*child, nullptr);
    return child;
}

void GroupBtnItem::removeItem(GroupBtnItem* child)
{
    if (child && child->m_parent == this)
        child->detach();
}

void GroupBtnItem::RemoveChildrenItems()
{
    // The child's destructor detaches it and so shortens m_children, which is why this loop asks
    // for the last one afresh instead of iterating.
    while (!m_children.empty())
        delete m_children.back();
}

void GroupBtnItem::insert(GroupBtnItem& child, const GroupBtnItem* before)
{
    // Walks up from this button; adding itself or one of its ancestors would close a ring, on
    // which setList would recurse without end.
    for (const GroupBtnItem* outer = this; outer; outer = outer->m_parent)
        if (outer == &child)
            return;
    // Must precede the search below: a child that already lies here is erased from the same
    // vector, which would invalidate the iterator.
    child.detach();
    // A `before` that isn't among the children, null included, puts the child last.
    m_children.insert(std::ranges::find(m_children, before), &child);
    child.m_parent = this;
    child.setList(m_list);
}

void GroupBtnItem::detach()
{
    if (GroupBtnItem* parent = std::exchange(m_parent, nullptr))
        std::erase(parent->m_children, this);
    setList(nullptr);
}

void GroupBtnItem::setList(Column* list)
{
    // The old list must redraw without the button; change() below invalidates the new one, and
    // drops the parsed caption, whose font may have come from the old list.
    if (m_list)
        m_list->invalidate();
    m_isInGroup = m_parent && m_parent->m_parent; // the topmost lie in the tree's own, hidden one
    change(m_list, list);
    for (GroupBtnItem* child : m_children)
        child->setList(list);
}

void GroupBtnItem::draw(const Painter& painter, const Rectf& row, const Rectf& clip, bool isHovered) const
{
    // Selected wins over hovered, and hovered over open. A state without a picture falls through
    // to the next.
    const auto [image, colours] = [&]() -> std::pair<const CEGUI::Image*, ColourRect> {
        if (m_isSelected && m_selection)
            return {m_selection, m_selectionColours};
        if (isHovered && m_hover)
            return {m_hover, Colour(kOpaqueWhite)};
        if (m_isOpen && m_open)
            return {m_open, m_selectionColours};
        return {m_normal, m_normal ? m_textColours : Colour(kOpaqueBlack)};
    }();
    // Centres the picture across the row: 150 pixels in a row of 200 start 25 from its left.
    const Vector2f corner(row.left() + std::round((row.getWidth() - getItemSize().d_width) / 2), row.top());
    painter.stretched(image, {corner, getItemSize()}, painter.faded(kOpaqueWhite), &clip);

    CEGUI::CentredRenderedString caption(rendered());
    caption.format(m_list, row.getSize());
    const ColourRect tint = painter.faded(colours);
    // Centres the caption in height: a text 16 high in a row of 40 starts 12 below the top.
    const float top = row.top() + std::round((row.getHeight() - getPixelSize().d_height) / 2);
    caption.draw(m_list, m_list->getGeometryBuffer(), {row.left(), top}, &tint, &clip);
}

} // namespace gui
