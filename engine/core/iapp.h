#pragma once

#include <cstdint>
#include <string>

namespace Lorivane {

class ISprite;

/// What a sprite reports about its actions.
enum QZUSA_TYPE : int32_t {
    QZUSAT_MOVESTATE,     ///< It has started or stopped walking.
    QZUSAT_MOVEINFLEXION, ///< It has reached a waypoint.
    QZUSAT_PLAYACTIONFINISH,
    QZUSAT_DEFAULTACTIONFINISH,
    QZUSAT_TELEPORTEND,
};

/// The `code` of `OnWindowsMessage`. Long press, slide and drag pass their state as `param`.
enum WindowMessage : unsigned {
    MessageTouchBegan = 0,
    MessageTouchEnded = 1,
    MessageTouchMoved = 4,
    MessageLongPress = 5,
    MessageClick = 6,
    MessageDoubleClick = 7,
    MessageSlide = 8,
    MessageDrag = 9,
    /// The phone has taken the touch away: no release follows, and no end of a gesture.
    MessageTouchCancelled = 10,
};

struct QZ3DAssert {};

/// The game, as the engine drives it. Every call comes on the GL thread; times are milliseconds.
class IApp {
public:
    /// The bit of `OnWindowsMessage`'s answer that says the message was used up.
    static constexpr int kMessageConsumed = 2;

    virtual ~IApp() = default;

    /// One start step a frame, after the engine's own.
    virtual void OnInit(int step) = 0;
    virtual void OnExit() = 0;
    /// Before the frame does any work, also one that is then skipped because no time has passed.
    virtual void OnFrameStart() {}
    virtual void OnTick(int now, int delta) = 0;
    virtual void OnBeforeRender(int now) = 0;
    virtual void OnRenderUI(int now) = 0;
    /// Draws the loading screen. `total` is -1 until the engine knows it.
    virtual void OnRenderInit(int now, int progress, int total) = 0;
    virtual void applicationEnterForeground() = 0;
    virtual void applicationDidEnterBackground() = 0;
    /// In every frame before the world is drawn, not only after a lost context.
    virtual void OnReloadAllTexture() = 0;
    virtual void OnUpdateSpriteAction(ISprite* sprite, QZUSA_TYPE type) = 0;

    virtual void OnSpriteLocationError(ISprite*) {}
    /// The position is in logical units.
    virtual int OnWindowsMessage(unsigned /*param*/, unsigned /*code*/, int /*x*/, int /*y*/) { return 0; }
    /// False gives the load up.
    virtual bool LoadingMapNotify(int /*percent*/) { return true; }
    virtual void LoadingMapFaildNotify() {}
    virtual void OnBGMPlayEnd(int /*sound*/) {}
    virtual void OnBGMGoingToEnd(int /*sound*/) {}
    virtual void OnBGMLoaded(const std::wstring& /*name*/) {}
    virtual void On3DAssertErr() { throw QZ3DAssert(); }
};

} // namespace Lorivane
