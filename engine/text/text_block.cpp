/*
 * Writes a text into the lines that its block holds in the pool, and draws those lines as textured
 * pieces. `SetText` and a changed underline rewrite the glyphs, while colours and effects are
 * applied at drawing time. Both `Render` methods go through `forEachPiece`, which clips the text
 * and works out, for each texture, what to take from it and where to put it. A block without lines
 * writes and draws nothing.
 */
#include "engine/text/text_block.h"

#include "engine/render/renderer.h"
#include "engine/text/font_manager.h"

#include <utility>

namespace Lorivane {
namespace {

constexpr FPOINT kShadowOffsets[] = {{1, 1}};
// The eight neighbours at a distance of one pixel, so a stroke costs eight extra draws for each
// piece.
constexpr FPOINT kStrokeOffsets[] = {{1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}};

} // namespace

// What one texture contributes to a drawing. `source` is in fractions of the texture's side,
// `destination` in the units of the corner given to `Render`.
struct CTextBlock::Piece {
    PictureHandle picture;
    FRECT source;
    FRECT destination;

    /// Into the renderer's batch.
    void draw(Renderer& renderer, FPOINT offset, QZCOLOR top, QZCOLOR bottom) const;
};

bool CTextBlock::SetText(std::wstring_view text)
{
    // Kept even if nothing can be written, so a later change of the underline tries again with it.
    m_text = text;
    return FillBitmap() > 0;
}

int CTextBlock::GetTextWidth() const
{
    return m_fonts.GetStringWidth(m_text, m_fontType);
}

int CTextBlock::GetTextHeight() const
{
    return m_fonts.GetFontTypeHeight(m_fontType);
}

bool CTextBlock::SetFontColor(QZCOLOR color, QZCOLOR gradual)
{
    m_look.color = color;
    m_look.gradual = gradual;
    return true;
}

bool CTextBlock::SetBkColor(QZCOLOR color)
{
    m_look.background = color;
    return true;
}

void CTextBlock::setEffect(Effect effect, QZCOLOR color)
{
    // The colour is stored even when it is transparent, so the getters answer what was set.
    m_look.effectColor = color;
    m_look.effect = color.a() ? effect : Effect::None;
}

bool CTextBlock::SetUnderline(bool underline)
{
    // The underline is part of the pixels, so a change rewrites the text. The flag is stored in
    // any case, and without a text it waits for the next one.
    return std::exchange(m_look.underline, underline) == underline || m_text.empty() || FillBitmap() > 0;
}

void CTextBlock::Release()
{
    for (int line : m_lines)
        m_fonts.GetFontTexturePool()->Release(line);
    // Makes a second call, such as the one from the destructor, harmless. The block then needs a
    // new line before it can show text again.
    m_lines.clear();
    m_look = {};
    m_text.clear();
}

int CTextBlock::FillBitmap()
{
    int written = 0;
    for (int id : m_lines) {
        CFontTexture* line = m_fonts.GetFontTexturePool()->GetFontTexture(id);
        if (!line)
            continue;
        int pen = 0;
        // The view ends at the first null character. `FillBitmap` of the manager answers negative
        // codes for failures; they count as 0, so a missing glyph takes no space.
        for (wchar_t character : std::wstring_view(m_text.c_str()))
            pen += std::max(m_fonts.FillBitmap(id, pen, 0, character, m_fontType, m_look.color, m_look.underline), 0);
        // Drawing ends at this width, so what is left of a longer earlier text further right is
        // not shown.
        line->textWidth = pen;
        written += pen;
    }
    return written;
}

template <class Draw>
void CTextBlock::forEachPiece(FPOINT corner, FPOINT scale, const FRECT* clip, Draw draw) const
{
    if (m_text.empty())
        return;
    for (int id : m_lines) {
        const CFontTexture* line = m_fonts.GetFontTexturePool()->GetFontTexture(id);
        if (!line)
            continue;
        const FRECT whole(0, 0, line->textWidth, line->textHeight);
        const FRECT& wanted = clip ? *clip : whole;
        // The clip may reach beyond the text on any side; only the overlap is drawn.
        const float top = std::max(wanted.top, 0.0f);
        const float bottom = std::min(wanted.bottom, whole.bottom);

        float start = 0;
        for (const CFontTextureInfo& piece : line->pieces) {
            const float size = piece.texture->size();
            // `start` is where this piece begins within the line. For a text 300 wide in pieces of
            // 256 and a clip from 250 to 280, the first piece gives 250 to 256 and the second 256
            // to 280, which is 0 to 24 in its own texture.
            const float left = std::max(wanted.left, start);
            const float right = std::min({wanted.right, whole.right, start + size});
            if (left < right && top < bottom) {
                FRECT source = FRECT(left, top, right, bottom) + FPOINT(-start, piece.top());
                source /= size;
                // Measured from the clip's corner and not from the overlap, so a clip that starts
                // at -10 leaves 10 empty pixels before the text.
                const FRECT destination((left - wanted.left) * scale.x, (top - wanted.top) * scale.y,
                                        (right - wanted.left) * scale.x, (bottom - wanted.top) * scale.y);
                draw(Piece{piece.texture->handle, source, destination + corner});
            }
            start += size;
        }
    }
}

void CTextBlock::Piece::draw(Renderer& renderer, FPOINT offset, QZCOLOR top, QZCOLOR bottom) const
{
    const FRECT place = destination + offset;
    // The corners are given going round the rectangle, so the two at the top come first and last.
    const QZCOLOR corners[] = {top, bottom, bottom, top};
    renderer.LazyDrawPicture(
        {.handle = picture, .pRect = &place, .pColor = corners, .colorCount = 4, .pSrcrect = &source});
}

std::span<const FPOINT> CTextBlock::effectOffsets() const
{
    switch (m_look.effect) {
    case Effect::Shadow: return kShadowOffsets;
    case Effect::Stroke: return kStrokeOffsets;
    default: return {};
    }
}

// In two passes, so that no piece's stroke covers its neighbour's glyphs.
bool CTextBlock::Render(Renderer* renderer, float x, float y, const FRECT* clip)
{
    if (!renderer)
        return false;
    forEachPiece({x, y}, {1, 1}, clip, [&](const Piece& piece) {
        if (m_look.background.a())
            renderer->DrawBox(piece.destination, m_look.background, QZFILL_WIREFRAME);
        for (FPOINT offset : effectOffsets())
            piece.draw(*renderer, offset, m_look.effectColor, m_look.effectColor);
    });
    drawGlyphs(*renderer, {x, y}, {1, 1}, clip);
    return true;
}

void CTextBlock::drawGlyphs(Renderer& renderer, FPOINT corner, FPOINT scale, const FRECT* clip) const
{
    forEachPiece(corner, scale, clip,
                 [&](const Piece& piece) { piece.draw(renderer, {}, m_look.color, m_look.gradual); });
}

bool CTextBlock::Render(Renderer* renderer, FPOINT centre, FPOINT scale, const FRECT* clip)
{
    if (!renderer)
        return false;
    // As written, which spares measuring the text in every frame.
    const CFontTexture* line = m_lines.empty() ? nullptr : m_fonts.GetFontTexturePool()->GetFontTexture(m_lines[0]);
    // Half of the scaled size is taken off the centre: a line of 100 by 20 at scale 2 around (200,
    // 100) starts at (100, 80). A line the pool has released counts as size 0, and nothing is
    // drawn for it.
    const FPOINT size = line ? FPOINT(line->textWidth * scale.x, line->textHeight * scale.y) : FPOINT();
    drawGlyphs(*renderer, centre - size * 0.5f, scale, clip);
    return true;
}

} // namespace Lorivane
