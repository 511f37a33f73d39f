#include "app/session/awaited.h"

#include "base/clock.h"

namespace {

/// On a bad line they take up to five seconds; this is a little more, to be sure.
constexpr int kLongestAnswerMs = 6000;
/// An echo that takes so much longer than the last one comes over a line that was dead. On a slow one all take long.
constexpr int kLateEchoMs = 500;

/// When the line was last dead.
struct {
    int64_t begin = 0, end = 0;
} deadTime;
int64_t lastLag = 0;

/// When the server got what was sent then: on a dead line it lay until that returned.
int64_t arrivalOf(int64_t sentAt)
{
    return sentAt >= deadTime.begin && sentAt < deadTime.end ? deadTime.end : sentAt;
}

} // namespace

bool app::Awaited::send(const aio::Protocol& request)
{
    return sendBy([&] { Send(request); });
}

bool app::Awaited::sendBy(const std::function<void()>& sender)
{
    const unsigned requestsBefore = m_requests;
    if (!isWaiting())
        sender();
    if (m_requests == requestsBefore)
        return false;
    m_sentAt = base::nowMs();
    m_wordsBefore = m_words;
    return true;
}

bool app::Awaited::takeRequest(bool sent)
{
    m_requests += sent;
    return sent;
}

bool app::Awaited::isWaiting() const
{
    if (!m_sentAt || (m_endsWithAnyTip && m_wordsBefore != m_words))
        return false;
    // On a dead line time says nothing: the request still gets there, and only an echo tells that it has.
    return base::nowMs() < arrivalOf(*m_sentAt) + kLongestAnswerMs || *m_sentAt >= m_gotUntil;
}

void app::Awaited::takeEcho(int32_t keepAlive)
{
    const int64_t now = base::nowMs();
    const int64_t sentAt = now - static_cast<int32_t>(now - keepAlive); // it holds the lower half of the clock
    const int64_t lag = now - sentAt;
    if (lag > std::exchange(lastLag, lag) + kLateEchoMs)
        deadTime = {m_gotUntil, now};
    m_gotUntil = sentAt;
}
