/*
 * Shows one tip window for changing components of rich text. SetTargetCompnent() attaches, sizes
 * and places it, or puts it away. updateSelf() runs the fade and the lifetime from m_elapsed, and
 * ends them by setting a null target. The size is that of the parsed text plus the look's frame.
 */
#include "gui/widgets/tips/component_tip.h"

#include "gui/system/system.h"

#include <cmath>

namespace gui {
namespace {

constexpr float kLifeSeconds = 10;
constexpr float kAppearSeconds = 0.2f;
constexpr float kBelowPointer = 32;

} // namespace

const String CompnentTip::WidgetTypeName = "CEGUI/CompnentTip";
const String CompnentTip::EventNamespace = "CompnentTip";

CompnentTip::CompnentTip(const String& type, const String& name) : Extended(type, name)
{
    // Otherwise the tip would catch the pointer whenever it lies under it.
    setMousePassThroughEnabled(true);
}

void CompnentTip::SetTargetCompnent(const RichEditboxComponent* component, bool inChat)
{
    m_isInChat = inChat;
    // This applies to the same target too, so each call starts the lifetime and the fade again.
    m_elapsed = 0;
    const bool isNew = std::exchange(m_target, component) != component;
    if (!component) {
        // The next showing thus begins transparent, until updateSelf() raises the alpha.
        setAlpha(0);
        if (getParent())
            getParent()->removeChild(this);
        setText("");
        hide();
        return;
    }
    if (isNew) {
        if (Window* sheet = system().getGUISheet(); sheet && !inChat)
            sheet->addChild(this);
        show();
        moveToFront();
    }
    // The size comes first, as the position depends on it.
    sizeSelf();
    positionSelf();
}

Sizef CompnentTip::getTextSize_impl() const
{
    const CEGUI::RenderedString& text = getRenderedString();
    Sizef size(0, 0);
    for (size_t line = 0; line < text.getLineCount(); ++line) {
        const Sizef lineSize = text.getPixelSize(this, line);
        // Lines of 60 by 16 and 80 by 20 make 80 by 36.
        size = {std::max(size.d_width, lineSize.d_width), size.d_height + lineSize.d_height};
    }
    return size;
}

Sizef CompnentTip::getTextSize() const
{
    const auto* renderer = dynamic_cast<const FalagardCompnenttip*>(d_windowRenderer);
    return renderer ? getTextSize_impl() + renderer->frameSize() : getTextSize_impl();
}

void CompnentTip::sizeSelf()
{
    const Sizef size = getTextSize();
    setSize({{0, std::ceil(size.d_width)}, {0, std::ceil(size.d_height)}});
}

void CompnentTip::positionSelf()
{
    const Vector2f pointer = system().pointerPosition();
    const Sizef size = getPixelSize();
    // On a display 800 wide, a tip 200 wide moves from a pointer at 700 back to 600. One wider
    // than the display starts at 0.
    const float x = std::min(pointer.d_x, system().renderer().getDisplaySize().d_width - size.d_width);
    // In a chat, a tip 40 high goes to 60 for a pointer at 100. At 30 it has no room above, and
    // goes below to 62.
    const bool isAbove = m_isInChat && pointer.d_y >= size.d_height;
    setPosition(pixels({std::max(x, 0.f), pointer.d_y + (isAbove ? -size.d_height : kBelowPointer)}));
}

void CompnentTip::updateSelf(float elapsed)
{
    Extended::updateSelf(elapsed);
    m_elapsed += elapsed;
    if (m_elapsed >= kLifeSeconds)
        SetTargetCompnent(nullptr, m_isInChat);
    else if (const float alpha = std::min(1.f, m_elapsed / kAppearSeconds); alpha != getAlpha())
        setAlpha(alpha);
}

void FalagardCompnenttip::render()
{
    getLookNFeel().getStateImagery(d_window->isEffectiveDisabled() ? "Disabled" : "Enabled").render(*d_window);
}

Sizef FalagardCompnenttip::frameSize() const
{
    // A window of 200 by 50 with a text area of 180 by 40 has a frame of 20 by 10. sizeSelf() adds
    // this to the text, so the area needs fixed margins, or the frame would change with the
    // window's size.
    return d_window->getPixelSize() -
           getLookNFeel().getNamedArea("TextArea").getArea().getPixelRect(*d_window).getSize();
}

void hideDefaultComponentTip()
{
    if (auto* tip = dynamic_cast<CompnentTip*>(system().getDefaultCompnenttip()))
        tip->SetTargetCompnent(nullptr);
}

} // namespace gui
