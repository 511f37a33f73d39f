#pragma once

#include "engine/base/runnable.h"
#include "engine/base/thread.h"

#include <deque>
#include <functional>
#include <memory>
#include <optional>

namespace Lorivane {

/// Work that any thread hands to the GL thread.
class TaskQueue {
public:
    /// Any thread. An empty task is ignored.
    void post(std::unique_ptr<IRunnable> task);
    void post(std::function<void()> work);

    /// Runs what has been posted so far, or before that time, in order; what those tasks post waits for the next call.
    /// One that throws keeps none of the others.
    void run(std::optional<int> before = {});
    /// When the first of those that were posted after `time` came.
    std::optional<int> nextPostedAfter(int time);
    /// Drops all that hasn't begun, also from inside a task.
    void clear();
    /// While held, also from inside a task, `run` leaves the tasks where they are.
    void hold(bool held) { m_held = held; }
    size_t dueCount() const { return m_due.size(); }

private:
    struct Task {
        std::unique_ptr<IRunnable> work;
        int postedAt; ///< By GetMilliSeconds.
    };
    using Tasks = std::deque<Task>;

    void takePosted();

    XCSLock m_lock;
    Tasks m_posted; ///< Guarded.
    Tasks m_due;
    bool m_held = false;
};

} // namespace Lorivane
