#include "gui/renderer/task_manager.h"

namespace gui {

CCEGUITaskManager::CCEGUITaskManager() : m_thread([this](const std::stop_token& stop) { run(stop); }) {}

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

void CCEGUITaskManager::run(const std::stop_token& stop)
{
    while (!stop.stop_requested()) {
        if (const Task task = GetTask()) {
            task();
        } else {
            std::unique_lock lock(m_mutex);
            m_queued.wait(lock, stop, [this] { return !m_tasks.empty(); });
        }
    }
}

} // namespace gui
