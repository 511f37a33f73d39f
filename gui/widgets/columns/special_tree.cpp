/*
 * Shows entries as captions, each with a button to fold it and one for information, and below an
 * open one a single row of rich text pieces. Drawing and hitAt walk the list with the same heights
 * and skip entries without pieces, so a change to the layout must be made in both. Taps and mouse
 * moves ask hitAt what lies under the point. A listed entry points back to its tree through
 * m_list, which is set when it is added and cleared when it leaves or the tree dies.
 */
#include "gui/widgets/columns/special_tree.h"

#include "gui/richtext/markup_reader.h"

namespace gui {
namespace {

// Fixed, whatever the pieces measure. Drawing, hitAt and getFirstGoToCompentPos all count on it.
constexpr float kPieceRowHeight = 20;
constexpr float kTextIndent = 18;
/// Pieces are hit, and pointed at, a little to the left of where they are drawn.
constexpr float kPieceIndent = 16;

Rectf foldButton(const Rectf& area, float top)
{
    return {area.left(), top, area.left() + 14, top + 14};
}

Rectf infoButton(const Rectf& area, float top)
{
    return {area.right() - 19, top, area.right(), top + 14};
}

// All four edges count as inside.
bool touches(const Rectf& button, const Vector2f& point)
{
    return point.d_x >= button.left() && point.d_x <= button.right() && point.d_y >= button.top() &&
           point.d_y <= button.bottom();
}

} // namespace

SpecialTreeItem::SpecialTreeItem(const String& text, unsigned id, int64_t time, const CEGUI::Font* font, void* userData)
    : Caption(text), m_id(id), m_time(time), m_userData(userData)
{
    setFont(font);
}

void SpecialTreeItem::setTextColours(const Colour& topLeft, const Colour& topRight, const Colour& bottomLeft,
                                     const Colour& bottomRight)
{
    change(m_colours, {topLeft, topRight, bottomLeft, bottomRight});
}

void SpecialTreeItem::ParseChildrenCompentText(const String& markup)
{
    // The pieces are read with the font that the entry has at this moment.
    change(m_pieces, readMarkupRow(markup, getFont()));
}

void SpecialTreeItem::addChildCompent(ComponentPtr piece)
{
    // A null piece is ignored. An entry needs its first piece before it is added, since the tree
    // refuses one without any.
    if (piece)
        m_pieces.push_back(std::move(piece));
    if (m_list)
        m_list->invalidate();
}

// Needs an entry that is in a tree, as m_list is used unchecked. The icon is a square as high as
// the caption and pushes the text to the right by that much.
void SpecialTreeItem::drawCaption(const Painter& painter, Vector2f pen, const Rectf& clip) const
{
    if (m_icon) {
        painter.stretched(m_icon, {pen, Sizef(captionHeight(), captionHeight())}, painter.faded(kOpaqueWhite), &clip);
        pen.d_x += captionHeight();
    }
    drawLines(rendered(), m_list, m_list->getGeometryBuffer(), pen, painter.faded(m_colours), &clip);
}

SpecialTree::SpecialTree(const String& type, const String& name) : Column(type, name, "SpecialTree")
{
    EnableDrag(true);
}

SpecialTree::~SpecialTree()
{
    // Entries may outlive the tree in other hands and must not point to it then.
    for (const auto& item : m_items)
        item->m_list = nullptr;
}

void SpecialTree::addItem(std::shared_ptr<SpecialTreeItem> item)
{
    // A set m_list means that the entry is already in a tree, so it can't be listed twice or
    // shared by two trees.
    if (!item || item->m_pieces.empty() || item->m_list)
        return;
    item->m_list = this;
    // The times fall along the list, and an equal one goes behind: with 30, 20 and 10, a new 20
    // lands between the old 20 and the 10. Without sorting it goes to the end.
    const auto place = m_sorts
                           ? std::ranges::upper_bound(m_items, item->m_time, std::greater(), &SpecialTreeItem::m_time)
                           : m_items.end();
    m_items.insert(place, std::move(item));
    onListContentsChanged();
}

SpecialTreeItem* SpecialTree::addItem(const String& text, unsigned id, int64_t time, const String& markup)
{
    const auto item = std::make_shared<SpecialTreeItem>(text, id, time);
    item->ParseChildrenCompentText(markup);
    addItem(item);
    // m_list is still null if the entry was refused, and then it dies with this pointer. Otherwise
    // the tree owns it and the caller only borrows it.
    return item->m_list ? item.get() : nullptr;
}

void SpecialTree::removeItem(const SpecialTreeItem* item)
{
    const auto place = std::ranges::find(m_items, item, &std::shared_ptr<SpecialTreeItem>::get);
    if (place == m_items.end())
        return;
    (*place)->m_list = nullptr;
    m_items.erase(place);
    // The hovered piece may belong to the entry that has gone, and m_hovered would keep it alive.
    hover(nullptr);
    onListContentsChanged();
}

void SpecialTree::resetList()
{
    if (m_items.empty())
        return;
    // The list is empty before the entries are let go, and the old one lives until the loop ends.
    for (const auto& item : std::exchange(m_items, {}))
        item->m_list = nullptr;
    hover(nullptr);
    onListContentsChanged();
}

SpecialTreeItem* SpecialTree::findItemWithIDFromList(unsigned id) const
{
    const auto found = std::ranges::find(m_items, id, &SpecialTreeItem::m_id);
    return found == m_items.end() ? nullptr : found->get();
}

void SpecialTree::setSortingEnabled(bool on)
{
    // Sorting is done only on a change from off to on. Turning it off leaves the order as it is.
    if (!std::exchange(m_sorts, on) && on)
        reSort();
}

void SpecialTree::reSort()
{
    // Entries of the same time keep their order. setTime doesn't lead here by itself, so call this
    // after it.
    std::ranges::stable_sort(m_items, std::greater(), &SpecialTreeItem::m_time);
    invalidate();
}

void SpecialTree::setShowVertScrollbar(bool on)
{
    if (std::exchange(m_wantsVerticalBar, on) != on)
        tell(EventVertScrollbarModeChanged, WindowEventArgs(this));
}

void SpecialTree::setShowHorzScrollbar(bool on)
{
    if (std::exchange(m_wantsHorizontalBar, on) != on)
        tell(EventHorzScrollbarModeChanged, WindowEventArgs(this));
}

RichEditboxGoToComponent* SpecialTree::getFirstGoToCompent() const
{
    for (const auto& item : m_items)
        for (const ComponentPtr& piece : item->m_pieces)
            if (item->m_isOpen && piece->GetType() == ComponentKind::GoTo)
                return static_cast<RichEditboxGoToComponent*>(piece.get());
    return nullptr;
}

Rectf SpecialTree::getFirstGoToCompentPos() const
{
    // Looks at the first entry alone, and gives an empty rectangle if that is missing or closed.
    if (m_items.empty() || !m_items[0]->m_isOpen)
        return {0, 0, 0, 0};
    float left = getListRenderArea().left() + kPieceIndent;
    // Adds up widths until the link. With the area at 0, a text of 50 and then a link of 30, the
    // link spans 66 to 96.
    for (const ComponentPtr& piece : m_items[0]->m_pieces) {
        const float right = left + piece->getPixelSize().d_width;
        if (piece->GetType() == ComponentKind::GoTo)
            return {left, kPieceRowHeight, right, 2 * kPieceRowHeight};
        left = right;
    }
    return {left, kPieceRowHeight, 0, 2 * kPieceRowHeight};
}

void SpecialTree::drawItemList(const Painter& painter, const Rectf& area)
{
    float top = area.top() + 1;
    for (const auto& item : m_items) {
        if (item->m_pieces.empty())
            continue;
        // The caption and its buttons are cut to the caption's own strip, the pieces below to the
        // whole area.
        const Rectf clip = Rectf(area.left(), top, area.right(), top + item->captionHeight()).getIntersection(area);
        item->drawCaption(painter, {area.left() + kTextIndent, top}, clip);
        painter.section(item->m_isOpen ? "CloseTreeButton" : "OpenTreeButton", foldButton(area, top), &clip);
        painter.section(item->m_isInfoOpen ? "CloseInfoButton" : "OpenInfoButton", infoButton(area, top), &clip);
        top += item->captionHeight();
        if (!item->m_isOpen)
            continue;
        Vector2f pen(area.left() + kTextIndent, top);
        for (const ComponentPtr& piece : item->m_pieces) {
            piece->draw(getGeometryBuffer(), pen, painter.faded(kOpaqueWhite), &area);
            pen.d_x += piece->getPixelSize().d_width;
        }
        top += kPieceRowHeight;
    }
}

SpecialTree::Hit SpecialTree::hitAt(const Vector2f& point) const
{
    const Rectf area = getListRenderArea();
    if (!area.isPointInRect(point))
        return {};
    float y = area.top();
    for (const auto& item : m_items) {
        if (item->m_pieces.empty())
            continue;
        const float top = y;
        // The 1 is the gap with which drawing starts, so that the buttons are tested where they
        // are drawn. With captions of 20 and an open first entry, heights below 20 hit its
        // caption, those below 40 its row, and from 40 on the next entry.
        if (point.d_y < (y += item->captionHeight()))
            return {item, top + 1};
        // For a closed entry the row's height isn't added, because the second test is skipped.
        if (!item->m_isOpen || point.d_y >= (y += kPieceRowHeight))
            continue;
        const float along = point.d_x - area.left() - kPieceIndent;
        float end = 0;
        // The end grows piece by piece: with widths of 50 and 30, a point 60 along is past the
        // first and within the second, which ends at 80.
        for (const ComponentPtr& piece : item->m_pieces)
            if (along > 0 && along < (end += piece->getPixelSize().d_width))
                return {.piece = piece};
        // The point is in this row but on no piece, so no later entry can hold it.
        break;
    }
    return {};
}

void SpecialTree::onTap(MouseEventArgs& e)
{
    const Vector2f point = pointOf(e);
    const Rectf area = getListRenderArea();
    // The copies hold the entry and the piece until the end, even if a handler below takes them
    // out of the tree. Buttons other than the left hit nothing and get only as far as the guide's
    // check.
    const auto [item, top, piece] = e.button == CEGUI::LeftButton ? hitAt(point) : Hit();
    if (piece) {
        // A tap comes as one event, so the piece is given both halves of a click.
        piece->onMouseButtonDown(e);
        piece->onMouseButtonUp(e);
        ++e.handled;
    } else if (item && touches(foldButton(area, top), point)) {
        // Turned before the event, so a handler sees the new state. The information button leaves
        // its state to the handler.
        item->m_isOpen = !item->m_isOpen;
        tell(item->m_isOpen ? EventBranchOpened : EventBranchClosed, SpecialTreeEventArgs(this, item.get()));
        ++e.handled;
    } else if (item && touches(infoButton(area, top), point)) {
        tell(item->m_isInfoOpen ? EventCloseInfo : EventOpenInfo, SpecialTreeEventArgs(this, item.get()));
        ++e.handled;
    }
    CheckGuideEnd(e.button);
}

void SpecialTree::hover(ComponentPtr piece)
{
    // Only links and pictures react to the pointer; another piece counts as none.
    if (piece && piece->GetType() != ComponentKind::GoTo && piece->GetType() != ComponentKind::Image)
        piece = nullptr;
    // Kept because m_hovered is overwritten next. It also keeps the old piece alive until it has
    // been told of the leave, which comes before the new one's enter.
    const ComponentPtr before = m_hovered;
    if (!setAndRedraw(*this, m_hovered, piece))
        return;
    if (before)
        before->onMouseLeave();
    if (piece)
        piece->onMouseEnter();
}

void SpecialTree::onMouseMove(MouseEventArgs& e)
{
    Column::onMouseMove(e);
    hover(hitAt(pointOf(e)).piece);
}

void SpecialTree::onMouseLeaves(MouseEventArgs& e)
{
    Column::onMouseLeaves(e);
    hover(nullptr);
}

} // namespace gui
