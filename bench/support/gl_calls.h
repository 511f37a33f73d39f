#pragma once

#include <cstdint>

namespace bench {

/// How many GL functions the program has called so far.
uint64_t glCalls();

} // namespace bench
