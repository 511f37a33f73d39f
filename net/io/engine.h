#pragma once

#include "net/io/connector.h"
#include "net/io/task_queue.h"

#include <atomic>
#include <memory>
#include <thread>

namespace aio {

class Manager;

/// The network thread: it serves the sockets, ticks the timers and runs posted tasks.
/// One thread starts and stops it; while it runs, any thread may post and connect.
class Engine {
public:
    static Engine& getInstance();
    ~Engine() { cleanup(); }

    bool startup();
    /// Joins the thread, closes what is still open and drops the tasks that haven't run.
    void cleanup();
    bool IsRunningNow() const { return m_running; }

    void post(TaskQueue::Task task);
    /// Opens a connection for `manager`, which hears of it through OnAddSession or AbortSession.
    void connect(std::shared_ptr<Manager> manager, GNET::Connector connector);

private:
    Engine() = default;
    void run();

    std::atomic<bool> m_running = false;
    std::shared_ptr<TaskQueue> m_tasks = std::make_shared<TaskQueue>();
    std::thread m_thread;
};

} // namespace aio
