/*
 * Turns raw touch samples into layer calls through a small state machine: a press becomes held
 * when time passes in update, or dragging when a move exceeds the slop, and lift returns it to
 * idle. m_down stays fixed during a touch, while m_latest and m_stroke_start follow the finger.
 * Long presses need update to be called regularly, since touch doesn't look at their time.
 */
#include "platform/input/gestures.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace plat {
namespace {

constexpr int64_t stroke_time = 100; // a slide's speed is that of about this much of its end

} // namespace

float GestureRecogniser::Sample::distance_to(const Sample& other) const
{
    return std::hypot(other.x - x, other.y - y);
}

void GestureRecogniser::touch(Layer& layer, TouchPhase phase, float x, float y, int64_t now)
{
    const Sample sample{x, y, now};
    switch (phase) {
    case TouchPhase::began:
        lift(layer, m_latest, true); // in case the last touch's end was lost
        m_state = State::pressed;
        m_down = m_latest = m_stroke_start = sample;
        break;
    case TouchPhase::moved: move(layer, sample); break;
    case TouchPhase::ended:
    case TouchPhase::cancelled: lift(layer, sample, phase == TouchPhase::cancelled); break;
    }
}

void GestureRecogniser::update(Layer& layer, int64_t now)
{
    if (m_state != State::pressed || now - m_down.time < long_press_time)
        return;
    m_state = State::held;
    report(layer, m_state, GestureState::began);
}

void GestureRecogniser::move(Layer& layer, const Sample& to)
{
    // Runs before m_latest changes, so the stroke restarts at the previous sample. With samples at
    // 0, 40, 80 and 120 ms, the last one moves the start from 0 to 80.
    if (to.time - m_stroke_start.time > stroke_time)
        m_stroke_start = m_latest;
    m_latest = to;

    if (m_state == State::pressed && m_down.distance_to(to) > slop) {
        m_state = State::dragging;
        report(layer, m_state, GestureState::began);
    } else {
        report(layer, m_state, GestureState::changed);
    }
}

void GestureRecogniser::lift(Layer& layer, const Sample& at, bool cancelled)
{
    const State gesture = std::exchange(m_state, State::idle);
    // Has to be taken before m_latest is overwritten, or the pause would come out as 0.
    const bool rested = at.time - m_latest.time > stroke_time;
    m_latest = at;
    report(layer, gesture, GestureState::ended);

    if (!cancelled && gesture == State::pressed && m_down.distance_to(at) <= slop)
        return tap(layer, at);
    // An idle lift keeps the click, because a new touch normally begins with one and a double
    // click would otherwise be impossible.
    if (gesture != State::idle)
        m_last_click.reset();
    if (!cancelled && gesture == State::dragging && !rested) {
        // At least 1 ms, to avoid dividing by zero; 45 pixels in 50 ms give 900.
        const float speed = m_stroke_start.distance_to(at) * 1000 / std::max<int64_t>(at.time - m_stroke_start.time, 1);
        if (speed >= slide_speed)
            layer.slide(GestureState::ended, at.x, at.y, speed);
    }
}

void GestureRecogniser::tap(Layer& layer, const Sample& at)
{
    // Taking the click out makes a third quick tap a plain click again.
    const std::optional<Sample> first = std::exchange(m_last_click, std::nullopt);
    if (first && m_down.time - first->time <= double_click_time && first->distance_to(at) <= double_click_distance) {
        layer.double_click(at.x, at.y);
    } else {
        m_last_click = at;
        layer.click(at.x, at.y);
    }
}

void GestureRecogniser::report(Layer& layer, State gesture, GestureState state) const
{
    if (gesture == State::held)
        layer.long_press(1, &m_latest.x, &m_latest.y, state);
    else if (gesture == State::dragging)
        layer.drag(state, m_latest.x, m_latest.y, m_latest.x - m_down.x, m_latest.y - m_down.y);
}

} // namespace plat
