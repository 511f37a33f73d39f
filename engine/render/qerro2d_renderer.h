/*
 * Declares a renderer that names its pictures by handle and draws them through OpenGL ES. Loaded
 * pictures are kept in one map, and drawing calls and render targets refer to them by handle.
 * Pictures can wait in a batch and particles in groups by state before they reach GL. Create must
 * come before the managers are asked for, and Destroy, which the destructor also runs, ends their
 * life.
 */
#pragma once

#include "engine/render/pic_info.h"
#include "engine/render/picture_batch.h"
#include "engine/render/renderer.h"

#include <map>
#include <tuple>
#include <unordered_map>

namespace Lorivane {

// Incomplete here, so the unique_ptr members need the constructor and destructor defined in the
// .cpp, where both types are complete.
class CFontManager;
class ParticleManager;

/// The renderer on the platform's OpenGL ES.
class Qerro2dRenderer final : public Renderer {
public:
    explicit Qerro2dRenderer(FileIOManager* fileIO);
    ~Qerro2dRenderer() override;

    // Its life: qerro2d_renderer.cpp

    int Create(const XDisplayMode&, unsigned flags, QZMULTISAMPLE_TYPE) override;
    void Destroy() override;
    // Null before Create and after Destroy, like the font manager.
    IParticleManager* GetParticleManager() override;
    IFontManager* GetFontManager() override;
    XDisplayMode GetDisplayMode() const override;

    bool OnResetDevice() override;
    void ResetAllTextureUName() override {} // the platform's textures forget their names themselves
    void OnReloadAllTexture() override;
    // Adds to the earlier tasks, and one set twice runs twice. Only the pointer is kept, so the
    // task must be alive whenever textures are reloaded.
    void SetRestoreTask(IRunnable* task) override { m_restoreTasks.push_back(task); }

    // Pictures and render targets: qerro2d_pictures.cpp

    PictureHandle LoadPicture(const std::wstring& path, PictureInfo* info) override;
    PictureHandle LoadPictureFromMem(base::ByteView file, PictureInfo* info, QZTEXTURE_FORMAT format, QZPOOL_TYPE pool,
                                     PictureHandle handle) override;
    PictureHandle LoadPictureFromNativePath(const std::string& path) override;
    PictureHandle LoadFromImage(const plat::Image& image, PictureInfo* info, bool keepFullColor,
                                QZPOOL_TYPE pool) override;
    PictureHandle NewPicture(int width, int height, PictureInfo* info, QZTEXTURE_FORMAT format) override;
    bool FreePicture(PictureHandle handle) override;
    bool GetPictureData(PictureHandle handle, std::span<uint8_t> pixels, const CRECT* rect) override;
    bool SetPictureData(PictureHandle handle, base::ByteView pixels, const CRECT* rect) override;
    const PictureInfo* GetPictureInfo(PictureHandle handle) const override;
    bool GetPictureInfo(PictureHandle handle, PictureInfo& info) const override;
    bool GetPictureInfo(PictureHandle handle, int& pitch, int& width, int& height) const override;
    bool IsTextureEtc(PictureHandle handle) const override;

    PictureHandle CreateRenderTarget(int width, int height, QZTEXTURE_FORMAT format) override;
    bool FreeRenderTarget(PictureHandle handle) override;
    bool PushRenderTarget(PictureHandle handle) override;
    // Must return false once nothing is pushed: Destroy pops in a loop until it does.
    bool PopRenderTarget() override;
    void makeOpaque() override;

    // Drawing: qerro2d_drawing.cpp

    void SetAlphaBlendSrcType(QZALPHABLEND_TYPE factor) override { setFactors(factor, GetAlphaBlendDstType()); }
    // Each setter passes the other factor on as it stands, so changing both takes two calls, and
    // the first pairs a new factor with an old one.
    void SetAlphaBlendDstType(QZALPHABLEND_TYPE factor) override { setFactors(GetAlphaBlendSrcType(), factor); }
    QZALPHABLEND_TYPE GetAlphaBlendSrcType() const override { return m_states.source(); }
    QZALPHABLEND_TYPE GetAlphaBlendDstType() const override { return m_states.destination(); }

    bool Begin(QZCOLOR color) override;
    bool End() override;
    bool DrawPicture(const DrawPictureParam& param) override;
    bool DrawBatchPicture(const DrawBatchPictureParam& param) override;
    bool LazyDrawPicture(const DrawPictureParam& param) override;
    // Flushes the pictures only and leaves m_particleGroups alone.
    void FlushDrawPicture() override { m_batch.flush(); }
    void EnableBatchDrawPicture(bool on) override;
    using Renderer::DrawBox;
    bool DrawBox(const FRECT& rect, QZCOLOR color, QZFILLMODE fill, const QZMATRIX3* matrix) override;

    bool DrawIndexVerticeBuffer(PictureHandle handle, std::span<const TCT1VERTEX> vertices,
                                std::span<const uint16_t> indices) override;
    bool DrawTriangleFan(PictureHandle handle, std::span<const TCT1VERTEX> fan, ParticleState state) override;
    bool DrawParticles(PictureHandle handle, std::span<const TCT1VERTEX> quads, ParticleState state) override;
    bool DrawParticles(PictureHandle handle, std::span<const UTCT1VERTEX> quads, ParticleState state) override;
    bool CollectParticles(PictureHandle handle, QZTEXCOLORBLEND_TYPE operation, PSL_RENDSTATE blend,
                          std::span<const TCT1VERTEX> quads) override;
    void BatchDrawParticles() override;

private:
    using ParticleGroup = std::tuple<PictureHandle, QZTEXCOLORBLEND_TYPE, PSL_RENDSTATE>;

    const CPicInfo* find(PictureHandle handle) const;
    CPicInfo* find(PictureHandle handle);
    PictureHandle store(std::optional<CPicInfo> picture, PictureInfo* info, PictureHandle handle = 0);
    void setFactors(QZALPHABLEND_TYPE source, QZALPHABLEND_TYPE destination);
    bool addToBatch(const DrawPictureParam& param, PictureBatch::Style style);
    /// Draws shapes of as many `corners` each, which share their indices. False when there is nothing to draw.
    template <class Vertex>
    bool draw(PictureHandle handle, std::span<const Vertex> vertices, const auto& indices, ParticleState state,
              size_t corners);

    // Not owned. The reader that Create installs uses it until Destroy replaces that reader, so it
    // must live at least as long.
    FileIOManager* m_fileIO;
    // Growing the map moves no element, so a pointer to a picture stays good while others are
    // loaded, until its own entry is erased or overwritten.
    std::unordered_map<PictureHandle, CPicInfo> m_pictures;
    PictureHandle m_nextHandle = 1;
    // Raw pointers, so a target has to stay alive while it is pushed.
    std::vector<plat::RenderTexture*> m_targets; ///< those pushed, the innermost last
    StateManager m_states;
    PictureBatch m_batch;
    // Sorted by picture, then operation, then blend, so groups of one picture lie next to each
    // other whatever order they arrived in.
    std::map<ParticleGroup, std::vector<TCT1VERTEX>> m_particleGroups;
    std::vector<IRunnable*> m_restoreTasks;
    // Last, because they free their pictures when they go.
    std::unique_ptr<CFontManager> m_fonts;
    // Made before the fonts in Create and reset after them in Destroy.
    std::unique_ptr<ParticleManager> m_particles;
};

} // namespace Lorivane
