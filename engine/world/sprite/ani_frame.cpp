/*
 * Turns one frame of an animation into draw calls, piece by piece. The location is worked out
 * twice, on the map for the canvas and on the screen for the renderer, and each piece's rectangle
 * is scaled and moved to suit. A piece without a loaded picture is left out of both.
 */
#include "engine/world/sprite/ani_frame.h"

#include "engine/anim/ani.h"
#include "engine/base/bounded.h"
#include "engine/core/engine_base.h"
#include "engine/render/renderer.h"
#include "engine/world/sprite/entity.h"

namespace Lorivane {
namespace {

/// With a negative `scale.x` left lies right of right, which makes the renderer flip the picture.
FRECT placed(const FRECT& piece, FPOINT scale, FPOINT origin)
{
    return FRECT(piece.left * scale.x, piece.top * scale.y, piece.right * scale.x, piece.bottom * scale.y) + origin;
}

CRECT upright(const FRECT& rect)
{
    // A mirrored piece comes with its sides swapped: 10 to 30 at scale -1 and origin 100 gives
    // left 90 and right 70, entered as 70 to 90.
    const auto [left, right] = std::minmax(rect.left, rect.right);
    return {toInt(left), toInt(rect.top), toInt(right), toInt(rect.bottom)};
}

} // namespace

void drawAniFrame(EntitativeObj& entity, const XAni& ani, const AniFrame& look, Canvas* canvas)
{
    EngineBase& engine = *entity.GetEngineBase();
    const CRECT view = look.onScreen ? CRECT() : engine.GetViewport();
    const float zoom = look.onScreen ? 1 : engine.GetWorldScale();
    const FPOINT scale(ani.isMirrored(look.direction) ? -look.scale : look.scale, look.scale);
    // Divided by the zoom because the next line multiplies by it: a lift of 30 at zoom 2 is 15 on
    // the map and 30 on the screen again.
    const FPOINT onMap = FPOINT(look.location) - FPOINT(0, look.lift / zoom);
    const FPOINT onScreen = (onMap - CPOINT(view.left, view.top)) * zoom;

    for (int piece = 0; piece < ani.layerCount; ++piece) {
        const XAni::XPic* pic = ani.findPic(look.direction, look.frame, piece);
        if (!pic || pic->handle() == 0)
            continue;
        // Judged by index, so if the last piece isn't loaded, no earlier one takes its colour.
        const bool isLast = piece == ani.layerCount - 1;
        const FRECT rect = placed(pic->rect, scale, onScreen);
        engine.GetRenderer()->LazyDrawPicture({.handle = pic->handle(),
                                               .pRect = &rect,
                                               .pColor = isLast ? &look.lastPieceColor : &look.color,
                                               .colorCount = 1,
                                               .blend = look.blend,
                                               .pSrcrect = &pic->uv,
                                               .fGreyPercent = static_cast<float>(look.color.a()),
                                               .bUseHue = isLast && look.dyed});
        // The canvas works in map units, hence the division: at zoom 2 a picture covers half as
        // many of them.
        if (canvas)
            canvas->elements.push_back({&entity, upright(placed(pic->rect, {scale.x / zoom, scale.y / zoom}, onMap))});
    }
}

} // namespace Lorivane
