/*
 * Makes GL objects and lets them go in two steps. `reset` queues the name with its kind and
 * context, so an owner can be destroyed while no context is current; `delete_unused` later empties
 * the queue and deletes what the present context gave out.
 */
#include "platform/gl/gl_name.h"

#include <deque>

namespace plat {
namespace {

struct Unused {
    GlName::Kind kind;
    GLuint name;
    unsigned context;
};

/// In small pieces, since no destructor may be refused a large one.
std::deque<Unused>& unused()
{
    static auto& names = *new std::deque<Unused>; // outlives the objects that statics hold
    return names;
}

void delete_object(GlName::Kind kind, GLuint name)
{
    switch (kind) {
    case GlName::Kind::texture:
        // GL unbinds a texture that it deletes, so the cached bindings have to follow.
        glDeleteTextures(1, &name);
        gl_state().texture_deleted(name);
        break;
    case GlName::Kind::framebuffer: glDeleteFramebuffers(1, &name); break;
    case GlName::Kind::program: glDeleteProgram(name); break;
    }
}

} // namespace

GLuint GlName::create()
{
    reset();
    switch (m_kind) {
    case Kind::texture: glGenTextures(1, &m_name); break;
    case Kind::framebuffer: glGenFramebuffers(1, &m_name); break;
    case Kind::program: m_name = glCreateProgram(); break;
    }
    m_context = gl_state().context();
    return m_name;
}

void GlName::reset()
{
    // Reads as 0 for a name never made or from a lost context, so neither is queued.
    if (const GLuint name = get())
        unused().push_back({m_kind, name, m_context});
    m_name = 0;
}

void GlName::delete_unused()
{
    for (const auto& [kind, name, context] : unused())
        if (context == gl_state().context())
            delete_object(kind, name);
    unused().clear();
}

} // namespace plat
