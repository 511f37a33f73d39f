/*
 * Keeps a two-state switch that changes by a tap, a slide, a property or a call. They all end in
 * setStatus(SwitchStatus), which fires the event only when setAndRedraw() reports a change. A
 * press notes its x, against which a later slide is measured.
 */
#include "gui/widgets/special/switch.h"

#include "gui/widgets/widget_property.h"

#include <cmath>

namespace gui {

Switch::Switch(const String& type, const String& name) : Button(type, name)
{
    static WidgetProperty<Switch> status(
        "Status", "ON", &Switch::getStatusString, [](Switch& self, const String& word) { self.setStatus(word); },
        "Property to get/set the stauts of the Switch.  Value is either \"ON\" or \"OFF\".");
    addProperty(&status);
    EnableDrag(true);
}

void Switch::setStatus(SwitchStatus status)
{
    WindowEventArgs args(this);
    if (setAndRedraw(*this, m_status, status))
        fireEvent(EventStatusChanged, args, EventNamespace);
}

void Switch::setStatus(const String& word)
{
    if (word == "ON" || word == "OFF")
        setStatus(word == "ON" ? ON : OFF);
}

bool Switch::onMouseDrag(Recognizer* pan)
{
    constexpr float kLeastSlide = 5;
    const auto* move = dynamic_cast<const MouseEventArgs*>(pan->GetEvent());
    // After a press at 100, x 94 gives ON and 106 gives OFF, while 96 is too near to count.
    if (move && pan->isUnderWay() && isPushed() && std::abs(move->position.d_x - m_pressX) > kLeastSlide)
        setStatus(move->position.d_x < m_pressX ? ON : OFF);
    return true;
}

void Switch::draw(const Painter& painter) const
{
    // Disabled outranks pushed, and pushed outranks hover. A look without "ONHover" gets
    // "ONNormal", unless the switch is flashing.
    const char* state = isEffectiveDisabled() ? "Disabled" : isPushed() ? "Pushed" : isHovering() ? "Hover" : nullptr;
    if (state && painter.hasImagery(getStatusString() + state))
        painter.imagery(getStatusString() + state);
    else if (!isFlashing())
        painter.imagery(getStatusString() + "Normal");
}

void Switch::onMouseButtonDown(MouseEventArgs& e)
{
    m_pressX = e.position.d_x;
    Button::onMouseButtonDown(e);
}

void Switch::onMouseButtonUp(MouseEventArgs& e)
{
    // Read before the base handler, whose release of the capture clears the pushed state.
    const bool isTap = e.button == CEGUI::LeftButton && isPushed() && isHit(e.position);
    ButtonBase::onMouseButtonUp(e);
    // A release that a gesture took must not flip the switch, or it would undo the slide.
    if (isTap && !gestureTookRelease())
        setStatus(m_status == ON ? OFF : ON);
}

} // namespace gui
