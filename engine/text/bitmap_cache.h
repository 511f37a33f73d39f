#pragma once

#include "engine/text/font_face.h"

#include <unordered_map>
#include <vector>

struct FT_SizeRec_;

namespace Lorivane {

/// The glyphs of one font at one size, each rendered when it is first needed.
class CBitmapCache {
public:
    /// As wide as the glyph's advance and as high as the font; white, with the coverage as alpha.
    struct BitmapWrap {
        std::vector<uint32_t> pixels;
        int useCount = 0;
        int width = 0;
        int height = 0;
    };

    /// Null when the font doesn't come in that size.
    static std::unique_ptr<CBitmapCache> create(std::shared_ptr<FontFace> face, int pixelSize);

    CBitmapCache(const CBitmapCache&) = delete;
    CBitmapCache& operator=(const CBitmapCache&) = delete;
    ~CBitmapCache();

    /// Counts as a use. Good until the next `gc`; null when the glyph can't be rendered.
    const BitmapWrap* GetBitmap(wchar_t character);
    int GetCharWidth(wchar_t character);

    // In pixels from the top of a line.
    int GetFontHeight() const { return m_height; }
    int GetFontUnderlinePosition() const { return m_underlinePosition; }
    int GetFontUnderlineThickness() const { return m_underlineThickness; }
    /// How far the tallest of some common glyphs rises above the base line.
    int GetBaseLine();

    /// A glyph survives as many collections as it was used.
    void gc();
    void Release() { m_glyphs.clear(); }
    size_t glyphCount() const { return m_glyphs.size(); }

private:
    CBitmapCache(std::shared_ptr<FontFace> face, FT_SizeRec_* size) : m_face(std::move(face)), m_size(size) {}
    void Initialize();
    /// Leaves the glyph in the face's slot.
    bool render(wchar_t character);
    BitmapWrap* CreateCharBitmap(wchar_t character);

    std::shared_ptr<FontFace> m_face;
    FT_SizeRec_* m_size;
    int m_height = 0;
    int m_ascent = 0;
    int m_underlinePosition = 0;
    int m_underlineThickness = 0;
    std::unordered_map<wchar_t, BitmapWrap> m_glyphs;
};

} // namespace Lorivane
