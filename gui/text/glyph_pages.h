#pragma once

#include "base/bytes.h"
#include "gui/library.h"

#include <deque>
#include <vector>

namespace gui {

/// The textures that one font's glyphs are packed into, row by row as they come.
class GlyphPages {
public:
    GlyphPages(CEGUI::Renderer& renderer, const String& fontName) : m_renderer(renderer), m_fontName(fontName) {}
    GlyphPages(const GlyphPages&) = delete;
    ~GlyphPages() { clear(); }

    /// An image of these RGBA pixels, valid until `clear`. It is empty when they don't fit on a page.
    CEGUI::Image& add(CEGUI::utf32 codePoint, base::ByteView pixels, int width, int height, const Vector2f& offset);
    void clear();

private:
    /// Where the next glyph of that size goes.
    Vector2f reserve(CEGUI::utf32 codePoint, int width, int height);

    CEGUI::Renderer& m_renderer;
    String m_fontName;
    std::vector<CEGUI::Texture*> m_pages;
    std::deque<CEGUI::BasicImage> m_images;
    int m_x = 0;
    int m_y = 0;
    int m_rowBottom = 0;
};

} // namespace gui
