/*
 * Turns picture calls into clipped, coloured quads and gathers them by texture and shading until a
 * flush draws them. The public `add` for pictures cuts the source to the texture, transforms the
 * corners and fills four vertices that the private `add` reserves in `m_runs`. `m_blend` carries
 * the blend from one addition to the next, for those that name none. The runs hold plain texture
 * pointers, so `flushIfUsing` has to come before a texture is changed or destroyed.
 */
#include "engine/render/picture_batch.h"

#include "engine/base/matrix.h"

#include <algorithm>
#include <cmath>

namespace Lorivane {
namespace {

using Style = PictureBatch::Style;

constexpr FRECT kWholePicture(0, 0, 1, 1);

/// Cuts off, along one axis, what the source asks for beyond the picture's edges. False when nothing is left.
bool clipToPicture(float& sourceFrom, float& sourceTo, float& from, float& to)
{
    // The common case needs no arithmetic. A reversed source counts as empty; mirroring works
    // through the destination, whose ends may be in either order.
    if (sourceFrom >= 0 && sourceTo <= 1)
        return sourceFrom < sourceTo;
    const float first = std::max(sourceFrom, 0.0f);
    const float last = std::min(sourceTo, 1.0f);
    // Written this way round, the test also catches NaN. Past it, `sourceTo` is surely greater
    // than `sourceFrom`, so the division below is sound.
    if (!(first < last))
        return false;
    // A source from -0.5 to 1.5 over 0 to 200 gives a scale of 100, so the destination shrinks to
    // 50 to 150 and the source to 0 to 1.
    const float scale = (to - from) / (sourceTo - sourceFrom);
    from += (first - sourceFrom) * scale;
    to = from + (last - first) * scale;
    sourceFrom = first;
    sourceTo = last;
    return true;
}

Shading shadingOf(const DrawPictureParam& param, const FRECT& source, Style style)
{
    using enum Shading::Effect;
    const std::optional<plat::Blend> blend = StateManager::blendOf(param.blend);
    // Grey wins over hue, but `Lazy` ignores it. The shares are scaled to the clipped source: 0.4
    // of a source 0.5 high becomes 0.2.
    if (param.bUseBW && style == Style::Immediate)
        return {blend, Grey, source.Height() * param.fGreyPercent, source.Height() * param.fRedPercent};
    // `Lazy` drops the fraction first, so 127.9 counts as 127 / 255.
    if (param.bUseHue)
        return {blend, Hue, (style == Style::Lazy ? std::trunc(param.fGreyPercent) : param.fGreyPercent) / 255};
    return {blend};
}

} // namespace

// `param.pRect` must not be null; the renderer checks that before it calls.
void PictureBatch::add(const plat::Texture& texture, const DrawPictureParam& param, Style style)
{
    FRECT uv = param.pSrcrect ? *param.pSrcrect : kWholePicture;
    FRECT to = *param.pRect;
    if (!clipToPicture(uv.left, uv.right, to.left, to.right) || !clipToPicture(uv.top, uv.bottom, to.top, to.bottom))
        return;

    // One colour for each corner needs at least four; with one to three, the first serves all
    // corners, and with none the default colour does.
    const auto color = [&](int index) {
        return param.pColor && param.colorCount > 0 ? param.pColor[param.colorCount >= 4 ? index : 0] : QZCOLOR();
    };
    std::array corners = {FPOINT(to.left, to.top), FPOINT(to.left, to.bottom), FPOINT(to.right, to.bottom),
                          FPOINT(to.right, to.top)};
    plat::DrawBox box;
    // The box is built from the transformed corners, so it covers where the picture really lands.
    for (FPOINT& corner : corners) {
        if (param.pMatrix)
            corner = param.pMatrix->transform(corner);
        box.add(corner.x, corner.y);
    }
    const auto at = [&](int corner, int colour, float u, float v) {
        return plat::Vertex{corners[corner].x, corners[corner].y, 0, color(colour), u, v};
    };
    const auto quad = add({&texture, shadingOf(param, uv, style)}, box, 4, kQuad);
    if (style == Style::Lazy) {
        quad[0] = at(0, 0, uv.left, uv.top);
        quad[1] = at(1, 1, uv.left, uv.bottom);
        quad[2] = at(2, 2, uv.right, uv.bottom);
        quad[3] = at(3, 3, uv.right, uv.top);
    } else { // split along the other diagonal
        // The colours are also read in another order here: top left, top right, bottom left,
        // bottom right, where `Lazy` goes around the edge.
        quad[0] = at(3, 1, uv.right, uv.top);
        quad[1] = at(0, 0, uv.left, uv.top);
        quad[2] = at(1, 2, uv.left, uv.bottom);
        quad[3] = at(2, 3, uv.right, uv.bottom);
    }
}

GLenum PictureBatch::prepare(const Kind& kind)
{
    StateManager::prepare(kind.texture, kind.shading);
    return kind.texture ? GL_TRIANGLES : GL_LINES;
}

void PictureBatch::flush()
{
    if (m_runs.empty())
        return;
    m_runs.flush();
    // With no runs waiting, `add` takes a missing blend from `gl_state`, so it must find the
    // latest one there.
    plat::gl_state().blend(m_blend); // what came last wasn't drawn last
}

// Draws everything that waits, not just the matching runs. Null matches the runs of lines.
void PictureBatch::flushIfUsing(const plat::Texture* texture)
{
    if (m_runs.any([&](const Kind& kind) { return kind.texture == texture; }))
        flush();
}

} // namespace Lorivane
