#pragma once

#include "engine/base/direction.h"
#include "engine/render/render_types.h"

namespace Lorivane {

class Canvas;
class EntitativeObj;
class XAni;

/// Which frame of an animation to draw, where and how.
struct AniFrame {
    QZDIRECTION direction = QZDIR_TOP;
    int frame = 0;

    CPOINT location;
    bool onScreen = false; ///< The location is on the screen, not on the map.
    float scale = 1;       ///< Screen pixels to one of the picture: the world's zoom moves it, but doesn't size it.
    float lift = 0;        ///< In screen pixels.

    int blend = BLEND_NORMAL;
    QZCOLOR color;
    /// In place of `color` for the last piece, which is the one that can be recoloured.
    QZCOLOR lastPieceColor = color;
    /// That piece is dyed, not tinted: see `DrawPictureParam::bUseHue`. Its opacity is that of `color`.
    bool dyed = false;
};

/// Batches the pieces whose pictures are loaded, mirrored where the direction calls for it, and enters them in the
/// canvas, which may be null, as the entity's.
void drawAniFrame(EntitativeObj& entity, const XAni& ani, const AniFrame& look, Canvas* canvas);

} // namespace Lorivane
