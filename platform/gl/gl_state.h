#pragma once

#include <GLES2/gl2.h>

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <utility>

namespace plat {

/// The factors by which what is drawn and what is there make the new colour.
struct Blend {
    GLenum source = GL_SRC_ALPHA;
    GLenum destination = GL_ONE_MINUS_SRC_ALPHA;
    GLenum source_alpha = source; ///< the alpha of what is drawn may have a factor of its own

    bool operator==(const Blend&) const = default;
};

/// What every program draws with.
struct Vertex {
    float x = 0, y = 0, z = 0;
    uint32_t colour = 0; ///< its lowest byte is red
    float u = 0, v = 0;
};

/// The GL state that changes from draw to draw, set only when it differs. Everyone sets it through here.
/// GL thread only.
class GlState {
public:
    struct Counters {
        uint64_t draw_calls = 0;
        uint64_t uploads = 0; ///< of vertices
        uint64_t vertex_bytes = 0;
        uint64_t texture_writes = 0;
    };

    /// Blending itself is always on.
    void blend(Blend blend);
    /// For a picture that will be drawn over others: its alpha adds up to how much it covers, whatever the blend.
    void sum_cover(bool on) { m_sums_cover = on; }
    /// GL's own before it was ever set.
    Blend blend() const { return m_blend.value_or(Blend{GL_ONE, GL_ZERO}); }
    /// Units 0 and 1. Leaves unit 0 active.
    void bind(int unit, GLuint texture);

    /// Hands over what the next calls of `draw` take, in place of what there was.
    void load(std::span<const Vertex> vertices, std::span<const uint16_t> indices);
    void draw(GLenum mode, size_t first_index, size_t index_count);
    /// Clears the bound framebuffer as a whole, whatever the scissor box.
    void clear(float red, float green, float blue, float alpha);

    void texture_deleted(GLuint texture);

    /// The context is gone, and all its objects with it.
    void context_lost();
    /// Changes with each loss: a name is only good in the context that gave it out.
    unsigned context() const { return m_context; }

    /// Running totals since the process began.
    Counters& counters() { return m_counters; }

private:
    void unit(int unit);
    void make_buffers();

    std::optional<Blend> m_blend;
    bool m_sums_cover = false;
    std::array<std::optional<GLuint>, 2> m_textures;
    std::optional<int> m_unit;
    std::array<GLuint, 2> m_buffers{}; ///< of vertices and of indices, which stay bound
    unsigned m_context = 0;
    Counters m_counters;
};

GlState& gl_state();

} // namespace plat
