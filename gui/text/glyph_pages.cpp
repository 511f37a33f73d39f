#include "gui/text/glyph_pages.h"

namespace gui {
namespace {

constexpr int PAGE_SIDE = 512;
/// Keeps filtering from mixing neighbours.
constexpr int MARGIN = 2;

} // namespace

CEGUI::Image& GlyphPages::add(CEGUI::utf32 codePoint, base::ByteView pixels, int width, int height,
                              const Vector2f& offset)
{
    if (std::max(width, height) + 2 * MARGIN > PAGE_SIDE)
        width = height = 0;
    const Rectf area(reserve(codePoint, width, height), Sizef(width, height));
    if (width > 0 && height > 0)
        m_pages.back()->blitFromMemory(pixels.data(), area);
    return m_images.emplace_back(std::to_string(codePoint), m_pages.back(), area, offset, CEGUI::ASM_Disabled,
                                 Sizef(PAGE_SIDE, PAGE_SIDE));
}

Vector2f GlyphPages::reserve(CEGUI::utf32 codePoint, int width, int height)
{
    if (m_x + width + MARGIN > PAGE_SIDE) {
        m_x = MARGIN;
        m_y = m_rowBottom;
    }
    if (m_pages.empty() || m_y + height + MARGIN > PAGE_SIDE) {
        const String name = m_fontName + "_auto_glyph_images_" + std::to_string(codePoint);
        m_pages.push_back(&m_renderer.createTexture(name, Sizef(PAGE_SIDE, PAGE_SIDE)));
        m_x = m_y = m_rowBottom = MARGIN;
    }
    const Vector2f corner(m_x, m_y);
    m_x += width + MARGIN;
    m_rowBottom = std::max(m_rowBottom, m_y + height + MARGIN);
    return corner;
}

void GlyphPages::clear()
{
    m_images.clear();
    for (CEGUI::Texture* page : std::exchange(m_pages, {}))
        m_renderer.destroyTexture(*page);
}

} // namespace gui
