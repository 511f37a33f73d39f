/*
 * Finds a free cell on the square ring at one exact radius around a point; cells nearer in are not
 * tried. Ring turns a side and a place along it into a point and asks SceneMap whether the ground
 * there blocks. GetNearByPos takes the sides in random order, while GetNearByPosPreferY favours
 * the places below and beside. Both fall back to the middle, so a caller can't tell from the
 * result that the ring was full.
 */
#include "base/random.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/map/coordinates.h"
#include "game/scene/map/scene_map.h"

#include <optional>

namespace game {
namespace {

using Lorivane::CPOINT;

// The order matters to GetRandomDirection, and kRingSides is the count, used there as the modulus.
enum RingSide { kBelow, kAbove, kRight, kLeft, kRingSides };

/// The square of cells `radius` away from a point.
struct Ring {
    std::optional<CPOINT> ifFree(int side, int along) const
    {
        const CPOINT point = middle + SceneMap::GetRandomDirection(side, along, radius);
        return SceneMap::IsMoveBlock(point, upper ? eMoveMaskHigh : eMoveMaskNormal) ? std::nullopt
                                                                                     : std::optional(point);
    }

    /// From `start` by `step` to one end of `first` to `last`, then from beside it to the other.
    std::optional<CPOINT> search(RingSide side, int start, int step, int first, int last) const
    {
        // With start 2, step 1 and a range of 0 to 3 this tries 2, 3, then 1, 0, so no place is
        // tried twice.
        for (const auto& [from, by] : {std::pair(start, step), std::pair(start - step, -step)}) {
            for (int along = from; along >= first && along <= last; along += by) {
                if (const auto point = ifFree(side, along))
                    return point;
            }
        }
        return {};
    }

    CPOINT middle;
    int radius;
    bool upper;
};

} // namespace

// The side wraps around, so GetNearByPos may count on past kLeft. Below, 1 along at radius 3 gives
// (16, 48) in logic units.
CPOINT SceneMap::GetRandomDirection(int side, int along, int radius)
{
    switch (side % kRingSides) {
    case kBelow: return cornerOfCell(along, radius);
    case kAbove: return cornerOfCell(along, -radius);
    case kRight: return cornerOfCell(radius, along);
    default: return cornerOfCell(-radius, along);
    }
}

CPOINT SceneMap::GetNearByPos(CSceneObject* object, int radius)
{
    if (!object)
        return {};
    const Ring ring{object->GetLogicLocation(), radius, object->IsInHighLevel()};
    const int start = base::randomBelow(2 * radius + 1);
    for (int step = 0; step < 2 * radius; ++step) {
        // With radius 2 and start 3, along runs 1, -2, -1, 0. At radius 0 the loop is never
        // entered, so the modulo never divides by zero.
        const int along = (start + step) % (2 * radius) - radius, firstSide = base::randomBelow(kRingSides);
        for (int side = firstSide; side < firstSide + kRingSides; ++side) {
            if (const auto point = ring.ifFree(side, along))
                return *point;
        }
    }
    return ring.middle;
}

CPOINT SceneMap::GetNearByPosPreferY(CPOINT point, int radius, bool upper)
{
    const Ring ring{point, radius, upper};
    const bool fromLeft = GetMainCharacter()->GetLogicLocation().x < point.x;
    const int toHero = fromLeft ? -1 : 1;

    // With radius 3, the hero on the left and a draw of 1, this tries -1, -2, -3 and then 0 to 3.
    const auto below = ring.search(kBelow, toHero * base::randomBelow(radius), toHero, -radius, radius);
    const int start = base::randomBelow(radius);
    // Starting the range at 0 keeps these places level with the point or below it. The far side is
    // searched only if the hero's side is full.
    auto beside = ring.search(fromLeft ? kLeft : kRight, start, 1, 0, radius);
    if (!beside)
        beside = ring.search(fromLeft ? kRight : kLeft, start, 1, 0, radius);
    // The toss decides whether below or beside is preferred; the other steps in if that one is
    // full.
    return base::randomBelow(2) ? below.value_or(beside.value_or(point)) : beside.value_or(below.value_or(point));
}

} // namespace game
