#pragma once

#include "engine/base/timer.h"

#include <utility>

namespace Lorivane {

/// Counts frames against a tick source that is taken to tick once a second.
class FreqCountable : public TimerOB {
public:
    FreqCountable() { AttachTimer(); }

    void ResetFPSCounter() { m_counts = {}; }
    float GetFPS() const { return m_counts.frames / (m_counts.seconds + 1.0e-8f); }
    unsigned GetLatestFPS() const { return m_counts.inLastPeriod; }

    void OnTimer() override
    {
        ++m_counts.seconds;
        m_counts.inLastPeriod = m_counts.frames - std::exchange(m_counts.atLastTick, m_counts.frames);
    }

protected:
    void countFrame() { ++m_counts.frames; }

private:
    struct Counts {
        uint32_t seconds, frames, atLastTick, inLastPeriod;
    } m_counts{};
};

} // namespace Lorivane
