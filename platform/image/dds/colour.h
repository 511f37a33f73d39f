#pragma once

#include "platform/image/dds/pixel_format.h"

namespace qerro2d {

/// Channels run from 0 to 1, except in the floating-point formats.
struct ColourValue {
    float r = 0, g = 0, b = 0, a = 0;

    static const ColourValue ZERO;

    /// From four bytes that lie in memory as r, g, b, a.
    static ColourValue ofBytes(uint32_t rgba);

    bool operator==(const ColourValue&) const = default;
};

inline constexpr ColourValue ColourValue::ZERO = {};

// One pixel of `getNumElemBytes(format)` bytes. False, with nothing written, for a format that stores no colours pixel
// by pixel. Luminance is packed from red and unpacked to grey; a missing colour unpacks as 0, a missing alpha as 1.

bool packColour(const ColourValue& colour, PixelFormat format, void* pixel);
bool packColour(float r, float g, float b, float a, PixelFormat format, void* pixel);
bool packColour(uint8_t r, uint8_t g, uint8_t b, uint8_t a, PixelFormat format, void* pixel);

bool unpackColour(ColourValue& colour, PixelFormat format, const void* pixel);
bool unpackColour(float& r, float& g, float& b, float& a, PixelFormat format, const void* pixel);
bool unpackColour(uint8_t& r, uint8_t& g, uint8_t& b, uint8_t& a, PixelFormat format, const void* pixel);

} // namespace qerro2d
