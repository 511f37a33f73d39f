#include "ui/kit/awaited.h"

#include "app/session/send.h"
#include "base/clock.h"

namespace {

/// On a bad line answers take up to five seconds.
constexpr int kLongestWaitMs = 6000;

} // namespace

bool ui::Awaited::send(const aio::Protocol& request)
{
    if (isWaiting() || !Send(request))
        return false;
    m_waitsUntil = base::nowMs() + kLongestWaitMs;
    m_wordsBefore = m_words;
    return true;
}

bool ui::Awaited::isWaiting() const
{
    return m_wordsBefore == m_words && base::nowMs() < m_waitsUntil;
}
