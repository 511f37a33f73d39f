/*
 * Renders characters with FreeType into white bitmaps with the coverage as alpha, and caches them
 * by character. Each cache has its own FT_Size on a face that others may share, so it activates
 * that size before it loads a glyph. The result lands in the face's one glyph slot and has to be
 * read before the next load. GetBitmap raises a glyph's use count and gc lowers it, dropping those
 * that have reached 0.
 */
#include "engine/text/bitmap_cache.h"

#include <freetype/freetype.h>
#include <freetype/ftsizes.h>

#include <algorithm>

namespace Lorivane {
namespace {

constexpr int kLargestGlyphSide = 4096; // only a damaged font has more

uint32_t GetCharPixel_Gray(const FT_Bitmap& bitmap, int x, int y)
{
    return bitmap.buffer[ptrdiff_t(y) * bitmap.pitch + x];
}

// Eight pixels share a byte, the leftmost in the highest bit: x = 10 reads byte 1 with the mask
// 0x20.
uint32_t GetCharPixel_Bit(const FT_Bitmap& bitmap, int x, int y)
{
    return bitmap.buffer[ptrdiff_t(y) * bitmap.pitch + x / 8] & 0x80 >> x % 8 ? 255 : 0;
}

} // namespace

std::unique_ptr<CBitmapCache> CBitmapCache::create(std::shared_ptr<FontFace> face, int pixelSize)
{
    if (pixelSize < 0 || pixelSize > kLargestGlyphSide)
        return nullptr;
    FT_Size size = nullptr;
    // A font of fixed bitmaps has no design measures to scale.
    if (face->get()->units_per_EM == 0 || FT_New_Size(face->get(), &size) != 0)
        return nullptr;
    // From here on the cache owns the size, so the returns below free it through the destructor.
    std::unique_ptr<CBitmapCache> cache(new CBitmapCache(std::move(face), size));
    // FT_Set_Pixel_Sizes changes the face's active size, which might otherwise be another cache's.
    FT_Activate_Size(size);
    if (FT_Set_Pixel_Sizes(size->face, 0, pixelSize) != 0)
        return nullptr;
    cache->Initialize();
    // The height enters the buffer size of each glyph, so a negative or huge one is refused.
    return cache->m_height >= 0 && cache->m_height <= kLargestGlyphSide ? std::move(cache) : nullptr;
}

CBitmapCache::~CBitmapCache()
{
    // The destructor's body runs before m_face is released, so the face still exists, as
    // FT_Done_Size needs.
    FT_Done_Size(m_size);
}

void CBitmapCache::Initialize()
{
    const FT_Face face = m_face->get();
    // Scales font units to pixels and rounds: 1200 units of 1000 per em at 16 pixels are 19.2, so
    // 19. The check in create keeps the divisor from being 0.
    const auto pixels = [&](double units) { return int(m_size->metrics.y_ppem * units / face->units_per_EM + 0.5); };
    m_height = pixels(face->height);
    m_ascent = pixels(face->ascender);
    // FreeType measures this position upwards from the base line, so a negative one ends up below
    // it.
    m_underlinePosition = m_ascent - pixels(face->underline_position);
    m_underlineThickness = std::max(pixels(face->underline_thickness), 1);
}

bool CBitmapCache::render(wchar_t character)
{
    FT_Activate_Size(m_size);
    if (FT_Load_Char(m_face->get(), character, FT_LOAD_DEFAULT) != 0)
        return false;
    // Loading has measured the bitmap; rendering would allocate it, however large.
    const FT_GlyphSlot slot = m_face->get()->glyph;
    // Grey and mono are the two modes that the GetCharPixel functions read; others count as
    // failure.
    return std::max(slot->bitmap.width, slot->bitmap.rows) <= kLargestGlyphSide &&
           FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) == 0 &&
           (slot->bitmap.pixel_mode == FT_PIXEL_MODE_GRAY || slot->bitmap.pixel_mode == FT_PIXEL_MODE_MONO);
}

CBitmapCache::BitmapWrap* CBitmapCache::CreateCharBitmap(wchar_t character)
{
    if (!render(character))
        return nullptr;
    const FT_GlyphSlotRec& slot = *m_face->get()->glyph;
    // The advance is in 64ths of a pixel: 640 gives 10. A negative one gives an empty glyph of
    // width 0.
    const int width = int(std::clamp<FT_Pos>(slot.advance.x >> 6, 0, kLargestGlyphSide));
    // The count starts at 1, so a glyph made only to be measured also survives one collection.
    BitmapWrap glyph{std::vector<uint32_t>(size_t(width) * m_height), 1, width, m_height};

    const int left = std::max(slot.bitmap_left, 0);
    const int top = std::max(m_ascent - slot.bitmap_top, 0);
    // Clips to the cell: 9 columns starting at 2 in a width of 10 leave 8. A result of 0 or less
    // skips the loop.
    const int columns = std::min<int>(slot.bitmap.width, width - left);
    const int rows = std::min<int>(slot.bitmap.rows, m_height - top);
    const auto coverage = slot.bitmap.pixel_mode == FT_PIXEL_MODE_MONO ? GetCharPixel_Bit : GetCharPixel_Gray;
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns; ++x)
            glyph.pixels[(top + y) * width + left + x] = 0xFFFFFF | coverage(slot.bitmap, x, y) << 24;
    // The map doesn't move its elements when it grows, so the pointer survives later insertions,
    // but not Release.
    return &(m_glyphs[character] = std::move(glyph));
}

const CBitmapCache::BitmapWrap* CBitmapCache::GetBitmap(wchar_t character)
{
    const auto cached = m_glyphs.find(character);
    if (cached == m_glyphs.end())
        return CreateCharBitmap(character);
    ++cached->second.useCount;
    return &cached->second;
}

int CBitmapCache::GetCharWidth(wchar_t character)
{
    const auto cached = m_glyphs.find(character);
    const BitmapWrap* glyph = cached == m_glyphs.end() ? CreateCharBitmap(character) : &cached->second;
    return glyph ? glyph->width : 0;
}

int CBitmapCache::GetBaseLine()
{
    // Only the face's slot is used, so probing adds nothing to the cache.
    constexpr std::wstring_view kProbe = L"abcdefghijklmnopqrstuvwxyz0123456789_这是一个测试";
    int highest = 0;
    for (wchar_t character : kProbe)
        if (render(character))
            highest = std::max(highest, m_face->get()->glyph->bitmap_top);
    return highest;
}

void CBitmapCache::gc()
{
    // Erasing comes first: a count of 1 drops to 0 now and the glyph goes next time, and no count
    // falls below 0.
    std::erase_if(m_glyphs, [](const auto& entry) { return entry.second.useCount == 0; });
    for (auto& [character, glyph] : m_glyphs)
        --glyph.useCount;
}

} // namespace Lorivane
