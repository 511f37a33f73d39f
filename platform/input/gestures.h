#pragma once

#include "platform/layer.h"

#include <cstdint>
#include <optional>

namespace plat {

/// Turns the touches of one finger into gestures. Times are milliseconds.
///
/// A finger that stays in place makes a click (a double click, if it follows one closely) or, in time, a long
/// press. One that moves makes a drag, and also a slide if it leaves the screen in motion.
class GestureRecogniser {
public:
    static constexpr float slop = 12; ///< pixels that a finger may wander while staying in place
    static constexpr int64_t long_press_time = 500;
    static constexpr int64_t double_click_time = 300;
    static constexpr float double_click_distance = 40;
    static constexpr float slide_speed = 600; ///< pixels a second

    void touch(Layer& layer, TouchPhase phase, float x, float y, int64_t now);
    /// Lets time pass, which is all that a long press takes.
    void update(Layer& layer, int64_t now);

private:
    enum class State { idle, pressed, held, dragging };

    struct Sample {
        float x = 0;
        float y = 0;
        int64_t time = 0;

        float distance_to(const Sample& other) const;
    };

    void move(Layer& layer, const Sample& to);
    void lift(Layer& layer, const Sample& at, bool cancelled);
    void tap(Layer& layer, const Sample& at);
    void report(Layer& layer, State gesture, GestureState state) const;

    State m_state = State::idle;
    Sample m_down;
    Sample m_latest;
    Sample m_stroke_start; ///< where the motion that speed is measured over began
    std::optional<Sample> m_last_click;
};

} // namespace plat
