#pragma once

#include <GLES2/gl2.h>

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <utility>

namespace plat {

/// Bits of `GlState::attributes`; the bit's number is the attribute's location in every program.
enum Attributes : unsigned { position_attribute = 1, colour_attribute = 2, texture_attribute = 4, all_attributes = 7 };

/// Where a vertex record keeps what: floats x, y, z at its start, four colour bytes, floats u, v.
struct VertexLayout {
    int stride;
    size_t colour_offset;
    std::optional<size_t> texture_offset;
};

/// The GL state that changes from draw to draw, set only when it differs. Everyone sets it through here.
/// GL thread only.
class GlState {
public:
    struct Counters {
        uint64_t draw_calls = 0;
        uint64_t vertex_bytes = 0;
        uint64_t texture_writes = 0;
    };

    /// Blending itself is always on.
    void blend(GLenum source, GLenum destination);
    /// Units 0 and 1. Leaves unit 0 active.
    void bind(int unit, GLuint texture);
    void unit(int unit);
    void attributes(unsigned mask);
    /// Enables and points the attributes at `first`: memory, or an offset into the bound buffer.
    void vertices(const VertexLayout& layout, const void* first);

    // Draws from the vertices last pointed at, and counts it.
    void draw_arrays(GLenum mode, size_t vertex_count);
    void draw_triangles(const uint16_t* indices, size_t index_count, size_t vertex_count);
    /// Clears the bound framebuffer as a whole, whatever the scissor box.
    void clear(float red, float green, float blue, float alpha);

    /// For when GL was called behind this object's back.
    void forget();
    void texture_deleted(GLuint texture);

    /// The context is gone, and all its objects with it.
    void context_lost();
    /// Changes with each loss: a name is only good in the context that gave it out.
    unsigned context() const { return m_context; }

    /// Running totals since the process began.
    Counters& counters() { return m_counters; }

private:
    void count_draw(size_t vertex_count);

    std::optional<std::pair<GLenum, GLenum>> m_blend;
    std::array<std::optional<GLuint>, 2> m_textures;
    std::optional<int> m_unit;
    std::optional<unsigned> m_attributes;
    size_t m_stride = 0;
    unsigned m_context = 0;
    Counters m_counters;
};

GlState& gl_state();

} // namespace plat
