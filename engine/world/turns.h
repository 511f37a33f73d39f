#pragma once

#include "base/survive.h"

#include <cstddef>

namespace Lorivane {

/// Gives each object of a list of pointers its turn, whatever another one throws. The list may change meanwhile.
void giveTurns(const auto& objects, auto turn)
{
    for (size_t index = 0; index < objects.size(); ++index) {
        auto& object = *objects[index];
        base::survive([&] { turn(object); }, typeid(object));
    }
}

} // namespace Lorivane
