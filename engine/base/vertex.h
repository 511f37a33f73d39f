/*
 * Lays out vertices as plain records of position and colour, two of them with texture coordinates;
 * where there is an rhw, it starts at 1.
 */
#pragma once

#include "engine/base/color.h"

namespace Lorivane {

enum QZFILLMODE : int32_t { QZFILL_SOLID = 0, QZFILL_WIREFRAME = 1 };

struct TCVERTEX {
    float x = 0, y = 0, z = 0, rhw = 1;
    QZCOLOR color;
};

struct TCT1VERTEX {
    float x = 0, y = 0, z = 0, rhw = 1;
    QZCOLOR color;
    float u = 0, v = 0;
    float u1 = 0, v1 = 0; ///< Carried, but not drawn with.
};

struct UTCT1VERTEX {
    float x = 0, y = 0, z = 0;
    QZCOLOR color;
    float u = 0, v = 0;
};

} // namespace Lorivane
