#pragma once

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>

namespace core {

/// A thread that runs `run()`. A subclass stops and joins it in its own destructor, while `run()` still has
/// an object to work on.
class CThread {
public:
    virtual ~CThread() = default;

    void start()
    {
        m_running = true;
        m_thread = std::thread([this] { run(); });
    }

    /// Asks `run()` to return; it has to look at `IsRunningNow()`.
    void stopRunning() { m_running = false; }
    bool IsRunningNow() const { return m_running; }

    void join()
    {
        if (m_thread.joinable())
            m_thread.join();
    }

protected:
    virtual void run() = 0;

private:
    std::thread m_thread;
    std::atomic<bool> m_running = false;
};

/// Not recursive.
class CMutex : public std::mutex {
public:
    using Scoped = std::lock_guard<CMutex>;
};

/// A counting semaphore that starts at 0.
class CSemaphore {
public:
    void wait()
    {
        std::unique_lock lock(m_mutex);
        m_fired.wait(lock, [this] { return m_count > 0; });
        --m_count;
    }

    void fire()
    {
        std::lock_guard lock(m_mutex);
        ++m_count;
        m_fired.notify_one();
    }

private:
    std::mutex m_mutex;
    std::condition_variable m_fired;
    size_t m_count = 0;
};

} // namespace core

namespace Lorivane {

class XCSLock : public core::CMutex {
public:
    void Lock() { lock(); }
    void Unlock() { unlock(); }
};

} // namespace Lorivane
