/*
 * Builds shader programs on demand and keeps them in a table indexed by `Program`, with their
 * uniform locations and the revision of the matrices they last received. `use` must come before
 * the setters, which write to whichever program is current. Matrices are sent only when a
 * program's revision is out of date. `rebuild` empties the table, and the next use of each program
 * fills its entry again.
 */
#include "platform/gl/shaders.h"

#include "platform/gl/matrices.h"
#include "platform/gl/shader_sources.h"

#include <stdexcept>

namespace plat {
namespace {

/// Answers the compiler's messages.
std::string attach(GLuint program, GLenum kind, const std::string& source)
{
    const GLuint shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    char messages[512] = "";
    glGetShaderInfoLog(shader, sizeof messages, nullptr, messages);
    glAttachShader(program, shader);
    glDeleteShader(shader); // lives on with the program
    return messages;
}

void link(GlName& name, Program program)
{
    const GLuint id = name.create();
    std::string messages = attach(id, GL_VERTEX_SHADER, vertex_source());
    messages += attach(id, GL_FRAGMENT_SHADER, fragment_source(program));
    // Locations take effect at the next link, so they are bound before it. They are the same in
    // every program, so vertex arrays stay valid when the program changes.
    for (GLuint location = 0; location < attribute_names.size(); ++location)
        glBindAttribLocation(id, location, attribute_names[location]);
    glLinkProgram(id);

    GLint linked = GL_FALSE;
    glGetProgramiv(id, GL_LINK_STATUS, &linked);
    if (linked)
        return;
    // `built` takes an entry with a name for finished, so a failed one must lose its name; the
    // next call then tries again.
    name.reset();
    throw std::runtime_error("The graphics driver refuses shader " + std::to_string(int(program)) + ". " + messages);
}

} // namespace

Shaders::Built& Shaders::built(Program program)
{
    Built& entry = m_programs.at(size_t(program));
    if (entry.name.get())
        return entry;

    link(entry.name, program);
    const GLuint id = entry.name.get();
    for (size_t i = 0; i < uniform_names.size(); ++i)
        entry.uniforms[i] = glGetUniformLocation(id, uniform_names[i]);
    // A new program holds no matrices yet, whatever its predecessor in this entry had received.
    entry.matrix_revision = 0;

    // glUniform1i writes to the program in use, so this one is made current for a moment and the
    // former one, or none, is put back. `u_texture` needs no such call, since samplers start at
    // unit 0.
    glUseProgram(id);
    glUniform1i(glGetUniformLocation(id, alpha_sampler_name), 1);
    glUseProgram(m_current ? m_current->name.get() : 0);
    return entry;
}

void Shaders::use(Program program)
{
    // Built before `m_current` changes, so that a failure leaves the former program current.
    Built& entry = built(program);
    if (std::exchange(m_current, &entry) != &entry)
        glUseProgram(entry.name.get());
    matrix_changed();
}

GLuint Shaders::program(Program program)
{
    return built(program).name.get();
}

void Shaders::matrix_changed()
{
    const uint64_t revision = matrices().revision();
    // Uniforms belong to a program, so each has its own revision. If one was last used at revision
    // 5 and the matrices are now at 7, it gets them here; if nothing has changed, no call is made.
    if (m_current && std::exchange(m_current->matrix_revision, revision) != revision)
        glUniformMatrix4fv(location(Uniform::matrix), 1, GL_FALSE, matrices().combined().data());
}

GLint Shaders::location(Uniform uniform) const
{
    return m_current ? m_current->uniforms[size_t(uniform)] : -1;
}

void Shaders::set(Uniform uniform, int value)
{
    glUniform1i(location(uniform), value);
}

void Shaders::set(Uniform uniform, float value)
{
    glUniform1f(location(uniform), value);
}

void Shaders::set(Uniform uniform, const std::array<float, 4>& value)
{
    glUniform4fv(location(uniform), 1, value.data());
}

void Shaders::rebuild()
{
    // The entries stay at their addresses. If `m_current` were kept, `use` would take a newly
    // built program for the current one and skip glUseProgram.
    m_current = nullptr;
    for (Built& entry : m_programs)
        entry.name.reset();
}

Shaders& shaders()
{
    static auto& instance = *new Shaders; // the context is gone, or another thread's, when the process ends
    return instance;
}

} // namespace plat
