#pragma once

#include "base/life.h"
#include "gui/widgets/columns/column.h"

#include <vector>

namespace gui {

/// A button of a GroupBtnTree; with children, a group. It is owned by the tree or button that it was last added to, and
/// leaves that when it is deleted by anybody else.
class GroupBtnItem : public base::Life, public Caption {
public:
    explicit GroupBtnItem(const String& text, unsigned id = 0, const Colour& outline = Colour(0u),
                          void* userData = nullptr);
    GroupBtnItem(const GroupBtnItem&) = delete;
    ~GroupBtnItem();

    unsigned getID() const { return m_id; }
    void* getUserData() const { return m_userData; }

    void setSelectionColours(const Colour& topLeft, const Colour& topRight, const Colour& bottomLeft,
                             const Colour& bottomRight);
    void setTextColours(const Colour& topLeft, const Colour& topRight, const Colour& bottomLeft,
                        const Colour& bottomRight);
    void setBoardColor(const Colour& outline) { change(m_outline, outline); }
    // These throw for an unknown picture.
    void seNormalImage(const String& imageset, const String& image) { change(m_normal, requireImage(imageset, image)); }
    void setHoverImage(const String& imageset, const String& image) { change(m_hover, requireImage(imageset, image)); }
    void setSelectionImage(const String& imageset, const String& image)
    {
        change(m_selection, requireImage(imageset, image));
    }
    void setOpenImage(const String& imageset, const String& image) { change(m_open, requireImage(imageset, image)); }
    /// That of the normal picture.
    Sizef getItemSize() const { return m_normal ? m_normal->getRenderedSize() : Sizef(0, 0); }

    bool isSelected() const { return m_isSelected; }
    void setSelected(bool on) { change(m_isSelected, on); }
    bool getIsOpen() const { return m_isOpen; }
    void toggleIsOpen() { change(m_isOpen, !m_isOpen); }

    /// Ignores null, and a button that this one lies in.
    void addItem(GroupBtnItem* child);
    GroupBtnItem* addItem(const String& text, unsigned id = 0, const Colour& outline = Colour(0u),
                          void* userData = nullptr);
    /// The caller owns it then.
    void removeItem(GroupBtnItem* child);
    void RemoveChildrenItems();
    size_t getItemCount() const { return m_children.size(); }
    /// Null beyond the last.
    GroupBtnItem* getTreeItemFromIndex(size_t index) const
    {
        return index < m_children.size() ? m_children[index] : nullptr;
    }

private:
    friend class GroupBtnTree;

    void insert(GroupBtnItem& child, const GroupBtnItem* before);
    void detach();
    void setList(Column* list);
    float rowHeight() const { return getItemSize().d_height + 2; }
    void draw(const Painter& painter, const Rectf& row, const Rectf& clip, bool isHovered) const;

    unsigned m_id;
    void* m_userData;
    GroupBtnItem* m_parent = nullptr;
    std::vector<GroupBtnItem*> m_children;
    ColourRect m_textColours{Colour(kOpaqueWhite)}, m_selectionColours{Colour(kOpaqueWhite)};
    const CEGUI::Image *m_normal, *m_hover, *m_selection, *m_open;
    bool m_isSelected = false;
    bool m_isOpen = false;
};

} // namespace gui
