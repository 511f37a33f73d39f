#include "base/clock.h"

#include <atomic>
#include <chrono>
#include <limits>

namespace base {
namespace {

constexpr int64_t kRealTime = std::numeric_limits<int64_t>::min();
std::atomic<int64_t> manualMs = kRealTime;

template <class Clock>
int64_t millisecondsOf()
{
    return std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now().time_since_epoch()).count();
}

} // namespace

int64_t nowMs()
{
    using std::chrono::steady_clock, std::chrono::system_clock;
    if (const int64_t manual = manualMs; manual != kRealTime)
        return manual;
    static const int64_t offset = millisecondsOf<system_clock>() - millisecondsOf<steady_clock>();
    return offset + millisecondsOf<steady_clock>();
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
