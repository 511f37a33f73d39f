#pragma once

#include <cstdint>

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

} // namespace GNET
