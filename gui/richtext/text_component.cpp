/*
 * Measures, draws and writes out a run of text. Nearly all measuring goes through fit, which walks
 * the glyphs once and serves the size of the run, the place of an index and the index under a
 * point. Drawing replaces line breaks just as measuring does, so that both agree on widths. Plain
 * text has a place before and after each character, while the kinds built on it leave such
 * questions to the base class and count as one piece.
 */
#include "gui/richtext/text_component.h"

#include "gui/richtext/markup_writer.h"
#include "gui/system/system.h"
#include "gui/text/markup.h"
#include "gui/text/strings.h"
#include "gui/text/underline.h"

#include <limits>

namespace gui {
namespace {

constexpr uint32_t kWhite = 0xFFFFFFFF;
// As a width for fit, plus this means no limit, and minus this means to stop as soon as the
// demanded characters are taken.
constexpr float kEndless = std::numeric_limits<float>::infinity();

/// The keyboard's line holds the line breaks of its box.
wchar_t shown(wchar_t character)
{
    // The stored text keeps its breaks; only measuring and drawing see a space.
    return character == L'\n' ? L' ' : character;
}

} // namespace

RichEditboxTextComponent::RichEditboxTextComponent(std::wstring_view text, const CEGUI::Font* font)
    : RichEditboxTextComponent(ComponentKind::Text, text, font, kWhite)
{
}

RichEditboxTextComponent::RichEditboxTextComponent(ComponentKind kind, std::wstring_view text, const CEGUI::Font* font,
                                                   uint32_t argb)
    : RichEditboxComponent(kind), m_text(text), m_font(font), m_colours(Colour(argb))
{
}

String RichEditboxTextComponent::getText() const
{
    return fromWide(m_text);
}

void RichEditboxTextComponent::setText(const String& text)
{
    m_text = toWide(text);
}

void RichEditboxTextComponent::setFont(const String& name)
{
    m_font = name.empty() ? nullptr : &CEGUI::FontManager::getSingleton().get(name);
}

const CEGUI::Font* RichEditboxTextComponent::effectiveFont() const
{
    // Looked up at each use, so a run without its own font follows a change of the default one.
    // The answer can be null, which callers must check.
    return m_font ? m_font : system().context().getDefaultFont();
}

// Measures as the font's getTextExtent and getCharAtPixel do, in one pass and without a copy of the text.
RichEditboxTextComponent::Fit RichEditboxTextComponent::fit(size_t first, float width, size_t atLeast) const
{
    const CEGUI::Font* font = effectiveFont();
    // Without a font all the rest counts as fitting and takes no room, so a caller that moves on
    // by the count still reaches the end.
    if (!font)
        return {m_text.size() - first, {0, 0}};
    size_t count = 0;
    float pen = 0, inked = 0;
    // first may equal the length, which gives no characters but still a line's height; a greater
    // value throws.
    for (const wchar_t character : std::wstring_view(m_text).substr(first)) {
        // A character without a glyph has no width, but it is counted, so that count stays an
        // index into the text.
        if (const CEGUI::FontGlyph* glyph = font->getGlyphData(shown(character))) {
            // With advances of 10 and a width of 25, the third character would end at 30, so two
            // fit. With a width of 5 and atLeast 1, one is taken all the same.
            if (count >= atLeast && pen + glyph->getAdvance() > width)
                break;
            // The ink of a glyph can reach past its advance, as in slanted type, so the widest
            // reach is kept beside the pen.
            inked = std::max(inked, pen + glyph->getRenderedAdvance(1));
            pen += glyph->getAdvance();
        }
        ++count;
    }
    return {count, {std::max(pen, inked), font->getFontHeight() + lineSpace}};
}

std::shared_ptr<RichEditboxTextComponent> RichEditboxTextComponent::withText(std::wstring_view text) const
{
    // Passes on m_font and not the effective font, so that a run on the default font stays on it.
    // isWrapped isn't copied: the caller has to set it.
    auto other = std::make_shared<RichEditboxTextComponent>(text, m_font);
    other->m_colours = m_colours;
    other->border = border;
    other->lineSpace = lineSpace;
    return other;
}

bool RichEditboxTextComponent::looksLike(const RichEditboxTextComponent& other) const
{
    // Compares the fonts as set: a run without one differs from a run that names the default font.
    return m_font == other.m_font && border == other.border && m_colours.d_top_left == other.m_colours.d_top_left &&
           m_colours.d_bottom_right == other.m_colours.d_bottom_right;
}

Sizef RichEditboxTextComponent::getPixelSize() const
{
    return fit(0, kEndless).size;
}

void RichEditboxTextComponent::draw(CEGUI::GeometryBuffer& buffer, const Vector2f& position, const ColourRect& tint,
                                    const Rectf* clip) const
{
    drawIn(tinted(m_colours, tint), false, buffer, position, clip);
}

void RichEditboxTextComponent::drawIn(const ColourRect& colours, bool underlined, CEGUI::GeometryBuffer& buffer,
                                      const Vector2f& position, const Rectf* clip) const
{
    const CEGUI::Font* font = effectiveFont();
    if (!font)
        return;
    String text = getText();
    for (size_t index = 0; index < text.size(); ++index)
        text[index] = shown(text[index]);
    const float end = drawText(*font, buffer, text, position, clip, colours, border);
    if (underlined)
        drawUnderline(*font, buffer, position, end - position.d_x, clip, colours);
}

size_t RichEditboxTextComponent::GetMaxIndex() const
{
    return isPlain() ? m_text.size() : 1;
}

float RichEditboxTextComponent::GetOffsetOfIndex(size_t index) const
{
    if (!isPlain())
        return RichEditboxComponent::GetOffsetOfIndex(index);
    // No glyph fits in a width of minus infinity, so the measuring ends after index characters:
    // index 3 with advances of 10 gives 30.
    return fit(0, -kEndless, index).size.d_width;
}

size_t RichEditboxTextComponent::GetIndexByWidth(float x) const
{
    if (!isPlain())
        return RichEditboxComponent::GetIndexByWidth(x);
    // Finds the characters wholly left of x, then rounds at the middle of the next. With advances
    // of 10, x = 24 gives index 2 and x = 26 gives 3. Past the end there is no next character, and
    // the index stays at the length.
    const Fit before = fit(0, x);
    const Fit under = fit(before.count, -kEndless, 1);
    return before.count + (under.count > 0 && x > before.size.d_width + under.size.d_width / 2);
}

bool RichEditboxTextComponent::isOnlySpace() const
{
    // An empty run is not "only space", and neither is one with a line break.
    return !m_text.empty() && m_text.find_first_not_of(L' ') == m_text.npos;
}

void RichEditboxTextComponent::writeMarkup(std::wstring& out) const
{
    // The temporary ends with the statement, and that completes the element.
    MarkupElement(out, L"T").textIfAny(L"t", m_text).colour(L"c", m_colours);
}

} // namespace gui
