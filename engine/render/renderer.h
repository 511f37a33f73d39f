#pragma once

#include "engine/render/freq_countable.h"
#include "engine/render/ibase_renderer.h"
#include "engine/render/inert_operations.h"

namespace plat {
class Image;
}

namespace Lorivane {

class FileIOManager;
class IFontManager;
class IParticleManager;
class IRunnable;

/// The engine's only way to the screen. Coordinates are logical units from the top left corner, and things lie on
/// top of each other in the order of the calls. They are gathered, to reach GL with few calls: flush before drawing
/// with GL directly. GL thread only.
class Renderer : public IBaseRenderer, public InertOperations, public FreqCountable {
public:
    static constexpr float Z = 0.5f;

    /// 0 for success.
    virtual int Create(const XDisplayMode& mode, unsigned flags, QZMULTISAMPLE_TYPE multiSample) = 0;
    virtual void Destroy() = 0;

    virtual IParticleManager* GetParticleManager() = 0;
    virtual IFontManager* GetFontManager() = 0;

    /// Reads the package file at once; 0 when it can't.
    virtual PictureHandle LoadPicture(const std::wstring& path, PictureInfo* info = nullptr) = 0;
    virtual PictureHandle LoadPictureFromNativePath(const std::string& path) = 0;
    /// Without `keepFullColor` the picture is 16-bit and opaque. `info` as for `LoadPictureFromMem`.
    virtual PictureHandle LoadFromImage(const plat::Image& image, PictureInfo* info, bool keepFullColor,
                                        QZPOOL_TYPE pool = QZPOOL_MANAGED) = 0;
    using IBaseRenderer::GetPictureInfo;
    /// Good until the picture is freed or replaced.
    virtual const PictureInfo* GetPictureInfo(PictureHandle handle) const = 0;

    /// Clears nothing: the platform has.
    virtual bool Begin(QZCOLOR) { return true; }
    /// Counts the frame. The renderer on OpenGL ES draws what is still batched instead, so its rates stay 0: the
    /// real one is `plat::App::frame_rate`.
    virtual bool End()
    {
        countFrame();
        return true;
    }

    virtual bool DrawPicture(const DrawPictureParam& param) = 0;
    bool DrawPicture(PictureHandle handle, const FRECT& rect, QZCOLOR color = {})
    {
        return DrawPicture({.handle = handle, .pRect = &rect, .pColor = &color, .colorCount = 1});
    }
    virtual bool DrawBatchPicture(const DrawBatchPictureParam& param) = 0;
    /// Reads its parameters a little differently.
    virtual bool LazyDrawPicture(const DrawPictureParam& param) = 0;
    virtual void FlushDrawPicture() = 0;
    /// Switching off flushes; nothing else changes.
    virtual void EnableBatchDrawPicture(bool on) = 0;

    using InertOperations::DrawBox;
    /// An outline one pixel wide, in either fill mode.
    virtual bool DrawBox(const FRECT& rect, QZCOLOR color, QZFILLMODE fill, const QZMATRIX3* matrix = nullptr) = 0;
    /// Triangles, three indices each. False when an index names no vertex.
    virtual bool DrawIndexVerticeBuffer(PictureHandle handle, std::span<const TCT1VERTEX> vertices,
                                        std::span<const uint16_t> indices) = 0;

    /// A transparent picture that can be drawn into; its size is in the screen's pixels.
    virtual PictureHandle CreateRenderTarget(int width, int height, QZTEXTURE_FORMAT format = QZTEXFMT_DEFAULT) = 0;
    virtual bool FreeRenderTarget(PictureHandle handle) = 0;
    /// Until the matching pop, the target receives what the top left of the display would. Also between frames.
    virtual bool PushRenderTarget(PictureHandle handle) = 0;
    /// Slow: what was drawn is read back, to outlive a lost context.
    virtual bool PopRenderTarget() = 0;
    /// Gives all that the present target holds full alpha, which blending onto it has lowered.
    virtual void makeOpaque() = 0;

    // After `plat::App::set_surface`, in this order.
    virtual bool OnResetDevice() = 0;
    virtual void ResetAllTextureUName() = 0;
    /// Reads the pictures that came from files again, then runs the restore tasks.
    virtual void OnReloadAllTexture() = 0;
    /// Not owned.
    virtual void SetRestoreTask(IRunnable* task) = 0;
    /// Never run: a loss is only learnt of afterwards.
    void SetLostTask(IRunnable*) {}

    bool IsAutoTestDevice() const { return m_autoTestDevice; }
    void SetAutoTestDevice(bool on) { m_autoTestDevice = on; }

private:
    bool m_autoTestDevice = true;
};

/// Needs the GL context. 0 for success, with a renderer in `*out` to give to `DestroyRenderer`; -8 without `out` or
/// for an unknown version.
int CreateRenderer(Renderer** out, const XDisplayMode& mode, FileIOManager* fileIO, unsigned flags,
                   QZRENDERER_VERSION version, QZMULTISAMPLE_TYPE multiSample);
void DestroyRenderer(Renderer* renderer);

} // namespace Lorivane
