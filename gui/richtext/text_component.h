#pragma once

#include "gui/richtext/component.h"

#include <optional>
#include <string_view>

namespace gui {

/// A run of text in one font and one set of colours. The links are made of it, but only the plain kind is wrapped
/// and edited.
class RichEditboxTextComponent : public RichEditboxComponent {
public:
    /// Without a font it takes the GUI's default one.
    explicit RichEditboxTextComponent(std::wstring_view text = {}, const CEGUI::Font* font = nullptr);

    String getText() const;
    void setText(const String& text);
    std::wstring& characters() { return m_text; }
    const std::wstring& characters() const { return m_text; }

    const CEGUI::Font* getFont() const { return m_font; }
    void setFont(const CEGUI::Font* font) { m_font = font; }
    /// None for an empty name; an unknown one throws.
    void setFont(const String& name);
    const ColourRect& getColours() const { return m_colours; }
    void setColours(const ColourRect& colours) { m_colours = colours; }
    /// The colour of a one-pixel outline.
    std::optional<Colour> border;

    struct Fit {
        size_t count;
        Sizef size;
    };
    /// The characters from `first` on that fit in `width`, but no fewer than `atLeast`.
    Fit fit(size_t first, float width, size_t atLeast = 0) const;
    /// Plain text that looks like this one.
    std::shared_ptr<RichEditboxTextComponent> withText(std::wstring_view text) const;
    bool looksLike(const RichEditboxTextComponent& other) const;
    /// It was cut from the text before it at the end of a line, and joins that again when the lines are made anew.
    bool isWrapped = false;

    Sizef getPixelSize() const override;
    void draw(CEGUI::GeometryBuffer& buffer, const Vector2f& position, const ColourRect& tint,
              const Rectf* clip) const override;
    bool isTextType() const override { return true; }
    size_t GetMaxIndex() const override;
    float GetOffsetOfIndex(size_t index) const override;
    size_t GetIndexByWidth(float x) const override;
    size_t GetCharCount() const override { return m_text.size(); }
    bool isOnlySpace() const override;
    void writeMarkup(std::wstring& out) const override;
    String GeneratePureText() const override { return getText(); }

protected:
    RichEditboxTextComponent(ComponentKind kind, std::wstring_view text, const CEGUI::Font* font, uint32_t argb);

    void drawIn(const ColourRect& colours, bool underlined, CEGUI::GeometryBuffer& buffer, const Vector2f& position,
                const Rectf* clip) const;

private:
    bool isPlain() const { return GetType() == ComponentKind::Text; }
    const CEGUI::Font* effectiveFont() const;

    std::wstring m_text;
    const CEGUI::Font* m_font;
    ColourRect m_colours;
};

/// Null for a link, as for a picture.
inline RichEditboxTextComponent* asPlainText(RichEditboxComponent& component)
{
    return component.GetType() == ComponentKind::Text ? static_cast<RichEditboxTextComponent*>(&component) : nullptr;
}

} // namespace gui
