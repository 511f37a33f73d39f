#pragma once

#include "engine/world/camera/smoother.h"
#include "engine/world/map/layers.h"
#include "engine/world/path/point.h"

#include <optional>
#include <span>

namespace Lorivane {

enum QZCAMERA_UPDATE_TYPE : int32_t {
    QZCAMERA_JUMP,   ///< Centred on the sprite in every update.
    QZCAMERA_SLIDE,  ///< Slides after the sprite, beyond a small dead zone.
    QZCAMERA_BOX,    ///< Keeps the sprite inside a box around the centre.
    QZCAMERA_DRIFT,  ///< Outside that box, moves as the sprite moves.
    QZCAMERA_SMOOTH, ///< Leads softly towards where the sprite is going.
};

/// What a camera needs of the sprite it follows.
class CameraTarget {
public:
    virtual CPOINT GetLocation() const = 0;
    virtual void SetLocation(const CPOINT& location) = 0;
    /// The waypoints still ahead, in logic units.
    virtual std::span<const astar::Point> remainingPath() const = 0;

protected:
    ~CameraTarget() = default;
};

class ShakeScreenController {
public:
    virtual ~ShakeScreenController() = default;
    /// The view's offset for this update, in world pixels.
    virtual CPOINT GetShakeScreenAdjust(int now, int delta) = 0;
};

/// Decides which part of the map is shown. It owns neither the sprite nor the shake controller.
class Camera {
public:
    /// In world pixels.
    const CRECT& GetViewport() const { return m_view; }
    /// Screen pixels to a world pixel.
    float GetScale() const { return m_scale; }
    /// Set whenever the view moves or is resized; whoever culls for the view clears it.
    bool changed() const { return m_changed; }
    void setChanged(bool changed) { m_changed = changed; }

    /// In screen pixels.
    void SetSize(int width, int height);
    /// Zooms around the centre. A scale not above 0 is ignored.
    void SetScale(float scale);
    void SetPosition(int left, int top);
    /// The top left of a view around `centre`, kept inside the map; a map size of 0 doesn't bound its axis.
    CPOINT GetLTPosFromCenterPos(CPOINT centre, int mapWidth, int mapHeight) const;

    /// Places the camera, and the attached sprite, on a newly loaded map.
    void Reset(CPOINT centre, int mapWidth, int mapHeight);
    void ResetSmooth(int mapWidth, int mapHeight);

    /// Null detaches.
    void Attach(CameraTarget* sprite);
    CameraTarget* attached() const { return m_sprite; }
    /// An unknown type goes on following as the one before did.
    void SetCameraUpdateType(QZCAMERA_UPDATE_TYPE type);
    QZCAMERA_UPDATE_TYPE GetCameraUpdateType() const { return m_type; }
    /// An offset that an earlier controller has added stays in the view.
    void SetShakeScreenController(ShakeScreenController* controller);
    ShakeScreenController* GetShakeScreenController() const { return m_shaker; }
    /// What the last update added to the view.
    CPOINT shakeOffset() const { return m_shakeOffset; }

    /// With `noAuto` the view doesn't follow the sprite.
    void Update(int now, int delta, bool noAuto);
    /// Advances the smoother, as `Update` does first.
    void tick(int delta);
    /// Follows the sprite once, in the way of the update type.
    void UpdateCameraManual() { (this->*m_follow)(); }

    // Each follows the sprite once in its own way, and does nothing without one.
    void UpdateCameraPos1();      ///< QZCAMERA_JUMP
    void UpdateCameraPos2();      ///< QZCAMERA_SLIDE
    void UpdateCameraPos3();      ///< QZCAMERA_BOX
    void UpdateCameraPos4();      ///< QZCAMERA_DRIFT
    void UpdateCameraPosSmooth(); ///< QZCAMERA_SMOOTH

    /// Empties the draw lists, which keep their memory.
    void ClearCache();
    /// The world fills them when it culls the map for the view.
    DrawLists drawLists;

private:
    CPOINT topLeft() const { return {m_view.left, m_view.top}; }
    CPOINT centredOnSprite() const;
    CPOINT keptOnMap(CPOINT topLeft) const;
    void moveIfOther(CPOINT topLeft);
    void shiftView(CPOINT by);
    void resizeSmoother();
    bool isSmooth() const { return m_type == QZCAMERA_SMOOTH; }

    CRECT m_view;
    CPOINT m_mapSize;
    CPOINT m_screenSize;
    float m_scale = 1;
    bool m_changed = true;

    CameraTarget* m_sprite = nullptr;
    QZCAMERA_UPDATE_TYPE m_type = QZCAMERA_JUMP;
    void (Camera::*m_follow)() = &Camera::UpdateCameraPos1;
    std::optional<int> m_slideStart; ///< Set while sliding.
    CPOINT m_slideTarget;
    CPOINT m_lastSpriteLocation{-1, -1};
    CCameraSmoother m_smoother;

    ShakeScreenController* m_shaker = nullptr;
    CPOINT m_shakeOffset;
};

} // namespace Lorivane
