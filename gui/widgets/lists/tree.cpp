/*
 * Lets a branch be filled before it lies in any tree. An item looks up its tree through treeOf:
 * with one, changes go through the library's own work; without one, only the item's child list is
 * altered. When a branch enters a tree, settle gives all that lies below it the tree as owner and
 * sorts each level if the tree sorts. Searching, hover marking and the check of the last selected
 * item share one depth-first walk, findItem.
 */
#include "gui/widgets/lists/tree.h"

#include "gui/text/markup.h"
#include "gui/widgets/lists/brush.h"
#include "gui/widgets/painter.h"
#include "gui/widgets/scrolling/scrollbar.h"

#include <algorithm>

namespace gui {
namespace {

/// The first item, parents before their children, that `matches`.
template <class Matches>
CEGUI::TreeItem* findItem(const TreeItem::LBItemList& items, Matches&& matches)
{
    for (CEGUI::TreeItem* item : items) {
        if (matches(item))
            return item;
        // The same `matches` object goes down, so a state that it keeps runs on through the whole
        // walk.
        if (CEGUI::TreeItem* inner = findItem(item->getItemList(), matches))
            return inner;
    }
    return nullptr;
}

bool hasUserId(const CEGUI::TreeItem* item, int64_t id)
{
    const auto* ours = dynamic_cast<const TreeItem*>(item);
    return ours && ours->userId == id;
}

/// The library leaves an item that outlives its tree with the address of that.
Tree* treeOf(CEGUI::TreeItem& item)
{
    const Window* owner = item.getOwnerWindow();
    // The address is checked first, because dynamic_cast reads the object behind it.
    return isWindow(owner) ? dynamic_cast<Tree*>(const_cast<Window*>(owner)) : nullptr;
}

/// For what a branch held before it came into the tree.
void settle(TreeItem::LBItemList& items, const Tree& tree)
{
    for (CEGUI::TreeItem* item : items) {
        item->setOwnerWindow(&tree);
        settle(item->getItemList(), tree);
    }
    if (tree.isSortEnabled())
        std::ranges::stable_sort(items, [](const auto* a, const auto* b) { return *a < *b; });
}

} // namespace

TreeItem::TreeItem(const String& text, unsigned id, void* data, bool disabled, bool autoDelete)
    : CEGUI::TreeItem(text, id, data, disabled, autoDelete)
{
    d_selectBrush = findImage(kBrushImageset, "TreeItemSelected");
}

TreeItem* TreeItem::getTreeItemByUserID(int64_t id) const
{
    for (CEGUI::TreeItem* child : d_listItems)
        if (hasUserId(child, id))
            return static_cast<TreeItem*>(child);
    return nullptr;
}

void TreeItem::setBranch(CEGUI::TreeItem* item, const TreeItem* branch)
{
    if (auto* ours = dynamic_cast<TreeItem*>(item))
        ours->m_branch = branch;
}

void TreeItem::addItem(CEGUI::TreeItem* item)
{
    setBranch(item, this);
    if (Tree* tree = treeOf(*this)) {
        settle(item->getItemList(), *tree);
        CEGUI::TreeItem::addItem(item);
    } else {
        // Neither owner nor order is set yet; settle makes up for both when the branch enters a
        // tree.
        d_listItems.push_back(item);
    }
}

void TreeItem::removeItem(const CEGUI::TreeItem* item)
{
    const auto place = std::ranges::find(d_listItems, item);
    if (place == d_listItems.end())
        return;
    // This comes first, since the removal below may delete the item.
    setBranch(*place, nullptr);
    if (treeOf(*this))
        return CEGUI::TreeItem::removeItem(item);
    d_listItems.erase(place);
    if (item->isAutoDeleted())
        delete item;
}

CEGUI::TreeItem* TreeItem::getTreeItemFromIndex(size_t index) const
{
    return index < d_listItems.size() ? d_listItems[index] : nullptr;
}

void TreeItem::deleteChildren()
{
    // The list is emptied before anything is deleted, so it holds no dead child. A deleted
    // TreeItem deletes its own children in turn; a child not marked auto-delete lives on without a
    // branch.
    for (CEGUI::TreeItem* child : std::exchange(d_listItems, {})) {
        setBranch(child, nullptr);
        if (child->isAutoDeleted())
            delete child;
    }
}

void TreeItem::RemoveChildrenItems()
{
    deleteChildren();
    if (Tree* tree = treeOf(*this)) {
        WindowEventArgs args(tree);
        // Told only after the deletion, the tree looks for its last selected item among those that
        // are left.
        tree->onListContentsChanged(args);
    }
}

void TreeItem::setSelectionBrushImage(const String& imageset, const String& image)
{
    d_selectBrush = requireImage(imageset, image);
}

const CEGUI::RenderedString& TreeItem::renderedText() const
{
    if (!std::exchange(d_renderedStringValid, true))
        d_renderedString = markupParser().parse(getTextVisual(), getFont(), &d_textCols);
    return d_renderedString;
}

Sizef TreeItem::getPixelSize() const
{
    if (!getFont())
        return {0, 0};
    const CEGUI::RenderedString& text = renderedText();
    return {text.getHorizontalExtent(d_owner), text.getVerticalExtent(d_owner)};
}

void TreeItem::draw(CEGUI::GeometryBuffer& buffer, const Rectf& area, float alpha, const Rectf* clip) const
{
    const ColourRect white = faded(Colour(kOpaqueWhite), alpha);
    Vector2f origin = area.getPosition();
    if (d_iconImage) {
        d_iconImage->render(buffer, origin, clip, white);
        origin.d_x += d_iconImage->getRenderedSize().d_width;
    }

    const CEGUI::Font* font = getFont();
    if (d_selected || m_mouseOn) {
        // An item that lies deeper reaches as far beyond the list, which would cut the brush's end off.
        const float right = clip ? std::min(area.right(), clip->right() + 2) : area.right();
        // The brush starts 2 pixels left of the text and ends 2 short of `right`, which the + 2 at
        // the clip makes up for. With the text at 20, the area's right at 300 and the clip's at
        // 200, `right` is 202 and the brush runs from 18 to 200.
        const Rectf brush(origin - Vector2f(2, 2),
                          Sizef(right - origin.d_x, font ? font->getFontHeight() + 4 : area.getHeight() + 1));
        kSelectionBrush.draw(buffer, brush, alpha,
                             clip ? Rectf(clip->left() - 3, clip->top() - 3, clip->right() + 1, clip->bottom() + 2)
                                  : brush);
    }
    if (!font)
        return;
    drawLines(renderedText(), d_owner, buffer, origin, white, clip);
}

bool isInList(CEGUI::TreeItem& item)
{
    const auto* ours = dynamic_cast<TreeItem*>(&item);
    const Tree* tree = treeOf(item);
    // A branch is enough, even one that lies in no tree. An item without one may still be at the
    // top of a tree, so the tree is asked.
    return (ours && ours->branch()) || (tree && tree->isTreeItemInList(&item));
}

Tree::Tree(const String& type, const String& name) : ActingAtTaps(type, name)
{
    EnableDrag(true);
}

void Tree::addItem(CEGUI::TreeItem* item)
{
    settle(item->getItemList(), *this);
    Extended::addItem(item);
}

void Tree::insertItem(CEGUI::TreeItem* item, const CEGUI::TreeItem* position)
{
    settle(item->getItemList(), *this);
    Extended::insertItem(item, position);
}

TreeItem* Tree::findFirstItemWithUserID(int64_t id) const
{
    return findItemWithUserIDIDFromList(d_listItems, id, nullptr, true);
}

TreeItem* Tree::findItemWithUserIDIDFromList(const TreeItem::LBItemList& items, int64_t id,
                                             const CEGUI::TreeItem* start, bool isMatching)
{
    return static_cast<TreeItem*>(findItem(items, [&](const CEGUI::TreeItem* item) {
        // The exchange yields the flag from before this item, so `start` switches matching on
        // without being a candidate. With items A, B, C and `start` B, only C is compared. It must
        // stand left of the && to run for each item passed. A `start` that is not met gives null.
        return std::exchange(isMatching, isMatching || item == start) && hasUserId(item, id);
    }));
}

/// After a look that lacks something, the library would go on with the scroll bars of the one before.
void Tree::setLookNFeel(const String& look)
{
    const String before = getLookNFeel();
    try {
        Extended::setLookNFeel(look);
    } catch (const CEGUI::Exception&) {
        // Without an earlier look there is nothing to go back to, and the failure is just passed
        // on.
        if (!before.empty())
            Extended::setLookNFeel(before);
        throw;
    }
}

bool Tree::onMouseDrag(Recognizer* pan)
{
    return !d_vertScrollbar || inertial(d_vertScrollbar).onMouseDrag(pan);
}

void Tree::onTap(MouseEventArgs& e)
{
    const CEGUI::MouseButton pressed = e.button;
    if (m_takesAnyButton)
        e.button = CEGUI::LeftButton;
    ActingAtTaps::onTap(e);
    // The caller's event gets its real button back.
    e.button = pressed;
}

void Tree::onMouseMove(MouseEventArgs& e)
{
    markHovered(getItemAtPoint(CEGUI::CoordConverter::screenToWindow(*this, e.position)));
    Extended::onMouseMove(e);
}

void Tree::onMouseLeaves(MouseEventArgs& e)
{
    markHovered(nullptr);
    Extended::onMouseLeaves(e);
}

void Tree::markHovered(const CEGUI::TreeItem* hovered)
{
    // The predicate always says no, so the walk reaches closed branches too and clears the old
    // mark while it sets the new one. Only a changed mark asks for a redraw.
    findItem(d_listItems, [&](CEGUI::TreeItem* item) {
        if (auto* ours = dynamic_cast<TreeItem*>(item); ours && ours->SetMouseOn(item == hovered))
            invalidate();
        return false;
    });
}

// The old pointer is only compared, not followed, as its item may be deleted already.
void Tree::onListContentsChanged(WindowEventArgs& e)
{
    // The library forgets it only when it was removed by itself, not with its branch.
    if (d_lastSelected)
        d_lastSelected = findItem(d_listItems, [&](const CEGUI::TreeItem* item) { return item == d_lastSelected; });
    Extended::onListContentsChanged(e);
}

} // namespace gui
