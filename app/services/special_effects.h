#pragma once

#include <cstdint>
#include <vector>

namespace app {

/// An effect of the world that is shown between two dates. Times are in milliseconds.
struct SpecialEffect {
    int id;
    int64_t start;
    int64_t end;
    int64_t duration;
};

/// Appends the timed effects of the special-effect table.
void InitSpecialEffectList(std::vector<SpecialEffect>& effects);

} // namespace app
