#pragma once

#include "engine/base/vertex.h"
#include "platform/gl/gl_name.h"

#include <span>

namespace Lorivane {

template <class Vertex>
constexpr plat::VertexLayout kLayoutOf = {sizeof(Vertex), offsetof(Vertex, color), offsetof(Vertex, u)};

/// Draws runs of quads, with whatever program and textures are set. Its GL buffers are made when they are missing.
class QuadDrawer {
public:
    /// What one draw call takes; more are drawn in rounds.
    static constexpr size_t kMostQuads = 6000;

    /// Four vertices, in order around it, make a quad; it is split from the first to the third.
    template <class Vertex>
    void draw(std::span<const Vertex> vertices)
    {
        draw(kLayoutOf<Vertex>, std::as_bytes(vertices));
    }

private:
    void draw(const plat::VertexLayout& layout, std::span<const std::byte> vertices);
    void InitBatchVB();

    plat::GlName m_vertices{plat::GlName::Kind::buffer};
    plat::GlName m_indices{plat::GlName::Kind::buffer};
};

} // namespace Lorivane
