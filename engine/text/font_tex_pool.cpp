/*
 * Packs lines of text into square textures that are divided into bands 16 pixels high. A request
 * picks a texture size, reserves neighbouring bands in one or more textures of that size, clears
 * them and files the result under a new id. Writing to a line splits the pixels among its pieces.
 * Releasing a line only clears its band bits; the textures themselves are freed by `gc`.
 */
#include "engine/text/font_tex_pool.h"

namespace Lorivane {
namespace {

constexpr int kWidestLine = 1 << 16; // keeps a wild width from taking all texture memory

// Rounds up for positive amounts: a height of 20 in bands of 16 takes 2.
int divideUp(int amount, int unit)
{
    return (amount + unit - 1) / unit;
}

struct LineSize {
    int level;
    int textures;
    int bands;
};

/// The smallest texture that takes the whole line, or else several of the largest.
LineSize CalcFontSize(int width, int height)
{
    constexpr auto& kSides = CFontTexPool::RENDER_TEX_SIZE;
    int level = 0;
    // A width equal to the side moves on to the next size, while an equal height still fits. A
    // line of 100 by 20 gets one texture of 128 and 2 bands; one of 600 by 20 stops at 256 and
    // gets three textures with 2 bands in each.
    while (level + 1 < std::ssize(kSides) && (kSides[level] <= width || kSides[level] < height))
        ++level;
    return {level, divideUp(width, kSides[level]), divideUp(height, TextureRes::kBandHeight)};
}

/// The packed rows of `part`, out of the pixels that fill `whole`.
base::Bytes CopyPixels(std::span<const uint32_t> pixels, const RECT& whole, const RECT& part)
{
    // The result has no gaps between rows, whatever the width of `whole`.
    const size_t rowSize = part.Width() * sizeof(uint32_t);
    base::Bytes rows(rowSize * part.Height());
    for (int y = 0; y < part.Height(); ++y)
        std::memcpy(&rows[y * rowSize], &pixels[(part.top - whole.top + y) * whole.Width() + part.left - whole.left],
                    rowSize);
    return rows;
}

} // namespace

int TextureRes::size() const
{
    return CFontTexPool::RENDER_TEX_SIZE[level];
}

bool CFontTexture::SetPictureData(IBaseRenderer& renderer, std::span<const uint32_t> pixels, const RECT& rect) const
{
    // `CopyPixels` indexes without a check of its own, so a span too short for the rectangle is
    // refused here.
    if (rect.left < 0 || rect.top < 0 || pixels.size() < size_t(rect.Width()) * rect.Height())
        return false;

    int start = 0;
    // The step moves `start` and `i` together, so `continue` also passes on to the next piece
    // correctly. With pieces of 256, a glyph from x 250 to 270 puts 6 columns at the end of the
    // first and 14 at the start of the second.
    for (size_t i = 0; i < pieces.size(); start += GetTextureWidth(i++)) {
        const CRECT part(std::max(rect.left, start), rect.top, std::min(rect.right, start + GetTextureWidth(i)),
                         std::min(rect.bottom, GetTextureHeight()));
        if (part.Width() <= 0 || part.Height() <= 0)
            continue;
        const CRECT target = part + CPOINT(-start, pieces[i].top());
        if (!renderer.SetPictureData(pieces[i].texture->handle, CopyPixels(pixels, rect, part), &target))
            return false;
    }
    return true;
}

bool CFontTexture::FillRect(IBaseRenderer& renderer, uint32_t pixel, const RECT& rect) const
{
    return rect.Width() >= 0 && rect.Height() >= 0 &&
           SetPictureData(renderer, std::vector(size_t(rect.Width()) * rect.Height(), pixel), rect);
}

int CFontTexPool::Request(int height, int width)
{
    // Checked before any band is taken, so a refused request leaves the pool as it was.
    if (height < 1 || height > RENDER_TEX_SIZE.back() || width < 1 || width > kWidestLine)
        return 0;

    const LineSize size = CalcFontSize(width, height);
    CFontTexture line{.textWidth = width, .textHeight = height};
    for (int i = 0; i < size.textures; ++i)
        line.pieces.push_back(reserve(size.level, size.bands));
    // Filtering would show the edges of whatever text stood here before.
    line.FillRect(m_renderer, 0, RECT(0, 0, size.textures * line.GetTextureWidth(0), line.GetTextureHeight()));
    m_lines.emplace(m_nextId, std::move(line));
    return m_nextId++;
}

CFontTextureInfo CFontTexPool::reserve(int level, int bands)
{
    // The texture used last is tried first, then the rest in list order, and only then is a new
    // one made. A new one has room for sure: its side is a multiple of 16 and at least the line's
    // height.
    std::optional<CFontTextureInfo> room = m_lastUsed ? AllocFontTex(*m_lastUsed, level, bands) : std::nullopt;
    for (auto texture = m_textures.begin(); !room && texture != m_textures.end(); ++texture)
        room = AllocFontTex(*texture, level, bands);
    return room ? *room : AllocFontTex(AllocRenderTex(level), level, bands).value();
}

TextureRes& CFontTexPool::AllocRenderTex(int level)
{
    const int side = RENDER_TEX_SIZE[level];
    // Pieces and `m_lastUsed` point at the elements, which a list leaves in place as it grows and
    // shrinks.
    return m_textures.emplace_back(TextureRes{m_renderer.NewPicture(side, side, nullptr, QZTEXFMT_A8R8G8B8), level});
}

std::optional<CFontTextureInfo> CFontTexPool::AllocFontTex(TextureRes& texture, int level, int bands)
{
    if (texture.level != level)
        return std::nullopt;
    // Slides down one band at a time. If the top two bands are taken, a request for two fails at
    // bands 0 and 1 and succeeds at 2.
    for (CFontTextureInfo room{&texture, 0, bands}; room.top() + room.height() <= texture.size(); ++room.firstBand) {
        if (!(texture.usedBands & room.bits())) {
            texture.usedBands |= room.bits();
            m_lastUsed = &texture;
            return room;
        }
    }
    return std::nullopt;
}

CFontTexture* CFontTexPool::GetFontTexture(int id)
{
    const auto line = m_lines.find(id);
    return line == m_lines.end() ? nullptr : &line->second;
}

void CFontTexPool::Release(int id)
{
    // An unknown id gives an empty node and nothing happens, so a block may release a line that
    // the pool has already dropped.
    if (const auto line = m_lines.extract(id))
        for (const CFontTextureInfo& piece : line.mapped().pieces)
            piece.texture->usedBands &= ~piece.bits();
}

void CFontTexPool::Release()
{
    while (!m_lines.empty())
        Release(m_lines.begin()->first);
    gc();
}

void CFontTexPool::gc()
{
    // Must come before the removal, or `reserve` would later look into a texture that is gone.
    if (m_lastUsed && m_lastUsed->usedBands == 0)
        m_lastUsed = nullptr;
    m_textures.remove_if([this](const TextureRes& texture) {
        if (texture.usedBands == 0)
            m_renderer.FreePicture(texture.handle);
        return texture.usedBands == 0;
    });
}

} // namespace Lorivane
