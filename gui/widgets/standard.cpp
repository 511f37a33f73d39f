/*
 * Adjusts stock CEGUI widgets by overriding single handlers and leaving the rest to the library. A
 * drag travels up through onDragMove() from a window to its parents until one of them deals with
 * it. Press and release handlers prepare state that the library's code then reads, so their place
 * before or after the Extended call matters. The spinner and the containers replace a calculation
 * or check its input.
 */
#include "gui/widgets/standard.h"

#include "gui/system/system.h"
#include "gui/widgets/widget_property.h"
#include "gui/window/internals.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <cstdio>

namespace gui {

CEGUI::NamedElement* GUISheet::getChildByNamePath_impl(const String& path) const
{
    // Compares the whole names of direct children, so a page called "a/b" is found here before the
    // library could split it at the slash.
    for (size_t index = 0; isAutoWindow() && index < getChildCount(); ++index)
        if (getChildAtIdx(index)->getName() == path)
            return getChildAtIdx(index);
    return Captioned::getChildByNamePath_impl(path);
}

void GUISheet::onDragMove(const Vector2f& delta)
{
    Window* parent = getParent();
    if (!parent)
        return;
    // A handle moves its parent only if that is a plain window too. Otherwise the drag ends here.
    if (m_isHandle) {
        if (parent->getType() == WidgetTypeName)
            of(parent).offsetPixelPosition(delta);
    } else if (handlesDragMove()) {
        offsetPixelPosition(delta);
    } else {
        of(parent).onDragMove(delta);
    }
}

void FrameWindow::onDragMove(const Vector2f& delta)
{
    if (isDragMovingEnabled())
        WindowPlacement::offsetPixelPosition(delta);
}

void Titlebar::onMouseButtonDown(MouseEventArgs& e)
{
    dynamic_cast<CEGUI::FrameWindow*>(getParent()) ? Extended::onMouseButtonDown(e) : Window::onMouseButtonDown(e);
}

void Titlebar::onMouseDoubleClicked(MouseEventArgs& e)
{
    dynamic_cast<CEGUI::FrameWindow*>(getParent()) ? Extended::onMouseDoubleClicked(e)
                                                   : Window::onMouseDoubleClicked(e);
}

void Titlebar::onMouseMove(MouseEventArgs& e)
{
    Extended::onMouseMove(e);
    // The library has moved the frame by now, so the check sees its new corner.
    if (isDragged() && getParent())
        of(getParent()).CheckLeftTopPos();
}

void Titlebar::onCaptureLost(WindowEventArgs& e)
{
    // The library expects a capture only while dragging, and would confine the pointer to an area it never noted.
    if (!isDragged())
        d_oldCursorArea = getGUIContext().getMouseCursor().getConstraintArea();
    Extended::onCaptureLost(e);
}

void Combobox::initialiseComponents()
{
    Extended::initialiseComponents();
    for (const String& part : {EditboxName, ButtonName}) // their press opens the list
        of(getChild(part)).tellPressAtTap();
}

bool Combobox::hasButton() const
{
    return dynamic_cast<const CEGUI::ButtonBase*>(getChild(ButtonName));
}

void ListHeaderSegment::onMouseButtonDown(MouseEventArgs& e)
{
    // Taking the press as a move first lets the segment learn which part of it lies under the
    // finger, before the library decides what is pressed.
    onMouseMove(e);
    Extended::onMouseButtonDown(e);
}

void ListHeaderSegment::onMouseButtonUp(MouseEventArgs& e)
{
    // Clearing the flag beforehand keeps the library from making a click of a release that is out
    // of place.
    d_segmentPushed = d_segmentPushed && isHeldInPlace();
    Extended::onMouseButtonUp(e);
}

void Combobox::onDropListDisplayed(WindowEventArgs& e)
{
    if (hasButton())
        Extended::onDropListDisplayed(e);
    else
        fireEvent(EventDropListDisplayed, e, EventNamespace);
}

void Combobox::onDroplistRemoved(WindowEventArgs& e)
{
    if (hasButton())
        Extended::onDroplistRemoved(e);
    else
        fireEvent(EventDropListRemoved, e, EventNamespace);
}

String Spinner::getTextFromValue() const
{
    if (getTextInputMode() != FloatingPoint)
        return Extended::getTextFromValue();

    // The negated test holds for NaN as well. Up to INT_MAX, "%.9f" writes at most 21 characters,
    // which fit the buffer; 1e300 would need hundreds.
    const bool isHuge = !(std::abs(getCurrentValue()) <= INT_MAX);
    char digits[32];
    std::snprintf(digits, sizeof digits, isHuge ? "%e" : "%.9f", getCurrentValue());
    std::string text = digits;
    if (!isHuge) {
        // 2.500000000 becomes "2.5". The point stops the trimming, so 10.000000000 becomes "10."
        // and then "10", not "1".
        text.erase(text.find_last_not_of('0') + 1);
        if (text.back() == '.')
            text.pop_back();
    }
    return text;
}

GridLayoutContainer::GridLayoutContainer(const String& type, const String& name) : Extended(type, name)
{
    using Size = CEGUI::PropertyHelper<Sizef>;
    static const auto get = [](const Window& window) {
        return Size::toString(static_cast<const GridLayoutContainer&>(window).getGrid());
    };
    static const auto set = [](Window& window, const String& value) {
        const Sizef size = Size::fromString(value);
        // 100 by 100 cells just pass, and 101 by 100 throw before the grid has changed. As a
        // negation, the test turns NaN away too.
        if (!(size.d_width * size.d_height <= kMostCells))
            throw CEGUI::InvalidRequestException("a grid cannot have " + value + " cells");
        static_cast<GridLayoutContainer&>(window).setGrid(size);
    };
    static WindowProperty gridSize("GridSize", "w:0 h:0", get, set);
    // addProperty() throws for a name that is already present, so the library's property has to go
    // first.
    removeProperty(gridSize.getName());
    addProperty(&gridSize);
}

void GridLayoutContainer::removeChild_impl(CEGUI::Element* element)
{
    if (isChild(element))
        Extended::removeChild_impl(element);
}

template <class Base>
void SequentialLayoutContainer<Base>::layout()
{
    using CEGUI::CoordConverter;
    constexpr bool isRow = std::derived_from<Base, CEGUI::HorizontalLayoutContainer>;
    const Sizef area = this->getChildContentArea().get().getSize();
    CEGUI::USize size({0, 0}, {0, 0});
    CEGUI::UDim& length = isRow ? size.d_width : size.d_height;
    CEGUI::UDim& breadth = isRow ? size.d_height : size.d_width;
    const float room = isRow ? area.d_height : area.d_width;
    // The count is read anew at each turn, as setPosition() below may run a handler that adds or
    // removes children.
    for (size_t index = 0; index < this->getChildCount(); ++index) {
        Window& child = *this->getChildAtIdx(index);
        const CEGUI::UVector2 taken = this->getBoundingSizeForWindow(&child);
        CEGUI::UVector2 corner = this->getOffsetForWindow(&child);
        (isRow ? corner.d_x : corner.d_y) += length;
        // In a row, children 30 and 50 pixels wide put the second at 30 and make the length 80.
        // Scale and offset add up separately, so relative parts stay relative.
        length += isRow ? taken.d_x : taken.d_y;
        const CEGUI::UDim& across = isRow ? taken.d_y : taken.d_x;
        // A share and an offset can be compared only in pixels: in a room of 100, a half beats 30
        // pixels. The winner is kept in its own units.
        if (CoordConverter::asAbsolute(breadth, room) < CoordConverter::asAbsolute(across, room))
            breadth = across;
        // Comes last, when all that is needed of the child has been read, because a handler may
        // take the child away.
        child.setPosition(corner);
    }
    this->setSize(size);
}

// The body of layout() stands in this file only, so a container with another base needs its own
// line here.
template class SequentialLayoutContainer<CEGUI::HorizontalLayoutContainer>;
template class SequentialLayoutContainer<CEGUI::VerticalLayoutContainer>;
} // namespace gui
