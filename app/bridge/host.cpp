#include "app/bridge/host.h"

#include "app/log/survive.h"

#include <atomic>
#include <mutex>
#include <utility>
#include <vector>

namespace app {
namespace {

constinit std::atomic<Host*> currentHost = nullptr;

struct AnswerQueue {
    std::mutex mutex;
    std::vector<std::function<void()>> waiting;
};

AnswerQueue& answerQueue()
{
    static AnswerQueue queue;
    return queue;
}

std::vector<std::function<void()>> takeAnswers()
{
    AnswerQueue& queue = answerQueue();
    const std::scoped_lock lock(queue.mutex);
    return std::exchange(queue.waiting, {});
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
    Host* host = currentHost;
    return host ? host->call(call) : std::nullopt;
}

void postHostAnswer(std::function<void()> answer)
{
    AnswerQueue& queue = answerQueue();
    const std::scoped_lock lock(queue.mutex);
    queue.waiting.push_back(std::move(answer));
}

void runHostAnswers()
{
    for (const auto& answer : takeAnswers())
        survive(answer);
}

void dropHostAnswers()
{
    takeAnswers();
}

} // namespace app
