/*
 * Finds images by name and draws text, images and the parts of a widget's look into one window's
 * geometry. A Painter looks up the window's look when it is made, and its methods then resolve
 * areas, states and sections by name against that look. Colours are used as given, except in
 * section, so callers pass them through faded first where the window's alpha should count.
 */
#include "gui/widgets/painter.h"

#include "gui/system/system.h"
#include "gui/text/markup.h"

#include <CEGUI/CentredRenderedString.h>

#include <cmath>

namespace gui {

const CEGUI::Image* findImage(const String& imageset, const String& image)
{
    return system().imagesets().findImage(imageset, image);
}

const CEGUI::Image* requireImage(const String& imageset, const String& image)
{
    if (const CEGUI::Image* found = findImage(imageset, image))
        return found;
    throw CEGUI::UnknownObjectException("There is no image '" + image + "' in an imageset '" + imageset + "'.");
}

void drawLines(const CEGUI::RenderedString& text, const Window* window, CEGUI::GeometryBuffer& buffer,
               Vector2f position, const ColourRect& tint, const Rectf* clip)
{
    for (size_t line = 0; line < text.getLineCount(); ++line) {
        // One line is drawn per call, and `position`, a copy, moves down by that line's own
        // height, so lines may differ in height.
        text.draw(window, line, buffer, position, &tint, clip, 0);
        position.d_y += text.getPixelSize(window, line).d_height;
    }
}

Painter::Painter(Window& window)
    : m_window(window), m_look(CEGUI::WidgetLookManager::getSingleton().getWidgetLook(window.getLookNFeel()))
{
}

Rectf Painter::area(const String& name) const
{
    return m_look.getNamedArea(name).getArea().getPixelRect(m_window);
}

Rectf Painter::areaOr(const String& name, const Rectf& otherwise) const
{
    // The name is asked for first, because area throws for one that the look lacks.
    return m_look.isNamedAreaDefined(name) ? area(name) : otherwise;
}

void Painter::imagery(const String& state) const
{
    m_look.getStateImagery(state).render(m_window);
}

void Painter::imagery(const String& state, const Rectf& over, const Rectf* clip) const
{
    m_look.getStateImagery(state).render(m_window, over, nullptr, clip);
}

void Painter::section(const String& name, const Rectf& over, const Rectf* clip) const
{
    // White leaves the section's colours as they are, so that the tint brings in only the window's
    // alpha.
    const ColourRect tint = faded(kOpaqueWhite);
    m_look.getImagerySection(name).render(m_window, over, &tint, clip);
}

void Painter::stretched(const CEGUI::Image* image, const Rectf& over, const ColourRect& colours,
                        const Rectf* clip) const
{
    if (image)
        image->render(m_window.getGeometryBuffer(), over, clip, colours);
}

void Painter::atOwnSize(const CEGUI::Image* image, const Vector2f& corner, const ColourRect& colours,
                        const Rectf* clip) const
{
    if (image)
        image->render(m_window.getGeometryBuffer(), corner, clip, colours);
}

void Painter::text(const String& text, const Vector2f& position, const Rectf& clip, const ColourRect& colours,
                   std::optional<Colour> outline) const
{
    if (const CEGUI::Font* font = m_window.getFont(); font && !text.empty())
        drawText(*font, m_window.getGeometryBuffer(), text, position, &clip, colours, outline);
}

void Painter::caption(const Rectf& area, const ColourRect& colours, float lowered) const
{
    if (!m_window.getFont())
        return;
    CEGUI::CentredRenderedString caption(m_window.getRenderedString());
    // The lines are laid out for this width first; the height and the drawing below depend on it.
    caption.format(&m_window, area.getSize());
    // Whole pixels keep the glyphs sharp: an area 30 high and a text of 17 give 6.5, rounded to 7.
    // A text higher than the area gets a negative value and is cut at both ends by the clip.
    const float above = std::round((area.getHeight() - caption.getVerticalExtent(&m_window)) / 2);
    caption.draw(&m_window, m_window.getGeometryBuffer(), {area.left(), area.top() + above + lowered}, &colours, &area);
}

} // namespace gui
