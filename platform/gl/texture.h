#pragma once

#include "platform/gl/gl_name.h"
#include "platform/image/pixels.h"

#include <memory>
#include <string>

namespace plat {

class Texture;
using TexturePtr = std::shared_ptr<Texture>;

/// A GL texture, linearly filtered and clamped to its edges, with row 0 at v = 0. GL thread only.
///
/// It outlives a lost context. One with a path is read from that file again (see `TextureStore`); one without keeps
/// a copy of its pixels, so give the path wherever there is one. Paths are UTF-8, as the package reader takes them.
class Texture {
public:
    // Each answers null when the data is damaged or too short, or the picture too large for the driver.

    /// Raw or compressed; what the driver doesn't support is decompressed first.
    static TexturePtr from_pixels(const Pixels& pixels, std::string path = {});
    /// Any picture file; a compressed one stays compressed.
    static TexturePtr from_file(base::ByteView file, std::string path = {});
    /// All zero, in a raw format.
    static TexturePtr blank(PixelFormat format, int width, int height);

    /// Whether the driver takes the format as it is.
    static bool supports(PixelFormat format);

    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;
    ~Texture();

    /// 0 from the loss of the context until the texture is reloaded.
    GLuint gl_name() const { return m_name.get(); }
    /// The second texture that holds the alpha, or 0.
    GLuint alpha_name() const { return m_alpha_name.get(); }
    int width() const { return m_width; }
    int height() const { return m_height; }
    PixelFormat format() const { return m_format; }
    const std::string& path() const { return m_path; }

    /// Binds to unit 0, and the alpha texture, if there is one, to unit 1.
    void bind() const;
    /// Overwrites a rectangle of a raw texture from pixels of its own format, RGBA8888 or RGB888.
    bool write(int x, int y, const Pixels& pixels);
    /// The whole picture as RGBA8888, read back from the driver: slow. Empty while the texture is lost.
    base::Bytes read() const;
    /// Makes what a raw texture holds now, however it got there, what comes back after a lost context. Slow.
    bool keep();
    /// Fills the texture again, in its format, from the file at its path.
    bool reload(base::ByteView file);

private:
    friend class TextureStore;

    Texture(PixelFormat format, int width, int height);
    static TexturePtr allocate(PixelFormat format, int width, int height);
    void upload(base::ByteView bytes, base::ByteView alpha_bytes);
    void restore();

    PixelFormat m_format;
    int m_width;
    int m_height;
    GlName m_name{GlName::Kind::texture};
    GlName m_alpha_name{GlName::Kind::texture};
    std::string m_path;
    base::Bytes m_kept;
    base::Bytes m_kept_alpha;
};

} // namespace plat
