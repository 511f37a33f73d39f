#pragma once

#include <cstdint>

namespace base {

/// Milliseconds since 1970 as of the first call, counted on steadily: setting the device's clock doesn't move them.
/// Any thread.
int64_t nowMs();

/// While one lives, nowMs() stands still except where it is advanced. One at a time.
class ManualClock {
public:
    explicit ManualClock(int64_t startMs = 1'000'000);
    ~ManualClock();
    ManualClock(const ManualClock&) = delete;
    ManualClock& operator=(const ManualClock&) = delete;

    void advance(int64_t ms);
};

} // namespace base
