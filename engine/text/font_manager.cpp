/*
 * Holds the fonts by type number and the text blocks by id, and connects both with one pool of
 * line textures. A new block is given a line as wide as its text; when its text is set, it calls
 * back into `FillBitmap` here for each character, which copies the glyph from the font's cache
 * into that line. Drawing then needs only the block's id. Fonts must be added before text is made,
 * since an unknown type has height 0 and gets no line.
 */
#include "engine/text/font_manager.h"

#include "base/survive.h"
#include "engine/render/renderer.h"

namespace Lorivane {

CFontManager::CFontManager(Renderer& renderer) : m_renderer(renderer), m_pool(renderer) {}

bool CFontManager::InitFreetype()
{
    m_library = openFreeType();
    return m_library != nullptr;
}

bool CFontManager::AddFontType(int type, const std::wstring& path, int pixelSize)
{
    // The map holds weak pointers, so a second size of the same path shares the open face, and a
    // face that nobody uses any more is opened afresh.
    std::shared_ptr<FontFace> face = m_faces[path].lock();
    if (!face && m_library)
        m_faces[path] = face = FontFace::open(m_library, path);
    std::unique_ptr<CBitmapCache> glyphs = face ? CBitmapCache::create(face, pixelSize) : nullptr;
    if (!glyphs)
        return false;
    // Replaced only after the new cache exists, so a failed call leaves the earlier font of this
    // type in place.
    m_fonts[type] = std::move(glyphs);
    return true;
}

void CFontManager::Release()
{
    // Blocks go first because their destructors hand their lines back to the pool. `m_nextBlock`
    // keeps counting, so an old id never comes to mean a new block.
    m_blocks.clear();
    m_fonts.clear();
    m_faces.clear();
    m_library.reset();
    m_pool.Release();
}

CBitmapCache* CFontManager::font(int type) const
{
    const auto entry = m_fonts.find(type);
    return entry == m_fonts.end() ? nullptr : entry->second.get();
}

int CFontManager::CreateTextBlock(int type, int width)
{
    // An unknown type or a width of 0 is refused by the pool, and the caller gets 0 instead of a
    // block.
    const int line = m_pool.Request(GetFontTypeHeight(type), width);
    if (!line)
        return 0;
    CTextBlock& block = m_blocks.try_emplace(m_nextBlock, *this).first->second;
    block.InsertOneLineTexture(line);
    block.SetFontType(type);
    return m_nextBlock++;
}

int CFontManager::CreateTextBlock(int type, std::wstring_view text)
{
    return NewText(text, type, QZCOLOR(), QZCOLOR(), 0, false);
}

int CFontManager::NewText(std::wstring_view text, int type, QZCOLOR color, QZCOLOR gradual, QZCOLOR background,
                          bool underline)
{
    int id = 0;
    // If `survive` answers false, the half-made block is erased and the id becomes 0. Erasing id 0
    // does nothing, as ids start at 1.
    const bool isWhole = base::survive([&] {
        id = CreateTextBlock(type, GetStringWidth(text, type));
        if (ITextBlock* block = GetTextBlock(id)) {
            // The look is set before the text because `SetText` writes the underline, with the
            // alpha of the colour, into the texture.
            block->SetFontColor(color, gradual);
            block->SetBkColor(background);
            block->SetUnderline(underline);
            block->SetText(text);
        }
    });
    if (!isWhole)
        ReleaseTextBlock(std::exchange(id, 0));
    return id;
}

ITextBlock* CFontManager::GetTextBlock(int id)
{
    const auto entry = m_blocks.find(id);
    return entry == m_blocks.end() ? nullptr : &entry->second;
}

bool CFontManager::DrawText(int id, float x, float y, const FRECT* clip)
{
    ITextBlock* block = GetTextBlock(id);
    return block && block->Render(&m_renderer, x, y, clip);
}

int CFontManager::GetStringWidth(std::wstring_view text, int type)
{
    int width = 0;
    // Counts up to the first null character, as `CTextBlock::FillBitmap` does when it writes;
    // without one, `find` answers `npos` and the whole text is measured.
    if (CBitmapCache* glyphs = font(type))
        for (wchar_t character : text.substr(0, text.find(L'\0')))
            width += glyphs->GetCharWidth(character);
    return width;
}

int CFontManager::GetFontTypeHeight(int type) const
{
    return font(type) ? font(type)->GetFontHeight() : 0;
}

int CFontManager::GetFontTypeUnderlinePosition(int type) const
{
    return font(type) ? font(type)->GetFontUnderlinePosition() : 0;
}

int CFontManager::GetFontTypeUnderlineThickness(int type) const
{
    return font(type) ? font(type)->GetFontUnderlineThickness() : 0;
}

void CFontManager::gc()
{
    for (const auto& [type, glyphs] : m_fonts)
        glyphs->gc();
    m_pool.gc();
}

int CFontManager::FillBitmap(int fontTexture, int x, int y, wchar_t character, int type, QZCOLOR color, bool underline)
{
    CBitmapCache* glyphs = font(type);
    if (!glyphs)
        return UnknownFontType;
    const CBitmapCache::BitmapWrap* glyph = glyphs->GetBitmap(character);
    if (!glyph)
        return NoGlyph;

    const CFontTexture* line = m_pool.GetFontTexture(fontTexture);
    const RECT place(x, y, x + glyph->width, y + glyph->height);
    if (!line || !line->SetPictureData(m_renderer, glyph->pixels, place))
        return NotCopied;

    if (underline && character != L'@') {
        // Within the glyph, so that writing it again without an underline wipes this one.
        const auto row = [&](int fromTop) { return y + std::clamp(fromTop, 0, glyph->height); };
        // With a position of 18, a thickness of 3 and a glyph 20 high, the underline fills rows 18
        // and 19; the clamp drops the third.
        const int top = glyphs->GetFontUnderlinePosition();
        const int bottom = top + glyphs->GetFontUnderlineThickness();
        // Keeps the alpha and turns the rest white, so 0x80112233 becomes 0x80FFFFFF; the text's
        // colour is passed when the block is drawn.
        line->FillRect(m_renderer, color | 0xFFFFFF, RECT(place.left, row(top), place.right, row(bottom)));
    }
    return glyph->width;
}

} // namespace Lorivane
