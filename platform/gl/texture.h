#pragma once

#include "platform/gl/gl_name.h"
#include "platform/image/pixels.h"

#include <memory>
#include <optional>
#include <string>

namespace plat {

class Texture;
using TexturePtr = std::shared_ptr<Texture>;

/// A GL texture, linearly filtered and clamped to its edges, with row 0 at v = 0. GL thread only.
///
/// Only drawing needs the GL context: the driver gets what it hasn't yet when the texture is next bound. A texture
/// outlives a lost context. One with a path is read from that file again (see `TextureStore`); one without keeps a copy
/// of its pixels, so give the path wherever there is one. Paths are UTF-8, as the package reader takes them.
class Texture {
public:
    // Each answers null when the data is damaged or too short, or the picture too large for the driver or for memory.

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

    /// From the loss of the context until the texture is reloaded.
    bool is_lost() const { return !m_path.empty() && m_content.pixels.empty() && !m_name.get(); }
    int width() const { return m_width; }
    int height() const { return m_height; }
    PixelFormat format() const { return m_format; }
    const std::string& path() const { return m_path; }
    /// Whether a second texture holds the alpha.
    bool has_split_alpha() const { return !m_content.alpha.empty() || m_alpha_name.get(); }

    /// Overwrites a rectangle of a raw texture from raw pixels of any format.
    bool write(int x, int y, const Pixels& pixels);
    /// The whole picture as RGBA8888, but nothing of what was drawn into it (see `RenderTexture`). A file is read
    /// again, which is slow; empty when that fails.
    base::Bytes read() const;
    /// Fills the texture again, in its format, from the file at its path.
    bool reload(base::ByteView file);

    // For drawing.

    GLuint gl_name() const;
    /// The second texture that holds the alpha, or 0.
    GLuint alpha_name() const;
    /// Binds to unit 0, and the alpha texture, if there is one, to unit 1.
    void bind() const;

private:
    friend class RenderTexture;
    friend class TextureStore;

    /// In the texture's format.
    struct Content {
        base::Bytes pixels;
        base::Bytes alpha;
    };
    struct Rows {
        int first = 0;
        int end = 0;
    };

    Texture(PixelFormat format, int width, int height);
    static TexturePtr allocate(PixelFormat format, int width, int height);
    Pixels view(const Content& content) const { return {m_format, m_width, m_height, content.pixels, content.alpha}; }
    std::optional<Content> content_of(base::ByteView file) const;
    /// Makes the texture its own keeper, for when the file no longer tells what it holds.
    bool leave_file();

    void upload() const;
    void upload_changes() const;

    PixelFormat m_format;
    int m_width;
    int m_height;
    std::string m_path;
    // What the driver holds follows when the texture is drawn.
    mutable GlName m_name{GlName::Kind::texture};
    mutable GlName m_alpha_name{GlName::Kind::texture};
    mutable Content m_content; ///< That of a file goes once the driver has it. None at all is blank.
    mutable Rows m_changed;    ///< since the driver got it
};

} // namespace plat
