#pragma once

#include "base/bytes.h"
#include "engine/base/ref.h"
#include "engine/render/render_types.h"

#include <vector>

namespace Lorivane {

class IBaseRenderer;
struct PSL;

/// What a cache needs to know in order to free a record.
struct CacheRecord {
    float megabytes = 0;
    int lastUse = 0; ///< By GetMilliSeconds.
};

/// Owns one picture of the renderer.
struct PSPICHANDLESTRUCT : CacheRecord {
    /// Null when the file is no picture.
    static XHardRef<PSPICHANDLESTRUCT> decode(IBaseRenderer& renderer, base::ByteView file, const std::wstring& path);

    PSPICHANDLESTRUCT(IBaseRenderer& renderer, PictureHandle handle, const PictureInfo& info);
    PSPICHANDLESTRUCT(const PSPICHANDLESTRUCT&) = delete;
    ~PSPICHANDLESTRUCT();

    IBaseRenderer& renderer;
    const PictureHandle handle;
    const int width;
    const int height;
};

using ParticlePictures = std::vector<XHardRef<PSPICHANDLESTRUCT>>;

/// What a system draws from: one picture with its frames in a grid of cells.
struct PSTEXTUREINFOSTRUCT : CacheRecord {
    static XHardRef<PSTEXTUREINFOSTRUCT> ofSheet(XHardRef<PSPICHANDLESTRUCT> sheet, const PSL& description);
    /// Copies 2 to 32 pictures into a new one, in cells of the first one's size. Null when that cannot be done.
    static XHardRef<PSTEXTUREINFOSTRUCT> GenPSTextureInfo(const ParticlePictures& frames, int colorDepth);

    XHardRef<PSPICHANDLESTRUCT> picture;
    int cellWidth = 0;
    int cellHeight = 0;
    int rows = 1;
    int columns = 1;
    int frames = 1;
};

constexpr float megabytesOf(size_t bytes)
{
    return static_cast<float>(bytes) / (1 << 20);
}

} // namespace Lorivane
