#include "base/memory.h"
#include "platform/image/codecs.h"

#include <csetjmp>
#include <cstdio>

#include <jpeglib.h>

#include <jerror.h>

namespace plat {
namespace {

constexpr uint64_t most_pixels_per_byte = 8 * 64; // a block of 8 x 8 takes at least a bit

/// libjpeg reports errors by longjmp, so all that needs destroying lives here and not in `read`.
class JpegReader {
public:
    JpegReader()
    {
        m_jpeg.err = jpeg_std_error(&m_errors);
        m_jpeg.client_data = &m_escape;
        m_errors.error_exit = fail;
        m_errors.emit_message = warn;
    }
    ~JpegReader() { jpeg_destroy_decompress(&m_jpeg); }

    std::optional<Image> image(base::ByteView file)
    {
        if (!read(file)) {
            if (m_errors.msg_code == JERR_OUT_OF_MEMORY)
                base::runOutOfMemory();
            return std::nullopt;
        }
        return Image(m_jpeg.output_width, m_jpeg.output_height, false, std::move(m_pixels));
    }

private:
    static void fail(j_common_ptr jpeg) { std::longjmp(*static_cast<std::jmp_buf*>(jpeg->client_data), 1); }

    /// After these the library would go on with made-up pixels.
    static void warn(j_common_ptr jpeg, int)
    {
        for (int damage : {JWRN_JPEG_EOF, JWRN_HIT_MARKER, JWRN_HUFF_BAD_CODE, JWRN_MUST_RESYNC})
            if (jpeg->err->msg_code == damage)
                fail(jpeg);
    }

    bool read(base::ByteView file)
    {
        if (setjmp(m_escape))
            return false;
        jpeg_create_decompress(&m_jpeg);
        jpeg_mem_src(&m_jpeg, file.data(), file.size());
        jpeg_read_header(&m_jpeg, TRUE);
        const uint64_t width = m_jpeg.image_width;
        const uint64_t height = m_jpeg.image_height;
        if (!is_picture_size(width, height) || width * height > file.size() * most_pixels_per_byte)
            return false;

        m_jpeg.out_color_space = JCS_RGB;
        jpeg_start_decompress(&m_jpeg);
        // No checksum guards the size, so memory is only touched for the rows that turn out to be there.
        const size_t row_size = width * 3;
        m_pixels.reserve(row_size * height);
        while (m_jpeg.output_scanline < height) {
            m_pixels.resize(m_pixels.size() + row_size);
            JSAMPROW row = &m_pixels[m_pixels.size() - row_size];
            jpeg_read_scanlines(&m_jpeg, &row, 1);
        }
        jpeg_finish_decompress(&m_jpeg);
        return true;
    }

    jpeg_decompress_struct m_jpeg{};
    jpeg_error_mgr m_errors{};
    std::jmp_buf m_escape;
    base::Bytes m_pixels;
};

} // namespace

std::optional<Image> decode_jpeg(base::ByteView file)
{
    return JpegReader().image(file);
}

} // namespace plat
