/*
 * Holds the one host and the queue of its answers: calls go straight through to the host, while
 * answers wait until runHostAnswers is called.
 */
#include "app/bridge/host.h"

#include "engine/core/task_queue.h"

#include <atomic>
#include <utility>

namespace app {
namespace {

// Atomic, because calls may come from any thread.
constinit std::atomic<Host*> currentHost = nullptr;

Lorivane::TaskQueue& answers()
{
    static Lorivane::TaskQueue queue;
    return queue;
}

} // namespace

std::string HostCall::signature() const
{
    std::string text = "(";
    for (const HostValue& argument : arguments)
        text += kHostTypeCodes[argument.index()];
    text += ')';
    return text += kHostTypeCodes[static_cast<size_t>(resultType)];
}

void setHost(Host* host)
{
    currentHost = host;
}

std::optional<HostValue> callHost(const HostCall& call)
{
    // Read once, so the null check and the call see the same host.
    Host* host = currentHost;
    return host ? host->call(call) : std::nullopt;
}

void postHostAnswer(std::function<void()> answer)
{
    answers().post(std::move(answer));
}

void runHostAnswers()
{
    answers().run();
}

void holdHostAnswers(bool held)
{
    answers().hold(held);
}

void dropHostAnswers()
{
    answers().clear();
    // Ends a hold as well, or later answers would go on waiting.
    answers().hold(false);
}

} // namespace app
