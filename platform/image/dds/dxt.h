#pragma once

#include "platform/image/blocks.h"
#include "platform/image/dds/colour.h"

namespace qerro2d {

/// Four bytes that lie in memory as r, g, b, a.
using ByteColourValue = uint32_t;

struct DXTColourBlock {
    uint16_t colour0;
    uint16_t colour1;
    uint32_t indices; ///< two bits a pixel
};

struct DXTExplicitAlphaBlock {
    uint64_t alphas; ///< four bits a pixel
};

struct DXTInterpolatedAlphaBlock {
    uint64_t alpha0 : 8;
    uint64_t alpha1 : 8;
    uint64_t indices : 48; ///< three bits a pixel
};

template <class Record>
Record loadBlock(const uint8_t* bytes)
{
    return std::bit_cast<Record>(base::loadLE<uint64_t>(bytes));
}

/// A 5-6-5 colour, without alpha. The low bits stay zero, so white is 248, 252, 248: stored pictures allow for it.
constexpr ByteColourValue unpackColour(uint16_t colour)
{
    return plat::rgba(colour >> 11 << 3, (colour >> 5 & 63) << 2, (colour & 31) << 3, 0);
}

/// DXT1 sets whole pixels; the other formats add the colours to what `unpackDXTAlphaByte` has set.
void unpackDXTColourByte(PixelFormat format, DXTColourBlock block, plat::Block& pixels);
// These set the alphas, and the colours to zero.
void unpackDXTAlphaByte(DXTExplicitAlphaBlock block, plat::Block& pixels);
void unpackDXTAlphaByte(DXTInterpolatedAlphaBlock block, plat::Block& pixels);

// The same as floats.
using FloatBlock = std::array<ColourValue, 16>;
void unpackDXTColour(PixelFormat format, DXTColourBlock block, FloatBlock& pixels);
void unpackDXTAlpha(DXTExplicitAlphaBlock block, FloatBlock& pixels);
void unpackDXTAlpha(DXTInterpolatedAlphaBlock block, FloatBlock& pixels);

/// One slice of PF_DXT1 to PF_DXT5 into packed rows of r, g, b, a. Only DXT1 can go without alpha.
void decodeDXT(PixelFormat format, const uint8_t* blocks, uint32_t width, uint32_t height, bool withAlpha,
               uint8_t* out);

} // namespace qerro2d
