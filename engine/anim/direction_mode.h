#pragma once

#include <cstdint>

namespace Lorivane {

/// Which directions an animation stores, and how the others are made from them.
enum DirectionMode : int32_t {
    DirModeOne = 1,      ///< The same picture for all.
    DirModeEight,        ///< All eight.
    DirModeDiagonals,    ///< The four diagonals only.
    DirModeFront,        ///< The three that face downwards only.
    DirModeFiveMirrored, ///< Top to bottom; the left side mirrors the right.
    DirModeTurned,       ///< Right; the others turn it.
    DirModeTwo,          ///< Bottom right and top left only.
    DirModeOneMirrored,  ///< Bottom right, and bottom left as its mirror.
};

/// Bit d stands for direction d.
struct DirectionMasks {
    uint8_t stored = 0; ///< Files hold them in rising order.
    uint8_t shown = 0;
};

/// Nothing for an unknown mode.
constexpr DirectionMasks directionMasks(DirectionMode mode)
{
    switch (mode) {
    case DirModeOne: return {0x01, 0xFF};
    case DirModeEight: return {0xFF, 0xFF};
    case DirModeDiagonals: return {0xAA, 0xAA};
    case DirModeFront: return {0x38, 0x38};
    case DirModeFiveMirrored: return {0x1F, 0xFF};
    case DirModeTurned: return {0x04, 0xFF};
    case DirModeTwo: return {0x88, 0x88};
    case DirModeOneMirrored: return {0x08, 0x28};
    }
    return {};
}

} // namespace Lorivane
