/*
 * Keeps a picture in memory and passes it to the driver when it is needed for drawing. The
 * factories and `reload` fill `m_content`, and `write` alters it and notes the rows; `gl_name`
 * then uploads the whole texture or just those rows. After an upload, a texture with a path gives
 * up its copy, since the file can supply it again. Content, path and GL name together tell the
 * state: with no content, a texture is lost if it has a path but no name, and blank if it has no
 * path.
 */
#include "platform/gl/texture.h"

#include "base/survive.h"
#include "platform/gl/driver.h"
#include "platform/gl/texture_store.h"
#include "platform/image/compressed.h"
#include "platform/image/image.h"

#include <GLES2/gl2ext.h>

namespace plat {
namespace {

struct GlFormat {
    PixelFormat pixels;
    GLenum format;
    GLenum type;                     ///< of raw formats
    const char* extension = nullptr; ///< of compressed ones
};

constexpr GlFormat gl_formats[] = {
    {PixelFormat::RGBA8888, GL_RGBA, GL_UNSIGNED_BYTE},
    {PixelFormat::RGB888, GL_RGB, GL_UNSIGNED_BYTE},
    {PixelFormat::RGB565, GL_RGB, GL_UNSIGNED_SHORT_5_6_5},
    {PixelFormat::RGBA4444, GL_RGBA, GL_UNSIGNED_SHORT_4_4_4_4},
    {PixelFormat::PVRTC4, GL_COMPRESSED_RGBA_PVRTC_4BPPV1_IMG, 0, "GL_IMG_texture_compression_pvrtc"},
    {PixelFormat::PVRTC2, GL_COMPRESSED_RGBA_PVRTC_2BPPV1_IMG, 0, "GL_IMG_texture_compression_pvrtc"},
    {PixelFormat::ETC1, GL_ETC1_RGB8_OES, 0, "GL_OES_compressed_ETC1_RGB8_texture"},
    {PixelFormat::ATC_EXPLICIT_ALPHA, GL_ATC_RGBA_EXPLICIT_ALPHA_AMD, 0, "GL_AMD_compressed_ATC_texture"},
    {PixelFormat::ATC_INTERPOLATED_ALPHA, GL_ATC_RGBA_INTERPOLATED_ALPHA_AMD, 0, "GL_AMD_compressed_ATC_texture"},
    {PixelFormat::DXT1, GL_COMPRESSED_RGBA_S3TC_DXT1_EXT, 0, "GL_EXT_texture_compression_s3tc"},
    {PixelFormat::DXT3, GL_COMPRESSED_RGBA_S3TC_DXT3_EXT, 0, "GL_EXT_texture_compression_s3tc"},
    {PixelFormat::DXT5, GL_COMPRESSED_RGBA_S3TC_DXT5_EXT, 0, "GL_EXT_texture_compression_s3tc"},
};

// The format must be in the table, as the search result is used unchecked.
const GlFormat& gl_format(PixelFormat format)
{
    return *std::ranges::find(gl_formats, format, &GlFormat::pixels);
}

// GL's default minifying filter expects mipmaps, and without them the texture would be incomplete
// and sample as black. GLES 2 also requires clamping for sizes that aren't powers of two.
void bind_new(GlName& name)
{
    gl_state().bind(0, name.create());
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
    for (GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
    ++gl_state().counters().texture_writes;
}

void upload_raw(GlName& name, const Pixels& pixels)
{
    const GlFormat& gl = gl_format(pixels.format);
    bind_new(name);
    // Rows are packed. With the default alignment of 4, GL would take a row of three RGB888 pixels
    // for 12 bytes instead of 9.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D(GL_TEXTURE_2D, 0, gl.format, pixels.width, pixels.height, 0, gl.format, gl.type, pixels.bytes.data());
}

/// Drivers also refuse sizes of formats that they support.
bool upload_compressed(GlName& name, const Pixels& pixels, base::ByteView blocks)
{
    bind_new(name);
    glGetError(); // someone else's
    glCompressedTexImage2D(GL_TEXTURE_2D, 0, gl_format(pixels.format).format, pixels.width, pixels.height, 0,
                           GLsizei(byte_size(pixels.format, pixels.width, pixels.height)), blocks.data());
    return glGetError() == GL_NO_ERROR;
}

/// What doesn't fit into memory is told by its name.
struct TextureFile {
    const std::string& path;
};

std::string nameOf(const TextureFile& file)
{
    return "the texture " + file.path;
}

// Drops what follows the picture's own bytes; an empty view, such as absent alpha, stays empty.
base::Bytes copy_of(base::ByteView bytes, size_t size)
{
    return {bytes.begin(), bytes.begin() + std::min(size, bytes.size())};
}

} // namespace

// The store holds a plain pointer, which the destructor takes out again.
Texture::Texture(PixelFormat format, int width, int height) : m_format(format), m_width(width), m_height(height)
{
    texture_store().m_living.insert(this);
}

Texture::~Texture()
{
    texture_store().m_living.erase(this);
}

TexturePtr Texture::allocate(PixelFormat format, int width, int height)
{
    if (!is_picture_size(width, height) || std::max(width, height) > driver().largest_texture ||
        byte_size(format, width, height) == 0)
        return nullptr;
    return TexturePtr(new Texture(format, width, height));
}

TexturePtr Texture::from_pixels(const Pixels& pixels, std::string path)
{
    const auto make = [&] {
        TexturePtr texture = pixels.is_whole() ? allocate(pixels.format, pixels.width, pixels.height) : nullptr;
        if (!texture)
            return texture;
        const size_t size = byte_size(pixels.format, pixels.width, pixels.height);
        texture->m_content = {copy_of(pixels.bytes, size), copy_of(pixels.alpha_bytes, size)};
        // The path moves last: `TextureFile` refers to it, and must still be able to name the file
        // if a copy above runs out of memory.
        texture->m_path = std::move(path);
        return texture;
    };
    return base::survive(make, TextureFile{path});
}

TexturePtr Texture::from_file(base::ByteView file, std::string path)
{
    // Compressed formats are tried first, so that their blocks reach `from_pixels` undecoded.
    if (const std::optional<Pixels> compressed = find_compressed(file))
        return from_pixels(*compressed, std::move(path));
    const std::optional<Image> image = Image::decode(file);
    return image ? from_pixels(image->view(), std::move(path)) : nullptr;
}

TexturePtr Texture::blank(PixelFormat format, int width, int height)
{
    // The content stays empty; `upload` and `read` supply the zeros.
    return is_compressed(format) ? nullptr : allocate(format, width, height);
}

bool Texture::supports(PixelFormat format)
{
    const char* needed = gl_format(format).extension;
    return !needed || driver().extensions.find(needed) != std::string::npos;
}

// Content in the texture's own format. A file whose size has changed is refused, because width and
// height are fixed for the texture's life.
std::optional<Texture::Content> Texture::content_of(base::ByteView file) const
{
    if (is_compressed(m_format)) {
        std::optional<Pixels> pixels = find_compressed(file);
        if (!pixels || pixels->width != m_width || pixels->height != m_height)
            return std::nullopt;
        pixels->format = m_format; // PVR and ATC files don't tell their kinds apart
        const size_t size = byte_size(m_format, m_width, m_height);
        // Checked after the format is set, since the number of bytes needed depends on it.
        return pixels->is_whole()
                   ? std::optional<Content>({copy_of(pixels->bytes, size), copy_of(pixels->alpha_bytes, size)})
                   : std::nullopt;
    }
    const std::optional<Image> image = Image::decode(file);
    if (!image || image->width() != m_width || image->height() != m_height)
        return std::nullopt;
    return Content{converted(image->view(), m_format)};
}

bool Texture::reload(base::ByteView file)
{
    // Nothing changes until the file has proved usable. Without their names, both textures are
    // uploaded afresh at the next `gl_name`.
    std::optional<Content> content = content_of(file);
    if (!content)
        return false;
    m_content = std::move(*content);
    m_name.reset();
    m_alpha_name.reset();
    return true;
}

// Fetches the content if the upload has discarded it, then clears the path. From then on `upload`
// keeps the copy and `is_lost` is false. On failure the texture stays as it was.
bool Texture::leave_file()
{
    if (m_content.pixels.empty() && !m_path.empty()) {
        std::optional<Content> content = content_of(texture_store().file_at(m_path));
        if (!content)
            return false;
        m_content = std::move(*content);
    }
    m_path.clear();
    return true;
}

bool Texture::write(int x, int y, const Pixels& pixels)
{
    // Subtracting x from the width, rather than adding it to the rectangle's, can't overflow.
    // `leave_file` is last because it alters the texture, which mustn't happen for a write that is
    // refused anyway.
    if (is_compressed(m_format) || is_compressed(pixels.format) || !pixels.is_whole() || x < 0 || y < 0 ||
        pixels.width > m_width - x || pixels.height > m_height - y || !leave_file())
        return false;
    // Gives a blank texture its zeros; existing content already has this size.
    m_content.pixels.resize(byte_size(m_format, m_width, m_height));

    const base::Bytes rows = converted(pixels, m_format);
    const size_t pixel_size = byte_size(m_format, 1, 1);
    const size_t row_size = pixels.width * pixel_size;
    for (int row = 0; row < pixels.height; ++row)
        std::memcpy(&m_content.pixels[(size_t(y + row) * m_width + x) * pixel_size], &rows[row * row_size], row_size);

    // One range covers all writes since the last upload, with `end` exclusive. Two rows at 2 and
    // two at 10 give 2 to 12, including the untouched rows between. An empty range has to be
    // replaced, as its 0 would otherwise win the minimum.
    const bool was_unchanged = m_changed.first == m_changed.end;
    m_changed.first = was_unchanged ? y : std::min(m_changed.first, y);
    m_changed.end = std::max(m_changed.end, y + pixels.height);
    return true;
}

base::Bytes Texture::read() const
{
    // Content read from the file is held just for this call, so reading doesn't make the texture
    // keep a copy.
    std::optional<Content> from_file;
    if (m_content.pixels.empty() && !m_path.empty() && !(from_file = content_of(texture_store().file_at(m_path))))
        return {};
    const Pixels pixels = view(from_file ? *from_file : m_content);
    if (pixels.bytes.empty())
        return base::Bytes(byte_size(PixelFormat::RGBA8888, m_width, m_height));
    return is_compressed(m_format) ? decompress(pixels) : converted(pixels, PixelFormat::RGBA8888);
}

void Texture::upload() const
{
    // Must outlive `pixels`, which only refers to it. Zeros are passed explicitly because GL
    // leaves a texture made without data undefined.
    const base::Bytes nothing(m_content.pixels.empty() ? byte_size(m_format, m_width, m_height) : 0);
    Pixels pixels = view(m_content);
    if (m_content.pixels.empty())
        pixels.bytes = nothing;

    if (!is_compressed(m_format)) {
        upload_raw(m_name, pixels);
    } else if (!supports(m_format) || !upload_compressed(m_name, pixels, pixels.bytes) ||
               !(pixels.alpha_bytes.empty() || upload_compressed(m_alpha_name, pixels, pixels.alpha_bytes))) {
        m_name.reset(); // if memory doesn't suffice, all is tried again
        m_alpha_name.reset();
        upload_raw(m_name, {PixelFormat::RGBA8888, m_width, m_height, decompress(pixels)});
    }
    // The whole content has just been sent, pending rows included.
    m_changed = {};
    if (!m_path.empty() && m_name.get())
        m_content = {};
}

// Sends full rows, because GLES 2 can't skip the rest of a row in the source. Pending rows come
// from `write`, so the texture is raw and its content is present.
void Texture::upload_changes() const
{
    const GlFormat& gl = gl_format(m_format);
    const auto [first, end] = std::exchange(m_changed, {});
    gl_state().bind(0, m_name.get());
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, first, m_width, end - first, gl.format, gl.type,
                    &m_content.pixels[byte_size(m_format, m_width, first)]);
    ++gl_state().counters().texture_writes;
}

GLuint Texture::gl_name() const
{
    // A lost texture answers 0 instead of being uploaded as zeros, and waits for `reload`. It has
    // no rows pending, since `write` clears the path.
    if (!m_name.get() && !is_lost())
        upload();
    else if (m_changed.first != m_changed.end)
        upload_changes();
    return m_name.get();
}

GLuint Texture::alpha_name() const
{
    // The upload decides whether there is an alpha texture, so it has to come first.
    return gl_name() ? m_alpha_name.get() : 0;
}

void Texture::bind() const
{
    const GLuint name = gl_name();
    if (const GLuint alpha = m_alpha_name.get())
        gl_state().bind(1, alpha);
    gl_state().bind(0, name);
}

} // namespace plat
