/*
 * Draws the edit boxes and blinks their caret. WithCaret's update decides over time whether the
 * caret shows and asks for a redraw when that changes; the render methods read the result. The
 * single-line box scrolls its text to the caret first, then draws selection, text and caret from
 * the same left edge, which it keeps for turning later screen points into text positions.
 */
#include "gui/widgets/renderers/editbox_renderers.h"

#include "gui/system/system.h"
#include "gui/widgets/editbox.h"
#include "gui/widgets/painter.h"

#include <algorithm>

namespace gui {

template <class Base>
void WithCaret<Base>::update(float elapsed)
{
    Window& box = *this->d_window;
    // The topmost box is the target from the start, but keys come only after a tap.
    const bool hasFocus = system().getKeyboardTargetWindow() == &box && box.isActive() && of(box).isEditArea() &&
                          !box.isEffectiveDisabled();
    this->d_caretBlinkElapsed += elapsed;
    // Without focus the timer stays at 0 and the caret counts as shown, so it appears at once when
    // focus comes and then stays for a full period.
    if (!hasFocus || this->d_caretBlinkElapsed > this->d_caretBlinkTimeout) {
        this->d_caretBlinkElapsed = 0;
        this->d_showCaret = !hasFocus || !this->d_showCaret;
    }
    setAndRedraw(box, m_caretShows, hasFocus && (this->d_showCaret || !this->d_blinkCaret));
}

template class WithCaret<CEGUI::FalagardEditbox>;
template class WithCaret<CEGUI::FalagardMultiLineEditbox>;

String FalagardEditbox::shownText() const
{
    // In a masked box this holds the mask characters, so that widths and hits are measured on what
    // is drawn.
    String text;
    setupVisualString(text);
    return text;
}

// Moves the text no further than the caret needs. With room 100 and offset -30, a caret at 150
// gives -50 and one at 10 gives -10. At the end of the text the offset is worked out afresh: a
// caret at 130 gives -30, one at 60 gives 0. Elsewhere a read-only box keeps its offset.
void FalagardEditbox::scrollToCaret(float room, float caretPlace, bool isCaretAtEnd)
{
    if (isCaretAtEnd)
        d_lastTextOffset = std::min(0.f, room - caretPlace);
    else if (!editboxIsReadOnly())
        d_lastTextOffset = std::min(std::max(d_lastTextOffset, -caretPlace), room - caretPlace);
}

void FalagardEditbox::render()
{
    auto& box = dynamic_cast<Editbox&>(*d_window);
    if (box.isFrameEnabled())
        renderBaseImagery(getLookNFeel());
    const CEGUI::Font* font = box.getFont();
    if (!font)
        return;

    const Painter painter(box);
    const Rectf area = painter.area("TextArea");
    const String text = shownText();
    const auto placeOf = [&](size_t index) { return font->getTextAdvance(text.substr(0, index)); };
    const CEGUI::ImagerySection& caret = getLookNFeel().getImagerySection("Caret");
    const float caretPlace = placeOf(box.getCaretIndex());
    // The caret's width is taken off the room, so that it still fits behind the last character.
    scrollToCaret(area.getWidth() - caret.getBoundingRect(box, area).getWidth(), caretPlace,
                  box.getCaretIndex() >= text.size());
    m_textLeft = area.left() + d_lastTextOffset;

    const size_t start = box.getSelectionStartIndex(), end = box.getSelectionEndIndex();
    if (start != end)
        painter.imagery(!box.isReadOnly() && box.isActive() ? "ActiveSelection" : "InactiveSelection",
                        {m_textLeft + placeOf(start), area.top(), m_textLeft + placeOf(end), area.bottom()}, &area);

    ColourRect selected;
    setColourRectToSelectedTextColour(selected);
    const float top = area.top() + (area.getHeight() - font->getFontHeight()) / 2;
    // Each piece is placed by the width of all the text before it, so the three join up; empty
    // ones are skipped.
    const auto drawPart = [&](size_t from, size_t to, const ColourRect& colours) {
        if (from < to)
            painter.text(text.substr(from, to - from), {m_textLeft + placeOf(from), top}, area, painter.faded(colours),
                         {});
    };
    drawPart(0, start, box.GetNormalColourRect());
    drawPart(start, end, selected);
    drawPart(end, text.size(), box.GetNormalColourRect());

    if (m_caretShows)
        painter.section("Caret", {m_textLeft + caretPlace, area.top(), area.right(), area.bottom()}, &area);
}

size_t FalagardEditbox::getTextIndexFromPosition(const Vector2f& screenPoint) const
{
    const CEGUI::Font* font = d_window->getFont();
    const float x = CEGUI::CoordConverter::screenToWindowX(*d_window, screenPoint.d_x);
    // This uses the left edge of the last drawing, so a point hits the character that is seen
    // there. Without a font it gives 0.
    return font ? font->getCharAtPixel(shownText(), x - m_textLeft) : 0;
}

Rectf FalagardMultiLineEditbox::getTextRenderArea() const
{
    Rectf area = WithCaret::getTextRenderArea();
    const CEGUI::Font* font = d_window->getFont();
    if (!font || area.getWidth() <= 0) // then it doesn't wrap
        return area;
    // The area grows to the widest character in the text, so that a wrapped line has room for at
    // least one.
    for (const CEGUI::utf32 character : d_window->getText())
        if (const CEGUI::FontGlyph* glyph = font->getGlyphData(character))
            area.setWidth(std::max(area.getWidth(), glyph->getAdvance()));
    return area;
}

void FalagardMultiLineEditbox::render()
{
    if (dynamic_cast<MultiLineEditbox&>(*d_window).isFrameEnabled())
        cacheEditboxBaseImagery();
    const Rectf area = getTextRenderArea();
    // The caret is drawn after the text and with the same, perhaps widened, area, so that both
    // agree on the lines.
    cacheTextLines(area);
    if (m_caretShows)
        cacheCaretImagery(area);
}

} // namespace gui
