/*
 * Keeps loading tasks in one map, sorted by queue and then priority, for its own thread and for
 * callers of GetTask, who run them outside the lock, so that a task can queue its successor.
 */
#include "gui/renderer/task_manager.h"

#include "gui/system/errors.h"

namespace gui {

CCEGUITaskManager::CCEGUITaskManager() : m_thread([this] { run(); }) {}

CCEGUITaskManager::~CCEGUITaskManager()
{
    {
        const std::lock_guard lock(m_mutex);
        // Set under the mutex, or the thread could test the condition, miss the notice and wait
        // forever.
        m_ends = true;
    }
    m_queued.notify_one();
    m_thread.join();
}

void CCEGUITaskManager::QueueTask(Queue queue, float priority, Task task)
{
    const std::lock_guard lock(m_mutex);
    m_tasks.emplace(std::pair(queue, priority), std::move(task));
    m_queued.notify_one();
}

CCEGUITaskManager::Task CCEGUITaskManager::GetTask()
{
    const std::lock_guard lock(m_mutex);
    return m_tasks.empty() ? Task() : std::move(m_tasks.extract(m_tasks.begin()).mapped());
}

void CCEGUITaskManager::run()
{
    while (!m_ends) {
        if (const Task task = GetTask()) {
            survive(task);
        } else {
            std::unique_lock lock(m_mutex);
            m_queued.wait(lock, [this] { return m_ends || !m_tasks.empty(); });
        }
    }
}

} // namespace gui
