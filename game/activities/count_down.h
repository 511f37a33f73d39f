#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

/// Time that runs out. It counts whole milliseconds, and so is still exact after a week of frames.
///
///     switch (m_clock.advance(delta)) {
///     case CountDown::Step::none: break;
///     case CountDown::Step::newSecond: showTime(m_clock.wholeSeconds()); break;
///     case CountDown::Step::ended: showReady(); break;
///     }
class CountDown {
public:
    enum class Step { none, newSecond, ended };

    /// Of seconds from a script, whatever they are.
    static int64_t millisecondsOf(double seconds)
    {
        return std::isnan(seconds) ? 0 : std::llround(std::clamp<double>(seconds, -kMostSeconds, kMostSeconds) * 1000);
    }

    /// It runs if that is more than nothing.
    void start(int64_t milliseconds)
    {
        setLeft(milliseconds);
        m_isRunning = m_left > 0;
    }
    void setLeft(int64_t milliseconds) { m_left = std::clamp<int64_t>(milliseconds, 0, kMostSeconds * 1000); }
    /// One that runs without time left ends in its next step.
    void setRunning(bool running) { m_isRunning = running; }

    /// It ends once, and stays at 0 however late that step was.
    Step advance(int64_t milliseconds)
    {
        if (!m_isRunning)
            return Step::none;
        const int before = wholeSeconds();
        m_left = std::max<int64_t>(m_left - milliseconds, 0);
        m_isRunning = m_left > 0;
        return !m_isRunning ? Step::ended : wholeSeconds() != before ? Step::newSecond : Step::none;
    }

    bool isRunning() const { return m_isRunning; }
    int64_t milliseconds() const { return m_left; }
    double seconds() const { return m_left / 1000.0; }
    int wholeSeconds() const { return static_cast<int>(m_left / 1000); }

private:
    static constexpr int64_t kMostSeconds = 2'000'000'000;

    int64_t m_left = 0;
    bool m_isRunning = false;
};
