#include "engine/text/font_tex_pool.h"

#include <optional>

namespace Lorivane {
namespace {

constexpr int widestLine = 1 << 16; // keeps a wild width from taking all texture memory

int textureSizeFor(int width, int height)
{
    for (int size : CFontTexPool::RENDER_TEX_SIZE)
        if (size > width && size >= height)
            return size;
    return CFontTexPool::RENDER_TEX_SIZE.back();
}

int divideUp(int amount, int unit)
{
    return (amount + unit - 1) / unit;
}

/// The topmost free bands.
std::optional<CFontTextureInfo> findRoom(TextureRes& texture, int size, int bands)
{
    if (texture.size == size)
        for (CFontTextureInfo room{&texture, 0, bands}; room.top() + room.height() <= size; ++room.firstBand)
            if (!(texture.usedBands & room.bits()))
                return room;
    return std::nullopt;
}

base::ByteView asBytes(std::span<const uint32_t> pixels)
{
    return {reinterpret_cast<const uint8_t*>(pixels.data()), pixels.size_bytes()};
}

} // namespace

bool CFontTexture::SetPictureData(IBaseRenderer& renderer, std::span<const uint32_t> pixels, const RECT& rect) const
{
    if (rect.left < 0 || rect.top < 0 || pixels.size() < size_t(rect.Width()) * rect.Height())
        return false;

    int start = 0;
    for (const CFontTextureInfo& piece : pieces) {
        const CRECT room(start, 0, start + piece.texture->size, piece.height());
        start = room.right;
        CRECT part;
        if (!rect.IsCross(room, part))
            continue;

        std::vector<uint32_t> columns;
        if (part.Width() < rect.Width()) {
            for (int y = 0; y < part.Height(); ++y) {
                const auto row = pixels.subspan(y * rect.Width() + part.left - rect.left, part.Width());
                columns.insert(columns.end(), row.begin(), row.end());
            }
        }
        const CRECT target = part + CPOINT(-room.left, piece.top());
        if (!renderer.SetPictureData(piece.texture->handle, asBytes(columns.empty() ? pixels : columns), &target))
            return false;
    }
    return true;
}

int CFontTexPool::Request(int height, int width)
{
    if (height < 1 || height > RENDER_TEX_SIZE.back() || width < 1 || width > widestLine)
        return 0;

    const int size = textureSizeFor(width, height);
    const int bands = divideUp(height, TextureRes::BAND_HEIGHT);
    const std::vector<uint32_t> transparent(size * bands * TextureRes::BAND_HEIGHT);
    CFontTexture line{.textWidth = width, .textHeight = height};
    for (int count = divideUp(width, size); count > 0; --count) {
        const CFontTextureInfo& piece = line.pieces.emplace_back(reserve(size, bands));
        // Filtering would show the edges of whatever text stood here before.
        const CRECT room(0, piece.top(), size, piece.top() + piece.height());
        m_renderer.SetPictureData(piece.texture->handle, asBytes(transparent), &room);
    }
    m_lines.emplace(m_nextId, std::move(line));
    return m_nextId++;
}

CFontTextureInfo CFontTexPool::reserve(int size, int bands)
{
    std::optional<CFontTextureInfo> room = m_lastUsed ? findRoom(*m_lastUsed, size, bands) : std::nullopt;
    for (auto texture = m_textures.begin(); !room && texture != m_textures.end(); ++texture)
        room = findRoom(*texture, size, bands);
    if (!room) {
        m_textures.push_back({m_renderer.NewPicture(size, size, nullptr, QZTEXFMT_A8R8G8B8), size});
        room = {&m_textures.back(), 0, bands};
    }
    m_lastUsed = room->texture;
    m_lastUsed->usedBands |= room->bits();
    return *room;
}

CFontTexture* CFontTexPool::GetFontTexture(int id)
{
    const auto line = m_lines.find(id);
    return line == m_lines.end() ? nullptr : &line->second;
}

void CFontTexPool::Release(int id)
{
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
    if (m_lastUsed && m_lastUsed->usedBands == 0)
        m_lastUsed = nullptr;
    m_textures.remove_if([this](const TextureRes& texture) {
        if (texture.usedBands == 0)
            m_renderer.FreePicture(texture.handle);
        return texture.usedBands == 0;
    });
}

} // namespace Lorivane
