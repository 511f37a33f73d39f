#include "app/session/awaited.h"

#include "base/clock.h"

namespace {

/// On a bad line they take up to five seconds; this is a little more, to be sure.
constexpr int kLongestAnswerMs = 6000;

} // namespace

bool app::Awaited::send(const aio::Protocol& request)
{
    if (isWaiting() || !Send(request))
        return false;
    m_sentAt = base::nowMs();
    m_wordsBefore = m_words;
    return true;
}

bool app::Awaited::isWaiting() const
{
    if (!m_sentAt || (m_endsWithAnyTip && m_wordsBefore != m_words))
        return false;
    // On a dead line time says nothing: the request still gets there, and only an echo tells that it has.
    return base::nowMs() < *m_sentAt + kLongestAnswerMs || *m_sentAt >= m_gotUntil;
}

void app::Awaited::takeEcho(int32_t keepAlive)
{
    const int64_t now = base::nowMs();
    m_gotUntil = now - static_cast<int32_t>(now - keepAlive); // it holds the lower half of the clock
}
