/*
 * Makes up the role moves that the network benchmarks share, as objects or as one run of encoded
 * frames.
 */
#pragma once

#include "protocol/move.h"

#include <random>

namespace bench {

/// What a busy map sends most: fifty roles walking about.
inline std::vector<kestal::gsp::move::SRoleMove> moves(size_t count)
{
    // A fixed seed gives every caller the same moves, so that contenders are compared on equal
    // data.
    std::mt19937 random(1);
    std::vector<kestal::gsp::move::SRoleMove> all(count);
    for (auto& move : all) {
        move.roleid = 4096 * (100'000 + random() % 50) + 1;
        move.destpos.x = static_cast<int16_t>(random() % 4000);
        move.destpos.y = static_cast<int16_t>(random() % 3000);
    }
    return all;
}

inline base::Bytes framesOfMoves(size_t count)
{
    base::Bytes frames;
    for (const auto& move : moves(count))
        std::ranges::copy(move.encode(), std::back_inserter(frames));
    return frames;
}

} // namespace bench
