#pragma once

#include <cstdint>

// Chance for the game's looks and choices; not for keys. Each thread has a sequence of its own.
namespace base {

/// Makes this thread's numbers repeatable.
void seedRandom(uint64_t seed);

/// 0 to 2^31 - 1.
int32_t random31();

/// 0 to `count` - 1; 0 when there is nothing to choose from.
inline int32_t randomBelow(int32_t count)
{
    return count > 0 ? random31() % count : 0;
}

/// From 0 up to, but without, 1.
inline float randomUnit()
{
    return static_cast<float>(random31() >> 7) / (1 << 24);
}

} // namespace base
