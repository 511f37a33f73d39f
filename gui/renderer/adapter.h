#pragma once

#include "engine/core/resolution_adapter.h"

namespace gui {

/// Tells how the GUI's logical coordinates map to the screen's pixels.
using IAdapter = CResolutionAdapter;

/// Screen pixels for each logical unit.
inline float displayScale(const IAdapter& adapter)
{
    return adapter.GetLogicHeight() > 0 ? static_cast<float>(adapter.GetDisplayHeight()) / adapter.GetLogicHeight() : 1;
}

/// A box of pixels as GL takes it: y counts from the bottom.
struct PixelBox {
    int x = 0, y = 0, width = 0, height = 0;

    bool isEmpty() const { return width <= 0 || height <= 0; }
    bool operator==(const PixelBox&) const = default;
};

} // namespace gui
