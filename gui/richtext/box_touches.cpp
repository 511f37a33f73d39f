// What lies under the finger in a rich box, and what a touch does.

#include "gui/richtext/box_renderer.h"
#include "gui/richtext/rich_editbox.h"

#include <algorithm>

namespace gui {

// Turns a point on the screen into one in the content, the reverse of what drawing does with the
// origin. It needs the renderer, which is why its callers ask hasLook first.
Vector2f RichEditbox::contentPoint(const Vector2f& screenPoint) const
{
    return CEGUI::CoordConverter::screenToWindow(*this, screenPoint) - renderer().contentOrigin();
}

// Finds the first link text of the line at this height, wherever in the line the finger is. Gives
// null between lines or when the line has no such link.
ComponentPtr RichEditbox::linkTextOfLineAt(const Vector2f& point) const
{
    const LineInfo* line = m_document.lineUnder(point.d_y);
    if (!line)
        return nullptr;
    const std::span components = m_document.componentsOf(*line);
    const auto link = std::ranges::find(components, ComponentKind::LinkText, &RichEditboxComponent::GetType);
    return link == components.end() ? nullptr : *link;
}

ComponentPtr RichEditbox::pressableAt(const Vector2f& screenPoint) const
{
    if (!hasLook())
        return nullptr;
    const Vector2f point = contentPoint(screenPoint);
    const ComponentPtr component = m_document.componentAt(point);
    // What lies right under the finger wins. Only a box that selects whole lines falls back on the
    // link text of the line.
    return component || !m_selectsLines ? component : linkTextOfLineAt(point);
}

RichEditboxComponent* RichEditbox::GetComponentByPos(const Vector2f& screenPoint) const
{
    return hasLook() ? m_document.componentAt(contentPoint(screenPoint)).get() : nullptr;
}

RichEditboxLinkTextComponent* RichEditbox::GetLinkTextOnPos(const Vector2f& screenPoint) const
{
    const ComponentPtr link = hasLook() ? linkTextOfLineAt(contentPoint(screenPoint)) : nullptr;
    // The cast holds because the search accepts no kind but LinkText.
    return static_cast<RichEditboxLinkTextComponent*>(link.get());
}

CaratPos RichEditbox::getComponentInfFromPosition(const Vector2f& screenPoint) const
{
    return hasLook() ? m_document.placeNearest(contentPoint(screenPoint)) : CaratPos();
}

size_t RichEditbox::GetCpnLineIndex(const RichEditboxComponent* component) const
{
    // A component that the box doesn't hold is treated like the one at index 0.
    return m_document.lineOf(indexOf(component).value_or(0)).value_or(0);
}

Vector2f RichEditbox::GetLineScreenPos(size_t line) const
{
    // The position 0, 0 stands for a line that doesn't exist or a box without its look, so it
    // can't be told from a real one there.
    if (line >= m_document.lines().size() || !hasLook())
        return {0, 0};
    return GetScreenPos() + Vector2f(0, m_document.lines()[line].top - getVertScrollbar()->getScrollPosition());
}

Vector2f RichEditbox::GetCpnScreenPos(const RichEditboxComponent* component) const
{
    const float x = m_document.pointOf({indexOf(component).value_or(0), 0}).d_x;
    return GetLineScreenPos(GetCpnLineIndex(component)) + Vector2f(x, 0);
}

void RichEditbox::setHovered(const ComponentPtr& component)
{
    // The locked pointer keeps the old component alive through its callbacks, even if they make
    // the box drop it.
    const ComponentPtr before = m_hovered.lock();
    if (before == component)
        return;
    // Stored before the callbacks run, so a nested call already sees the new state.
    m_hovered = component;
    invalidate();
    if (before) {
        // Sliding off a pressed link lets it go, as well as telling it that the mouse has left.
        before->setPushed(false);
        before->onMouseLeave();
    }
    if (component)
        component->onMouseEnter();
}

void RichEditbox::onMouseButtonDown(MouseEventArgs& e)
{
    Extended::onMouseButtonDown(e);
    // A subscriber to the event may have destroyed the box, and then nothing of it may be touched
    // further.
    if (isDying(*this)) {
        ++e.handled;
        return;
    }
    if (e.button == CEGUI::LeftButton && captureInput()) {
        m_isDragging = true;
        // The caret goes under the finger first; clearing the selection then takes it as the
        // anchor for a drag.
        setCaratPos(getComponentInfFromPosition(e.position));
        clearSelection();
    }

    const ComponentPtr component = pressableAt(e.position);
    setHovered(component);
    // A weak pointer: it remembers the component for onTap without keeping it alive.
    m_pressed = component;
    if (component && component->isLink()) {
        // Other buttons don't push a link, but they do remember it as pressed.
        component->setPushed(e.button == CEGUI::LeftButton);
        invalidate();
    } else if (d_pressPassThrough) {
        // A press that hit no link is given back as unhandled, so that whatever lies behind can
        // have it.
        e.handled = 0;
    }
}

// It is for what was pressed, even if the text has moved on since.
void RichEditbox::onTap(MouseEventArgs& e)
{
    // Taking the pointer out makes one press good for one tap at most.
    const ComponentPtr component = std::exchange(m_pressed, {}).lock();
    if (!HasComponentInFormated(component.get()))
        return;
    // A component gets its down and up together, once the touch has proved to be a tap. The first
    // may refill or destroy the box, so both are checked again before the second.
    component->onMouseButtonDown(e);
    if (!isDying(*this) && HasComponentInFormated(component.get()))
        component->onMouseButtonUp(e);
}

void RichEditbox::onMouseButtonUp(MouseEventArgs& e)
{
    // Just the pushed look ends here. The pointer is left in place for onTap.
    if (const ComponentPtr component = m_pressed.lock(); component && component->isPushed()) {
        component->setPushed(false);
        invalidate();
    }
    Extended::onMouseButtonUp(e);
    if (e.button != CEGUI::LeftButton)
        return;
    releaseInput();
    ++e.handled;
    m_isDragging = false;
    // After a drag the next selection starts from where it ended.
    m_anchor = m_caret;
}

void RichEditbox::onMouseMove(MouseEventArgs& e)
{
    Extended::onMouseMove(e);
    // The text follows a scrolling finger, which would end on the link that it began on and click it.
    const bool isPanning = !gestures().CanReleaseCapture();
    setHovered(isPanning ? nullptr : pressableAt(e.position));
}

void RichEditbox::onMouseLeaves(MouseEventArgs& e)
{
    Extended::onMouseLeaves(e);
    // The key may be released while another window gets the keys, and Enter would then seem held
    // for good.
    m_isEnterHeld = false;
    setHovered(nullptr);
}

void RichEditbox::onCaptureLost(WindowEventArgs& e)
{
    m_isDragging = m_isEnterHeld = false;
    Extended::onCaptureLost(e);
    setHovered(nullptr);
    ++e.handled;
}

// Dragging scrolls a read-only box, if it wraps its words, and selects text in an editable one.
// The gesture counts as handled in either case.
bool RichEditbox::onMouseDrag(Recognizer* recognizer)
{
    const auto* touch = dynamic_cast<const MouseEventArgs*>(recognizer->GetEvent());
    if (m_isReadOnly) {
        if (m_wrapsWords && hasLook())
            of(getVertScrollbar()).onMouseDrag(recognizer);
    } else if (m_isDragging && touch) {
        setCaratPos(getComponentInfFromPosition(touch->position));
        // The anchor stays where the press began: pressed at 4, a drag to 9 selects 4 to 9, and
        // going back to 2 selects 2 to 4.
        select(m_anchor, m_caret);
    }
    return true;
}

void RichEditbox::onMouseWheel(MouseEventArgs& e)
{
    Extended::onMouseWheel(e);
    if (!hasLook() || !getVertScrollbar()->isVisible())
        return;
    CEGUI::Scrollbar& bar = *getVertScrollbar();
    // Turning the wheel up lowers the position: from 100, with a step of 20, one notch leads to
    // 80. A box whose scrollbar is hidden leaves the event unhandled.
    bar.setScrollPosition(bar.getScrollPosition() - bar.getStepSize() * e.wheelChange);
    ++e.handled;
}

} // namespace gui
