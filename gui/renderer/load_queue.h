#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <thread>

namespace gui {

/// The work of loading pictures, and the thread that does it. Decoding comes first, so that few files wait in
/// memory; then files, by ascending priority. Any thread may queue tasks and run them. Tasks must not throw.
class LoadQueue {
public:
    using Task = std::function<void()>;

    LoadQueue();
    /// Waits for the running task and drops the others.
    ~LoadQueue() = default;

    void queueFile(float priority, Task task);
    void queueDecoding(Task task);
    /// Runs the next task on this thread; false when there is none.
    bool runOne();

private:
    Task take();
    void work(const std::stop_token& stop);

    std::mutex m_mutex;
    std::condition_variable_any m_queued;
    std::multimap<float, Task> m_files;
    std::deque<Task> m_decodings;
    std::jthread m_thread; // last, so that it ends first
};

} // namespace gui
