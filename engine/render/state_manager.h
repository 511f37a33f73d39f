#pragma once

#include "engine/render/render_types.h"

namespace plat {
class Texture;
}

namespace Lorivane {

/// How a picture's texels become the screen's.
struct PictureShading {
    enum class Effect { None, Grey, Hue };

    int blend = BLEND_NORMAL;
    Effect effect = Effect::None;
    float amount = 0;  ///< the opacity of `Hue`; the texture row where `Grey` ends
    float redFrom = 0; ///< the texture row where `Grey` turns reddish

    bool operator==(const PictureShading&) const = default;
};

/// Sets up blend function, program and textures for a draw call. It assumes nothing of what is set already, since
/// pictures, particles and the GUI take turns.
class StateManager {
public:
    void SetAlphaBlendSrcType(QZALPHABLEND_TYPE factor);
    void SetAlphaBlendDstType(QZALPHABLEND_TYPE factor);
    QZALPHABLEND_TYPE GetAlphaBlendSrcType() const { return m_source; }
    QZALPHABLEND_TYPE GetAlphaBlendDstType() const { return m_destination; }

    static void preparePicture(const plat::Texture& texture, const PictureShading& shading);
    void prepareVertices(const plat::Texture& texture, ParticleState state) const;
    static void prepareOutline();

private:
    QZALPHABLEND_TYPE m_source = QZBLEND_SRCALPHA;
    QZALPHABLEND_TYPE m_destination = QZBLEND_INVSRCALPHA;
};

} // namespace Lorivane
