/*
 * Lets drawing go into a texture in place of the current framebuffer. `begin` remembers the
 * framebuffer and viewport, binds its own and pushes flat matrices in pixels; `end` puts all of
 * that back. Different textures may be nested if they end in reverse order.
 */
#include "platform/gl/render_texture.h"

#include "base/survive.h"
#include "platform/gl/matrices.h"

namespace plat {

std::unique_ptr<RenderTexture> RenderTexture::create(int width, int height)
{
    TexturePtr texture = Texture::blank(PixelFormat::RGBA8888, width, height);
    return texture ? std::unique_ptr<RenderTexture>(new RenderTexture(std::move(texture))) : nullptr;
}

void RenderTexture::bind_framebuffer()
{
    const GLuint texture = m_texture->gl_name(); // before GL changes: memory may not suffice for it
    if (m_framebuffer.get()) {
        glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer.get());
    } else {
        // Reached on first use and after a lost context, when the old name reads as 0.
        glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer.create());
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    }
}

void RenderTexture::begin(bool upright)
{
    if (m_active)
        return;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &m_outer_framebuffer);
    glGetIntegerv(GL_VIEWPORT, m_outer_viewport.data());
    bind_framebuffer();
    // Set after the binding, so if that throws, `end` has nothing to undo.
    m_active = true;

    const int width = m_texture->width();
    const int height = m_texture->height();
    glViewport(0, 0, width, height);
    // Upright, y = 0 falls on the texture's first row; otherwise it falls on the last, with y
    // growing towards the first.
    matrices().push_flat(width, upright ? height : 0, upright ? 0 : height);
}

void RenderTexture::begin_clear(float red, float green, float blue, float alpha)
{
    begin(false);
    gl_state().clear(red, green, blue, alpha);
}

void RenderTexture::end()
{
    if (!std::exchange(m_active, false))
        return;
    matrices().pop();
    const auto [x, y, width, height] = m_outer_viewport;
    glViewport(x, y, width, height);
    glBindFramebuffer(GL_FRAMEBUFFER, m_outer_framebuffer);
}

base::Bytes RenderTexture::read()
{
    const int width = m_texture->width();
    const int height = m_texture->height();
    base::Bytes pixels(byte_size(PixelFormat::RGBA8888, width, height));
    GLint outer_framebuffer = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &outer_framebuffer);
    bind_framebuffer();
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    glBindFramebuffer(GL_FRAMEBUFFER, outer_framebuffer);
    return pixels;
}

void RenderTexture::keep()
{
    // The content is replaced once `read` has returned, so a failed read leaves the earlier one.
    base::survive([this] { m_texture->m_content = {read()}; });
}

} // namespace plat
