#pragma once

#include <cmath>
#include <cstdint>
#include <type_traits>

namespace script {

/// A script's number as a T, the same on every processor. An integer drops the fraction and keeps the low bits, so
/// -1 and 0xFFFFFFFF are one colour; what is no finite number gives 0.
template <class T>
T toNumber(double number)
{
    if constexpr (std::is_floating_point_v<T>) {
        return static_cast<T>(number);
    } else {
        constexpr double kTwoTo63 = 0x1p63;
        if (std::abs(number) < kTwoTo63)
            return static_cast<T>(static_cast<int64_t>(number));
        if (!std::isfinite(number))
            return T{};
        const auto low = static_cast<uint64_t>(std::fmod(std::abs(number), 2 * kTwoTo63));
        return static_cast<T>(number < 0 ? -low : low);
    }
}

} // namespace script
