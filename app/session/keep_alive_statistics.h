#pragma once

#include <cstdint>
#include <mutex>
#include <optional>
#include <vector>

namespace app {

/// Counts keep-alives and their echoes in batches. Any thread.
class KeepAliveStatistics {
public:
    static constexpr size_t kAnswersInBatch = 120;

    struct Report {
        int64_t startTime; ///< the server's time at the batch's first keep-alive; 0 for the first batch
        int16_t longestMs;
        int16_t shortestMs;
        int16_t averageMs;
        int16_t lossPercent;
    };

    void sent(int value, int64_t serverTime);
    /// A report when this echo completes the batch.
    std::optional<Report> answered(int value, int pingMs);

private:
    struct InetStatUnit {
        int value;
        std::optional<int> pingMs;
    };

    std::mutex m_mutex;
    std::vector<InetStatUnit> m_samples;
    int64_t m_batchStart = 0;
    bool m_batchStartsAtNextSend = false;
};

} // namespace app
