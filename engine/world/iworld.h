#pragma once

#include "engine/world/camera/camera.h"

#include <map>
#include <string>

namespace Lorivane {

class Effect;

/// The world as the engine drives it. This class by itself is the empty world: a camera over nothing.
class IWorld {
public:
    IWorld(int viewWidth, int viewHeight) { m_camera.SetSize(viewWidth, viewHeight); }
    virtual ~IWorld() = default;

    virtual bool Init() { return true; }

    // One frame, in this order.
    virtual void OnTick(int now, int delta) { m_camera.Update(now, delta, false); }
    virtual void UpdateSpriteAction(unsigned /*delta*/) {}
    virtual void UpdateBeforeRender(int /*delta*/) {}
    virtual void SortMid() {}
    virtual void Render(int /*now*/, bool) {}

    /// The engine's housekeeping.
    virtual void OnTimer(int) {}
    /// The GL context has been made anew.
    virtual void OnRendererRestore() {}

    virtual bool hasMap() const { return false; }
    /// While the world draws its sprites: has one's effect drawn after all of them, in this frame.
    virtual void drawOnTop(Effect&) {}

    /// Whether a map is there and fully loaded.
    virtual bool IsMapFull() const { return false; }
    /// Draws the view into the render target that is pushed.
    virtual void RenderCaptureWorld() {}

    virtual int GetGameTime() const { return 0; }
    virtual bool GetLightPos(CPOINT&) const { return false; }
    virtual void GetSpriteShadowParam(float&, float&) const {}
    /// `depth` comes as 0. False for a point off the map.
    virtual bool GetWaterDepth(const CPOINT&, unsigned& /*depth*/) const { return true; }

    virtual int GetAllSpriteCount() const { return 0; }
    /// Adds to the counts by model name.
    virtual void GetAllSpriteDetail(std::map<std::wstring, int>&) const {}

    Camera& GetCamera() { return m_camera; }
    CRECT GetViewport() const { return m_camera.GetViewport(); }
    float GetScale() const { return m_camera.GetScale(); }

    void EnableRenderDuringLoading(bool enabled) { m_renderDuringLoading = enabled; }
    bool IsRenderDuringLoading() const { return m_renderDuringLoading; }

private:
    Camera m_camera;
    bool m_renderDuringLoading = true;
};

} // namespace Lorivane
