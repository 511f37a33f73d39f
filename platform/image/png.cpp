/*
 * Reads PNG files through libpng and writes them with its simplified interface. `PngReader` owns
 * the libpng structures, the unread rest of the file and the pixels; `read` fills them and `image`
 * turns them into an `Image`. An error in libpng goes through `fail` back to the `setjmp` in
 * `read`, which then returns false.
 */
#include "platform/image/codecs.h"

#include <new>
#include <png.h>

namespace plat {
namespace {

constexpr uint64_t most_pixels_per_byte = 8 * 1032; // one bit a pixel, deflated as far as can be

/// libpng reports errors by longjmp, so all that needs destroying lives here and not in `read`.
class PngReader {
public:
    explicit PngReader(base::ByteView file) : m_unread(file) {}
    ~PngReader() { png_destroy_read_struct(&m_png, &m_info, nullptr); }

    std::optional<Image> image()
    {
        // `m_info` is null as well when `m_png` couldn't be made, so one test covers both.
        if (!m_info || !read())
            return std::nullopt;
        // The channels are counted after the conversions in `read`, so there are three or four,
        // and four means alpha.
        return Image(png_get_image_width(m_png, m_info), png_get_image_height(m_png, m_info),
                     png_get_channels(m_png, m_info) == 4, std::move(m_pixels));
    }

private:
    static void fail(png_structp png, png_const_charp) { png_longjmp(png, 1); }
    static void ignore(png_structp, png_const_charp) {}

    // So that a refusal is noted.
    static png_voidp allocate(png_structp, png_alloc_size_t size) { return ::operator new(size, std::nothrow); }
    static void release(png_structp, png_voidp memory) { ::operator delete(memory); }

    static void supply(png_structp png, png_bytep out, size_t count)
    {
        // This is `m_unread` itself, so it shrinks with every read.
        base::ByteView& unread = *static_cast<base::ByteView*>(png_get_io_ptr(png));
        if (count > unread.size())
            png_error(png, "cut short");
        std::copy_n(unread.begin(), count, out);
        unread = unread.subspan(count);
    }

    bool read()
    {
        // Has to come before the calls below, since their errors jump here.
        if (setjmp(png_jmpbuf(m_png)))
            return false;
        png_set_read_fn(m_png, &m_unread, supply);
        png_set_keep_unknown_chunks(m_png, PNG_HANDLE_CHUNK_NEVER, nullptr, -1); // texts and colour profiles too
        png_read_info(m_png, m_info);
        const uint64_t width = png_get_image_width(m_png, m_info);
        const uint64_t height = png_get_image_height(m_png, m_info);
        // Checked before the pixels are allocated, as the header may claim any size: with 100
        // bytes left, at most 825600 pixels pass.
        if (!is_picture_size(width, height) || width * height > m_unread.size() * most_pixels_per_byte)
            return false;

        // Palettes, grey, transparent colours and 16-bit channels all end up as RGB or RGBA with 8
        // bits a channel. The row size is right only after the update below.
        png_set_expand(m_png);
        png_set_strip_16(m_png);
        png_set_gray_to_rgb(m_png);
        const int passes = png_set_interlace_handling(m_png);
        png_read_update_info(m_png, m_info);

        const size_t row_size = png_get_rowbytes(m_png, m_info);
        m_pixels.resize(row_size * height);
        // An interlaced picture takes seven passes, each adding pixels to rows that must keep the
        // earlier ones.
        for (int pass = 0; pass < passes; ++pass)
            for (size_t y = 0; y < height; ++y)
                png_read_row(m_png, &m_pixels[y * row_size], nullptr);
        // Reads on to the end chunk, so a file cut short after its pixels is refused too.
        png_read_end(m_png, nullptr);
        return true;
    }

    base::ByteView m_unread;
    base::Bytes m_pixels;
    // Must stay declared before `m_info`, which is made from it.
    png_structp m_png =
        png_create_read_struct_2(PNG_LIBPNG_VER_STRING, nullptr, fail, ignore, nullptr, allocate, release);
    png_infop m_info = png_create_info_struct(m_png);
};

} // namespace

std::optional<Image> decode_png(base::ByteView file)
{
    return PngReader(file).image();
}

base::Bytes Image::to_png() const
{
    png_image png{.version = PNG_IMAGE_VERSION,
                  .width = png_uint_32(m_width),
                  .height = png_uint_32(m_height),
                  .format = m_has_alpha ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB};
    // An upper bound for the file; writing replaces it with the true size, and a failure leaves
    // the result empty.
    size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    base::Bytes file(size);
    const bool written = png_image_write_to_memory(&png, file.data(), &size, false, m_pixels.data(), 0, nullptr);
    file.resize(written ? size : 0);
    return file;
}

} // namespace plat
