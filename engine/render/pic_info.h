#pragma once

#include "engine/render/render_types.h"
#include "platform/gl/render_texture.h"
#include "platform/image/image.h"

namespace Lorivane {

class IFileIO;

/// What stands behind a picture handle.
class CPicInfo {
public:
    /// Halves the memory of pictures that are made from images or filled with pixels.
    static inline bool s_use16BitTex = true;

    // `info` gives all but the size. The optional ones answer nothing where the renderer answers 0.
    /// While memory is short, a file that can't be had counts as a picture that `tryAgain` will find.
    static std::optional<CPicInfo> fromFile(base::ByteView file, PictureInfo info);
    static CPicInfo fromImage(const plat::Image& image, PictureInfo info, bool keepFullColor);
    static std::optional<CPicInfo> asRenderTarget(int width, int height, PictureInfo info);

    /// Without a texture the picture has the size that `info` gives.
    explicit CPicInfo(PictureInfo info, plat::TexturePtr texture = nullptr);

    /// Reads the file of a picture that has never got its texture.
    void tryAgain(IFileIO& files);

    const PictureInfo& info() const { return m_info; }
    /// Null while there is nothing to draw.
    const plat::Texture* texture() const { return m_texture && !m_texture->is_lost() ? m_texture.get() : nullptr; }
    plat::RenderTexture* renderTarget() const { return m_target.get(); }

    bool write(base::ByteView pixels, const CRECT* rect);
    bool read(std::span<uint8_t> pixels, const CRECT* rect);

private:
    /// Nothing when the rectangle leaves the picture, or has more pixels than `bytes` hold.
    std::optional<CRECT> area(const CRECT* rect, size_t bytes) const;

    PictureInfo m_info;
    plat::TexturePtr m_texture;
    std::unique_ptr<plat::RenderTexture> m_target;
    base::Bytes m_readBack; ///< kept after a part was read: hit tests ask again and again
};

} // namespace Lorivane
