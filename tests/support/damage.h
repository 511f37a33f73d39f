#pragma once

#include "base/bytes.h"

#include <functional>

namespace test {

struct DamageLimits {
    /// Above this many bytes, only the first half of that many and an even spread of the rest are damaged.
    size_t places = 2048;
    size_t randomCopies = 200;
};

/// Hands `read` damaged copies of `sound`, always the same ones: cut at every length, with huge, negative and zero
/// numbers written over every place (in both byte orders, and as text over every run of digits), and with random bytes.
/// Each copy fills its allocation exactly, so the address sanitizer sees a read past its end. A failed expectation
/// inside `read` names the damage, and is the last.
void forEachDamaged(base::ByteView sound, const std::function<void(base::ByteView)>& read, DamageLimits limits = {});

} // namespace test
