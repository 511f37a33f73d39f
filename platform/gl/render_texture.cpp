#include "platform/gl/render_texture.h"

#include "platform/gl/matrices.h"

namespace plat {

std::unique_ptr<RenderTexture> RenderTexture::create(int width, int height)
{
    TexturePtr texture = Texture::blank(PixelFormat::RGBA8888, width, height);
    if (!texture)
        return nullptr;
    std::unique_ptr<RenderTexture> target(new RenderTexture(std::move(texture)));
    target->begin(false);
    const bool complete = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    target->end();
    return complete ? std::move(target) : nullptr;
}

void RenderTexture::begin(bool upright)
{
    if (std::exchange(m_active, true))
        return;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &m_outer_framebuffer);
    glGetIntegerv(GL_VIEWPORT, m_outer_viewport.data());

    if (m_framebuffer.get()) {
        glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer.get());
    } else {
        glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer.create());
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_texture->gl_name(), 0);
    }

    const int width = m_texture->width();
    const int height = m_texture->height();
    glViewport(0, 0, width, height);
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

} // namespace plat
