#pragma once

#include <cstdint>
#include <memory>
#include <vector>

/// Millisecond timers that fire from `Tick`, oldest first. Callbacks may set and kill timers. GL thread only.
class CTimerManager {
public:
    using Callback = void (*)(void* userData);

    /// Answers the timer's id. Ids start at 1 and are never used again.
    uint32_t SetTimer(uint32_t period, Callback callback, void* userData, bool repeat);
    /// False when no timer ever had this id.
    bool KillTimer(uint32_t id);
    /// A timer fires at most once a call, however late it is.
    void Tick();

private:
    struct CTimer {
        uint32_t id;
        uint32_t period;
        uint32_t due;
        bool repeat;
        Callback callback; ///< Null once killed.
        void* userData;
    };

    void expectAt(uint32_t due);

    std::vector<CTimer> m_timers; ///< By rising id.
    uint32_t m_nextId = 1;
    uint32_t m_earliestDue = 0; ///< No timer is due before this.
    bool m_hasKilled = false;
};

namespace Lorivane {

/// Something that the engine calls periodically, see `IEngine::ScheduleTimer`. Destroying it cancels it.
class ITimer {
public:
    ITimer() = default;
    ITimer(const ITimer&) = delete;
    ITimer& operator=(const ITimer&) = delete;
    virtual ~ITimer() { cancel(); }

    virtual void OnTimer() = 0;

private:
    friend class Engine;

    void schedule(const std::shared_ptr<CTimerManager>& manager, uint32_t period);
    bool cancel();

    std::weak_ptr<CTimerManager> m_manager;
    uint32_t m_id = 0;
};

/// Something that wants to hear a tick source outside the engine. GL thread only.
class TimerOB {
public:
    virtual ~TimerOB() { DetachTimer(); }
    virtual void OnTimer() = 0;

    void AttachTimer();
    void DetachTimer();
    /// Tells everything attached, in the order of attaching.
    static void OnSourceTimer();
};

} // namespace Lorivane
