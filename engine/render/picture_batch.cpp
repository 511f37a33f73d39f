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
    if (sourceFrom >= 0 && sourceTo <= 1)
        return sourceFrom < sourceTo;
    const float first = std::max(sourceFrom, 0.0f);
    const float last = std::min(sourceTo, 1.0f);
    if (!(first < last))
        return false;
    const float scale = (to - from) / (sourceTo - sourceFrom);
    from += (first - sourceFrom) * scale;
    to = from + (last - first) * scale;
    sourceFrom = first;
    sourceTo = last;
    return true;
}

PictureShading shadingOf(const DrawPictureParam& param, const FRECT& source, Style style)
{
    using enum PictureShading::Effect;
    if (param.bUseBW && style == Style::Immediate)
        return {param.blend, Grey, source.Height() * param.fGreyPercent, source.Height() * param.fRedPercent};
    if (param.bUseHue)
        return {param.blend, Hue, (style == Style::Lazy ? std::trunc(param.fGreyPercent) : param.fGreyPercent) / 255};
    return {param.blend};
}

} // namespace

PictureBatch::PictureBatch(QuadDrawer& drawer) : m_drawer(drawer), m_vertices(4 * QuadDrawer::kMostQuads) {}

void PictureBatch::add(const plat::Texture& texture, const DrawPictureParam& param, Style style)
{
    FRECT uv = param.pSrcrect ? *param.pSrcrect : kWholePicture;
    FRECT to = *param.pRect;
    if (!clipToPicture(uv.left, uv.right, to.left, to.right) || !clipToPicture(uv.top, uv.bottom, to.top, to.bottom))
        return;

    const PictureShading shading = shadingOf(param, uv, style);
    if (&texture != m_texture || shading != m_shading || m_quads == QuadDrawer::kMostQuads) {
        flush();
        m_texture = &texture;
        m_shading = shading;
    }

    const auto color = [&](int index) {
        return param.pColor && param.colorCount > 0 ? param.pColor[param.colorCount >= 4 ? index : 0] : QZCOLOR();
    };
    const std::span<UTCT1VERTEX, 4> quad(&m_vertices[4 * m_quads++], 4);
    if (style == Style::Lazy) {
        quad[0] = {to.left, to.top, 0, color(0), uv.left, uv.top};
        quad[1] = {to.left, to.bottom, 0, color(1), uv.left, uv.bottom};
        quad[2] = {to.right, to.bottom, 0, color(2), uv.right, uv.bottom};
        quad[3] = {to.right, to.top, 0, color(3), uv.right, uv.top};
    } else { // split along the other diagonal
        quad[0] = {to.right, to.top, 0, color(1), uv.right, uv.top};
        quad[1] = {to.left, to.top, 0, color(0), uv.left, uv.top};
        quad[2] = {to.left, to.bottom, 0, color(2), uv.left, uv.bottom};
        quad[3] = {to.right, to.bottom, 0, color(3), uv.right, uv.bottom};
    }
    if (param.pMatrix) {
        for (UTCT1VERTEX& corner : quad) {
            const FPOINT moved = param.pMatrix->transform({corner.x, corner.y});
            corner.x = moved.x;
            corner.y = moved.y;
        }
    }
}

void PictureBatch::flush()
{
    if (m_quads == 0)
        return;
    StateManager::preparePicture(*m_texture, m_shading);
    m_drawer.draw<UTCT1VERTEX>({m_vertices.data(), 4 * std::exchange(m_quads, 0)});
}

void PictureBatch::flushIfUsing(const plat::Texture* texture)
{
    if (texture == m_texture)
        flush();
}

} // namespace Lorivane
