#include "app/session/awaited.h"

#include "app/session/send.h"
#include "base/clock.h"

namespace {

/// On a bad line answers take up to five seconds. What would be spent twice waits a little longer, to be sure.
constexpr int kLongestAnswerMs = 5000, kToBeSureMs = 1000;

} // namespace

bool app::Awaited::send(const aio::Protocol& request)
{
    if (isWaiting() || !Send(request))
        return false;
    m_waitsUntil = base::nowMs() + kLongestAnswerMs + (m_isHarmless ? 0 : kToBeSureMs);
    m_wordsBefore = m_words;
    return true;
}

bool app::Awaited::isWaiting() const
{
    return base::nowMs() < m_waitsUntil && !(m_isHarmless && m_wordsBefore != m_words);
}
