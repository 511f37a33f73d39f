/*
 * Reads a DDS file into one buffer of packed rows with three or four bytes a pixel. decode checks
 * the header and then the total size of the stored pixels before it allocates, and walks faces,
 * levels and slices in file order while the stream and the output pointer move on together. It
 * builds the picture in a local image and moves it to the caller only at the end; after a failure
 * the stream may still have moved. readHeader and sourceFormat also work alone, for a caller that
 * needs just the format and the size.
 */
#include "platform/image/dds/dds_codec.h"

#include "platform/image/dds/dxt.h"

namespace qerro2d {
namespace {

constexpr std::string_view kMagic = "DDS ";
// The header is copied straight from the file, so the struct must be exactly its 31 numbers of 4
// bytes, without padding.
static_assert(sizeof(DDSHeader) == 124);

constexpr uint32_t dxtCode(char digit)
{
    // The first letter goes into the lowest byte, as a little-endian read of the file gives it.
    return 'D' | 'X' << 8 | 'T' << 16 | digit << 24;
}

constexpr std::pair<uint32_t, PixelFormat> kFourCCFormats[] = {
    {dxtCode('1'), PF_DXT1}, {dxtCode('2'), PF_DXT2}, {dxtCode('3'), PF_DXT3}, {dxtCode('4'), PF_DXT4},
    {dxtCode('5'), PF_DXT5}, {111, PF_FLOAT16_R},     {112, PF_FLOAT16_GR},    {113, PF_FLOAT16_RGBA},
    {114, PF_FLOAT32_R},     {115, PF_FLOAT32_GR},    {116, PF_FLOAT32_RGBA},
};

/// All but the pixels and their format; nothing when the numbers are impossible.
std::optional<CDDSImage> shapeOf(const DDSHeader& header)
{
    // A count of 0 or one above 65536 does not survive the cut to 16 bits below: 0 turns into
    // 65535 further levels, and 65535 + 1 is not 0, so the header is refused.
    const uint32_t levels = header.caps1 & DDSHeader::kHasMipmaps ? header.mipmapCount : 1;
    CDDSImage image{.depth = 1, .width = header.width, .height = header.height, .mipmaps = uint16_t(levels - 1)};
    // A cube map wins when both flags are set, and keeps a depth of 1.
    if (header.caps2 & DDSHeader::kIsCubeMap) {
        image.flags = CDDSImage::kCubeMap;
    } else if (header.caps2 & DDSHeader::kIsVolume) {
        image.flags = CDDSImage::kVolume;
        image.depth = header.depth;
    }
    const bool possible = plat::is_picture_size(image.width, image.height) && plat::is_picture_size(image.depth, 1) &&
                          levels == image.mipmaps + 1u;
    return possible ? std::optional(image) : std::nullopt;
}

PixelFormat outputFormat(PixelFormat source, base::ByteView data)
{
    switch (source) {
    case PF_DXT1: {
        // The first block decides for the whole file: later ones may mean black by their transparent colour.
        const auto first = loadBlock<DXTColourBlock>(data.data());
        // In DXT1 a first colour not above the second selects the palette whose fourth entry is
        // transparent. This reads a whole block, which is why decode compares the sizes before it
        // asks for the format.
        return first.colour0 <= first.colour1 ? PF_A8B8G8R8 : PF_B8G8R8;
    }
    case PF_DXT2:
    case PF_DXT3:
    case PF_DXT4:
    case PF_DXT5: return PF_A8B8G8R8;
    case PF_A8R8G8B8:
    case PF_A4R4G4B4:
    case PF_R8G8B8:
    case PF_B8G8R8: return source;
    // The floating-point formats, though sourceFormat knows them, end here, and decode then fails.
    default: return PF_UNKNOWN;
    }
}

void convertRow(PixelFormat source, const uint8_t* in, uint32_t width, uint8_t* out)
{
    // Each 4-bit channel moves to the top of its byte, so 15 becomes 240. The pixel 0xA123 lies in
    // the file as 23 A1 and gives red 0x10, green 0x20, blue 0x30 and alpha 0xA0.
    if (source == PF_A4R4G4B4) {
        for (; width > 0; --width, in += 2, out += 4)
            base::storeLE(out, plat::rgba((in[1] & 15) << 4, in[0] & 0xF0, (in[0] & 15) << 4, in[1] & 0xF0));
        return;
    }
    const size_t step = getNumElemBytes(source);
    // Only formats of 3 or 4 bytes get this far, and their output pixels are as large as the
    // stored ones, so a row can be copied whole.
    std::memcpy(out, in, width * step);
    for (; width > 0; --width, out += step)
        std::swap(out[0], out[2]);
}

struct Level {
    uint32_t width, height, depth;
    uint32_t pitch; ///< 0 for packed rows

    Level next() const { return {halved(width), halved(height), halved(depth), pitch / 2}; }
};

/// Moves `out` past what it writes; false when the stream ends first.
bool decodeSlice(MemStream& stream, PixelFormat source, const Level& level, size_t channels, uint8_t*& out)
{
    const size_t rowSize = level.width * channels;
    if (isCompressed(source)) {
        // Blocks are taken a slice at a time; the pitch plays no part for them.
        const uint8_t* blocks = stream.take(getMemorySize(level.width, level.height, 1, source));
        if (!blocks)
            return false;
        decodeDXT(source, blocks, level.width, level.height, channels == 4, out);
        out += rowSize * level.height;
        return true;
    }
    for (uint32_t y = 0; y < level.height; ++y, out += rowSize) {
        // A row may be padded: five pixels of 3 bytes with a pitch of 16 take 16 bytes, of which
        // 15 are converted. A pitch of 0, or one too small for the row, falls back to the packed
        // size.
        const uint8_t* row = stream.take(std::max(level.pitch, level.width * getNumElemBytes(source)));
        if (!row)
            return false;
        convertRow(source, row, level.width, out);
    }
    return true;
}

} // namespace

std::optional<DDSHeader> DDSCodec::readHeader(MemStream& stream) const
{
    DDSHeader header;
    const uint8_t* start = stream.take(kMagic.size() + sizeof header);
    if (!start || base::textOf({start, kMagic.size()}) != kMagic)
        return std::nullopt;
    std::memcpy(&header, start + kMagic.size(), sizeof header);
    // 32 is the size of the eight numbers from formatSize to alphaMask.
    return header.size == sizeof header && header.formatSize == 32 ? std::optional(header) : std::nullopt;
}

bool DDSCodec::decode(MemStream& stream, CDDSImage& result) const
{
    const std::optional<DDSHeader> header = readHeader(stream);
    std::optional<CDDSImage> image = header ? shapeOf(*header) : std::nullopt;
    if (!image)
        return false;

    const PixelFormat source = sourceFormat(*header);
    const unsigned faces = image->flags == CDDSImage::kCubeMap ? 6 : 1;
    const auto sizeAs = [&](PixelFormat format) {
        return calculateSize(image->mipmaps, faces, image->width, image->height, image->depth, format);
    };
    // Keeps a short file with a huge picture in its header from causing a huge allocation. Row
    // padding is not counted here, so decodeSlice can still run out of bytes. An unknown format
    // has size 0, passes, and is caught below.
    if (sizeAs(source) > stream.unread().size())
        return false;
    image->format = outputFormat(source, stream.unread());
    const size_t channels = getNumElemBytes(image->format) == 3 ? 3 : 4;
    // PF_L8 has one byte a pixel, so its size is the number of pixels over the levels, slices and
    // faces.
    const uint64_t size = sizeAs(PF_L8) * channels;
    if (image->format == PF_UNKNOWN || size > UINT32_MAX)
        return false;
    image->size = uint32_t(size);
    image->data.resize(size);

    uint8_t* out = image->data.data();
    for (unsigned face = 0; face < faces; ++face) {
        // Each face starts again from the largest level.
        Level level{image->width, image->height, image->depth,
                    header->flags & DDSHeader::kHasPitch ? header->pitch : 0};
        for (int left = image->mipmaps; left >= 0; --left, level = level.next())
            for (uint32_t slice = 0; slice < level.depth; ++slice)
                if (!decodeSlice(stream, source, level, channels, out))
                    return false;
    }
    result = std::move(*image);
    return true;
}

PixelFormat DDSCodec::sourceFormat(const DDSHeader& header) const
{
    if (header.formatFlags & DDSHeader::kHasFourCC)
        return convertFourCCFormat(header.fourCC);
    return convertPixelFormat(header.bitsPerPixel, header.redMask, header.greenMask, header.blueMask,
                              header.formatFlags & DDSHeader::kHasAlphaMask ? header.alphaMask : 0);
}

PixelFormat DDSCodec::convertFourCCFormat(uint32_t code) const
{
    for (const auto& [known, format] : kFourCCFormats)
        if (known == code)
            return format;
    return PF_UNKNOWN;
}

PixelFormat DDSCodec::convertPixelFormat(uint32_t bitsPerPixel, uint32_t redMask, uint32_t greenMask, uint32_t blueMask,
                                         uint32_t alphaMask) const
{
    // The first match in table order wins. Without an alpha mask in the header, a format with no
    // alpha bits matches whatever its own mask says: that is how PF_X8R8G8B8 is found, although
    // its table row has 0xFF000000 there.
    for (uint32_t number = PF_UNKNOWN + 1; number < PF_COUNT; ++number) {
        const auto format = PixelFormat(number);
        const auto [red, green, blue, alpha] = getBitMasks(format);
        if (getNumElemBits(format) == bitsPerPixel && red == redMask && green == greenMask && blue == blueMask &&
            (alpha == alphaMask || (alphaMask == 0 && getBitDepths(format)[3] == 0)))
            return format;
    }
    return PF_UNKNOWN;
}

} // namespace qerro2d
