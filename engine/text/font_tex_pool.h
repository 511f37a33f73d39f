#pragma once

#include "engine/render/ibase_renderer.h"

#include <array>
#include <list>
#include <optional>
#include <unordered_map>
#include <vector>

namespace Lorivane {

/// A square picture of the pool, shared among lines of text in bands.
struct TextureRes {
    static constexpr int kBandHeight = 16;

    PictureHandle handle = 0;
    int level = 0;          ///< its side, as an index into `CFontTexPool::RENDER_TEX_SIZE`
    uint32_t usedBands = 0; ///< a bit for each, from the top

    int size() const;
};

/// Neighbouring bands of one picture.
struct CFontTextureInfo {
    TextureRes* texture = nullptr;
    int firstBand = 0;
    int bandCount = 0;

    int top() const { return firstBand * TextureRes::kBandHeight; }
    int height() const { return bandCount * TextureRes::kBandHeight; }
    uint32_t bits() const { return ((1u << bandCount) - 1) << firstBand; }
};

/// The room of one line of text: at least one piece, all of one size, laid end to end.
struct CFontTexture {
    std::vector<CFontTextureInfo> pieces;
    int textWidth = 0;
    int textHeight = 0;

    int GetTextureLevel() const { return pieces.front().texture->level; }
    int GetTextureWidth(size_t piece) const { return pieces[piece].texture->size(); }
    int GetTextureHeight() const { return pieces.front().height(); }

    /// `rect` is in the line's own pixels, and `pixels` fill it; what lies beyond the line's room is dropped.
    bool SetPictureData(IBaseRenderer& renderer, std::span<const uint32_t> pixels, const RECT& rect) const;
    bool FillRect(IBaseRenderer& renderer, uint32_t pixel, const RECT& rect) const;
};

/// Finds room for lines of text in a few small textures.
class CFontTexPool {
public:
    static constexpr std::array RENDER_TEX_SIZE = {32, 64, 128, 256};

    explicit CFontTexPool(IBaseRenderer& renderer) : m_renderer(renderer) {}
    CFontTexPool(const CFontTexPool&) = delete;
    CFontTexPool& operator=(const CFontTexPool&) = delete;
    ~CFontTexPool() { Release(); }

    /// The id of a new, transparent line; 0 when it would be empty, or higher than the largest texture.
    int Request(int height, int width);
    CFontTexture* GetFontTexture(int id);
    void Release(int id);
    /// Releases all lines and all textures.
    void Release();
    /// Frees the textures that hold no line.
    void gc();

    size_t textureCount() const { return m_textures.size(); }

private:
    CFontTextureInfo reserve(int level, int bands);
    TextureRes& AllocRenderTex(int level);
    /// Takes the topmost free bands of a texture, if it is of that level and has them.
    std::optional<CFontTextureInfo> AllocFontTex(TextureRes& texture, int level, int bands);

    IBaseRenderer& m_renderer;
    std::list<TextureRes> m_textures;
    TextureRes* m_lastUsed = nullptr;
    std::unordered_map<int, CFontTexture> m_lines;
    int m_nextId = 1;
};

} // namespace Lorivane
