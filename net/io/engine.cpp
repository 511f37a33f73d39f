#include "net/io/engine.h"

#include "net/io/manager.h"
#include "net/io/poll_io.h"
#include "net/io/timer.h"

namespace aio {
namespace {

constexpr int kPollTimeoutMs = 1000;

void postTo(TaskQueue& queue, TaskQueue::Task task)
{
    queue.push(std::move(task));
    GNET::PollIO::WakeUp();
}

} // namespace

Engine& Engine::getInstance()
{
    static Engine engine;
    return engine;
}

bool Engine::startup()
{
    GNET::PollIO::WakeUp(); // creates the poller here, where a failure has a caller
    if (!m_running.exchange(true))
        m_thread = std::thread(&Engine::run, this);
    return true;
}

void Engine::cleanup()
{
    if (m_running.exchange(false)) {
        GNET::PollIO::WakeUp();
        m_thread.join();
        GNET::PollIO::Poll(0); // what was sent last still leaves, if the socket takes it
        GNET::PollIO::CloseAll();
    }
    // Look-ups that are still under way answer into the old queue, which nobody runs.
    std::exchange(m_tasks, std::make_shared<TaskQueue>())->clear();
}

void Engine::run()
{
    while (m_running) {
        GNET::PollIO::Poll(kPollTimeoutMs);
        GNET::Timer::Update();
        m_tasks->runTasks();
    }
}

void Engine::post(TaskQueue::Task task)
{
    postTo(*m_tasks, std::move(task));
}

void Engine::connect(std::shared_ptr<Manager> manager, GNET::Connector connector)
{
    // A name server may take half a minute, for which neither keep-alives nor the exit can wait.
    std::thread([tasks = m_tasks, manager = std::move(manager), connector = std::move(connector)]() mutable {
        const GNET::SockAddr address = GNET::resolve(connector);
        postTo(*tasks, [manager = std::move(manager), address, connector] { manager->connectTo(address, connector); });
    }).detach();
}

} // namespace aio
