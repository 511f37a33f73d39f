#include "engine/text/font_manager.h"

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
    std::shared_ptr<FontFace> face = m_faces[path].lock();
    if (!face && m_library)
        m_faces[path] = face = FontFace::open(m_library, path);
    std::unique_ptr<CBitmapCache> glyphs = face ? CBitmapCache::create(face, pixelSize) : nullptr;
    if (!glyphs)
        return false;
    m_fonts[type] = std::move(glyphs);
    return true;
}

void CFontManager::Release()
{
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
    const int id = CreateTextBlock(type, GetStringWidth(text, type));
    if (ITextBlock* block = GetTextBlock(id)) {
        block->SetFontColor(color, gradual);
        block->SetBkColor(background);
        block->SetUnderline(underline);
        block->SetText(text);
    }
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
        return UNKNOWN_FONT_TYPE;
    const CBitmapCache::BitmapWrap* glyph = glyphs->GetBitmap(character);
    if (!glyph)
        return NO_GLYPH;

    std::span<const uint32_t> pixels = glyph->pixels;
    std::vector<uint32_t> underlined;
    if (underline && character != L'@') {
        const auto rowStart = [&](int row) { return std::clamp(row, 0, glyph->height) * glyph->width; };
        const int top = glyphs->GetFontUnderlinePosition();
        pixels = underlined = glyph->pixels;
        std::fill(underlined.begin() + rowStart(top),
                  underlined.begin() + rowStart(top + glyphs->GetFontUnderlineThickness()), color | 0xFFFFFF);
    }

    const CFontTexture* line = m_pool.GetFontTexture(fontTexture);
    const RECT place(x, y, x + glyph->width, y + glyph->height);
    return line && line->SetPictureData(m_renderer, pixels, place) ? glyph->width : NOT_COPIED;
}

} // namespace Lorivane
