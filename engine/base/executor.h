#pragma once

#include "engine/base/thread.h"

#include <array>
#include <condition_variable>
#include <deque>
#include <functional>

namespace Lorivane {

/// The worker thread. Tasks of a higher priority overtake waiting ones; equal ones run in posting order.
class Executor : public core::CThread {
public:
    static constexpr int kPriorityCount = 4;

    /// An accepted task gets exactly one of the two "AndDestroy" calls, on the worker thread, and is not
    /// touched afterwards: that is where it disposes of itself or hands itself back.
    class Task {
    public:
        explicit Task(int priority = 0) : priority(priority) {}
        virtual ~Task() = default;

        virtual void Execute() = 0;
        virtual void ExecuteEndAndDestroy() = 0;
        /// The worker stopped before the task's turn.
        virtual void UnexecuteAndDestroy() = 0;

        const int priority;
        /// Set from any thread to have `Execute` skipped; `ExecuteEndAndDestroy` still follows.
        std::atomic<bool> discarded = false;
    };

    /// A task made with `new` that deletes itself however it ends.
    class SimpleTask : public Task {
    public:
        using Task::Task;
        void ExecuteEndAndDestroy() override { delete this; }
        void UnexecuteAndDestroy() override { delete this; }
    };

    /// A task that somebody else owns.
    class CallbackTask : public Task {
    public:
        using Task::Task;
        void ExecuteEndAndDestroy() override { Callback(); }
        void UnexecuteAndDestroy() override {}
        /// On the worker thread, after `Execute`.
        virtual void Callback() = 0;
    };

    ~Executor() override { Destroy(); }

    /// Starts the thread; false when it already runs.
    bool Init();
    /// Lets the running task finish, drops the waiting ones and ends the thread.
    bool Destroy();

    /// Any thread. False, and the task stays the caller's, when the thread doesn't run or the priority is
    /// not 0 to 3.
    bool AddTask(Task* task);
    bool AddTask(std::function<void()> work, int priority = 0);

    /// Blocks until no task runs or waits.
    void waitUntilIdle();

private:
    void run() override;
    /// Null when the thread is to end.
    Task* waitForTask();
    void finishTask();

    std::mutex m_mutex;
    std::condition_variable m_posted;
    std::condition_variable m_idle;
    std::array<std::deque<Task*>, kPriorityCount> m_queues;
    size_t m_unfinished = 0;
};

} // namespace Lorivane
