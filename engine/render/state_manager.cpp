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

void blendWith(QZALPHABLEND_TYPE source, QZALPHABLEND_TYPE destination)
{
    const auto known = [](int factor) { return factor >= QZBLEND_ZERO && factor <= QZBLEND_INVDESTCOLOR; };
    if (known(source) && known(destination))
        plat::gl_state().blend(kGlFactors[source - QZBLEND_ZERO], kGlFactors[destination - QZBLEND_ZERO]);
}

void blendAs(int mode)
{
    switch (mode) {
    case BLEND_NORMAL: return blendWith(QZBLEND_SRCALPHA, QZBLEND_INVSRCALPHA);
    case BLEND_ADD: return blendWith(QZBLEND_ONE, QZBLEND_ONE);
    case BLEND_REPLACE: return blendWith(QZBLEND_ONE, QZBLEND_ZERO);
    case BLEND_ADD_ALPHA: return blendWith(QZBLEND_SRCALPHA, QZBLEND_ONE);
    case BLEND_MULTIPLY: return blendWith(QZBLEND_DESTCOLOR, QZBLEND_ZERO);
    }
}

void useWith(const plat::Texture& texture, Program plain, Program splitAlpha)
{
    plat::shaders().use(texture.alpha_name() ? splitAlpha : plain);
    texture.bind();
}

} // namespace

void StateManager::SetAlphaBlendSrcType(QZALPHABLEND_TYPE factor)
{
    m_source = factor;
    blendWith(m_source, m_destination);
}

void StateManager::SetAlphaBlendDstType(QZALPHABLEND_TYPE factor)
{
    m_destination = factor;
    blendWith(m_source, m_destination);
}

void StateManager::preparePicture(const plat::Texture& texture, const PictureShading& shading)
{
    blendAs(shading.blend);
    switch (shading.effect) {
    case PictureShading::Effect::None: useWith(texture, Program::textured, Program::textured_split_alpha); break;
    case PictureShading::Effect::Grey:
        useWith(texture, Program::grey, Program::grey);
        plat::shaders().set(Uniform::grey_until, shading.amount);
        plat::shaders().set(Uniform::red_from, shading.redFrom);
        break;
    case PictureShading::Effect::Hue:
        useWith(texture, Program::hue, Program::hue_split_alpha);
        plat::shaders().set(Uniform::alpha_value, shading.amount);
        break;
    }
}

void StateManager::prepareVertices(const plat::Texture& texture, ParticleState state) const
{
    switch (state.blend) {
    case PSLRENDSTATE_LIGHTING: blendAs(BLEND_ADD_ALPHA); break;
    case PSLRENDSTATE_ADD: blendAs(BLEND_ADD); break;
    case PSLRENDSTATE_ALPHA: blendAs(BLEND_NORMAL); break;
    default: blendWith(m_source, m_destination);
    }
    useWith(texture, Program::operation, Program::operation_split_alpha);
    plat::shaders().set(Uniform::colour_operation, int(state.operation));
}

void StateManager::prepareOutline()
{
    blendAs(BLEND_NORMAL);
    plat::shaders().use(Program::colour);
}

} // namespace Lorivane
