/*
 * Answers the time as the boot clock plus an offset fixed once, unless a ManualClock has put its
 * own time into manualMs.
 */
#include "base/clock.h"

#include <atomic>
#include <chrono>
#include <ctime>
#include <limits>

namespace base {
namespace {

constexpr int64_t kRealTime = std::numeric_limits<int64_t>::min();
std::atomic<int64_t> manualMs = kRealTime;

/// Unlike that of steady_clock, this time goes on while the device sleeps.
int64_t millisecondsSinceBoot()
{
    std::timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return int64_t{now.tv_sec} * 1000 + now.tv_nsec / 1'000'000;
}

int64_t millisecondsSince1970()
{
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

} // namespace

int64_t nowMs()
{
    // Read once, so that the value tested is the value returned.
    if (const int64_t manual = manualMs; manual != kRealTime)
        return manual;
    // With 1,000,000 ms since 1970 and 4,000 since boot at the first call, the offset is 996,000;
    // at 4,500 since boot the answer is 1,000,500.
    static const int64_t offset = millisecondsSince1970() - millisecondsSinceBoot();
    return offset + millisecondsSinceBoot();
}

ManualClock::ManualClock(int64_t startMs)
{
    manualMs = startMs;
}

ManualClock::~ManualClock()
{
    manualMs = kRealTime;
}

void ManualClock::advance(int64_t ms)
{
    manualMs += ms;
}

} // namespace base
