#pragma once

#include "platform/image/pixels.h"

#include <optional>

namespace plat {

/// A decoded picture: RGBA8888 when it has alpha, else RGB888. Any thread.
class Image {
public:
    /// `compressed` is a PKM, PVR or ATC file.
    enum class Format { detect = 0, png = 1, jpeg = 2, tga = 3, dds = 4, compressed = 5 };

    /// Nothing when the file is damaged, cut short or of another format, or when memory doesn't suffice.
    static std::optional<Image> decode(base::ByteView file, Format format = Format::detect);

    Image() = default;
    Image(int width, int height, bool has_alpha, base::Bytes pixels);

    int width() const { return m_width; }
    int height() const { return m_height; }
    bool has_alpha() const { return m_has_alpha; }
    base::ByteView pixels() const { return m_pixels; }
    Pixels view() const;

    /// Red is the lowest byte and alpha the highest, as in the colours that are drawn with.
    uint32_t pixel(int x, int y) const;
    base::Bytes to_png() const;

    bool operator==(const Image&) const = default;

private:
    int m_width = 0;
    int m_height = 0;
    bool m_has_alpha = false;
    base::Bytes m_pixels;
};

} // namespace plat
