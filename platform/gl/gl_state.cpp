#include "platform/gl/gl_state.h"

namespace plat {
namespace {

/// Stores the value and tells whether it is a new one.
template <class T>
bool change(std::optional<T>& known, T value)
{
    return std::exchange(known, value) != value;
}

} // namespace

void GlState::blend(GLenum source, GLenum destination)
{
    if (change(m_blend, {source, destination}))
        glBlendFunc(source, destination);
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

void GlState::attributes(unsigned mask)
{
    if (!change(m_attributes, mask))
        return;
    for (GLuint location = 0; location < 3; ++location)
        mask >> location & 1 ? glEnableVertexAttribArray(location) : glDisableVertexAttribArray(location);
}

void GlState::vertices(const VertexLayout& layout, const void* first)
{
    // As numbers, because `first` is null for the start of a buffer.
    const auto at = [&](size_t offset) { return reinterpret_cast<const void*>(uintptr_t(first) + offset); };

    attributes(layout.texture_offset ? all_attributes : position_attribute | colour_attribute);
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, layout.stride, first);
    glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, GL_TRUE, layout.stride, at(layout.colour_offset));
    if (layout.texture_offset)
        glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, layout.stride, at(*layout.texture_offset));
    m_stride = layout.stride;
}

void GlState::draw_arrays(GLenum mode, size_t vertex_count)
{
    glDrawArrays(mode, 0, GLsizei(vertex_count));
    count_draw(vertex_count);
}

void GlState::draw_triangles(const uint16_t* indices, size_t index_count, size_t vertex_count)
{
    glDrawElements(GL_TRIANGLES, GLsizei(index_count), GL_UNSIGNED_SHORT, indices);
    count_draw(vertex_count);
}

void GlState::count_draw(size_t vertex_count)
{
    ++m_counters.draw_calls;
    m_counters.vertex_bytes += vertex_count * m_stride;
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

void GlState::forget()
{
    m_blend.reset();
    m_textures = {};
    m_unit.reset();
    m_attributes.reset();
}

void GlState::texture_deleted(GLuint texture)
{
    for (std::optional<GLuint>& bound : m_textures)
        if (bound == texture)
            bound = 0;
}

void GlState::context_lost()
{
    forget();
    ++m_context;
}

GlState& gl_state()
{
    static constinit GlState instance;
    return instance;
}

} // namespace plat
