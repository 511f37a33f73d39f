/*
 * Remembers the GL state last set and passes on a call for blending, texture or unit only when the
 * value differs. `load` fills one pair of buffers, made on first use, and `draw` then takes ranges
 * of their indices. After a lost context everything remembered about it is forgotten, so the next
 * calls reach GL again.
 */
#include "platform/gl/gl_state.h"

#include <cstddef>

namespace plat {
namespace {

/// Stores the value and tells whether it is a new one.
template <class T>
bool change(std::optional<T>& known, T value)
{
    // An empty optional differs from every value, so the first setting in a context always goes
    // through.
    return std::exchange(known, value) != value;
}

} // namespace

void GlState::blend(Blend blend)
{
    // With the default destination factor, alpha 0.5 over 0.5 then gives 0.5 + 0.5 * (1 - 0.5) =
    // 0.75.
    if (m_sums_cover && blend.destination != GL_ZERO)
        blend.source_alpha = blend.destination == GL_ONE ? GL_ZERO : GL_ONE; // light covers nothing
    if (change(m_blend, blend))
        glBlendFuncSeparate(blend.source, blend.destination, blend.source_alpha, blend.destination);
}

void GlState::bind(int texture_unit, GLuint texture)
{
    if (change(m_textures.at(texture_unit), texture)) {
        unit(texture_unit);
        glBindTexture(GL_TEXTURE_2D, texture);
    }
    unit(0);
}

void GlState::unit(int unit)
{
    if (change(m_unit, unit))
        glActiveTexture(GL_TEXTURE0 + unit);
}

void GlState::make_buffers()
{
    glGenBuffers(GLsizei(m_buffers.size()), m_buffers.data());
    glBindBuffer(GL_ARRAY_BUFFER, m_buffers[0]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_buffers[1]);

    const auto point = [](GLuint location, int size, GLenum type, size_t offset) {
        glEnableVertexAttribArray(location);
        // Bytes are normalised: a colour byte of 255 reaches the shader as 1.0.
        glVertexAttribPointer(location, size, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                              reinterpret_cast<const void*>(offset));
    };
    point(0, 3, GL_FLOAT, offsetof(Vertex, x));
    point(1, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, colour));
    point(2, 2, GL_FLOAT, offsetof(Vertex, u));
}

void GlState::load(std::span<const Vertex> vertices, std::span<const uint16_t> indices)
{
    if (!m_buffers[0])
        make_buffers();
    glBufferData(GL_ARRAY_BUFFER, vertices.size_bytes(), vertices.data(), GL_DYNAMIC_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size_bytes(), indices.data(), GL_DYNAMIC_DRAW);
    ++m_counters.uploads;
    m_counters.vertex_bytes += vertices.size_bytes() + indices.size_bytes();
}

void GlState::draw(GLenum mode, size_t first_index, size_t index_count)
{
    // With a buffer bound, the pointer is an offset in bytes: first index 6 becomes 12.
    glDrawElements(mode, GLsizei(index_count), GL_UNSIGNED_SHORT,
                   reinterpret_cast<const void*>(first_index * sizeof(uint16_t)));
    ++m_counters.draw_calls;
}

void GlState::clear(float red, float green, float blue, float alpha)
{
    const bool was_clipped = glIsEnabled(GL_SCISSOR_TEST);
    glDisable(GL_SCISSOR_TEST);
    glClearColor(red, green, blue, alpha);
    glClear(GL_COLOR_BUFFER_BIT);
    if (was_clipped)
        glEnable(GL_SCISSOR_TEST);
}

void GlState::texture_deleted(GLuint texture)
{
    // A stale entry would make `bind` skip a new texture that is given the same name.
    for (std::optional<GLuint>& bound : m_textures)
        if (bound == texture)
            bound = 0;
}

void GlState::context_lost()
{
    m_blend.reset();
    m_textures = {};
    m_unit.reset();
    m_buffers = {};
    ++m_context;
}

GlState& gl_state()
{
    static constinit GlState instance;
    return instance;
}

} // namespace plat
