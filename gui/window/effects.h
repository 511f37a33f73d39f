#pragma once

#include "gui/library.h"

#include <optional>

namespace gui {

enum class CreateEffect { None, Drop, Left, Right, ZoomOut };
enum class CloseEffect { None, Up, Down, Left, Right, ZoomIn };

/// What a window does by itself as time passes, and the sounds that go with it. Times are in seconds.
class WindowEffects {
public:
    explicit WindowEffects(Window& window) : m_window(window) {}

    CreateEffect d_createEffectType = CreateEffect::None;
    CloseEffect d_closeEffectType = CloseEffect::None;

    /// The window vanishes, comes in from the third frame on and ends centred, with EventCreateWndEffectEnd.
    void BeginCreateEffect();
    void EndCreateEffect();
    /// Ends with EventCloseWndEffectEnd; hiding or destroying the window is up to its subscriber.
    void BeginCloseEffect();
    void EndCloseEffect();
    /// Begun, but still invisible.
    bool isAboutToOpen() const { return m_state == State::Begun || m_state == State::Waiting; }
    /// Still true while EventCloseWndEffectEnd is told.
    bool isClosing() const { return m_state == State::Closing; }

    /// A flight moves the window's centre in a straight line and ends with EventFlyToTargetPosition.
    void FlyToScreenPoint(const Vector2f& point, float duration);
    void FlyToWndCenter(const Window* target, float duration);
    void FlyFromPointToWndCenter(const Vector2f& point, const Window* target, float duration);
    void MoveToStartFlyPoint();

    void StartFlash(float speed = 1.5f);
    void StopFlash();
    bool isFlashing() const { return m_flashing; }
    float getFlashTime() const { return m_flashTime; }
    /// Off for windows that draw their flashing themselves.
    bool d_flashAlpha = true;

    /// While the dieing state is set the die time counts down, with EventDieTimeTick every frame.
    void setDieTime(float time);
    float getDieTime() const { return m_dieTime; }
    void setDieingState(bool on) { m_dieing = on; }
    bool getDieingState() const { return m_dieing; }

    float d_lifeTime = 4;
    bool d_destroyAfterLifeTime = false;
    float age() const { return m_age; }

    /// Scales the window's own picture, not its children, about its centre; 0 or less means not at all.
    void SetClickAniScale(float scale);
    float GetClickAniScale() const { return m_clickScale; }

    void OnPlayClickSound() const;
    bool d_enableSound = true;
    String d_soundResource;
    String d_closeSoundResource;

protected:
    /// False when the life time is over and the window has been destroyed.
    bool growOlder(float elapsed);
    void advanceEffects(float elapsed);

private:
    /// Opening waits two frames for the layout to settle.
    enum class State { Idle, Begun, Waiting, Opening, Closing };

    struct Flight {
        Vector2f start, target;
        float duration;
        float time = 0;
    };

    void beginEffect(State state);
    void UpdateWndEffect(float elapsed);
    void UpdateCreateEffect(float elapsed);
    void UpdateCloseEffect(float elapsed);
    void UpdateFlyPos(float elapsed);
    void fly(const Vector2f& start, const Vector2f& target, float duration);
    void placeCentreOnScreen(const Vector2f& centre);
    void zoomCentred(float scale);

    Window& m_window;
    State m_state = State::Idle;
    float m_effectTime = 0;
    std::optional<Flight> m_flight;
    bool m_flashing = false;
    float m_flashTime = 0;
    float m_flashSpeed = 0;
    float m_dieTime = 0;
    bool m_dieing = false;
    float m_age = 0;
    float m_clickScale = 1;
};

} // namespace gui
