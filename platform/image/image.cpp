/*
 * Decodes a picture file of a given or detected format into packed RGB or RGBA rows.
 * `Image::decode` picks the decoder, and each decoder builds its `Image` through the constructor,
 * which fits the buffer to the size and alpha. `view` and `pixel` count on that fit.
 */
#include "platform/image/image.h"

#include "base/survive.h"
#include "platform/image/codecs.h"
#include "platform/image/compressed.h"
#include "platform/image/dds/dds_codec.h"

namespace plat {
namespace {

Image::Format detect(base::ByteView file)
{
    // Read as little-endian, the bytes 89 50 are 0x5089. Two zeros are a TGA with neither id text
    // nor colour map; one with an id has to be asked for by its format.
    if (file.size() >= 2) {
        switch (base::loadLE<uint16_t>(file.data())) {
        case 0x5089: return Image::Format::png;
        case 0xD8FF: return Image::Format::jpeg;
        case 0x0000: return Image::Format::tga;
        case 0x4444: return Image::Format::dds;
        }
    }
    return Image::Format::compressed;
}

std::optional<Image> decode_dds(base::ByteView file)
{
    using namespace qerro2d;
    MemStream stream(file);
    CDDSImage dds;
    if (!DDSCodec().decode(stream, dds))
        return std::nullopt;
    const bool has_alpha = dds.format == PF_A4R4G4B4 || dds.format == PF_A8R8G8B8 || dds.format == PF_A8B8G8R8;
    return Image(dds.width, dds.height, has_alpha, std::move(dds.data));
}

std::optional<Image> decode_compressed(base::ByteView file)
{
    const std::optional<Pixels> pixels = find_compressed(file);
    return pixels ? std::optional(Image(pixels->width, pixels->height, true, decompress(*pixels))) : std::nullopt;
}

} // namespace

std::optional<Image> Image::decode(base::ByteView file, Format format)
{
    return base::survive([&] {
        switch (format == Format::detect ? detect(file) : format) {
        case Format::png: return decode_png(file);
        case Format::jpeg: return decode_jpeg(file);
        case Format::tga: return decode_tga(file);
        case Format::dds: return decode_dds(file);
        // `detect` names no format beyond those above except `compressed`, which ends here.
        default: return decode_compressed(file);
        }
    });
}

Image::Image(int width, int height, bool has_alpha, base::Bytes pixels)
    : m_width(width), m_height(height), m_has_alpha(has_alpha), m_pixels(std::move(pixels))
{
    // `view` works here because the members it reads are already set.
    m_pixels.resize(byte_size(view().format, width, height));
}

Pixels Image::view() const
{
    return {m_has_alpha ? PixelFormat::RGBA8888 : PixelFormat::RGB888, m_width, m_height, m_pixels};
}

uint32_t Image::pixel(int x, int y) const
{
    // Only the whole index is checked, so x must stay below the width: x = m_width would be the
    // next row's first pixel.
    const uint8_t* at = &m_pixels.at((size_t(y) * m_width + x) * (m_has_alpha ? 4 : 3));
    return rgba(at[0], at[1], at[2], m_has_alpha ? at[3] : 255);
}

} // namespace plat
