/*
 * Animates one window frame by frame: opening, closing, flights, flashing, a countdown and a
 * limited life time. The Begin and Start methods mostly set state; advanceEffects then adds the
 * elapsed time and works out alpha, scale or position from the total. Ends are told through events
 * whose subscribers may begin another effect or destroy the window. So the order of state changes
 * around each event matters, and advanceEffects asks isDying between its steps.
 */
#include "gui/window/effects.h"

#include "gui/system/system.h"
#include "gui/window/internals.h"
#include "gui/window/window_extras.h"

#include <cmath>
#include <numbers>

namespace gui {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;
constexpr float kZoomOutDuration = 0.4f;
constexpr float kSlideInDuration = 0.6f;
constexpr float kSlideInStartSpeed = 100;
constexpr float kBounceHeight = 50;
constexpr float kCloseDuration = 0.3f;
constexpr float kPixelsLeftAfterClose = 30;
const CEGUI::Vector3f kUnscaled(1, 1, 1);

/// One axis of a window that slides through its parent.
class Slide {
public:
    Slide(Window& window, bool vertical) : m_window(window), m_vertical(vertical) {}

    /// How far the centre is from the parent's centre when the window lies just outside.
    float distanceToOutside() const { return (along(m_window.getPixelSize()) + parentLength()) / 2; }

    // The offset is signed: negative is left of or above the parent's centre. A window 200 long in
    // a parent of 800 has a distance to outside of 500, and an offset of -500 puts its centre at
    // -100, with its far edge just at 0.
    void moveFromCentre(float offset) const
    {
        const float centre = parentLength() / 2 + offset;
        if (m_vertical)
            of(m_window).SetWndCenterInParentYPos(centre);
        else
            of(m_window).SetWndCenterInParentXPos(centre);
    }

private:
    float along(const Sizef& size) const { return m_vertical ? size.d_height : size.d_width; }
    float parentLength() const { return along(m_window.getParentPixelSize()); }

    Window& m_window;
    bool m_vertical;
};

/// Grows from a tenth to a little more than the full size, and falls back.
float zoomOutScale(float time)
{
    constexpr float half = kZoomOutDuration / 2;
    if (time <= half)
        return 0.1f + 1.1f * std::sin(time / kZoomOutDuration * kPi / 2);
    // Falls from 1.2 at half time to exactly 1 at the end, so the window doesn't jump when
    // EndCreateEffect takes the scale away.
    return 1 + 0.2f * (1 - std::sin((time - half) / half * kPi / 2));
}

/// Speeds up from `distance` before the centre, passes it at half time and bounces back.
float slideInOffset(float time, float distance)
{
    constexpr float half = kSlideInDuration / 2;
    // The way back from the bounce: 0 at 0.3 s, 50 pixels past the centre at 0.45 s and 0 again at
    // 0.6 s.
    if (time >= half)
        return kBounceHeight * std::sin((time - half) / half * kPi);
    const float progress = time / half;
    // The steady part covers 30 pixels by half time and the squared part the rest, so the sum
    // meets the bounce at 0. With a distance of 500 the offset is -500 at first, -367.5 at 0.15 s
    // and 0 at 0.3 s.
    return kSlideInStartSpeed * time + (distance - kSlideInStartSpeed * half) * progress * progress - distance;
}

} // namespace

bool WindowEffects::growOlder(float elapsed)
{
    // The age grows even while d_destroyAfterLifeTime is off, so switching it on for a window past
    // its life time ends it at the next update.
    m_age += elapsed;
    if (!d_destroyAfterLifeTime || m_age < d_lifeTime)
        return true;
    CEGUI::WindowManager::getSingleton().destroyWindow(&m_window);
    // Makes Extended::update skip the rest of this window's update.
    return false;
}

void WindowEffects::advanceEffects(float elapsed)
{
    if (m_flashing) {
        // Counts even without d_flashAlpha, for windows that draw the flashing themselves.
        m_flashTime += elapsed;
        // The alpha is gone `speed` times a second: at 1.5 it is 0 after 1/3 s and full again
        // after 2/3 s.
        if (d_flashAlpha)
            of(m_window).setUndimmedAlpha(std::abs(std::cos(m_flashTime * m_flashSpeed * kPi)));
    }
    UpdateWndEffect(elapsed);
    // The step before may have told an event whose subscriber destroyed the window. It is still
    // whole then, but nothing more may happen to it.
    if (m_flight && !isDying(m_window))
        UpdateFlyPos(elapsed);
    // The last tick may report a little less than zero: 0.01 s left and a frame of 0.016 s give
    // -0.006, and the count stops there.
    if (m_dieing && m_dieTime > 0 && !isDying(m_window))
        setDieTime(m_dieTime - elapsed);
}

void WindowEffects::UpdateWndEffect(float elapsed)
{
    switch (m_state) {
    case State::Idle: break;
    // The time of these two frames is dropped, so the animation starts from its beginning at the
    // third update.
    case State::Begun: m_state = State::Waiting; break;
    case State::Waiting: m_state = State::Opening; break;
    case State::Opening: UpdateCreateEffect(elapsed); break;
    case State::Closing: UpdateCloseEffect(elapsed); break;
    }
}

void WindowEffects::beginEffect(State state)
{
    // A zoom that is cut short would leave the window small for good.
    if ((m_state == State::Opening && d_createEffectType == CreateEffect::ZoomOut) ||
        (m_state == State::Closing && d_closeEffectType == CloseEffect::ZoomIn))
        of(m_window).setScale(kUnscaled);
    // The check above needs the old state, so this comes after it.
    m_state = state;
    m_effectTime = 0;
}

void WindowEffects::BeginCreateEffect()
{
    beginEffect(State::Begun);
    // Hides the window during the frames of waiting; the first UpdateCreateEffect or an early
    // EndCreateEffect brings it back.
    of(m_window).setUndimmedAlpha(0);
}

void WindowEffects::UpdateCreateEffect(float elapsed)
{
    // The window is placed or scaled further down in the same call, so it isn't seen at its final
    // place first.
    of(m_window).setUndimmedAlpha(1);
    m_effectTime += elapsed;
    // CreateEffect::None takes the slide's 0.6 s as well: the window shows at once, but its end
    // event comes only then.
    if (m_effectTime > (d_createEffectType == CreateEffect::ZoomOut ? kZoomOutDuration : kSlideInDuration)) {
        EndCreateEffect();
    } else if (d_createEffectType == CreateEffect::ZoomOut) {
        zoomCentred(zoomOutScale(m_effectTime));
    } else if (d_createEffectType != CreateEffect::None) {
        const Slide slide(m_window, d_createEffectType == CreateEffect::Drop);
        const float offset = slideInOffset(m_effectTime, slide.distanceToOutside());
        // slideInOffset starts on the negative side, which suits Drop and Left; Right comes from
        // the other side, so its sign is turned.
        slide.moveFromCentre(d_createEffectType == CreateEffect::Right ? -offset : offset);
    }
}

void WindowEffects::EndCreateEffect()
{
    // In these cases no update has undone the alpha of 0 from BeginCreateEffect. Later the alpha
    // is left as it is.
    if (m_state == State::Begun || m_state == State::Waiting || (m_state == State::Opening && m_effectTime == 0))
        of(m_window).setUndimmedAlpha(1);
    // First, so that a subscriber may begin the close effect.
    m_state = State::Idle;
    internals::fire(m_window, EventCreateWndEffectEnd);
    if (d_createEffectType == CreateEffect::ZoomOut)
        of(m_window).setScale(kUnscaled);
    of(m_window).CenterInParent();
}

void WindowEffects::BeginCloseEffect()
{
    beginEffect(State::Closing);
}

void WindowEffects::UpdateCloseEffect(float elapsed)
{
    m_effectTime += elapsed;
    const float progress = m_effectTime / kCloseDuration;
    // Past the end nothing is placed any more: the window stays where the last frame put it until
    // the subscriber acts.
    if (m_effectTime > kCloseDuration) {
        EndCloseEffect();
    } else if (d_closeEffectType == CloseEffect::ZoomIn) {
        // Shrinks from 1 to a tenth, quickly at first.
        zoomCentred(0.1f + 0.9f * (1 - std::sin(progress * kPi / 2)));
    } else if (d_closeEffectType != CloseEffect::None) {
        const Slide slide(m_window, d_closeEffectType == CloseEffect::Up || d_closeEffectType == CloseEffect::Down);
        // Speeds up from the centre and stops 30 pixels short of leaving. With a distance to
        // outside of 500 the offset is 117.5 at half time and 470 at the end.
        const float offset = (slide.distanceToOutside() - kPixelsLeftAfterClose) * progress * progress;
        slide.moveFromCentre(d_closeEffectType == CloseEffect::Up || d_closeEffectType == CloseEffect::Left ? -offset
                                                                                                            : offset);
    }
}

void WindowEffects::EndCloseEffect()
{
    internals::fire(m_window, EventCloseWndEffectEnd);
    // A subscriber may have begun the create effect, whose state must not be overwritten.
    if (m_state == State::Closing)
        m_state = State::Idle;
    // Comes after the event, so that a subscriber can hide the window before it is back at full
    // size.
    if (d_closeEffectType == CloseEffect::ZoomIn)
        of(m_window).setScale(kUnscaled);
}

void WindowEffects::zoomCentred(float scale)
{
    // The corner is worked out for the scaled size: a window 300 wide at scale 0.5 in a parent of
    // 800 gets its left edge at (800 - 150) / 2 = 325.
    const Sizef parent = m_window.getParentPixelSize();
    const Sizef scaled = m_window.getPixelSize() * scale;
    of(m_window).setTopLeftPosOnParent(
        {(parent.d_width - scaled.d_width) / 2, (parent.d_height - scaled.d_height) / 2});
    of(m_window).setScale({scale, scale, 1});
}

void WindowEffects::FlyToScreenPoint(const Vector2f& point, float duration)
{
    fly(of(m_window).GetScreenPosOfCenter(), point, duration);
}

void WindowEffects::FlyToWndCenter(const Window* target, float duration)
{
    // The target's centre is read once, here; a target that moves later isn't followed.
    FlyFromPointToWndCenter(of(m_window).GetScreenPosOfCenter(), target, duration);
}

void WindowEffects::FlyFromPointToWndCenter(const Vector2f& point, const Window* target, float duration)
{
    // Without a target nothing happens, and a flight under way goes on.
    if (target)
        fly(point, of(*target).GetScreenPosOfCenter(), duration);
}

void WindowEffects::fly(const Vector2f& start, const Vector2f& target, float duration)
{
    // Replaces a flight under way, whose EventFlyToTargetPosition is then never told. The window
    // jumps to the start at once.
    m_flight = Flight{start, target, duration};
    MoveToStartFlyPoint();
}

void WindowEffects::MoveToStartFlyPoint()
{
    if (m_flight)
        placeCentreOnScreen(m_flight->start);
}

void WindowEffects::UpdateFlyPos(float elapsed)
{
    m_flight->time += elapsed;
    // A copy, because the target is still needed after the reset below.
    const Flight flight = *m_flight;
    // A duration of 0 or less goes straight to the target, so the division below never meets a
    // zero.
    if (flight.time < flight.duration) {
        placeCentreOnScreen(flight.start + (flight.target - flight.start) * (flight.time / flight.duration));
        return;
    }
    // Reset before the event, so that a subscriber can begin the next flight without losing it.
    m_flight.reset();
    placeCentreOnScreen(flight.target);
    internals::fire(m_window, EventFlyToTargetPosition, "");
}

void WindowEffects::placeCentreOnScreen(const Vector2f& centre)
{
    // Without a parent the window stays put, but the flight's time still runs and its end is told.
    if (const Window* parent = m_window.getParent()) {
        const Vector2f inParent = centre - parent->getPixelPosition();
        of(m_window).SetWndCenterInParentXPos(inParent.d_x);
        of(m_window).SetWndCenterInParentYPos(inParent.d_y);
    }
}

void WindowEffects::OnPlayClickSound() const
{
    if (d_enableSound)
        system().PlayUISound(d_soundResource.empty() ? "button.mp3" : d_soundResource);
}

void WindowEffects::StartFlash(float speed)
{
    m_flashing = true;
    m_flashSpeed = speed;
    m_flashTime = 0;
    m_window.invalidate();
}

void WindowEffects::StopFlash()
{
    m_flashing = false;
    m_flashTime = 0;
    // Windows that draw their own flashing keep their alpha, since advanceEffects never touched
    // it.
    if (d_flashAlpha)
        of(m_window).setUndimmedAlpha(1);
    m_window.invalidate();
}

void WindowEffects::setDieTime(float time)
{
    m_dieTime = time;
    // Told at every call, so also when the time is first set from outside and not only during the
    // countdown.
    internals::fire(m_window, EventDieTimeTick);
    m_window.invalidate();
}

void WindowEffects::SetClickAniScale(float scale)
{
    if (std::exchange(m_clickScale, scale) != scale)
        m_window.invalidate();
}

} // namespace gui
