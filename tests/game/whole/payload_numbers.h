#pragma once

#include "base/bytes.h"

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

} // namespace test
