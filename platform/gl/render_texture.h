#pragma once

#include "platform/gl/texture.h"

#include <array>

namespace plat {

/// An RGBA8888 texture to draw into. It is transparent at first, and again after a lost context unless it was told to
/// `keep`. GL thread only; all but making and ending it needs the context.
class RenderTexture {
public:
    /// Null when the driver can't make one of that size.
    static std::unique_ptr<RenderTexture> create(int width, int height);
    ~RenderTexture() { end(); }

    /// Sends drawing here, in pixels from the top left corner. `upright` puts that corner at v = 0, like any other
    /// picture's; otherwise it lies at v = 1, as GL has it. Different render textures nest.
    void begin(bool upright);
    /// `begin(false)`, then fills the whole texture.
    void begin_clear(float red, float green, float blue, float alpha);
    /// Puts back the framebuffer, the viewport and both matrices that `begin` found.
    void end();

    /// What has been drawn, as RGBA8888. Slow.
    base::Bytes read();
    /// Makes what has been drawn what comes back after a lost context, if there is memory for a copy. Slow.
    void keep();

    const TexturePtr& texture() const { return m_texture; }

private:
    explicit RenderTexture(TexturePtr texture) : m_texture(std::move(texture)) {}

    void bind_framebuffer();

    TexturePtr m_texture;
    GlName m_framebuffer{GlName::Kind::framebuffer};
    bool m_active = false;
    GLint m_outer_framebuffer = 0;
    std::array<GLint, 4> m_outer_viewport{};
};

} // namespace plat
