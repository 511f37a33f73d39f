#pragma once

#include "gui/library.h"

#include <optional>

namespace gui {

inline constexpr CEGUI::argb_t kOpaqueWhite = 0xFFFFFFFF, kOpaqueBlack = 0xFF000000;

/// Throws CEGUI::UnknownObjectException when there is no such picture.
const CEGUI::Image* requireImage(const String& imageset, const String& image);
/// Null when there is no such picture.
const CEGUI::Image* findImage(const String& imageset, const String& image);

inline ColourRect faded(ColourRect colours, float alpha)
{
    colours.modulateAlpha(alpha);
    return colours;
}

/// Draws the lines of `text` below one another.
void drawLines(const CEGUI::RenderedString& text, const Window* window, CEGUI::GeometryBuffer& buffer,
               Vector2f position, const ColourRect& tint, const Rectf* clip);

/// Draws into one window, in its own coordinates, with the parts of its look. A part that the look lacks throws.
class Painter {
public:
    explicit Painter(Window& window);

    Rectf area(const String& name) const;
    Rectf areaOr(const String& name, const Rectf& otherwise) const;
    Rectf wholeWindow() const { return {Vector2f(0, 0), m_window.getPixelSize()}; }
    ColourRect faded(const ColourRect& colours) const { return gui::faded(colours, m_window.getEffectiveAlpha()); }
    ColourRect faded(CEGUI::argb_t colour) const { return faded(ColourRect(colour)); }

    bool hasImagery(const String& state) const { return m_look.isStateImageryPresent(state); }
    void imagery(const String& state) const;
    void imagery(const String& state, const Rectf& over, const Rectf* clip = nullptr) const;
    void enabledOrDisabled() const { imagery(m_window.isEffectiveDisabled() ? "Disabled" : "Enabled"); }
    void section(const String& name, const Rectf& over, const Rectf* clip) const;

    // These draw nothing for a null image.
    void stretched(const CEGUI::Image* image, const Rectf& over, const ColourRect& colours,
                   const Rectf* clip = nullptr) const;
    void atOwnSize(const CEGUI::Image* image, const Vector2f& corner, const ColourRect& colours,
                   const Rectf* clip = nullptr) const;

    float widthOf(const String& text) const { return m_window.getFont() ? m_window.getFont()->getTextExtent(text) : 0; }
    /// Plain text in the window's font.
    void text(const String& text, const Vector2f& position, const Rectf& clip, const ColourRect& colours,
              std::optional<Colour> outline) const;
    /// The window's own text in the middle of `area`, `lowered` by some pixels.
    void caption(const Rectf& area, const ColourRect& colours, float lowered = 0) const;

private:
    Window& m_window;
    const CEGUI::WidgetLookFeel& m_look;
};

/// The renderer of a widget that knows how it is drawn: it calls `draw(const Painter&)`.
template <class Widget>
class WidgetRenderer : public CEGUI::WindowRenderer {
public:
    explicit WidgetRenderer(const String& type) : WindowRenderer(type) {}

    void render() override { dynamic_cast<Widget&>(*d_window).draw(Painter(*d_window)); }
};

/// Stores the value and, if it is a new one, has the window drawn again. Says whether it was new.
template <class T>
bool setAndRedraw(Window& window, T& member, const std::type_identity_t<T>& value)
{
    if (member == value)
        return false;
    member = value;
    window.invalidate();
    return true;
}

} // namespace gui
