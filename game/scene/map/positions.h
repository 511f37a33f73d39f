/*
 * Converts between the engine's points and the 16-bit positions of move messages; only coordinates
 * from -32768 to 32767 survive posOf unchanged.
 */
#pragma once

#include "engine/base/geometry.h"
#include "protocol/move_records.h"

namespace game {

inline Lorivane::CPOINT pointOf(const kestal::gsp::move::Pos& pos)
{
    return {pos.x, pos.y};
}

inline kestal::gsp::move::Pos posOf(Lorivane::CPOINT point)
{
    kestal::gsp::move::Pos pos;
    pos.x = static_cast<int16_t>(point.x);
    pos.y = static_cast<int16_t>(point.y);
    return pos;
}

} // namespace game
