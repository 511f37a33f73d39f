/*
 * Runs posted tasks one at a time on a single worker thread. AddTask queues a task and wakes the
 * worker, which executes it, lets it dispose of itself and then counts it as finished. The mutex
 * guards the count, and the queues for as long as tasks are accepted.
 */
#include "engine/base/executor.h"

#include "base/survive.h"

#include <memory>
#include <utility>

namespace Lorivane {
namespace {

class FunctionTask : public Executor::SimpleTask {
public:
    FunctionTask(std::function<void()> work, int priority) : SimpleTask(priority), m_work(std::move(work)) {}
    void Execute() override { m_work(); }

private:
    std::function<void()> m_work;
};

} // namespace

bool Executor::Init()
{
    if (IsRunningNow())
        return false;
    Destroy(); // A thread that was only asked to stop may still be asleep.
    start();
    return true;
}

bool Executor::Destroy()
{
    {
        // Stopping under the mutex means that AddTask either queues its task before the worker
        // clears the queues or refuses it. It also keeps the worker from missing the wake-up
        // between its check and its sleep.
        std::lock_guard lock(m_mutex);
        stopRunning();
    }
    m_posted.notify_one();
    join();
    return true;
}

bool Executor::AddTask(Task* task)
{
    if (!task || task->priority < 0 || task->priority >= kPriorityCount)
        return false;
    {
        std::lock_guard lock(m_mutex);
        if (!IsRunningNow())
            return false;
        m_queues[task->priority].push_back(task);
        ++m_unfinished;
    }
    m_posted.notify_one();
    return true;
}

bool Executor::AddTask(std::function<void()> work, int priority)
{
    auto task = std::make_unique<FunctionTask>(std::move(work), priority);
    if (!AddTask(task.get()))
        return false;
    // The worker may have deleted the task by now, so the pointer is only given up, not used.
    task.release();
    return true;
}

void Executor::waitUntilIdle()
{
    std::unique_lock lock(m_mutex);
    // The running task counts too, so a task that calls this would wait for itself forever.
    m_idle.wait(lock, [this] { return m_unfinished == 0; });
}

void Executor::run()
{
    while (Task* task = waitForTask()) {
        if (!task->discarded)
            base::survive([task] { task->Execute(); }, base::classOf(task)); // nobody above the worker would catch
        task->ExecuteEndAndDestroy();
        finishTask();
    }

    // Nothing is accepted any more, so the queues are this thread's alone.
    for (auto& queue : m_queues) {
        for (Task* task : std::exchange(queue, {})) {
            task->UnexecuteAndDestroy();
            // Dropped tasks are counted off as well, or waitUntilIdle would never return.
            finishTask();
        }
    }
}

Executor::Task* Executor::waitForTask()
{
    std::unique_lock lock(m_mutex);
    m_posted.wait(lock, [this] { return m_unfinished > 0 || !IsRunningNow(); });
    if (!IsRunningNow())
        return nullptr;

    // Starts at the highest priority. The worker has no task in hand here, so a count above 0
    // means that some queue isn't empty and the search ends.
    auto queue = m_queues.rbegin();
    while (queue->empty())
        ++queue;
    Task* task = queue->front();
    queue->pop_front();
    return task;
}

void Executor::finishTask()
{
    std::lock_guard lock(m_mutex);
    if (--m_unfinished == 0)
        m_idle.notify_all();
}

} // namespace Lorivane
