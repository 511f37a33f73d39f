#pragma once

#include <array>
#include <cstdint>

namespace qerro2d {

/// Packed formats name their channels from the top bit of a little-endian number down.
enum PixelFormat : uint32_t {
    PF_UNKNOWN,
    PF_L8,
    PF_L16,
    PF_A8,
    PF_A4L4,
    PF_BYTE_LA,
    PF_R5G6B5,
    PF_B5G6R5,
    PF_A4R4G4B4,
    PF_A1R5G5B5,
    PF_R8G8B8,
    PF_B8G8R8,
    PF_A8R8G8B8,
    PF_A8B8G8R8,
    PF_B8G8R8A8,
    PF_A2R10G10B10,
    PF_A2B10G10R10,
    PF_DXT1,
    PF_DXT2,
    PF_DXT3,
    PF_DXT4,
    PF_DXT5,
    PF_FLOAT16_RGB,
    PF_FLOAT16_RGBA,
    PF_FLOAT32_RGB,
    PF_FLOAT32_RGBA,
    PF_X8R8G8B8,
    PF_X8B8G8R8,
    PF_R8G8B8A8,
    PF_DEPTH,
    PF_SHORT_RGBA,
    PF_R3G3B2,
    PF_FLOAT16_R,
    PF_FLOAT32_R,
    PF_SHORT_GR,
    PF_FLOAT16_GR,
    PF_FLOAT32_GR,
    PF_SHORT_RGB,
    PF_PVRTC_RGB2,
    PF_PVRTC_RGBA2,
    PF_PVRTC_RGB4,
    PF_PVRTC_RGBA4,
    PF_R8,
    PF_RG8,
    PF_COUNT
};

enum PixelFormatFlags : uint32_t {
    HasAlpha = 0x01,
    Compressed = 0x02,
    Floating = 0x04,
    Depth = 0x08,
    Packed = 0x10,
    Luminance = 0x20,
};

enum class ComponentType : uint8_t { Byte, Short, Half, Float };

/// The arrays go red, green, blue, alpha.
struct PixelFormatDescription {
    const char* name;
    uint8_t elemBytes; ///< 0 for compressed formats
    uint32_t flags;
    ComponentType componentType;
    uint8_t componentCount;
    std::array<uint8_t, 4> bits;
    std::array<uint32_t, 4> masks;
    std::array<uint8_t, 4> shifts;
};

/// That of PF_UNKNOWN for a number that names no format.
const PixelFormatDescription& describe(PixelFormat format);

bool isCompressed(PixelFormat format);
unsigned getNumElemBytes(PixelFormat format);
unsigned getNumElemBits(PixelFormat format);
std::array<uint32_t, 4> getBitMasks(PixelFormat format);
std::array<uint8_t, 4> getBitDepths(PixelFormat format);

/// The bytes of one level.
uint64_t getMemorySize(uint64_t width, uint64_t height, uint64_t depth, PixelFormat format);
/// The bytes of all faces, each with its first level and `mipmaps` more.
uint64_t calculateSize(unsigned mipmaps, unsigned faces, uint32_t width, uint32_t height, uint32_t depth,
                       PixelFormat format);

/// A side of the next smaller level.
constexpr uint32_t halved(uint32_t side)
{
    return side == 1 ? 1 : side / 2;
}

} // namespace qerro2d
