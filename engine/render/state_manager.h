#pragma once

#include "engine/render/render_types.h"
#include "platform/gl/gl_state.h"

#include <optional>

namespace plat {
class Texture;
}

namespace Lorivane {

/// How texels and vertex colours become the screen's.
struct Shading {
    enum class Effect { None, Grey, Hue, Operation };

    std::optional<plat::Blend> blend; ///< none leaves it as it is
    Effect effect = Effect::None;
    float amount = 0;  ///< the opacity of `Hue`; the texture row where `Grey` ends
    float redFrom = 0; ///< the texture row where `Grey` turns reddish
    QZTEXCOLORBLEND_TYPE operation = QZTOP_MODULATE;

    bool operator==(const Shading&) const = default;
};

/// Knows what the engine's numbers for blending mean to GL.
class StateManager {
public:
    /// For what has no blend of its own; GL gets them at once.
    void setFactors(QZALPHABLEND_TYPE source, QZALPHABLEND_TYPE destination);
    QZALPHABLEND_TYPE source() const { return m_source; }
    QZALPHABLEND_TYPE destination() const { return m_destination; }

    static std::optional<plat::Blend> blendOf(int pictureBlend);
    Shading shadingOf(ParticleState state) const;

    /// Sets up blend function, program and textures for a draw call; without a texture only the colours are drawn.
    static void prepare(const plat::Texture* texture, const Shading& shading);

private:
    QZALPHABLEND_TYPE m_source = QZBLEND_SRCALPHA;
    QZALPHABLEND_TYPE m_destination = QZBLEND_INVSRCALPHA;
};

} // namespace Lorivane
