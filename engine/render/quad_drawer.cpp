/*
 * Draws quads as indexed triangles out of two GL buffers. The index buffer is filled once for the
 * largest round and serves the smaller ones too, while the vertex buffer is refilled in each
 * round.
 */
#include "engine/render/quad_drawer.h"

#include <algorithm>
#include <vector>

namespace Lorivane {
namespace {

constexpr size_t kQuadCorners[] = {0, 1, 2, 2, 3, 0};

std::vector<uint16_t> quadIndices()
{
    std::vector<uint16_t> indices;
    // Quad 1 gets 4, 5, 6, 6, 7, 4. The highest index is 4 * 5999 + 3 = 23999; beyond 16384 quads
    // the 16 bits would wrap.
    for (size_t quad = 0; quad < QuadDrawer::kMostQuads; ++quad)
        for (size_t corner : kQuadCorners)
            indices.push_back(uint16_t(4 * quad + corner));
    return indices;
}

} // namespace

void QuadDrawer::InitBatchVB()
{
    const std::vector<uint16_t> indices = quadIndices();
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indices.create());
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, std::span(indices).size_bytes(), indices.data(), GL_STATIC_DRAW);
    m_vertices.create();
}

void QuadDrawer::draw(const plat::VertexLayout& layout, std::span<const std::byte> vertices)
{
    const size_t quadSize = 4 * layout.stride;
    if (!m_indices.get())
        InitBatchVB();
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indices.get());
    glBindBuffer(GL_ARRAY_BUFFER, m_vertices.get());
    // The vertex buffer must be bound by now, as GL then takes null as offset 0 in it.
    plat::gl_state().vertices(layout, nullptr);
    // 14000 quads go in rounds of 6000, 6000 and 2000. Bytes short of a whole quad give 0 and end
    // the loop undrawn.
    while (const size_t quads = std::min(vertices.size() / quadSize, kMostQuads)) {
        glBufferData(GL_ARRAY_BUFFER, quads * quadSize, vertices.data(), GL_DYNAMIC_DRAW);
        plat::gl_state().draw_triangles(nullptr, quads * std::size(kQuadCorners), quads * 4);
        vertices = vertices.subspan(quads * quadSize);
    }
    // Everyone else draws from plain memory.
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
}

} // namespace Lorivane
