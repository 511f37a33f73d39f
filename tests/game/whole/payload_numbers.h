#pragma once

#include "base/bytes.h"

#include <cmath>
#include <string_view>
#include <vector>

namespace test {

/// A number's place in the payload of a message.
struct PayloadNumber {
    size_t offset = 0;
    size_t size = 0; ///< in bytes
    bool isFraction = false;
};

/// All of them, also those in byte strings, which hold records of their own. `layout` is the message's in
/// message_layouts.txt; throws when the payload doesn't have it.
std::vector<PayloadNumber> numbersIn(base::ByteView payload, std::string_view layout);

inline constexpr int64_t kWildNumbers[] = {-1,        0,         INT16_MAX, 65535, 1'000'000, 2'000'000'000,
                                           INT32_MAX, INT32_MIN, INT64_MAX};
inline constexpr float kWildFractions[] = {-1, 0, 1e6, 2e9, 1e30, -1e30, NAN};

inline size_t wildValueCount(const PayloadNumber& number)
{
    return number.isFraction ? std::size(kWildFractions) : std::size(kWildNumbers);
}
/// The payload with that wild value in the place of the number.
base::Bytes withWildValue(base::Bytes payload, const PayloadNumber& number, size_t index);

/// The client ends the connection after a message that breaks its own rules.
bool isSound(uint32_t type, const base::Bytes& payload);

} // namespace test
