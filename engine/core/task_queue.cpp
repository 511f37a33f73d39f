/*
 * Passes tasks through two queues: `post` fills `m_posted` under the lock, and the running side
 * moves them to `m_due`, which it uses without locking. So no task runs or dies while the lock is
 * held, and tasks are free to post.
 */
#include "engine/core/task_queue.h"

#include "base/survive.h"
#include "engine/base/milliseconds.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace Lorivane {
namespace {

class FunctionTask : public IRunnable {
public:
    explicit FunctionTask(std::function<void()> work) : m_work(std::move(work)) {}
    void Run() override { m_work(); }
    const std::type_info& workClass() const { return m_work.target_type(); }

private:
    std::function<void()> m_work;
};

} // namespace

/// For the log.
static std::string nameOf(const IRunnable& task)
{
    const auto* function = dynamic_cast<const FunctionTask*>(&task);
    return base::nameOf(function ? function->workClass() : typeid(task));
}

void TaskQueue::post(std::unique_ptr<IRunnable> task)
{
    if (!task)
        return;
    const XCSLock::Scoped locked(m_lock);
    // The time is read under the lock, so times follow the order of the queue.
    m_posted.push_back({std::move(task), GetMilliSeconds()});
}

void TaskQueue::post(std::function<void()> work)
{
    if (work)
        post(std::make_unique<FunctionTask>(std::move(work)));
}

void TaskQueue::run(std::optional<int> before)
{
    takePosted();
    // The conditions are read anew for each task because the last one may have called `clear` or
    // `hold`. With `before` set to 100, a task posted at 99 runs and one posted at 100 waits.
    while (!m_due.empty() && !m_held && (!before || elapsedBetween(m_due.front().postedAt, *before) > 0)) {
        // Taken out before it runs, so that `clear` from inside it can't destroy it.
        const Task task = std::move(m_due.front());
        m_due.pop_front();
        base::survive([&] { task.work->Run(); }, *task.work);
    }
}

std::optional<int> TaskQueue::nextPostedAfter(int time)
{
    takePosted();
    const auto next = std::ranges::find_if(
        m_due, [=](int at) { return elapsedBetween(time, at) > 0; }, &Task::postedAt);
    return next == m_due.end() ? std::nullopt : std::optional(next->postedAt);
}

void TaskQueue::clear()
{
    // The tasks die outside the lock: their destructors may post.
    takePosted();
    std::exchange(m_due, {});
}

void TaskQueue::takePosted()
{
    const XCSLock::Scoped locked(m_lock);
    std::ranges::move(m_posted, std::back_inserter(m_due));
    m_posted.clear();
}

} // namespace Lorivane
