/*
 * Draws random numbers from a range and fills the lookup tables behind the header's curves and
 * rotations.
 */
#include "engine/particle/particle_math.h"

#include "base/random.h"

#include <algorithm>

namespace Lorivane {

int RandomNumber(int a, int b)
{
    if (a == b)
        return a;
    const auto [low, high] = std::minmax(a, b);
    // Widened to 64 bits because the span may not fit in an int; 5 and 2 span 4 values, from 2 to
    // 5.
    return static_cast<int>(low + base::random31() % (int64_t{high} - low + 1));
}

float RandomNumber(float a, float b)
{
    const auto [low, high] = std::minmax(a, b);
    return high - low < kFloatTolerance ? low : low + base::randomUnit() * (high - low);
}

PowerTable makePowerTable()
{
    // Column 41 is capped at 1 like column 40, since an `x` of 1 makes GetPowfLerpValue read it
    // too.
    PowerTable table;
    for (size_t row = 0; row < table.size(); ++row)
        for (size_t column = 0; column < table[row].size(); ++column)
            table[row][column] = std::pow(std::min(column / 40.0f, 1.0f), row / 10.0f);
    return table;
}

Turn::Table Turn::makeTable()
{
    Table table;
    for (size_t degrees = 0; degrees < table.size(); ++degrees)
        table[degrees] = {QZCOS(degrees), QZSIN(degrees)};
    return table;
}

} // namespace Lorivane
