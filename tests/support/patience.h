#pragma once

#include <chrono>

namespace test {

/// How long a test waits for another thread before it gives up.
#ifdef __arm__ // under qemu
constexpr std::chrono::seconds kPatience{300};
#else
constexpr std::chrono::seconds kPatience{30};
#endif

} // namespace test
