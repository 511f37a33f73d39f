/*
 * Collects a sample for each keep-alive sent, fills in its ping when the echo returns, and at the
 * 120th answered sample turns the batch into a report and starts the next.
 */
#include "app/session/keep_alive_statistics.h"

#include <algorithm>
#include <numeric>
#include <utility>

namespace app {
namespace {

int16_t capped(int64_t milliseconds)
{
    // A ping of 40000 ms is reported as 32767; a plain cast would wrap it to a negative number.
    return static_cast<int16_t>(std::min<int64_t>(milliseconds, INT16_MAX));
}

} // namespace

void KeepAliveStatistics::sent(int value, int64_t serverTime)
{
    const std::scoped_lock lock(m_mutex);
    m_samples.push_back({value});
    if (std::exchange(m_batchStartsAtNextSend, false))
        m_batchStart = serverTime;
}

std::optional<KeepAliveStatistics::Report> KeepAliveStatistics::answered(int value, int pingMs)
{
    const std::scoped_lock lock(m_mutex);
    std::vector<int> pings;
    for (InetStatUnit& sample : m_samples) {
        if (sample.value == value)
            sample.pingMs = pingMs;
        if (sample.pingMs)
            pings.push_back(*sample.pingMs);
    }
    if (pings.size() < kAnswersInBatch)
        return std::nullopt;

    const auto [shortest, longest] = std::ranges::minmax(pings);
    const int64_t sum = std::accumulate(pings.begin(), pings.end(), int64_t{0});
    // With 125 sent and 120 answered this is 5 * 100 / 125 = 4.
    const size_t lossPercent = (m_samples.size() - pings.size()) * 100 / m_samples.size();
    // An echo that comes after this finds no sample of its own, and so counts for neither batch.
    m_samples.clear();
    m_batchStartsAtNextSend = true;
    return Report{m_batchStart, capped(longest), capped(shortest), capped(sum / int64_t{kAnswersInBatch}),
                  static_cast<int16_t>(lossPercent)};
}

} // namespace app
