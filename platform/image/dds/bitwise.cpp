/*
 * Converts between single and half precision, with each number passed as its bits. Both directions
 * treat the sign apart and see the magnitude as a count of steps whose size depends on the
 * exponent.
 */
#include "platform/image/dds/bitwise.h"

#include <cmath>

namespace qerro2d::Bitwise {
namespace {

constexpr uint32_t kSign = 0x8000, kInfinity = 0x7C00, kNotANumber = 0x7E00;
constexpr int kFractionBits = 10;
constexpr int kLowestExponent = -14; ///< Smaller numbers keep its steps, and lose their leading 1.

} // namespace

uint16_t floatToHalfI(uint32_t single)
{
    const uint32_t sign = single >> 16 & kSign;
    const float size = std::abs(std::bit_cast<float>(single));
    if (!std::isfinite(size))
        return sign | (std::isnan(size) ? kNotANumber : kInfinity);

    // The leading 1, and a carry from rounding, add themselves to the exponent.
    const int exponent = std::max(std::ilogb(size), kLowestExponent);
    // For 1.0 the exponent is 0 and there are 1024 steps, so the result is (14 << 10) + 1024 =
    // 0x3C00. From 65520 upwards, rounding reaches 0x7C00, infinity.
    const auto steps = uint32_t(std::lrint(std::ldexp(size, kFractionBits - exponent)));
    return sign | std::min((uint32_t(exponent - kLowestExponent) << kFractionBits) + steps, kInfinity);
}

uint32_t halfToFloatI(uint16_t half)
{
    const uint32_t magnitude = half & ~kSign;
    // Undoes that sum: 0x3C00 gives 14 and leaves 1024 steps of 2^-10, which is 1.
    const int raised = std::max(int(magnitude >> kFractionBits) - 1, 0);
    float size = std::ldexp(float(magnitude - (raised << kFractionBits)), kLowestExponent + raised - kFractionBits);
    if (magnitude >= kInfinity)
        size = magnitude == kInfinity ? INFINITY : NAN;
    return (half & kSign) << 16 | std::bit_cast<uint32_t>(size);
}

} // namespace qerro2d::Bitwise
