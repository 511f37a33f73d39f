/*
 * Packs glyph pixels into square textures, left to right in rows, and hands out an image for each
 * glyph. `add` gets a corner from `reserve`, which starts a new row or texture when the current
 * one is full, and then copies the pixels there.
 */
#include "gui/text/glyph_pages.h"

namespace gui {
namespace {

constexpr int kPageSide = 512;
/// Keeps filtering from mixing neighbours.
constexpr int kMargin = 2;

} // namespace

CEGUI::Image& GlyphPages::add(CEGUI::utf32 codePoint, base::ByteView pixels, int width, int height,
                              const Vector2f& offset)
{
    // Up to 508 pixels a side fit: 508 plus both margins is 512. A larger glyph still gets an
    // image, but an empty one.
    if (std::max(width, height) + 2 * kMargin > kPageSide)
        width = height = 0;
    const Rectf area(reserve(codePoint, width, height), Sizef(width, height));
    if (width > 0 && height > 0)
        m_pages.back()->blitFromMemory(pixels.data(), area);
    // A deque doesn't move its elements when it grows at the end, so references given out earlier
    // stay valid.
    return m_images.emplace_back(std::to_string(codePoint), m_pages.back(), area, offset, CEGUI::ASM_Disabled,
                                 Sizef(kPageSide, kPageSide));
}

Vector2f GlyphPages::reserve(CEGUI::utf32 codePoint, int width, int height)
{
    if (m_x + width + kMargin > kPageSide) {
        m_x = kMargin;
        m_y = m_rowBottom;
    }
    if (m_pages.empty() || m_y + height + kMargin > kPageSide) {
        String name = m_fontName + "_auto_glyph_images_" + std::to_string(codePoint);
        while (m_renderer.isTextureDefined(name)) // by an earlier font of that name, which windows still show
            name += '+';
        m_pages.push_back(&m_renderer.createTexture(name, Sizef(kPageSide, kPageSide)));
        m_x = m_y = m_rowBottom = kMargin;
    }
    const Vector2f corner(m_x, m_y);
    m_x += width + kMargin;
    m_rowBottom = std::max(m_rowBottom, m_y + height + kMargin);
    return corner;
}

void GlyphPages::clear()
{
    // The images refer to the textures, so they go first. The pen position may stay as it is,
    // since `reserve` resets it when there are no pages.
    m_images.clear();
    for (CEGUI::Texture* page : std::exchange(m_pages, {}))
        m_renderer.destroyTexture(*page);
}

} // namespace gui
