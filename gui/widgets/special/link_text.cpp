/*
 * Shows a line of underlined text that acts as a link. The mouse handlers reduce to two flags,
 * hovered and pushed, which setState changes together with a redraw; the renderer reads them back
 * for colour and offset. A tap fires the window's event first and then, for an id above 0, calls
 * the system's hook.
 */
#include "gui/widgets/special/link_text.h"

#include "gui/system/system.h"
#include "gui/text/underline.h"
#include "gui/widgets/widget_property.h"

namespace gui {
namespace {

constexpr uint32_t kNormalColour = 0xFFFFFF00;
constexpr uint32_t kHoveredColour = 0xFFFF0000;
constexpr uint32_t kPushedColour = 0xFFA9A9A9;
constexpr uint32_t kDisabledColour = 0xFF7F7F7F;

uint32_t colourOf(const LinkText& link)
{
    // Being disabled hides the other states, and pushed comes before hovered because both can be
    // set at once.
    if (link.isEffectiveDisabled())
        return kDisabledColour;
    return link.isPushed() ? kPushedColour : link.isHovered() ? kHoveredColour : kNormalColour;
}

} // namespace

const String LinkText::WidgetTypeName = "CEGUI/LinkText";
const String LinkText::EventNamespace = "LinkText";

LinkText::LinkText(const String& type, const String& name) : Extended(type, name)
{
    // Static because the windows share this one property object and are handed its address, so it
    // must outlive the constructor.
    static WidgetProperty<LinkText> userId("UserID", "0", &LinkText::m_userId, "What the game is told of a click.");
    addProperty(&userId);
}

void LinkText::setState(bool hovered, bool pushed, EventArgs& cause)
{
    m_isHovered = hovered;
    m_isPushed = pushed;
    invalidate();
    ++cause.handled;
}

void LinkText::onMouseEnters(MouseEventArgs& e)
{
    Extended::onMouseEnters(e);
    setState(true, false, e);
}

void LinkText::onMouseLeaves(MouseEventArgs& e)
{
    Extended::onMouseLeaves(e);
    setState(false, false, e);
}

void LinkText::onCaptureLost(WindowEventArgs& e)
{
    Extended::onCaptureLost(e);
    setState(false, false, e);
}

void LinkText::onMouseButtonDown(MouseEventArgs& e)
{
    Extended::onMouseButtonDown(e);
    if (e.button != CEGUI::LeftButton)
        return;
    setState(m_isHovered, true, e);
    system().PlayUISound("button.mp3");
}

void LinkText::onTap(MouseEventArgs& e)
{
    if (e.button != CEGUI::LeftButton)
        return;
    fireEvent(ClickEventName, e, EventNamespace);
    if (m_userId > 0)
        system().hooks.linkTextClick(m_userId);
}

void LinkText::onMouseButtonUp(MouseEventArgs& e)
{
    Extended::onMouseButtonUp(e);
    if (e.button != CEGUI::LeftButton)
        return;
    // Released first, because losing the capture clears the hovered flag in onCaptureLost; the
    // next line then passes on what is left of it.
    releaseInput();
    setState(m_isHovered, false, e);
}

void FalagardLinkText::render()
{
    // The reference cast throws if this renderer is attached to a window that is not a LinkText.
    auto& link = dynamic_cast<LinkText&>(*d_window);
    const CEGUI::Font* font = link.getFont();
    if (!font || link.getText().empty())
        return;
    const Rectf area = getLookNFeel().getNamedArea("LinkTextRenderingArea").getArea().getPixelRect(link);
    // A pushed link moves one pixel right and down, while the clipping area stays where it is.
    const float shift = link.isPushed() ? 1 : 0;
    const Vector2f position = area.d_min + Vector2f(shift, shift);
    ColourRect colours(colourOf(link));
    colours.modulateAlpha(link.getEffectiveAlpha());
    // drawText returns the x at which the text ends, so a start of 11 and an end of 61 give an
    // underline of 50.
    const float end = font->drawText(link.getGeometryBuffer(), link.getText(), position, &area, colours);
    drawUnderline(*font, link.getGeometryBuffer(), position, end - position.d_x, &area, colours);
}

} // namespace gui
