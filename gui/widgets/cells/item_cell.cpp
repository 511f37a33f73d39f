/*
 * Implements two kinds of item cell: one for a game object, with double clicks and long presses,
 * and one of fixed size with three texts. A tap on an ItemCell first settles the selection, then
 * goes to the parent ItemTable, or fires the cell's own event if there is none. The table's mode
 * decides whether another cell loses its selection. Drawing runs from back to front: background,
 * icon, highlight, texts.
 */
#include "gui/widgets/cells/item_cell.h"

#include "gui/system/system.h"
#include "gui/widgets/cells/item_table.h"

namespace gui {
namespace {

constexpr CEGUI::argb_t kGreyed = 0xFF606060;
constexpr float kGeneralSide = 77;
constexpr CEGUI::argb_t kGeneralTopText = 0xFF6EE6FF, kGeneralTopOutline = 0xFF003679;

} // namespace

void BasicItemCell::SetEquipColorImage(const String& imageset, const String& image)
{
    if (!image.empty())
        SetEquipColorImage(requireImage(imageset, image));
}

void BasicItemCell::SetCornerImage(const String& imageset, const String& image)
{
    if (!image.empty())
        SetCornerImage(requireImage(imageset, image));
}

void BasicItemCell::SetLockState(bool locked)
{
    // Only a real change touches the background: unlocking a cell that isn't locked keeps its
    // picture, while unlocking a locked one clears it and doesn't bring back the picture from
    // before the lock.
    if (setAndRedraw(*this, m_locked, locked))
        SetBackGroundImage(locked ? requireImage("BaseControl", "ItemLock") : nullptr);
}

ItemTable* BasicItemCell::table() const
{
    return dynamic_cast<ItemTable*>(getParent());
}

void BasicItemCell::deselectOtherCellInTable()
{
    if (ItemTable* owner = table(); owner && !owner->isMultiSelectMode())
        owner->deselectFirstBeside(*this);
}

void BasicItemCell::onMouseEnters(MouseEventArgs& e)
{
    if (m_mouseOn)
        return;
    IconBox::onMouseEnters(e);
    setMouseOnThisCell(true);
}

void BasicItemCell::onMouseLeaves(MouseEventArgs& e)
{
    if (!m_mouseOn)
        return;
    IconBox::onMouseLeaves(e);
    setMouseOnThisCell(false);
}

ItemCell::ItemCell(const String& type, const String& name)
    : BasicItemCell(type, name, std::vector<TextUnit>(2, {{}, BottomRight, kOpaqueWhite}))
{
    setWantsMultiClickEvents(true);
}

void ItemCell::SetSelected(bool on)
{
    // Deselecting the other cell comes back here with `on` false and goes no further, so the calls
    // can't chase each other.
    if (setAndRedraw(*this, m_selected, on) && on)
        deselectOtherCellInTable();
}

void ItemCell::Clear()
{
    setUserData(nullptr);
    SetAshy(false);
    SetSelected(false);
    SetImage(nullptr);
    SetTextUnitText("", BottomRight);
    SetTextUnitText("", TopLeft);
    setID(0);
    SetCornerImage(nullptr);
}

void ItemCell::selectByTouch()
{
    // SetMutiSelected leaves the other cells alone, because the call below sees to them in any
    // case: even a touch on a cell without user data takes the selection off another one, unless
    // the table is in multi-select mode.
    if (m_hasSelectedState && getUserData())
        SetMutiSelected(true);
    deselectOtherCellInTable();
}

void ItemCell::tellClick(MouseEventArgs& e, const String& event, void (ItemTable::*tellTable)(MouseEventArgs&))
{
    if (ItemTable* owner = table()) {
        // The copy lets the table's subscribers find this cell in `window` while `e.window` stays
        // as it came. What they add to the copy's `handled` is dropped.
        MouseEventArgs forwarded(e);
        forwarded.window = this;
        (owner->*tellTable)(forwarded);
    } else {
        fireEvent(event, e, EventNamespace);
    }
    ++e.handled;
}

void ItemCell::onTap(MouseEventArgs& e)
{
    selectByTouch();
    tellClick(e, EventCellClick, &ItemTable::onTableClick);
    // A subscriber may have destroyed the cell during the click.
    if (!isDying(*this))
        CheckGuideEnd(e.button);
}

void ItemCell::onMouseDoubleClicked(MouseEventArgs& e)
{
    if (gestureTookRelease())
        return;
    if (e.clickCount == 1) {
        if (IsLock()) {
            fireEvent(EventLockCellClick, e, EventNamespace);
            ++e.handled;
            return;
        }
        selectByTouch();
    }
    tellClick(e, EventCellDoubleClick, &ItemTable::onTableDoubleClick);
    CheckGuideEnd(e.button);
}

bool ItemCell::onLongPress(Recognizer* recognizer)
{
    // What begins a long press is the clock, not the finger.
    const auto* cause = dynamic_cast<const MouseEventArgs*>(recognizer->GetEvent());
    MouseEventArgs args = cause ? *cause : system().pointerArgs(this, CEGUI::LeftButton);
    switch (recognizer->phase()) {
    case Gesture::Phase::Began:
        // A locked cell answers the beginning with its lock event alone: it isn't selected, and
        // CheckGuideEnd isn't reached.
        if (IsLock()) {
            fireEvent(EventLockCellClick, args, EventNamespace);
            return true;
        }
        selectByTouch();
        fireEvent(EventCellLongPressBegan, args, EventNamespace);
        break;
    case Gesture::Phase::Changed: fireEvent(EventCellLongPressMove, args, EventNamespace); break;
    case Gesture::Phase::Ended: fireEvent(EventCellLongPressEnded, args, EventNamespace); break;
    case Gesture::Phase::Possible: break;
    }
    CheckGuideEnd(args.button);
    return true;
}

Vector2f ItemCell::cornerPosition(const Rectf& area, int type, const Sizef& text) const
{
    // Type 1 is the bottom right here but the bottom left in the base class, hence the override.
    // In a cell of 77 × 77 at the origin, a text of 20 × 14 stands at (47, 55).
    if (type == TopLeft)
        return {area.left() + 4, area.top() + 4};
    return {area.right() - text.d_width - 10, area.bottom() - text.d_height - 8};
}

void ItemCell::draw(const Painter& painter) const
{
    const Rectf area = painter.area("ItemCellRenderingArea");
    if (isBackGroundEnable()) {
        if (m_background)
            painter.stretched(m_background, area, painter.faded(kOpaqueWhite), &area);
        else
            painter.imagery(m_icon ? "ItemInCell" : "Enabled");
        // Faded like the rest, or it would stay on the screen while a modal window has the cell's dialog invisible.
        painter.stretched(m_equipColour, area, painter.faded(kOpaqueWhite), &area);
        renderCellImage(painter, area);
        drawHighlight(painter, area);
    } else {
        painter.imagery("BackGroundDisable");
        renderCellImage(painter, area);
    }
    // Greying goes by the unit's corner, not by its place in the list: unit 0 greys too until
    // SetTextUnit moves it to TopLeft.
    for (const TextUnit& unit : m_units)
        drawUnit(painter, unit, area,
                 painter.faded(isGreyed() && unit.type != TopLeft ? kGreyed : unit.colour.getARGB()));
}

void ItemCell::renderCellImage(const Painter& painter, const Rectf& area) const
{
    if (!m_icon)
        return;
    // An icon that keeps its size is centred: 48 pixels in a cell of 77 leave a margin of 14.5.
    // One of 97 gets -10, and the clip area cuts off what sticks out.
    const Sizef size = isImageAutoScale() ? area.getSize() : m_icon->getRenderedSize();
    const Vector2f margin((area.getWidth() - size.d_width) / 2, (area.getHeight() - size.d_height) / 2);
    painter.stretched(m_icon, {area.getPosition() + margin, size}, painter.faded(isGreyed() ? kGreyed : kOpaqueWhite),
                      &area);
    if (m_corner)
        painter.atOwnSize(m_corner, {area.left(), area.top() + size.d_height - m_corner->getRenderedSize().d_height},
                          painter.faded(kOpaqueWhite), &area);
}

void ItemCell::drawHighlight(const Painter& painter, const Rectf& area) const
{
    if (!m_mouseOn && !m_selected)
        return;
    // The imagery names are joined from two parts, so a search for a whole name such as
    // "SelectedMouseBackGround" finds nothing here.
    const String ground = m_background ? "BackGround" : "Enabled";
    if (!m_mouseOn)
        return painter.imagery("Selected" + ground);

    const bool isBuff = getType() == "TaharezLook/BufferCell";
    painter.imagery((m_selected ? "SelectedMouse" : "MouseOn") + ground,
                    {area.left() - (isBuff ? 3 : 1), area.top() - 2, area.right() + (isBuff ? 2 : 1), area.bottom()});
}

ItemCellGeneral::ItemCellGeneral(const String& type, const String& name)
    : BasicItemCell(type, name, std::vector<TextUnit>(3, {{}, BottomRight, kOpaqueWhite}))
{
    // The text types of this class match the base class's corner numbers 0, 1 and 2, so it needs
    // no cornerPosition of its own.
    fixSize(kGeneralSide);
}

void ItemCellGeneral::Clear()
{
    setUserData(nullptr);
    SetImage(nullptr);
    SetTextUnitText("", BottomRight);
    SetTextUnitText("", TopLeft);
    setTooltipText("");
    SetSourceBox("");
    m_generalId = 0;
}

void ItemCellGeneral::draw(const Painter& painter) const
{
    if (getEffectiveAlpha() == 0) // nothing here fades, but a dimmed dialog must leave nothing behind
        return;
    const Rectf whole = painter.area("SkillBoxEmptyRenderingArea");
    drawIconOnBackground(painter, painter.area("SkillBoxRenderingArea"), whole, 1);
    if (m_mouseOn)
        painter.imagery("MouseOnBackGround");
    // The colours stored in the units aren't read here. The colour goes by the unit's index, but
    // the place still goes by its `type`.
    drawUnit(painter, m_units[TopLeft], whole, Colour(kGeneralTopText), kGeneralTopOutline);
    for (const int type : {BottomLeft, BottomRight})
        drawUnit(painter, m_units[type], whole, Colour(kOpaqueWhite));
}

} // namespace gui
