/*
 * Recognises long presses and pans from the mouse events and frame updates passed to it. Each
 * recogniser keeps a phase and tells its handlers of every step through fireGestureEvent; carryOn
 * does so only while a gesture is under way. The manager creates a recogniser when it is first
 * asked for, and refuses to release the capture during a pan.
 */
#include "gui/window/gestures.h"

#include "gui/system/system.h"

#include <cmath>

namespace gui::Gesture {
namespace {

constexpr float kLongPressDuration = 2;
constexpr float kLongPressAllowedMove = 10;
constexpr double kVelocitySampleTime = 0.03;
constexpr double kRestTime = 0.08;
constexpr float kPanBeginDistance = 30;
constexpr float kPanBeginVelocity = 500;
constexpr int kLastTouch = 4;

float taxicabLength(const Vector2f& v)
{
    return std::abs(v.d_x) + std::abs(v.d_y);
}

} // namespace

void CEGUIGestureRecognizer::fireGestureEvent(Phase phase, const EventArgs& cause)
{
    // Set before the handlers run, so that a nested call sees the gesture in its new phase.
    m_phase = phase;
    // A handler that hides its window comes back here, to end the gesture.
    const EventArgs* outerCause = std::exchange(m_cause, &cause);
    GestureEventArgs args(this);
    survive([&] { fireEvent(EventGestureRecognized, args, "Gesture"); });
    // The cause belongs to the caller, so the pointer must not outlast this call; a nested call
    // gives the outer one back its own.
    m_cause = outerCause;
}

// Answers whether a gesture was under way, which onMouseMove and onMouseButtonUp pass on as their
// own answer.
bool CEGUIGestureRecognizer::carryOn(Phase phase, const EventArgs& cause)
{
    if (!isUnderWay())
        return false;
    fireGestureEvent(phase, cause);
    return true;
}

bool CEGUILongPressGestureRecognizer::onMouseButtonDown(const MouseEventArgs&)
{
    m_heldFor = 0.f;
    m_phase = Phase::Possible;
    return false;
}

bool CEGUILongPressGestureRecognizer::update(const CEGUI::UpdateEventArgs& e)
{
    // Asks whether a press is being timed, not whether the time is zero: a press that has just
    // begun holds 0 and must count.
    if (!m_heldFor)
        return false;
    *m_heldFor += e.d_timeSinceLastFrame;
    if (*m_heldFor <= kLongPressDuration)
        return false;
    // Emptied first, so that one press begins at most one gesture.
    m_heldFor.reset();
    fireGestureEvent(Phase::Began, e);
    return true;
}

bool CEGUILongPressGestureRecognizer::onMouseMove(const MouseEventArgs& e)
{
    // Judges each move by itself: 4 across and 7 down make 11 and stop the timing. A gesture that
    // has already begun isn't affected and goes on as Changed.
    if (taxicabLength(e.moveDelta) > kLongPressAllowedMove)
        m_heldFor.reset();
    return carryOn(Phase::Changed, e);
}

bool CEGUILongPressGestureRecognizer::onMouseButtonUp(const MouseEventArgs& e)
{
    m_heldFor.reset();
    return carryOn(Phase::Ended, e);
}

bool CEGUILongPressGestureRecognizer::onMouseLeaves(const MouseEventArgs& e)
{
    onMouseButtonUp(e);
    // False even when a gesture was ended just now.
    return false;
}

bool CEGUIPanGestureRecognizer::onMouseButtonDown(const MouseEventArgs& e)
{
    // Ends a pan whose release never arrived, before the new press overwrites its data.
    onTouchLost(e);
    m_pressedAt = e.position;
    m_velocity = {0, 0};
    m_sampleStart.reset();
    m_rested = false;
    return false;
}

bool CEGUIPanGestureRecognizer::onMouseMove(const MouseEventArgs& e)
{
    if (!m_pressedAt) // an open drop list has the capture without it
        return false;
    // Must come before tryRefreshVelocity, which resets what isResting looks at. The new sample
    // starts where the pointer rested, at the time of its last move: 20 pixels after a rest of 0.5
    // s make 40 pixels a second.
    if (m_sampleStart && isResting()) // what it did before no longer counts
        m_sampleStart = Sample{e.position - e.moveDelta, m_lastMove};
    tryRefreshVelocity(e.position);
    if (carryOn(Phase::Changed, e))
        return true;
    if (!CheckBegan(e.position))
        return false;
    fireGestureEvent(Phase::Began, e);
    return true;
}

bool CEGUIPanGestureRecognizer::onMouseButtonUp(const MouseEventArgs& e)
{
    // Taken at the moment of release, before the handlers of Ended use up time.
    m_rested = isResting();
    m_pressedAt.reset();
    return carryOn(Phase::Ended, e);
}

bool CEGUIPanGestureRecognizer::onTouchLost(const MouseEventArgs& e)
{
    // Comes before Ended is told, so that its handlers already find no speed.
    if (isUnderWay())
        m_velocity = {0, 0}; // nothing was flung
    return carryOn(Phase::Ended, e);
}

bool CEGUIPanGestureRecognizer::update(const CEGUI::UpdateEventArgs&)
{
    ++m_framesSinceMove;
    return false;
}

bool CEGUIPanGestureRecognizer::isResting() const
{
    // Both conditions are needed: a single slow frame of 0.2 s exceeds the time but isn't a rest.
    return m_framesSinceMove > 1 && System::currentTime() - m_lastMove > kRestTime;
}

bool CEGUIPanGestureRecognizer::CheckBegan(const Vector2f& position) const
{
    // Needs m_pressedAt to be set, which onMouseMove has checked. 20 pixels across and 10 down are
    // enough, and so is a quick flick over a shorter way.
    return taxicabLength(position - *m_pressedAt) >= kPanBeginDistance ||
           std::abs(m_velocity.d_x) > kPanBeginVelocity || std::abs(m_velocity.d_y) > kPanBeginVelocity;
}

void CEGUIPanGestureRecognizer::tryRefreshVelocity(const Vector2f& position)
{
    m_framesSinceMove = 0;
    const Sample sample{position, m_lastMove = System::currentTime()};
    // The first move after a press only starts the sample, so it gives no velocity yet.
    if (!m_sampleStart)
        m_sampleStart = sample;
    const double duration = sample.time - m_sampleStart->time;
    // Waits for more than 0.03 s, so that tiny intervals don't give wild values. 24 pixels in 0.04
    // s make 600 pixels a second, enough to begin a pan.
    if (duration > kVelocitySampleTime) {
        m_velocity = (position - m_sampleStart->position) / static_cast<float>(duration);
        m_sampleStart = sample;
    }
}

CEGUIPanGestureRecognizer::Direction CEGUIPanGestureRecognizer::GetPanDirection(int touch) const
{
    const float across = std::abs(m_velocity.d_x);
    const float upOrDown = std::abs(m_velocity.d_y);
    // Equal parts have no direction, and that includes a velocity of zero, as after a lost touch.
    if (touch > kLastTouch || across == upOrDown)
        return None;
    if (across > upOrDown)
        return m_velocity.d_x > 0 ? Right : Left;
    return m_velocity.d_y > 0 ? Down : Up;
}

CEGUIGestureRecognizer& CEGUIGestureRecognizerManager::recognizer(GestureRecognizerType type)
{
    auto& slot = m_recognizers[static_cast<size_t>(type)];
    if (!slot && type == GestureRecognizerType::LongPress)
        slot = std::make_unique<CEGUILongPressGestureRecognizer>();
    else if (!slot)
        slot = std::make_unique<CEGUIPanGestureRecognizer>();
    return *slot;
}

void CEGUIGestureRecognizerManager::AddRecoginzer(GestureRecognizerType type, const CEGUI::SubscriberSlot& handler)
{
    // Handlers add up: a second call for the same type keeps the first handler.
    recognizer(type).subscribeEvent(CEGUIGestureRecognizer::EventGestureRecognized, handler);
}

bool CEGUIGestureRecognizerManager::CanReleaseCapture() const
{
    const auto& pan = m_recognizers[static_cast<size_t>(GestureRecognizerType::Pan)];
    // A pan recogniser that was never asked for can't be holding the capture, and none is created
    // just to find out.
    return !pan || !pan->isUnderWay();
}

} // namespace gui::Gesture
