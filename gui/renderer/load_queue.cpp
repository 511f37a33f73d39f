/*
 * Hands out loading tasks one at a time, to its own thread and to callers of runOne, taking each
 * under the mutex but running it after the lock is gone, so that a running task may queue others
 * without a deadlock.
 */
#include "gui/renderer/load_queue.h"

namespace gui {

LoadQueue::LoadQueue() : m_thread([this](const std::stop_token& stop) { work(stop); }) {}

void LoadQueue::queueFile(float priority, Task task)
{
    const std::lock_guard lock(m_mutex);
    m_files.emplace(priority, std::move(task));
    m_queued.notify_one();
}

void LoadQueue::queueDecoding(Task task)
{
    const std::lock_guard lock(m_mutex);
    m_decodings.push_back(std::move(task));
    m_queued.notify_one();
}

LoadQueue::Task LoadQueue::take()
{
    const std::lock_guard lock(m_mutex);
    if (m_decodings.empty())
        return m_files.empty() ? Task() : std::move(m_files.extract(m_files.begin()).mapped());
    Task task = std::move(m_decodings.front());
    m_decodings.pop_front();
    return task;
}

bool LoadQueue::runOne()
{
    const Task task = take();
    if (task)
        task();
    return task != nullptr;
}

void LoadQueue::work(const std::stop_token& stop)
{
    while (!stop.stop_requested()) {
        if (runOne())
            continue;
        std::unique_lock lock(m_mutex);
        // Wakes for a new task or a requested stop, so the destructor isn't left waiting for an
        // idle thread.
        m_queued.wait(lock, stop, [this] { return !m_files.empty() || !m_decodings.empty(); });
    }
}

} // namespace gui
