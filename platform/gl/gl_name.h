#pragma once

#include "platform/gl/gl_state.h"

namespace plat {

/// Owns a GL object. The name of a lost context reads as 0 and is never deleted: by then the same number may
/// belong to a new object.
class GlName {
public:
    enum class Kind { texture, framebuffer, program };

    explicit GlName(Kind kind) : m_kind(kind) {}
    GlName(const GlName&) = delete;
    GlName& operator=(const GlName&) = delete;
    ~GlName() { reset(); }

    /// Makes a new object in place of the one held.
    GLuint create();
    /// Needs no context: the object goes with the next `delete_unused`.
    void reset();
    GLuint get() const { return m_context == gl_state().context() ? m_name : 0; }

    /// Once a frame, before drawing.
    static void delete_unused();

private:
    Kind m_kind;
    GLuint m_name = 0;
    unsigned m_context = 0;
};

} // namespace plat
