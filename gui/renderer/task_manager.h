#pragma once

#include <atomic>
#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>
#include <thread>

namespace gui {

/// The work of loading pictures, and the thread that does it. Any thread may queue tasks and run them.
class CCEGUITaskManager {
public:
    /// In the order in which they are served: decoding comes first, so that few files wait in memory.
    enum class Queue { Parsing, Files };
    using Task = std::function<void()>;

    CCEGUITaskManager();
    /// Waits for the running task and drops the others.
    ~CCEGUITaskManager();

    /// Within a queue smaller priorities come first, and equal ones in turn.
    void QueueTask(Queue queue, float priority, Task task);
    /// Takes the next task out, for the caller to run; empty when there is none.
    Task GetTask();

private:
    void run();

    std::mutex m_mutex;
    std::condition_variable m_queued;
    std::multimap<std::pair<Queue, float>, Task> m_tasks;
    std::atomic<bool> m_ends = false;
    std::thread m_thread; // last, so that it finds the others made
};

} // namespace gui
