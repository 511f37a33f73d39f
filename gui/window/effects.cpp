#include "gui/window/effects.h"

#include "gui/window/internals.h"
#include "gui/window/window_extras.h"

#include <cmath>
#include <numbers>

namespace gui {
namespace {

constexpr float PI = std::numbers::pi_v<float>;
constexpr float ZOOM_OUT_DURATION = 0.4f;
constexpr float SLIDE_IN_DURATION = 0.6f;
constexpr float SLIDE_IN_START_SPEED = 100;
constexpr float BOUNCE_HEIGHT = 50;
constexpr float CLOSE_DURATION = 0.3f;
constexpr float PIXELS_LEFT_AFTER_CLOSE = 30;
const CEGUI::Vector3f UNSCALED(1, 1, 1);

/// One axis of a window that slides through its parent.
class Slide {
public:
    Slide(Window& window, bool vertical) : m_window(window), m_vertical(vertical) {}

    /// How far the centre is from the parent's centre when the window lies just outside.
    float distanceToOutside() const { return (along(m_window.getPixelSize()) + parentLength()) / 2; }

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
    constexpr float half = ZOOM_OUT_DURATION / 2;
    if (time <= half)
        return 0.1f + 1.1f * std::sin(time / ZOOM_OUT_DURATION * PI / 2);
    return 1 + 0.2f * (1 - std::sin((time - half) / half * PI / 2));
}

/// Speeds up from `distance` before the centre, passes it at half time and bounces back.
float slideInOffset(float time, float distance)
{
    constexpr float half = SLIDE_IN_DURATION / 2;
    if (time >= half)
        return BOUNCE_HEIGHT * std::sin((time - half) / half * PI);
    const float progress = time / half;
    return SLIDE_IN_START_SPEED * time + (distance - SLIDE_IN_START_SPEED * half) * progress * progress - distance;
}

} // namespace

bool WindowEffects::growOlder(float elapsed)
{
    m_age += elapsed;
    if (!destroyAfterLifeTime || m_age < lifeTime)
        return true;
    CEGUI::WindowManager::getSingleton().destroyWindow(&m_window);
    return false;
}

void WindowEffects::advanceEffects(float elapsed)
{
    if (m_flashing) {
        m_flashTime += elapsed;
        if (flashesAlpha)
            of(m_window).setUndimmedAlpha(std::abs(std::cos(m_flashTime * m_flashSpeed * PI)));
    }
    UpdateWndEffect(elapsed);
    if (m_flight && !internals::isDying(m_window))
        UpdateFlyPos(elapsed);
    if (m_dieing && m_dieTime > 0 && !internals::isDying(m_window))
        setDieTime(m_dieTime - elapsed);
}

void WindowEffects::UpdateWndEffect(float elapsed)
{
    switch (m_state) {
    case State::Idle: break;
    case State::Begun: m_state = State::Waiting; break;
    case State::Waiting: m_state = State::Opening; break;
    case State::Opening: UpdateCreateEffect(elapsed); break;
    case State::Closing: UpdateCloseEffect(elapsed); break;
    }
}

void WindowEffects::BeginCreateEffect()
{
    m_state = State::Begun;
    m_effectTime = 0;
    of(m_window).setUndimmedAlpha(0);
}

void WindowEffects::UpdateCreateEffect(float elapsed)
{
    of(m_window).setUndimmedAlpha(1);
    m_effectTime += elapsed;
    if (m_effectTime > (createEffect == CreateEffect::ZoomOut ? ZOOM_OUT_DURATION : SLIDE_IN_DURATION)) {
        EndCreateEffect();
    } else if (createEffect == CreateEffect::ZoomOut) {
        zoomCentred(zoomOutScale(m_effectTime));
    } else if (createEffect != CreateEffect::None) {
        const Slide slide(m_window, createEffect == CreateEffect::Drop);
        const float offset = slideInOffset(m_effectTime, slide.distanceToOutside());
        slide.moveFromCentre(createEffect == CreateEffect::Right ? -offset : offset);
    }
}

void WindowEffects::EndCreateEffect()
{
    if (m_state == State::Begun || m_state == State::Waiting || (m_state == State::Opening && m_effectTime == 0))
        of(m_window).setUndimmedAlpha(1);
    // First, so that a subscriber may begin the close effect.
    m_state = State::Idle;
    internals::fire(m_window, EventCreateWndEffectEnd);
    if (createEffect == CreateEffect::ZoomOut)
        of(m_window).setScale(UNSCALED);
    of(m_window).CenterInParent();
}

void WindowEffects::BeginCloseEffect()
{
    m_state = State::Closing;
    m_effectTime = 0;
}

void WindowEffects::UpdateCloseEffect(float elapsed)
{
    m_effectTime += elapsed;
    const float progress = m_effectTime / CLOSE_DURATION;
    if (m_effectTime > CLOSE_DURATION) {
        EndCloseEffect();
    } else if (closeEffect == CloseEffect::ZoomIn) {
        zoomCentred(0.1f + 0.9f * (1 - std::sin(progress * PI / 2)));
    } else if (closeEffect != CloseEffect::None) {
        const Slide slide(m_window, closeEffect == CloseEffect::Up || closeEffect == CloseEffect::Down);
        const float offset = (slide.distanceToOutside() - PIXELS_LEFT_AFTER_CLOSE) * progress * progress;
        slide.moveFromCentre(closeEffect == CloseEffect::Up || closeEffect == CloseEffect::Left ? -offset : offset);
    }
}

void WindowEffects::EndCloseEffect()
{
    internals::fire(m_window, EventCloseWndEffectEnd);
    if (m_state == State::Closing)
        m_state = State::Idle;
    if (closeEffect == CloseEffect::ZoomIn)
        of(m_window).setScale(UNSCALED);
}

void WindowEffects::zoomCentred(float scale)
{
    const Sizef parent = m_window.getParentPixelSize();
    const Sizef scaled = m_window.getPixelSize() * scale;
    m_window.setPosition(pixels({(parent.d_width - scaled.d_width) / 2, (parent.d_height - scaled.d_height) / 2}));
    of(m_window).setScale({scale, scale, 1});
}

void WindowEffects::FlyToScreenPoint(const Vector2f& point, float duration)
{
    fly(of(m_window).GetScreenPosOfCenter(), point, duration);
}

void WindowEffects::FlyToWndCenter(const Window* target, float duration)
{
    FlyFromPointToWndCenter(of(m_window).GetScreenPosOfCenter(), target, duration);
}

void WindowEffects::FlyFromPointToWndCenter(const Vector2f& point, const Window* target, float duration)
{
    if (target)
        fly(point, of(*target).GetScreenPosOfCenter(), duration);
}

void WindowEffects::fly(const Vector2f& start, const Vector2f& target, float duration)
{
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
    const Flight flight = *m_flight;
    if (flight.time < flight.duration) {
        placeCentreOnScreen(flight.start + (flight.target - flight.start) * (flight.time / flight.duration));
        return;
    }
    m_flight.reset();
    placeCentreOnScreen(flight.target);
    internals::fire(m_window, EventFlyToTargetPosition, "");
}

void WindowEffects::placeCentreOnScreen(const Vector2f& centre)
{
    if (const Window* parent = m_window.getParent()) {
        const Vector2f inParent = centre - parent->getPixelPosition();
        of(m_window).SetWndCenterInParentXPos(inParent.d_x);
        of(m_window).SetWndCenterInParentYPos(inParent.d_y);
    }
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
    if (flashesAlpha)
        of(m_window).setUndimmedAlpha(1);
    m_window.invalidate();
}

void WindowEffects::setDieTime(float time)
{
    m_dieTime = time;
    internals::fire(m_window, EventDieTimeTick);
    m_window.invalidate();
}

void WindowEffects::SetClickAniScale(float scale)
{
    if (std::exchange(m_clickScale, scale) != scale)
        m_window.invalidate();
}

} // namespace gui
