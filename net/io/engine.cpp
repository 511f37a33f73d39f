#include "net/io/engine.h"

#include "base/survive.h"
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
    if (m_thread.joinable())
        return true;
    m_running = true;
    m_thread = std::thread(&Engine::run, this); // or the next call tries again
    return true;
}

void Engine::cleanup()
{
    if (m_thread.joinable()) {
        m_running = false;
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
        base::survive([] {
            GNET::PollIO::Poll(kPollTimeoutMs);
            GNET::Timer::Update();
        });
        m_tasks->runTasks();
    }
}

void Engine::post(TaskQueue::Task task)
{
    postTo(*m_tasks, std::move(task));
}

void Engine::connect(std::shared_ptr<Manager> manager, GNET::Connector connector)
{
    const auto connectTo = [=, tasks = m_tasks](const GNET::SockAddr& address) {
        postTo(*tasks, [=] { manager->connectTo(address, connector); });
    };
    // A name server may take half a minute, for which neither keep-alives nor the exit can wait.
    const auto resolve = [=] { std::thread([=] { connectTo(GNET::resolve(connector)); }).detach(); };
    if (!base::survive(resolve))
        connectTo({}); // which fails, and is told
}

} // namespace aio
