#pragma once

#include "engine/render/quad_drawer.h"
#include "engine/render/state_manager.h"

#include <vector>

namespace Lorivane {

/// Gathers the quads of pictures for as long as texture and shading stay the same.
class PictureBatch {
public:
    /// The renderer's two ways to draw read their parameters differently: see `DrawPictureParam`.
    enum class Style { Immediate, Lazy };

    explicit PictureBatch(QuadDrawer& drawer);

    /// The texture must stay as it is until the next flush.
    void add(const plat::Texture& texture, const DrawPictureParam& param, Style style);
    void flush();
    void flushIfUsing(const plat::Texture* texture);
    void discard() { m_quads = 0; }

private:
    QuadDrawer& m_drawer;
    std::vector<UTCT1VERTEX> m_vertices; ///< always of full size
    size_t m_quads = 0;
    const plat::Texture* m_texture = nullptr;
    PictureShading m_shading;
};

} // namespace Lorivane
