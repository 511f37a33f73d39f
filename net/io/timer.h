#pragma once

#include <cstdint>
#include <functional>

namespace GNET {

/// Ticks its observers on the network thread, at least once a second.
class Timer {
public:
    class Observer {
    public:
        /// Runs under the timer's lock: it may attach and detach, but must not wait for another thread that does.
        virtual void Update(int64_t nowMs) = 0;

    protected:
        ~Observer() = default;
    };

    /// Milliseconds of a clock that is never set back.
    static int64_t GetSystemTick();

    static void Attach(Observer& observer);
    /// Once this returns, `observer` isn't being called on another thread, and won't be again.
    static void Detach(Observer& observer);
    static void Update();
};

/// Calls a function on the network thread each time a period has passed, or a little later.
class PeriodicTimer final : private Timer::Observer {
public:
    explicit PeriodicTimer(std::function<void(int64_t nowMs)> fire) : m_fire(std::move(fire)) {}
    ~PeriodicTimer() { stop(); }

    /// The first period begins now.
    void start(int periodMs);
    void stop() { Timer::Detach(*this); }

private:
    void Update(int64_t nowMs) override;

    const std::function<void(int64_t)> m_fire;
    int m_periodMs = 0;
    int64_t m_lastMs = 0;
};

} // namespace GNET
