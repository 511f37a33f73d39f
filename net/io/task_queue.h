#pragma once

#include "base/survive.h"

#include <functional>
#include <mutex>
#include <utility>
#include <vector>

namespace aio {

/// Work that any thread hands to the one that runs it.
class TaskQueue {
public:
    using Task = std::function<void()>;

    void push(Task task)
    {
        const std::scoped_lock lock(m_mutex);
        m_tasks.push_back(std::move(task));
    }

    /// Runs the tasks in order; those pushed meanwhile wait for the next call.
    void runTasks()
    {
        for (const Task& task : takeAll())
            base::survive(task);
    }

    void clear() { takeAll(); }

private:
    std::vector<Task> takeAll()
    {
        const std::scoped_lock lock(m_mutex);
        return std::exchange(m_tasks, {});
    }

    std::mutex m_mutex;
    std::vector<Task> m_tasks;
};

} // namespace aio
