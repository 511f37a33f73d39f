#pragma once

#include "gui/widgets/cells/icon_box.h"

namespace gui {

class ItemTable;

/// What the two kinds of item cell share.
class BasicItemCell : public IconBox {
public:
    /// These carry MouseEventArgs. A cell in a table has the table fire its clicks.
    static inline const String EventCellClick{"TableClick"}, EventLockCellClick{"LockCellClick"};

    void SetEquipColorImage(const CEGUI::Image* image) { setAndRedraw(*this, m_equipColour, image); }
    void SetCornerImage(const CEGUI::Image* image) { setAndRedraw(*this, m_corner, image); }
    /// An empty image name changes nothing; an unknown picture throws.
    void SetEquipColorImage(const String& imageset, const String& image);
    void SetCornerImage(const String& imageset, const String& image);
    /// Whether the icon fills the cell. Otherwise it keeps its size.
    void SetImageAutoScale(bool on) { setAndRedraw(*this, m_imageAutoScale, on); }
    bool isImageAutoScale() const { return m_imageAutoScale; }

    /// Replaces the background picture with a lock, or with none.
    void SetLockState(bool locked);
    bool IsLock() const { return m_locked; }
    /// Leaves the other cells of the table as they are.
    void SetMutiSelected(bool on) { IconBox::SetSelected(on); }
    void deselectOtherCellInTable();
    void setMouseOnThisCell(bool on) { setAndRedraw(*this, m_mouseOn, on); }

    /// The place in its table; -1 outside one.
    int GetIndex() const { return m_index; }
    void SetIndex(int index) { m_index = index; }

protected:
    using IconBox::IconBox;

    void onMouseEnters(MouseEventArgs& e) override;
    void onMouseLeaves(MouseEventArgs& e) override;
    ItemTable* table() const;

    const CEGUI::Image* m_equipColour = nullptr;
    const CEGUI::Image* m_corner = nullptr;
    bool m_mouseOn = false;

private:
    int m_index = -1;
    bool m_imageAutoScale = false;
    bool m_locked = false;
};

/// Shows one object of the game, which is its user data. The long-press events come after EnableLongPress.
class ItemCell : public BasicItemCell {
public:
    static inline const String WidgetTypeName{"CEGUI/ItemCell"}, EventNamespace{"ItemCell"};
    static inline const String EventCellDoubleClick{"TableDoubleClick"}, EventCellLongPressBegan{"LongPressBegan"},
        EventCellLongPressMove{"LongPressMove"}, EventCellLongPressEnded{"LongPressEnd"};

    /// Both units start at the bottom right.
    enum ItemCellTextType { TopLeft, BottomRight };

    ItemCell(const String& type, const String& name);

    void SetSelected(bool on) override;
    /// Empties the cell for another use. The lock, the background and the equipment colour stay.
    void Clear();

    // Notes of the game's, which the cell doesn't read.
    int GetCellTypeMask() const { return m_typeMask; }
    void SetCellTypeMask(int mask) { m_typeMask = mask; }
    bool HasFloodLight() const { return m_floodLight; }
    void SetFloodLight(bool on) { m_floodLight = on; }
    bool isBtnVisible() const { return m_buttonVisible; }
    void SetBtnVisible(bool on) { m_buttonVisible = on; }

    void onTap(MouseEventArgs& e) override;
    bool onLongPress(Recognizer* recognizer) override;
    void draw(const Painter& painter) const;

protected:
    void onMouseDoubleClicked(MouseEventArgs& e) override;
    Vector2f cornerPosition(const Rectf& area, int type, const Sizef& text) const override;

private:
    void selectByTouch();
    void tellClick(MouseEventArgs& e, const String& event, void (ItemTable::*tellTable)(MouseEventArgs&));
    void renderCellImage(const Painter& painter, const Rectf& area) const;
    void drawHighlight(const Painter& painter, const Rectf& area) const;

    int m_typeMask = 0;
    bool m_floodLight = false;
    bool m_buttonVisible = true;
};

/// A cell of 77 × 77 pixels with three texts and an id, which tells only of presses.
class ItemCellGeneral : public BasicItemCell {
public:
    static inline const String WidgetTypeName{"CEGUI/ItemCellGeneral"}, EventNamespace{"ItemCellGeneral"};

    /// All units start at the bottom right.
    enum ItemCellGeneralTextType { TopLeft, BottomLeft, BottomRight };

    ItemCellGeneral(const String& type, const String& name);

    void SetGeneralID(int id) { m_generalId = id; }
    int GetGeneralID() const { return m_generalId; }
    /// The text at the bottom left stays.
    void Clear();

    void draw(const Painter& painter) const;
    void onTap(MouseEventArgs& e) override { tellTap(e, EventCellClick, EventNamespace); }

protected:
    void onMouseButtonDown(MouseEventArgs& e) override { tellPress(e, EventCellClick, EventNamespace); }

private:
    int m_generalId = 0;
};

} // namespace gui
