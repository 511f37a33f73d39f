/*
 * Packs a colour into one pixel of a given format and unpacks it again, guided by the format table
 * instead of code for each format. forEachChannel turns a format's description into Fields, and
 * both directions use those same Fields, so they agree on the layout. The overloads for separate
 * floats and bytes go through the ColourValue ones.
 */
#include "platform/image/dds/colour.h"

#include "platform/image/dds/bitwise.h"
#include "platform/image/pixels.h"

namespace qerro2d {
namespace {

using namespace Bitwise;

// In the order of the `bits` and `shifts` arrays of a format's description.
constexpr float ColourValue::*kChannels[] = {&ColourValue::r, &ColourValue::g, &ColourValue::b, &ColourValue::a};

bool storesColours(const PixelFormatDescription& format)
{
    // Compressed formats and PF_UNKNOWN have 0 bytes a pixel. PF_DEPTH has 4, so it needs the flag
    // to be kept out.
    return format.elemBytes > 0 && !(format.flags & Depth);
}

/// Where one channel lies in a pixel: `bits` bits, `shift` up in the number of `size` bytes at `offset`.
struct Field {
    size_t offset, size;
    unsigned shift, bits;
};

/// A packed pixel is one number; any other has its channels one after the other.
template <class Visit>
void forEachChannel(const PixelFormatDescription& format, Visit visit)
{
    size_t offset = 0;
    for (size_t i = 0; i < std::size(kChannels); ++i) {
        const unsigned bits = format.bits[i];
        // A width of 0 marks a missing channel. Skipping it leaves the offset alone, so the alpha
        // of PF_BYTE_LA lies at byte 1, right behind its luminance.
        if (bits == 0)
            continue;
        visit(kChannels[i], format.flags & Packed ? Field{0, format.elemBytes, format.shifts[i], bits}
                                                  : Field{offset, bits / 8, 0, bits});
        offset += bits / 8;
    }
}

uint32_t encoded(float value, ComponentType type, unsigned bits)
{
    switch (type) {
    case ComponentType::Half: return floatToHalf(value);
    case ComponentType::Float: return std::bit_cast<uint32_t>(value);
    default: return floatToFixed(value, bits);
    }
}

float decoded(uint32_t number, ComponentType type, unsigned bits)
{
    switch (type) {
    case ComponentType::Half: return halfToFloat(uint16_t(number));
    case ComponentType::Float: return std::bit_cast<float>(number);
    // After the shift, the channels above this one are still in the number; the mask drops them.
    default: return fixedToFloat(number & largestFixed(bits), bits);
    }
}

} // namespace

ColourValue ColourValue::ofBytes(uint32_t rgba)
{
    const auto channel = [rgba](int shift) { return fixedToFloat(rgba >> shift & 255, 8); };
    return {channel(0), channel(8), channel(16), channel(24)};
}

bool packColour(const ColourValue& colour, PixelFormat format, void* pixel)
{
    const PixelFormatDescription& layout = describe(format);
    if (!storesColours(layout))
        return false;
    // The channels are ORed in one by one, so the pixel must start from zero. This also clears
    // bits that belong to no channel, such as the top byte of PF_X8R8G8B8.
    std::memset(pixel, 0, layout.elemBytes);
    forEachChannel(layout, [&](auto channel, Field field) {
        uint8_t* at = static_cast<uint8_t*>(pixel) + field.offset;
        // A green of 1 in PF_R5G6B5 becomes 63, which shifted by 5 gives 0x7E0.
        const uint32_t number = encoded(colour.*channel, layout.componentType, field.bits);
        intWrite(at, field.size, intRead(at, field.size) | number << field.shift);
    });
    return true;
}

bool packColour(float r, float g, float b, float a, PixelFormat format, void* pixel)
{
    return packColour({r, g, b, a}, format, pixel);
}

bool packColour(uint8_t r, uint8_t g, uint8_t b, uint8_t a, PixelFormat format, void* pixel)
{
    return packColour(ColourValue::ofBytes(plat::rgba(r, g, b, a)), format, pixel);
}

bool unpackColour(ColourValue& colour, PixelFormat format, const void* pixel)
{
    const PixelFormatDescription& layout = describe(format);
    if (!storesColours(layout))
        return false;
    colour = {.a = 1};
    forEachChannel(layout, [&](auto channel, Field field) {
        const uint32_t number = intRead(static_cast<const uint8_t*>(pixel) + field.offset, field.size);
        colour.*channel = decoded(number >> field.shift, layout.componentType, field.bits);
    });
    // Only the red channel has bits in a luminance format, so green and blue are still 0 here.
    if (layout.flags & Luminance)
        colour.g = colour.b = colour.r;
    return true;
}

bool unpackColour(float& r, float& g, float& b, float& a, PixelFormat format, const void* pixel)
{
    ColourValue colour;
    if (!unpackColour(colour, format, pixel))
        return false;
    r = colour.r, g = colour.g, b = colour.b, a = colour.a;
    return true;
}

bool unpackColour(uint8_t& r, uint8_t& g, uint8_t& b, uint8_t& a, PixelFormat format, const void* pixel)
{
    ColourValue colour;
    if (!unpackColour(colour, format, pixel))
        return false;
    // Floating-point formats can hold values outside 0 to 1: 2.5 becomes 255 and -1 becomes 0.
    const auto byteOf = [](float value) { return uint8_t(floatToFixed(value, 8)); };
    r = byteOf(colour.r), g = byteOf(colour.g), b = byteOf(colour.b), a = byteOf(colour.a);
    return true;
}

} // namespace qerro2d
