#include "app/session/patience.h"

#include <algorithm>

namespace app {
namespace {

/// As long as the game bears missing keep-alives.
constexpr int kLongestWaitMs = 150'000;
constexpr int kKeepAliveMs = 5000;
/// What a frame takes beyond this, nobody has seen.
constexpr int kLongestFrameMs = 1000;
constexpr int kPauseMs = 2 * kKeepAliveMs;
/// After a pause, whose last frame counts too.
constexpr int kSecondChanceMs = kLongestFrameMs + kKeepAliveMs;

} // namespace

bool Patience::endsWith(const Frame& frame)
{
    const bool isPause = !frame.isSeen || frame.delta > kPauseMs;
    m_hasPaused = isPause || (m_hasPaused && !frame.isHeard);
    if (!frame.isSeen)
        return false;

    const int seenMs = std::min(frame.delta, kLongestFrameMs);
    m_waitedMs = frame.waits ? m_waitedMs + seenMs : 0;
    const bool isOverdue = frame.isSilent || m_waitedMs > kLongestWaitMs;
    m_overdueMs = isOverdue ? m_overdueMs + seenMs : 0;
    return isOverdue && (!m_hasPaused || m_overdueMs > kSecondChanceMs);
}

} // namespace app
