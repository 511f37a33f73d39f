#pragma once

#include "engine/world/logic_coord.h"
#include "game/scene/objects/scene_object.h"

#include <algorithm>

/// A touch must hit the outline of what is drawn.
inline constexpr Lorivane::QZMOUSE_TEST_MODE kTouchedWithinOutline{1};

// How battlers and illusions get from one point to another, in world pixels. Nothing is ever in their way.

inline float logicDistance(Lorivane::FPOINT from, Lorivane::FPOINT to)
{
    const Lorivane::FPOINT toLogic(1 / Lorivane::WorldLogicCoord::N, 1);
    return Lorivane::distance(from * toLogic, to * toLogic);
}

/// At the sprite's speed; it reports one `QZUSAT_MOVEINFLEXION`, also when it is there already.
inline void sendStraight(Lorivane::ISprite& sprite, Lorivane::FPOINT to)
{
    const float width = Lorivane::WorldLogicCoord::N;
    const Lorivane::FPOINT from = sprite.GetLocation();
    const Lorivane::FPOINT heading = from == to ? sprite.GetVectorDirection() : to - from;
    // The half keeps the way back into pixels from falling short of the point.
    sprite.MoveTo(astar::Path{{.x = from.x / width, .y = from.y},
                              {.x = (to.x + 0.5f) / width, .y = to.y, .dx = heading.x / width, .dy = heading.y}});
}

/// In that many milliseconds; `QZUSAT_TELEPORTEND` comes `blur` after the arrival.
inline void glide(const CSceneObject& object, Lorivane::CPOINT to, float time, float blur = 0)
{
    if (Lorivane::ISprite* sprite = object.GetSprite())
        sprite->TeleportWithBlur(to, static_cast<int>(std::min(time, 1e6f)), static_cast<int>(blur));
}

/// On from `to`, by that part of the way.
inline Lorivane::CPOINT beyond(Lorivane::CPOINT from, Lorivane::CPOINT to, int part)
{
    return to + Lorivane::CPOINT((to.x - from.x) / part, (to.y - from.y) / part);
}
