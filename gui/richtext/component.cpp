/*
 * Implements what all pieces of rich text share: generating their mark-up, firing their mouse
 * events and adding margins to a size. The subclasses supply writeMarkup, and GenerateParseText
 * turns its wide text into a String.
 */
#include "gui/richtext/component.h"

#include "gui/richtext/markup_writer.h"
#include "gui/text/strings.h"

namespace gui {

String RichEditboxComponent::GenerateParseText() const
{
    std::wstring markup;
    writeMarkup(markup);
    return fromWide(markup);
}

void RichEditboxComponent::onMouseButtonDown(MouseEventArgs& e)
{
    // The flag is read only after these handlers have run, so one that calls SetGuideState(false)
    // prevents the guide event. Otherwise each left tap fires it again.
    fireEvent(EventMouseButtonDown, e, EventNamespace);
    if (e.button == CEGUI::LeftButton && m_hasGuide)
        fire(EventGuideEnd);
}

void RichEditboxComponent::onMouseEnter()
{
    m_isHovered = true;
    fire(EventMouseEnter);
}

void RichEditboxComponent::onMouseLeave()
{
    m_isHovered = false;
    fire(EventMouseLeave);
}

void RichEditboxComponent::fire(const String& event, const String& eventNamespace)
{
    RichEditBoxCoponentEventArgs args(this);
    fireEvent(event, args, eventNamespace);
}

Sizef RichEditboxComponent::padded(const Sizef& size) const
{
    return {size.d_width + margins.left() + margins.right(),
            size.d_height + margins.top() + margins.bottom() + lineSpace};
}

void RichEditboxBreakLineComponent::writeMarkup(std::wstring& out) const
{
    MarkupElement(out, L"B");
}

} // namespace gui
