#pragma once

#include <gmock/gmock.h>

#include <cstdint>
#include <cstdlib>

namespace test {

/// Two four-byte colours differ by at most `tolerance` in each byte.
inline testing::AssertionResult sameColour(uint32_t actual, uint32_t expected, int tolerance)
{
    for (int shift = 0; shift < 32; shift += 8)
        if (std::abs(int(actual >> shift & 255) - int(expected >> shift & 255)) > tolerance)
            return testing::AssertionFailure() << (testing::Message() << std::hex << actual << " is not " << expected);
    return testing::AssertionSuccess();
}

} // namespace test
