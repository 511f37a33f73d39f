#pragma once

#include "base/life.h"
#include "gui/window/extended.h"
#include "script/calls.h"

#include <cstdint>

namespace gui {

/// It deletes its children with itself, but for those that are not marked auto-delete.
class TreeItem : public CEGUI::TreeItem, public base::Life {
public:
    explicit TreeItem(const String& text, unsigned id = 0, void* data = nullptr, bool disabled = false,
                      bool autoDelete = true);
    ~TreeItem() override { deleteChildren(); }

    // The library's work only on a branch that is in a tree.
    void addItem(CEGUI::TreeItem* item);
    void removeItem(const CEGUI::TreeItem* item);
    /// Null from the number of items on.
    CEGUI::TreeItem* getTreeItemFromIndex(size_t index) const;
    /// The branch that it lies in; null at the top of a tree, and for an item in no list.
    const TreeItem* branch() const { return m_branch; }

    /// A key of the game's.
    int64_t userId = 0;
    /// What a script has left with it.
    ::script::Value scriptData;
    /// It is its list's until a script asks for it again.
    bool wasKeptByScript = false;
    /// Among the direct children; null when there is none.
    TreeItem* getTreeItemByUserID(int64_t id) const;
    void RemoveChildrenItems();

    /// Says whether that is a change.
    bool SetMouseOn(bool on) { return std::exchange(m_mouseOn, on) != on; }
    using CEGUI::TreeItem::setSelectionBrushImage;
    void setSelectionBrushImage(const String& imageset, const String& image);

    Sizef getPixelSize() const override;
    void draw(CEGUI::GeometryBuffer& buffer, const Rectf& area, float alpha, const Rectf* clip) const override;

private:
    const CEGUI::RenderedString& renderedText() const;
    void deleteChildren();
    static void setBranch(CEGUI::TreeItem* item, const TreeItem* branch);

    const TreeItem* m_branch = nullptr;
    bool m_mouseOn = false;
};

/// Whether a tree or a branch holds it.
bool isInList(CEGUI::TreeItem& item);

/// A tree that scrolls by a finger, marks the item under it, and acts on a completed tap.
class Tree : public ActingAtTaps<CEGUI::Tree> {
public:
    Tree(const String& type, const String& name);

    void addItem(CEGUI::TreeItem* item);
    void insertItem(CEGUI::TreeItem* item, const CEGUI::TreeItem* position);

    /// Lets the other buttons act as the left one does.
    void SetRightButtonEnbale(bool on) { m_takesAnyButton = on; }

    /// Depth first, through closed branches too. Null when there is none.
    TreeItem* findFirstItemWithUserID(int64_t id) const;
    /// While `isMatching` is false, only the items after `start` count.
    static TreeItem* findItemWithUserIDIDFromList(const TreeItem::LBItemList& items, int64_t id,
                                                  const CEGUI::TreeItem* start, bool isMatching);

    bool onMouseDrag(Recognizer* pan) override;
    void onTap(MouseEventArgs& e) override;
    void setLookNFeel(const String& look) override;

protected:
    void onMouseMove(MouseEventArgs& e) override;
    void onMouseLeaves(MouseEventArgs& e) override;
    void onListContentsChanged(WindowEventArgs& e) override;

private:
    void markHovered(const CEGUI::TreeItem* hovered);

    bool m_takesAnyButton = false;

    friend TreeItem;
};

} // namespace gui
