/*
 * Holds the icon, background and corner texts that cells and boxes share, tells of their touches
 * and draws them. Setters store through setAndRedraw, and the draw functions of derived classes
 * show that state through the helpers here. A touch is told at the press or at the tap, depending
 * on whether the gestures watch for pans, and both ways end in tellTouch. Derived classes change
 * picture lookup and text places by overriding imageNamed and cornerPosition.
 */
#include "gui/widgets/cells/icon_box.h"

namespace gui {

IconBox::IconBox(const String& type, const String& name, std::vector<TextUnit> units)
    : Extended(type, name), m_units(std::move(units))
{
}

const CEGUI::Image* IconBox::imageNamed(const String& imageset, const String& image) const
{
    return requireImage(imageset, image);
}

void IconBox::SetImage(const String& imageset, const String& image)
{
    // Null from imageNamed leaves the present icon in place.
    if (const CEGUI::Image* found = imageNamed(imageset, image))
        SetImage(found);
}

void IconBox::SetBackGroundImage(const String& imageset, const String& image)
{
    if (imageset.empty() && image.empty())
        SetBackGroundImage(nullptr);
    else if (const CEGUI::Image* found = imageNamed(imageset, image))
        SetBackGroundImage(found);
}

void IconBox::SetTextUnit(const String& text, int type, const Colour& colour)
{
    // `type` picks the unit and becomes its corner. hasUnit casts it to size_t, so -1 turns into a
    // huge number and is refused.
    if (hasUnit(type))
        setAndRedraw(*this, m_units[type].type, type);
    SetTextUnitText(text, type);
    SetTextUnitColor(colour, type);
}

void IconBox::SetTextUnitText(const String& text, int type)
{
    if (hasUnit(type))
        setAndRedraw(*this, m_units[type].text, text);
}

void IconBox::SetTextUnitColor(const Colour& colour, int type)
{
    if (hasUnit(type))
        setAndRedraw(*this, m_units[type].colour, colour);
}

Vector2f IconBox::GetTextUnitDrawPos(const Rectf& area, int type) const
{
    const CEGUI::Font* font = getFont();
    if (!hasUnit(type) || !font)
        return {0, 0};
    return cornerPosition(area, type, {font->getTextExtent(m_units[type].text), font->getFontHeight()});
}

Vector2f IconBox::cornerPosition(const Rectf& area, int type, const Sizef& text) const
{
    // In an area from 0 to 96 on both axes, a text of 20 × 16 stands at (4, 4) for type 0, (4, 76)
    // for 1 and (72, 76) for 2.
    constexpr float margin = 4;
    return {type == 2 ? area.right() - text.d_width - margin : area.left() + margin,
            type == 0 ? area.top() + margin : area.bottom() - text.d_height - margin};
}

void IconBox::fixSize(float side)
{
    const CEGUI::USize size({0, side}, {0, side});
    setMaxSize(size);
    setMinSize(size);
}

void IconBox::tellPress(MouseEventArgs& press, const String& event, const String& eventNamespace)
{
    // tellTap tests the same condition the other way round, so that one touch isn't told twice.
    if (gestures().watchesPans())
        return Extended::onMouseButtonDown(press);
    if (press.button == CEGUI::LeftButton)
        captureInput(); // as any window does, or a finger that trembles over the edge would click nothing
    tellTouch(press, event, eventNamespace);
}

void IconBox::tellTap(MouseEventArgs& release, const String& event, const String& eventNamespace)
{
    if (gestures().watchesPans())
        tellTouch(release, event, eventNamespace);
}

void IconBox::tellTouch(MouseEventArgs& touch, const String& event, const String& eventNamespace)
{
    CheckGuideEnd(touch.button);
    // Selected before the event, so that subscribers already find the new state.
    if (m_hasSelectedState)
        SetSelected(true);
    fireEvent(event, touch, eventNamespace);
    ++touch.handled;
}

// A background picture shows only while there is no icon; with one, the "Enabled" imagery takes
// its place. `alpha` reaches just the picture and the icon, as the imagery calls don't get it.
void IconBox::drawIconOnBackground(const Painter& painter, const Rectf& iconArea, const Rectf& emptyArea,
                                   float alpha) const
{
    if (m_backgroundEnabled) {
        if (!m_background)
            painter.enabledOrDisabled();
        else if (m_icon)
            painter.imagery("Enabled");
        else
            painter.stretched(m_background, emptyArea, faded(Colour(kOpaqueWhite), alpha));
    }
    drawIcon(painter, iconArea, alpha);
}

void IconBox::drawIcon(const Painter& painter, const Rectf& area, float alpha) const
{
    painter.stretched(m_icon, area, faded(Colour(isGreyed() ? kGreyIcon : kOpaqueWhite), alpha), &area);
}

void IconBox::drawUnit(const Painter& painter, const TextUnit& unit, const Rectf& area, const ColourRect& colours,
                       const Colour& outline) const
{
    // Measured by its own text: the unit of its corner may hold another.
    if (const CEGUI::Font* font = getFont(); font && !unit.text.empty()) {
        const Sizef size(font->getTextExtent(unit.text), font->getFontHeight());
        painter.text(unit.text, cornerPosition(area, unit.type, size), area, colours, outline);
    }
}

} // namespace gui
