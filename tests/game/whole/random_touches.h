#pragma once

#include "tests/game/whole/rough_play.h"

#include <random>

namespace test {

/// A finger that knows where buttons are. The same seed gives the same touches.
class RandomTouches : public RoughPlay {
protected:
    void seed(unsigned number) { m_random.seed(number); }
    int below(size_t limit) { return m_random() % limit; }

    Lorivane::FPOINT anywhere() { return {static_cast<float>(below(960)), static_cast<float>(below(640))}; }
    /// Mostly the middle of a window: blind taps would seldom hit a button.
    Lorivane::FPOINT target();
    /// Taps, holds or drags.
    void touchSomething();
    /// In few frames.
    void pass(int milliseconds);

private:
    std::mt19937 m_random;
};

} // namespace test
