#include "platform/gl/texture.h"

#include "platform/gl/render_texture.h"
#include "platform/gl/shaders.h"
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

const GlFormat& gl_format(PixelFormat format)
{
    return *std::ranges::find(gl_formats, format, &GlFormat::pixels);
}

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

base::Bytes copy_of(base::ByteView bytes, size_t size)
{
    return {bytes.begin(), bytes.begin() + std::min(size, bytes.size())};
}

} // namespace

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
    GLint largest = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest);
    if (!is_picture_size(width, height) || std::max(width, height) > largest || byte_size(format, width, height) == 0)
        return nullptr;
    return TexturePtr(new Texture(format, width, height));
}

TexturePtr Texture::from_pixels(const Pixels& pixels, std::string path)
{
    TexturePtr texture = pixels.is_whole() ? allocate(pixels.format, pixels.width, pixels.height) : nullptr;
    if (!texture)
        return nullptr;
    texture->upload(pixels.bytes, pixels.alpha_bytes);
    if (path.empty()) {
        const size_t size = byte_size(pixels.format, pixels.width, pixels.height);
        texture->m_kept = copy_of(pixels.bytes, size);
        texture->m_kept_alpha = copy_of(pixels.alpha_bytes, size);
    }
    texture->m_path = std::move(path);
    return texture;
}

TexturePtr Texture::from_file(base::ByteView file, std::string path)
{
    if (const std::optional<Pixels> compressed = find_compressed(file))
        return from_pixels(*compressed, std::move(path));
    const std::optional<Image> image = Image::decode(file);
    return image ? from_pixels(image->view(), std::move(path)) : nullptr;
}

TexturePtr Texture::blank(PixelFormat format, int width, int height)
{
    TexturePtr texture = is_compressed(format) ? nullptr : allocate(format, width, height);
    if (texture)
        texture->restore();
    return texture;
}

bool Texture::supports(PixelFormat format)
{
    const char* needed = gl_format(format).extension;
    const auto* offered = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
    return !needed || (offered && std::strstr(offered, needed));
}

void Texture::upload(base::ByteView bytes, base::ByteView alpha_bytes)
{
    const Pixels pixels{m_format, m_width, m_height, bytes, alpha_bytes};
    if (!is_compressed(m_format))
        return upload_raw(m_name, pixels);
    if (supports(m_format) && upload_compressed(m_name, pixels, bytes) &&
        (alpha_bytes.empty() || upload_compressed(m_alpha_name, pixels, alpha_bytes)))
        return;
    m_alpha_name.reset();
    upload_raw(m_name, {PixelFormat::RGBA8888, m_width, m_height, decompress(pixels)});
}

void Texture::restore()
{
    if (m_kept.empty())
        upload(base::Bytes(byte_size(m_format, m_width, m_height)), {});
    else
        upload(m_kept, m_kept_alpha);
}

bool Texture::reload(base::ByteView file)
{
    if (is_compressed(m_format)) {
        std::optional<Pixels> pixels = find_compressed(file);
        if (!pixels || pixels->width != m_width || pixels->height != m_height)
            return false;
        pixels->format = m_format; // PVR and ATC files don't tell their kinds apart
        if (pixels->is_whole())
            upload(pixels->bytes, pixels->alpha_bytes);
        return pixels->is_whole();
    }
    const std::optional<Image> image = Image::decode(file);
    if (!image || image->width() != m_width || image->height() != m_height)
        return false;
    upload(converted(image->view(), m_format), {});
    return true;
}

void Texture::bind() const
{
    if (const GLuint alpha = alpha_name())
        gl_state().bind(1, alpha);
    gl_state().bind(0, gl_name());
}

bool Texture::write(int x, int y, const Pixels& pixels)
{
    const bool convertible = pixels.format == PixelFormat::RGBA8888 || pixels.format == PixelFormat::RGB888;
    if (is_compressed(m_format) || !(convertible || pixels.format == m_format) || !pixels.is_whole() || !gl_name() ||
        x < 0 || y < 0 || pixels.width > m_width - x || pixels.height > m_height - y)
        return false;

    // From now on the file no longer tells what the texture holds.
    if (!m_path.empty() && !keep())
        return false;
    m_kept.resize(byte_size(m_format, m_width, m_height));

    const base::Bytes rows = converted(pixels, m_format);
    const size_t pixel_size = byte_size(m_format, 1, 1);
    const size_t row_size = pixels.width * pixel_size;
    for (int row = 0; row < pixels.height; ++row)
        std::memcpy(&m_kept[(size_t(y + row) * m_width + x) * pixel_size], &rows[row * row_size], row_size);

    const GlFormat& gl = gl_format(m_format);
    gl_state().bind(0, gl_name());
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, pixels.width, pixels.height, gl.format, gl.type, rows.data());
    ++gl_state().counters().texture_writes;
    return true;
}

bool Texture::keep()
{
    const base::Bytes pixels = is_compressed(m_format) ? base::Bytes() : read();
    if (pixels.empty())
        return false;
    m_kept = converted({PixelFormat::RGBA8888, m_width, m_height, pixels}, m_format);
    m_path.clear();
    return true;
}

// OpenGL ES can only read what it can draw into, so the texture is first drawn into a plain one.
base::Bytes Texture::read() const
{
    const std::unique_ptr<RenderTexture> copy = gl_name() ? RenderTexture::create(m_width, m_height) : nullptr;
    if (!copy)
        return {};

    struct Corner {
        float x, y, z;
        uint32_t colour;
        float u, v;
    };
    const float w = m_width, h = m_height;
    const Corner corners[] = {{0, 0, 0, ~0u, 0, 0}, {w, 0, 0, ~0u, 1, 0}, {0, h, 0, ~0u, 0, 1}, {w, h, 0, ~0u, 1, 1}};
    const Disabled blending(GL_BLEND), scissor(GL_SCISSOR_TEST);
    base::Bytes pixels(byte_size(PixelFormat::RGBA8888, m_width, m_height));

    copy->begin(true);
    shaders().use(alpha_name() ? Program::textured_split_alpha : Program::textured);
    bind();
    gl_state().vertices({sizeof(Corner), offsetof(Corner, colour), offsetof(Corner, u)}, corners);
    gl_state().draw_arrays(GL_TRIANGLE_STRIP, std::size(corners));
    glReadPixels(0, 0, m_width, m_height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    copy->end();
    return pixels;
}

} // namespace plat
