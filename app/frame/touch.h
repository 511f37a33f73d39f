#pragma once

#include "engine/base/geometry.h"

namespace app {

/// What a finger does, at a point in logical coordinates.
struct Touch {
    /// Numbered as the engine's window messages.
    enum class Kind {
        press = 0,
        release = 1,
        move = 4,
        longPress = 5,
        click = 6,
        doubleClick = 7,
        slide = 8,
        drag = 9,
        cancel = 10
    };
    /// Of a long press, a slide or a drag; numbered as the gestures' states.
    enum class Phase { none, began, changed, ended };

    static Touch decode(unsigned param, unsigned code, int x, int y)
    {
        return {static_cast<Kind>(code), static_cast<Phase>(param), {x, y}};
    }

    Kind kind;
    Phase phase;
    Lorivane::CPOINT at;
};

} // namespace app
