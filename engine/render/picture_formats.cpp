/*
 * Recognises picture files by their first bytes, picks a texture format from their headers, and
 * translates texture formats into platform formats and row sizes. The sniffer walks `kFileKinds`,
 * whose entries each carry a start, a least size and a function that chooses the format. Nothing
 * is decoded, and the functions share no state.
 */
#include "engine/render/picture_formats.h"

namespace Lorivane {
namespace {

QZTEXTURE_FORMAT fullColor(base::ByteView)
{
    return QZTEXFMT_A8R8G8B8;
}

QZTEXTURE_FORMAT ddsFormat(base::ByteView file)
{
    constexpr uint32_t kHasFourCC = 0x4, kHasRgb = 0x40;
    // Reads past the end give 0. A file of 98 to 107 bytes passes the size check but has no
    // complete field at 104, so its alpha mask counts as 0.
    const auto field = [&](size_t at) { return at + 4 <= file.size() ? base::loadLE<uint32_t>(&file[at]) : 0; };
    const uint32_t flags = field(80), fourCC = field(84), bitsPerPixel = field(88), alphaMask = field(104);
    // The code goes through as a format number unchecked, so the result may be a value that the
    // enumeration doesn't name.
    if (flags & kHasFourCC)
        return QZTEXTURE_FORMAT(fourCC);
    if (flags & kHasRgb && bitsPerPixel == 16)
        return alphaMask ? QZTEXFMT_A4R4G4B4 : QZTEXFMT_R5G6B5;
    return QZTEXFMT_A8R8G8B8;
}

// Files of low colour depth make do with 16 bits per pixel. With <24, 4>, a 4 at byte 24 gives
// A4R4G4B4 and an 8 gives A8R8G8B8; a file too short to have the byte gets full colour.
template <size_t DepthOffset, int MostBits>
QZTEXTURE_FORMAT byDepth(base::ByteView file)
{
    return file.size() > DepthOffset && file[DepthOffset] <= MostBits ? QZTEXFMT_A4R4G4B4 : QZTEXFMT_A8R8G8B8;
}

struct FileKind {
    uint16_t start;
    QZIMAGE_FILEFORMAT type;
    size_t leastSize;
    QZTEXTURE_FORMAT (*format)(base::ByteView);
};

// Starts are little-endian, so a file that begins with the bytes 89 50 matches 0x5089. They all
// differ, which makes the order of entries irrelevant.
constexpr FileKind kFileKinds[] = {
    {0x0000, QZIFF_TGA, 2, fullColor},        {0x4444, QZIFF_DDS, 98, ddsFormat},
    {0x4D42, QZIFF_BMP, 15, byDepth<28, 16>}, {0x5089, QZIFF_PNG, 32, byDepth<24, 4>},
    {0xD8FF, QZIFF_JPG, 2, fullColor},
};

} // namespace

std::optional<SniffedPicture> GetCreateTextureFormatFromFileInMemory(base::ByteView file)
{
    // The size is tested first; each least size is 2 or more, so the two bytes can be loaded.
    for (const FileKind& kind : kFileKinds)
        if (file.size() >= kind.leastSize && base::loadLE<uint16_t>(file.data()) == kind.start)
            return SniffedPicture{kind.type, kind.format(file)};
    return std::nullopt;
}

plat::PixelFormat toPlatformFormat(QZTEXTURE_FORMAT format)
{
    switch (format) {
    case QZTEXFMT_A8R8G8B8: return plat::PixelFormat::RGBA8888;
    case QZTEXFMT_R5G6B5: return plat::PixelFormat::RGB565;
    case QZTEXFMT_A4R4G4B4: return plat::PixelFormat::RGBA4444;
    default: return plat::PixelFormat(format);
    }
}

int rowPitch(QZTEXTURE_FORMAT format, int width)
{
    // Rounds up to a multiple of 4: 5 becomes 8, and 8 stays.
    const auto padded = [](int count) { return (count + 3) & ~3; };
    switch (format) {
    case QZTEXFMT_A8R8G8B8: return width * 4;
    case QZTEXFMT_A4R4G4B4: return padded(width * 2);
    // For block formats this is a row of 4 by 4 blocks. Width 5 needs two blocks: 8 * 2 = 16 bytes
    // in DXT1, and 8 * 4 = 32 in the others.
    case QZTEXFMT_DXT1: return padded(width) * 2;
    case QZTEXFMT_DXT2:
    case QZTEXFMT_DXT3:
    case QZTEXFMT_DXT4:
    case QZTEXFMT_DXT5: return padded(width) * 4;
    default: return 0;
    }
}

} // namespace Lorivane
