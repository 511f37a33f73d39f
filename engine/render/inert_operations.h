/*
 * Answers a wide range of drawing, state, picture and device calls with fixed values, so that code
 * making them can run without any effect. The class holds no state: nothing a setter receives is
 * remembered, a getter doesn't reflect it, and calls may come in any order. The shape calls up to
 * `DrawCircle` are virtual, so a derived class can give them a real body. The later ones are not
 * virtual, and a call through this class ends here whatever the object is.
 */
#pragma once

#include "base/bytes.h"
#include "engine/base/vertex.h"
#include "engine/render/render_types.h"

#include <array>
#include <span>
#include <vector>

namespace Lorivane {

// Declarations are enough, since both types are taken by reference and never opened here.
class XBuffer;
struct DrawEllipsePictureParam;

/// The part of the renderer's interface that has no effect on OpenGL ES. Callers rely on that: the world's debug
/// marks, for one, are always switched on.
class InertOperations {
public:
    static constexpr int kDeviceOk = 4;
    using Performance = std::array<uint32_t, 12>;

    // Virtual, so that deleting a derived renderer through a pointer to this class runs its own
    // destructor.
    virtual ~InertOperations() = default;

    // Shapes. A line runs from its rectangle's top left to its bottom right.
    virtual bool DrawLine(const FRECT&, QZCOLOR, const QZMATRIX3* = nullptr) { return true; }
    // A derived class that declares just one `DrawLine` hides the other overload for calls made
    // through that class, unless it brings it back with a using-declaration.
    virtual bool DrawLine(std::span<const FRECT>, QZCOLOR, const QZMATRIX3* = nullptr) { return true; }
    virtual bool DrawBox(std::span<const FRECT>, QZCOLOR, QZFILLMODE, const QZMATRIX3* = nullptr) { return true; }
    virtual bool DrawTriangle(FPOINT, FPOINT, FPOINT, QZCOLOR, QZFILLMODE) { return true; }
    virtual bool DrawTriangles(std::span<const FPOINT>, QZCOLOR) { return true; }
    virtual bool DrawTriangleList(std::span<const TCVERTEX>) { return true; }
    virtual bool DrawPolygon(std::span<const FPOINT>, QZCOLOR, QZFILLMODE) { return true; }
    virtual bool DrawFan(FPOINT, float /*radius*/, float /*from*/, float /*to*/, QZCOLOR) { return true; }
    virtual bool DrawEllipseFan(FPOINT, FPOINT /*radii*/, float /*from*/, float /*to*/, QZCOLOR) { return true; }
    virtual bool DrawEllipse(FPOINT, FPOINT /*radii*/, float /*rotation*/, QZCOLOR, QZFILLMODE) { return true; }
    // Hands the radius on for both axes with no rotation: radius 5 becomes radii {5, 5}. As
    // `DrawEllipse` is virtual, a class that overrides it gets circles as well.
    virtual bool DrawCircle(float x, float y, float radius, QZCOLOR color, QZFILLMODE fill)
    {
        return DrawEllipse({x, y}, {radius, radius}, 0, color, fill);
    }
    bool DrawEllipsePicture(PictureHandle, FPOINT, FPOINT /*radii*/, float, float, QZCOLOR) { return true; }
    bool DrawEllipsePicture(const DrawEllipsePictureParam&) { return true; }
    bool DrawText(float /*x*/, float /*y*/, std::wstring_view, QZCOLOR) { return true; }
    bool DrawTmpText(float /*x*/, float /*y*/, std::wstring_view, QZCOLOR) { return true; }

    // The frame.
    bool JustBegin() { return true; }
    bool JustEnd() { return true; }
    bool Clear(QZCOLOR) { return true; }
    bool ClearZ() { return true; }
    void SetSourceRect(const CRECT*) {}
    void SetDestRect(const CRECT*) {}
    void SetScissorRect(const CRECT*) {}
    void SetViewportScale(float) {}

    // Render states.
    void SetAlphaBlendEnable(bool) {}
    // Fixed, so it still says true after `SetAlphaBlendEnable(false)`. Code that saves and
    // restores the state through this pair is unaffected.
    bool GetAlphaBlendEnable() const { return true; }
    void SetSeparateAlphaBlend(bool) {}
    bool GetSeparateAlphaBlend() const { return false; }
    bool SelectRenderEffect(QZRENDER_EFFECT) { return true; }
    bool SetRenderEffect(QZRENDER_EFFECT) { return true; }
    // Stays at none even after `SetRenderEffect` or `SelectRenderEffect` has answered true.
    QZRENDER_EFFECT GetRenderEffect() const { return QZRE_NONE; }
    bool SetShaderParam(QZRENDER_EFFECT, const void*) { return true; }

    // Pictures.
    PictureHandle ClonePicture(PictureHandle) { return 0; }
    void CachePicture(PictureHandle, const std::wstring& /*path*/) {}
    bool CacheInMemory() const { return true; }
    bool SplitTexture(PictureHandle) { return true; }
    void DumpAllPicture() {}
    // The outline vector is left as it came, so a caller that passes an empty one must cope with
    // success and no points.
    bool GetPicOutLine(base::ByteView, std::vector<CPOINT>&, bool) { return true; }
    bool GetPicOutLine(base::ByteView, const FRECT&, std::vector<CPOINT>&, bool) { return true; }
    bool SaveTextureToDXSurface(PictureHandle, void*) { return true; }
    bool SaveTextureToFile(PictureHandle, QZIMAGE_FILEFORMAT, const std::wstring& /*path*/) { return true; }
    // Unlike the overloads that take a path, this one answers false, and the buffer gets nothing.
    bool SaveTextureToFile(PictureHandle, QZTEXTURE_FORMAT, QZIMAGE_FILEFORMAT, XBuffer&) { return false; }

    // The device.
    int TestDevice() const { return kDeviceOk; }
    bool OnLostDevice() { return true; }
    bool PrintScreen(const std::wstring& /*path*/) { return true; }
    // The caller's bytes keep what they held before.
    bool GetBackBufferData(std::span<uint8_t>) { return true; }
    void* GetBackBuffer() { return nullptr; }
    std::wstring GetAdapterDescription() const { return {}; }
    // The empty braces zero all twelve counters.
    Performance GetPerformance() const { return {}; }
    unsigned GetAvailableTextureMem() const { return 0; }
    bool IsTextureCapsNoPow2() const { return false; }
    void GetAvailableMultiSampleType(std::vector<QZMULTISAMPLE_TYPE>&) const {}
    QZMULTISAMPLE_TYPE GetCurrentMultiSampleType() const { return QZMULTISAMPLE_NONE; }
};

} // namespace Lorivane
