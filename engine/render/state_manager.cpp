/*
 * Translates the engine's blend numbers into GL blend functions and sets GL up for a draw call.
 * Pictures take their blend from a table, particles from shadingOf, which falls back on the
 * factors last given to setFactors. The outcome travels as a Shading, which prepare turns into
 * blend function, program, uniforms and bound texture.
 */
#include "engine/render/state_manager.h"

#include "platform/gl/shaders.h"
#include "platform/gl/texture.h"

namespace Lorivane {
namespace {

using plat::Program;
using plat::Uniform;

/// From QZBLEND_ZERO on.
constexpr GLenum kGlFactors[] = {GL_ZERO,      GL_ONE,
                                 GL_SRC_COLOR, GL_ONE_MINUS_SRC_COLOR,
                                 GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA,
                                 GL_DST_ALPHA, GL_ONE_MINUS_DST_ALPHA,
                                 GL_DST_COLOR, GL_ONE_MINUS_DST_COLOR};

// The factors count from 1, so QZBLEND_SRCALPHA, which is 5, takes entry 4, GL_SRC_ALPHA. A number
// outside 1 to 10 on either side gives none.
std::optional<plat::Blend> blendWith(QZALPHABLEND_TYPE source, QZALPHABLEND_TYPE destination)
{
    const auto known = [](int factor) { return factor >= QZBLEND_ZERO && factor <= QZBLEND_INVDESTCOLOR; };
    if (!known(source) || !known(destination))
        return std::nullopt;
    return plat::Blend{kGlFactors[source - QZBLEND_ZERO], kGlFactors[destination - QZBLEND_ZERO]};
}

} // namespace

void StateManager::setFactors(QZALPHABLEND_TYPE source, QZALPHABLEND_TYPE destination)
{
    // Stored even when unknown, so the getters return what was set; GL then keeps its former blend
    // function.
    m_source = source;
    m_destination = destination;
    if (const auto blend = blendWith(source, destination))
        plat::gl_state().blend(*blend);
}

std::optional<plat::Blend> StateManager::blendOf(int pictureBlend)
{
    // The index is the PictureBlend number, so the two empty entries must stay to keep
    // BLEND_MULTIPLY at 6.
    static constexpr std::optional<plat::Blend> kBlends[] = {
        plat::Blend{GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA}, // BLEND_NORMAL
        plat::Blend{GL_ONE, GL_ONE},                       // BLEND_ADD
        plat::Blend{GL_ONE, GL_ZERO},                      // BLEND_REPLACE
        plat::Blend{GL_SRC_ALPHA, GL_ONE},                 // BLEND_ADD_ALPHA
        {},
        {},
        plat::Blend{GL_DST_COLOR, GL_ZERO}, // BLEND_MULTIPLY
    };
    // The cast turns a negative number into a huge one, so a single comparison refuses both -1 and
    // 7.
    return size_t(pictureBlend) < std::size(kBlends) ? kBlends[pictureBlend] : std::nullopt;
}

Shading StateManager::shadingOf(ParticleState state) const
{
    const auto blendOfParticles = [&] {
        switch (state.blend) {
        case PSLRENDSTATE_LIGHTING: return blendOf(BLEND_ADD_ALPHA);
        case PSLRENDSTATE_ADD: return blendOf(BLEND_ADD);
        case PSLRENDSTATE_ALPHA: return blendOf(BLEND_NORMAL);
        // Also for PSLRENDSTATE_KEEP. The factors are read now, so a later setFactors doesn't
        // alter a Shading already made.
        default: return blendWith(m_source, m_destination);
        }
    };
    return {.blend = blendOfParticles(), .effect = Shading::Effect::Operation, .operation = state.operation};
}

void StateManager::prepare(const plat::Texture* texture, const Shading& shading)
{
    // Without a blend, whatever GL was last given stays in force.
    if (shading.blend)
        plat::gl_state().blend(*shading.blend);
    plat::Shaders& shaders = plat::shaders();
    // Leaves before the effect is looked at, so that only counts with a texture.
    if (!texture)
        return shaders.use(Program::colour);

    const auto use = [&](Program plain, Program splitAlpha) {
        shaders.use(texture->alpha_name() ? splitAlpha : plain);
    };
    switch (shading.effect) {
    case Shading::Effect::None: use(Program::textured, Program::textured_split_alpha); break;
    case Shading::Effect::Grey:
        shaders.use(Program::grey);
        // Uniforms come after the program is chosen, because GL sets them on the one in use.
        shaders.set(Uniform::grey_until, shading.amount);
        shaders.set(Uniform::red_from, shading.redFrom);
        break;
    case Shading::Effect::Hue:
        use(Program::hue, Program::hue_split_alpha);
        shaders.set(Uniform::alpha_value, shading.amount);
        break;
    case Shading::Effect::Operation:
        use(Program::operation, Program::operation_split_alpha);
        shaders.set(Uniform::colour_operation, int(shading.operation));
        break;
    }
    texture->bind();
}

} // namespace Lorivane
