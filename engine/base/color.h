#pragma once

#include "engine/base/vector.h"

#include <cstdint>

namespace Lorivane {

/// A colour named as 0xAARRGGBB; opaque white (no tint) unless given. Converts to and from its number.
///
/// The renderer hands the four bytes to the GPU as they lie in memory, so on the screen the lowest byte
/// is red. Stored colours and callers allow for that: nothing in between may swap them.
struct QZCOLOR {
    uint32_t data = 0xFFFFFFFF;

    constexpr QZCOLOR() = default;
    constexpr QZCOLOR(uint32_t value) : data(value) {}

    /// Components are truncated, and wrap when outside 0..1.
    constexpr explicit QZCOLOR(const QZVECTOR4& v) : data(fromBytes(byteOf(v.w), byteOf(v.x), byteOf(v.y), byteOf(v.z)))
    {
    }

    static constexpr QZCOLOR fromBytes(uint8_t a, uint8_t r, uint8_t g, uint8_t b)
    {
        return uint32_t{a} << 24 | uint32_t{r} << 16 | uint32_t{g} << 8 | b;
    }

    constexpr operator uint32_t() const { return data; }

    constexpr uint8_t a() const { return static_cast<uint8_t>(data >> 24); }
    constexpr uint8_t r() const { return static_cast<uint8_t>(data >> 16); }
    constexpr uint8_t g() const { return static_cast<uint8_t>(data >> 8); }
    constexpr uint8_t b() const { return static_cast<uint8_t>(data); }

    constexpr QZCOLOR withAlpha(uint8_t alpha) const { return fromBytes(alpha, r(), g(), b()); }
    constexpr QZVECTOR4 ToQZVECTOR4() const { return {r() / 255.0f, g() / 255.0f, b() / 255.0f, a() / 255.0f}; }

private:
    static constexpr uint8_t byteOf(float component)
    {
        const float scaled = component * 255.0f;
        return scaled > -1e9f && scaled < 1e9f ? static_cast<uint8_t>(static_cast<int32_t>(scaled)) : 0;
    }
};

} // namespace Lorivane
