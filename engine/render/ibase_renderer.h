#pragma once

#include "base/bytes.h"
#include "engine/base/vertex.h"
#include "engine/render/render_types.h"

#include <span>

namespace Lorivane {

/// What particles need of the renderer. An unknown handle answers false or 0 and changes nothing. GL thread only.
///
/// Every picture outlives a lost context under its handle: one with a `fileuri` is read from that file again, any
/// other keeps a copy of its pixels.
class IBaseRenderer {
public:
    virtual ~IBaseRenderer() = default;

    // The blend factors of vertices that are drawn without a blend of their own.
    virtual void SetAlphaBlendSrcType(QZALPHABLEND_TYPE factor) = 0;
    virtual QZALPHABLEND_TYPE GetAlphaBlendSrcType() const = 0;
    virtual void SetAlphaBlendDstType(QZALPHABLEND_TYPE factor) = 0;
    virtual QZALPHABLEND_TYPE GetAlphaBlendDstType() const = 0;
    /// Ignored: the operation comes with the vertices.
    virtual void SetTextureColorBlendType(QZTEXCOLORBLEND_TYPE) {}
    virtual QZTEXCOLORBLEND_TYPE GetTextureColorBlendType() const { return QZTOP_MODULATE; }

    /// The screen in logical units.
    virtual XDisplayMode GetDisplayMode() const = 0;

    /// A picture from a whole file. `info` gives its `fileuri` and receives the rest; a `handle` is replaced instead
    /// of a new one taken. 0 for a file of no known kind; a damaged one makes a picture that draws nothing.
    virtual PictureHandle LoadPictureFromMem(base::ByteView file, PictureInfo* info = nullptr,
                                             QZTEXTURE_FORMAT format = QZTEXFMT_DEFAULT,
                                             QZPOOL_TYPE pool = QZPOOL_MANAGED, PictureHandle handle = 0) = 0;
    virtual bool FreePicture(PictureHandle handle) = 0;
    /// Draws nothing until `SetPictureData` has succeeded.
    virtual PictureHandle NewPicture(int width, int height, PictureInfo* info = nullptr,
                                     QZTEXTURE_FORMAT format = QZTEXFMT_DEFAULT) = 0;
    // Whatever the picture's format, pixels are four bytes r, g, b, a in packed rows. No rectangle is all of it.
    virtual bool GetPictureData(PictureHandle handle, std::span<uint8_t> pixels, const CRECT* rect = nullptr) = 0;
    virtual bool SetPictureData(PictureHandle handle, base::ByteView pixels, const CRECT* rect = nullptr) = 0;
    virtual bool GetPictureInfo(PictureHandle handle, PictureInfo& info) const = 0;
    virtual bool GetPictureInfo(PictureHandle handle, int& pitch, int& width, int& height) const = 0;
    /// Whether the picture's alpha is in a texture of its own.
    virtual bool IsTextureEtc(PictureHandle) const { return false; }

    // These choose program and blend function themselves, and draw on top of all that was drawn or batched before.
    virtual bool DrawTriangleFan(PictureHandle handle, std::span<const TCT1VERTEX> fan, ParticleState state = {}) = 0;
    /// Four vertices, in order around it, make a quad. Any number of quads.
    virtual bool DrawParticles(PictureHandle handle, std::span<const TCT1VERTEX> quads, ParticleState state = {}) = 0;
    virtual bool DrawParticles(PictureHandle handle, std::span<const UTCT1VERTEX> quads, ParticleState state = {}) = 0;

    /// Keeps the quads until `BatchDrawParticles`, which draws those of one picture and state together.
    virtual bool CollectParticles(PictureHandle handle, QZTEXCOLORBLEND_TYPE operation, PSL_RENDSTATE blend,
                                  std::span<const TCT1VERTEX> quads) = 0;
    virtual void BatchDrawParticles() = 0;
};

} // namespace Lorivane
