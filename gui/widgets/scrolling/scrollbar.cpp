/*
 * Moves scrolled content with a finger and keeps it moving afterwards. onMouseDrag adds the steps
 * of a pan to the position, and the pan's end sets speed, duration and braking before Slide starts
 * the glide. From then on updateSelf advances the motion once a frame: sliding gives way to
 * springing back, which ends in Stop with the position clamped. m_motion holds the current phase,
 * and begin starts a phase with its clock at 0. Past either end, getWeakenRatio damps drags and
 * glides alike.
 */
#include "gui/widgets/scrolling/scrollbar.h"

#include "gui/system/system.h"
#include "gui/widgets/painter.h"
#include "gui/window/internals.h"

#include <algorithm>
#include <cmath>

namespace gui {
namespace {

using Pan = Gesture::CEGUIPanGestureRecognizer;

constexpr float kSlowestFling = 60;
constexpr float kSlowestSlide = 30;
constexpr float kFixedFling = 350;
constexpr float kFarthestOvershoot = 150;
constexpr float kSpringTime = 0.3f;
constexpr float kSpringAcceleration = 60;
constexpr float kPagePull = 20;

// Faster flings slide longer: a speed of 300 gives (300 - 100) / 400 * 1.5 + 1 = 1.75 seconds. Up
// to 100 it stays at 1, from 500 on at 2.5.
float slideDuration(float velocity)
{
    return std::clamp((std::abs(velocity) - 100) / 400 * 1.5f + 1, 1.f, 2.5f);
}

/// An open drop list has the capture without a finger, too.
bool isTouched(const Window* owner)
{
    const Window* capture = owner ? owner->getCaptureWindow() : nullptr;
    return capture && internals::isWithin(*capture, owner) &&
           (system().pointerArgs(nullptr).sysKeys & CEGUI::LeftMouse);
}

} // namespace

Scrollbar::Scrollbar(const String& type, const String& name) : ActingAtTaps(type, name)
{
    d_slideEnabled = true;
    EnableDrag(true);
}

void Scrollbar::initialiseComponents()
{
    Extended::initialiseComponents();
    for (const String& button : {IncreaseButtonName, DecreaseButtonName})
        of(getChild(button)).tellPressAtTap();
}

void Scrollbar::setScrollPosition(float position, bool clamp)
{
    if (clamp)
        return setScrollPosition(position);
    // This path bypasses the base class, so it must move the thumb and send the event itself. An
    // unchanged position sends none.
    if (std::exchange(d_position, position) == position)
        return;
    updateThumb();
    WindowEventArgs args(this);
    onScrollPositionChanged(args);
}

bool Scrollbar::isThumbOnEnd() const
{
    if (!getWindowRenderer())
        return false;
    const Rectf track = Painter(const_cast<Scrollbar&>(*this)).area("ThumbTrackArea");
    const Vector2f thumbEnd = getThumb()->getUnclippedOuterRect().get().d_max - getPixelPosition();
    const Vector2f gap = track.d_max - thumbEnd;
    return std::abs(getProperty<bool>("VerticalScrollbar") ? gap.d_y : gap.d_x) < 1;
}

void Scrollbar::keepHidden()
{
    m_keptHidden = true;
    hide();
}

void Scrollbar::onShown(WindowEventArgs& e)
{
    if (m_keptHidden)
        d_visible = false;
    else
        Extended::onShown(e);
}

// With a page of 100, a document of 300 and a position of -50, the ratio is (150 + 100) / 100 =
// 2.5, cubed 15.6. An empty page or document gives 1, which avoids a division by zero.
float Scrollbar::getWeakenRatio(float position) const
{
    const float length = std::min(d_pageSize, d_documentSize);
    const float beyond = position < 0 ? -position : position - getMaxScrollPosition();
    if (beyond <= 0 || length <= 0)
        return 1;
    const float ratio = (3 * beyond + length) / length;
    return ratio * ratio * ratio;
}

bool Scrollbar::isPulledPastStart() const
{
    return d_position < -kPagePull;
}

bool Scrollbar::isPulledPastEnd() const
{
    return d_pageSize < d_documentSize && d_position - getMaxScrollPosition() > kPagePull;
}

bool Scrollbar::onMouseDrag(Recognizer* recognizer)
{
    const auto* pan = dynamic_cast<const Pan*>(recognizer);
    const auto* move = pan ? dynamic_cast<const MouseEventArgs*>(pan->GetEvent()) : nullptr;
    if (!m_followsPan || !move)
        return true;

    // The sign is turned because the content follows the finger: 10 down at position 50 leads to
    // 40. The damping is that of the position before the move.
    const auto damped = [&](const Vector2f& finger) {
        return -(m_dragVertical ? finger.d_y : finger.d_x) / getWeakenRatio(d_position);
    };
    if (pan->phase() == Gesture::Phase::Ended) {
        m_velocity = damped(pan->velocityInView());
        m_slideDuration = slideDuration(m_velocity);
        // Brakes evenly to zero over the duration: a speed of 300 lasts 1.75 seconds and so loses
        // about 171 a second.
        m_acceleration = -m_velocity / m_slideDuration;
        Slide();
    } else {
        if (!isInertiaEnd()) // the finger has caught the content
            begin(Motion::Still);
        setScrollPosition(d_position + damped(move->moveDelta), false);
    }
    return true;
}

void Scrollbar::onMouseSlide(MouseEventArgs& e)
{
    m_velocity = e.clickCount == Pan::Left || e.clickCount == Pan::Up ? kFixedFling : -kFixedFling;
    m_acceleration = -m_velocity;
    m_slideDuration = 1; // by then it has come to rest
    Slide();
}

void Scrollbar::begin(Motion motion)
{
    m_motion = motion;
    m_motionTime = 0;
    // onMouseDrag and onMouseSlide set these before they call Slide, so a slide must keep them.
    if (motion != Motion::Sliding)
        m_velocity = m_acceleration = m_slideDuration = 0;
}

void Scrollbar::Slide()
{
    begin(Motion::Sliding);
    if (std::abs(m_velocity) < kSlowestFling)
        Back();
}

void Scrollbar::Back()
{
    begin(Motion::SpringingBack);
    // Exactly at an end the spring still runs, with no way to go, and Stop follows after
    // kSpringTime.
    if (d_position > 0 && d_position < getMaxScrollPosition())
        Stop();
}

void Scrollbar::Stop()
{
    // The phase ends first, so a handler of the position change already finds isInertiaEnd true.
    begin(Motion::Still);
    setScrollPosition(d_position);
}

void Scrollbar::Lock()
{
    begin(Motion::Locked);
}

void Scrollbar::EndInertia()
{
    // The phase stays as it is: a slide finds its speed too low in the next frame and goes through
    // Back.
    m_velocity = m_acceleration = 0;
    setScrollPosition(d_position);
}

void Scrollbar::updateSelf(float elapsed)
{
    Extended::updateSelf(elapsed);
    // Repeated in each frame of the touch, this holds m_motionTime at 0, so the spring has its
    // full time after the release.
    if (!isInertiaEnd() && isTouched(getParent()))
        begin(Motion::SpringingBack); // once the finger is gone: it chooses what it went down on
    else if (m_motion == Motion::Sliding)
        slide(elapsed);
    else if (m_motion == Motion::SpringingBack)
        springBack(elapsed);
}

void Scrollbar::slide(float elapsed)
{
    m_motionTime += elapsed;
    // Without the test for a position above 0, content shorter than its page would stop sliding at
    // once: a page of 500 over a document of 100 gives 500 > 250 at position 0.
    if (m_motionTime > m_slideDuration || d_position < -kFarthestOvershoot ||
        (d_position > 0 && d_position + d_pageSize > d_documentSize + kFarthestOvershoot))
        return Back();

    const float position = d_position + elapsed * m_velocity;
    setScrollPosition(position, false);
    m_velocity = (m_velocity + elapsed * m_acceleration) / getWeakenRatio(position);
    if (std::abs(m_velocity) < kSlowestSlide)
        Back();
}

// Covers the remaining way in the remaining time, with a surplus that shrinks towards the end.
// From -30, a first frame of 0.1 seconds moves (30 + 2.7) / 0.3 * 0.1 = 10.9, to -19.1. The clamp
// keeps a step from crossing the limit, and the last frame leaves the exact landing to Stop.
void Scrollbar::springBack(float elapsed)
{
    const float timeLeft = kSpringTime - m_motionTime;
    if (elapsed >= timeLeft)
        return Stop();
    m_motionTime += elapsed;

    const float way = std::clamp(d_position, 0.f, getMaxScrollPosition()) - d_position;
    const float acceleration = timeLeft * kSpringAcceleration / kSpringTime;
    const float step = (std::abs(way) + acceleration * timeLeft * timeLeft / 2) / timeLeft * elapsed;
    setScrollPosition(d_position + std::clamp(way, -step, step), false);
}

void catchWhatGlides(Window* touched)
{
    for (; touched; touched = touched->getParent())
        for (Window* part : internals::drawList(*touched))
            if (auto* bar = dynamic_cast<Scrollbar*>(part); bar && !bar->isInertiaEnd())
                bar->Back();
}

// May follow the bar's own handling of the release: that starts the spring, but the position stays
// past the end until the next updateSelf.
void tellOfPagePull(Window& owner, const Scrollbar& bar, const WindowInput::Recognizer& pan,
                    const String& eventNamespace)
{
    const auto* release = dynamic_cast<const MouseEventArgs*>(pan.GetEvent());
    if (pan.phase() != Gesture::Phase::Ended || !release || release->button == CEGUI::NoButton) // taken away
        return;
    MouseEventArgs args(*release);
    if (bar.isPulledPastStart())
        owner.fireEvent(EventPrePage, args, eventNamespace);
    else if (bar.isPulledPastEnd())
        owner.fireEvent(EventNextPage, args, eventNamespace);
}

} // namespace gui
