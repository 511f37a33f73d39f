#pragma once

#include <cstdint>

namespace bench {

/// How often this thread has called operator new so far.
uint64_t allocations();

} // namespace bench
