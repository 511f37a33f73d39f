#include "platform/gl/gl_name.h"

namespace plat {

GLuint GlName::create()
{
    reset();
    switch (m_kind) {
    case Kind::texture: glGenTextures(1, &m_name); break;
    case Kind::buffer: glGenBuffers(1, &m_name); break;
    case Kind::framebuffer: glGenFramebuffers(1, &m_name); break;
    case Kind::program: m_name = glCreateProgram(); break;
    }
    m_context = gl_state().context();
    return m_name;
}

void GlName::reset()
{
    const GLuint name = get();
    m_name = 0;
    if (!name)
        return;
    switch (m_kind) {
    case Kind::texture:
        glDeleteTextures(1, &name);
        gl_state().texture_deleted(name);
        break;
    case Kind::buffer: glDeleteBuffers(1, &name); break;
    case Kind::framebuffer: glDeleteFramebuffers(1, &name); break;
    case Kind::program: glDeleteProgram(name); break;
    }
}

} // namespace plat
