/*
 * Recognises a compressed picture by the first bytes of its file, finds where its top level starts
 * and how large it is, and on request expands such pixels to RGBA8888. find_compressed tries the
 * PKM, PVR and ATC headers in turn and leaves the rest to the DDS reader. A successful search ends
 * in pixels_at, whose whole-picture test is what decompress relies on, as it checks no sizes
 * itself. The Pixels handed out point into the file's bytes, which must outlive them.
 */
#include "platform/image/compressed.h"

#include "platform/image/codecs.h"
#include "platform/image/dds/dds_codec.h"
#include "platform/image/dds/dxt.h"

namespace plat {
namespace {

constexpr size_t pkm_header_size = 16;
constexpr size_t pvr_header_size = 52;
constexpr size_t atc_header_size = 16;

// DXT2 shares its block layout with DXT3, and DXT4 with DXT5, so three formats are enough for the
// five stored ones.
constexpr std::pair<qerro2d::PixelFormat, PixelFormat> dxt_formats[] = {
    {qerro2d::PF_DXT1, PixelFormat::DXT1}, {qerro2d::PF_DXT3, PixelFormat::DXT3}, {qerro2d::PF_DXT2, PixelFormat::DXT3},
    {qerro2d::PF_DXT5, PixelFormat::DXT5}, {qerro2d::PF_DXT4, PixelFormat::DXT5},
};

bool has_header(base::ByteView file, std::string_view magic, size_t size)
{
    // The size test lets callers read fixed header offsets, such as bytes 48 to 51 of a PVR file,
    // without checking again.
    return file.size() >= size && base::textOf(file).starts_with(magic);
}

uint32_t number_at(base::ByteView file, size_t offset)
{
    return base::loadLE<uint32_t>(&file[offset]);
}

std::optional<Pixels> pixels_at(base::ByteView file, uint64_t offset, PixelFormat format, uint32_t width,
                                uint32_t height)
{
    // Has to come before subspan, which is undefined for an offset past the end.
    if (offset > file.size())
        return std::nullopt;
    const Pixels pixels{format, int(width), int(height), file.subspan(offset)};
    return pixels.is_whole() ? std::optional(pixels) : std::nullopt;
}

std::optional<Pixels> one_pkm(base::ByteView file)
{
    if (!has_header(file, "PKM", pkm_header_size))
        return std::nullopt;
    // PKM numbers are big-endian, unlike those of the other headers here.
    return pixels_at(file, pkm_header_size, PixelFormat::ETC1, base::loadBE<uint16_t>(&file[12]),
                     base::loadBE<uint16_t>(&file[14]));
}

/// A second picture right behind the first is its alpha.
std::optional<Pixels> find_pkm(base::ByteView file)
{
    std::optional<Pixels> colour = one_pkm(file);
    if (!colour)
        return std::nullopt;
    const base::ByteView rest = colour->bytes.subspan(byte_size(PixelFormat::ETC1, colour->width, colour->height));
    // The test is turned round: "PKM" must start with what is left. A rest of only "PK" therefore
    // counts as a second picture cut short and fails in one_pkm, while other trailing bytes are
    // ignored.
    if (rest.empty() || !std::string_view("PKM").starts_with(base::textOf(rest).substr(0, 3)))
        return colour;
    const std::optional<Pixels> alpha = one_pkm(rest);
    if (!alpha || alpha->width != colour->width || alpha->height != colour->height)
        return std::nullopt;
    colour->alpha_bytes = alpha->bytes;
    return colour;
}

std::optional<Pixels> find_dxt(base::ByteView file)
{
    qerro2d::MemStream stream(file);
    const qerro2d::DDSCodec codec;
    // readHeader moves the stream past the 128 bytes of letters and header, so the unread part
    // starts at the first level.
    if (const std::optional<qerro2d::DDSHeader> header = codec.readHeader(stream))
        for (const auto& [stored, format] : dxt_formats)
            if (stored == codec.sourceFormat(*header))
                return pixels_at(stream.unread(), 0, format, header->width, header->height);
    return std::nullopt;
}

} // namespace

std::optional<Pixels> find_compressed(base::ByteView file)
{
    if (has_header(file, "PKM", pkm_header_size))
        return find_pkm(file);
    // The number at 48 is the length of the data between header and pixels: with 15 there, the
    // pixels start at 67. The sum is made in 64 bits so that a huge length cannot wrap round to a
    // small offset.
    if (has_header(file, "PVR\3", pvr_header_size))
        return pixels_at(file, pvr_header_size + uint64_t(number_at(file, 48)), PixelFormat::PVRTC4,
                         number_at(file, 28), number_at(file, 24));
    if (has_header(file, "\x11\x11\x11\x11", atc_header_size))
        return pixels_at(file, atc_header_size, PixelFormat::ATC_EXPLICIT_ALPHA, number_at(file, 4),
                         number_at(file, 8));
    return find_dxt(file);
}

base::Bytes decompress(const Pixels& pixels)
{
    base::Bytes out(byte_size(PixelFormat::RGBA8888, pixels.width, pixels.height));
    // `true` asks for four channels, to match the size of `out`.
    const auto dxt = [&](qerro2d::PixelFormat format) {
        qerro2d::decodeDXT(format, pixels.bytes.data(), pixels.width, pixels.height, true, out.data());
    };
    switch (pixels.format) {
    case PixelFormat::ETC1: decode_etc1(pixels, out.data()); break;
    case PixelFormat::PVRTC4:
    case PixelFormat::PVRTC2: decode_pvrtc(pixels, out.data()); break;
    case PixelFormat::ATC_EXPLICIT_ALPHA:
    case PixelFormat::ATC_INTERPOLATED_ALPHA: decode_atc(pixels, out.data()); break;
    case PixelFormat::DXT1: dxt(qerro2d::PF_DXT1); break;
    case PixelFormat::DXT3: dxt(qerro2d::PF_DXT3); break;
    case PixelFormat::DXT5: dxt(qerro2d::PF_DXT5); break;
    default: break;
    }
    return out;
}

} // namespace plat
