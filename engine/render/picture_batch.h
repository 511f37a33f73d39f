#pragma once

#include "engine/render/state_manager.h"
#include "platform/gl/draw_runs.h"

namespace Lorivane {

/// Gathers what the renderer draws.
class PictureBatch {
public:
    /// The renderer's two ways to draw read their parameters differently: see `DrawPictureParam`.
    enum class Style { Immediate, Lazy };

    /// Two triangles of four vertices in order around them.
    static constexpr uint16_t kQuad[] = {0, 1, 2, 2, 3, 0};

    // A texture must stay as it is until the next flush.

    void add(const plat::Texture& texture, const DrawPictureParam& param, Style style);
    /// Triangles, or without a texture lines.
    void add(const plat::Texture* texture, const Shading& shading, const auto& vertices, const auto& indices)
    {
        const plat::DrawBox box = texture ? plat::DrawBox::around(vertices) : plat::DrawBox::everywhere();
        std::ranges::copy(vertices, add({texture, shading}, box, vertices.size(), indices).begin());
    }
    void flush();
    void flushIfUsing(const plat::Texture* texture);
    void discard() { m_runs.discard(); }

private:
    struct Kind {
        const plat::Texture* texture;
        Shading shading;

        bool operator==(const Kind&) const = default;
    };

    std::span<plat::Vertex> add(Kind&& kind, const plat::DrawBox& box, size_t vertexCount, const auto& indices)
    {
        if (!kind.shading.blend)
            kind.shading.blend = m_runs.empty() ? plat::gl_state().blend() : m_blend;
        m_blend = *kind.shading.blend;
        return m_runs.add(kind, box, vertexCount, indices);
    }
    static GLenum prepare(const Kind& kind);

    plat::DrawRuns<Kind> m_runs{prepare};
    plat::Blend m_blend; ///< of what came last
};

} // namespace Lorivane
