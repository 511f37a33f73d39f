#pragma once

#include "base/bytes.h"

/// The number forms of a pixel's channels. A fixed-point number of n bits, 1 to 31, runs from 0 to 1 in 2^n - 1 steps.
namespace qerro2d::Bitwise {

constexpr uint32_t largestFixed(unsigned bits)
{
    return (1u << bits) - 1;
}

/// To the nearest step; what lies outside 0 to 1 becomes that end, and not-a-number 0.
constexpr uint32_t floatToFixed(float value, unsigned bits)
{
    return value > 0 ? uint32_t(std::min<double>(value, 1) * largestFixed(bits) + 0.5) : 0;
}

constexpr float fixedToFloat(uint32_t value, unsigned bits)
{
    return float(double(value) / largestFixed(bits));
}

/// To the nearest step.
constexpr uint32_t fixedToFixed(uint32_t value, unsigned fromBits, unsigned toBits)
{
    return uint32_t((uint64_t{value} * largestFixed(toBits) + largestFixed(fromBits) / 2) / largestFixed(fromBits));
}

// Little-endian numbers of 1 to 4 bytes.

inline uint32_t intRead(const void* source, size_t size)
{
    uint32_t value = 0;
    std::memcpy(&value, source, std::min(size, sizeof value));
    return value;
}

inline void intWrite(void* destination, size_t size, uint32_t value)
{
    std::memcpy(destination, &value, std::min(size, sizeof value));
}

// IEEE 754 half precision; narrowing rounds to the nearest. Those ending in I take and give a float as its bits.

uint16_t floatToHalfI(uint32_t single);
uint32_t halfToFloatI(uint16_t half);

inline uint16_t floatToHalf(float value)
{
    return floatToHalfI(std::bit_cast<uint32_t>(value));
}

inline float halfToFloat(uint16_t half)
{
    return std::bit_cast<float>(halfToFloatI(half));
}

} // namespace qerro2d::Bitwise
