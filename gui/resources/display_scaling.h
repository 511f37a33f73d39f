#pragma once

#include "gui/library.h"

namespace gui {

/// Whether pictures or glyphs grow with the display, and for which display they were made.
struct DisplayScaling {
    CEGUI::AutoScaledMode mode = CEGUI::ASM_Disabled;
    Sizef nativeResolution{640, 480};

    /// This, except for what an element says.
    DisplayScaling changedBy(const CEGUI::XMLAttributes& attributes) const
    {
        using Mode = CEGUI::PropertyHelper<CEGUI::AutoScaledMode>;
        return {attributes.exists("autoScaled") ? Mode::fromString(attributes.getValue("autoScaled")) : mode,
                {attributes.getValueAsFloat("nativeHorzRes", nativeResolution.d_width),
                 attributes.getValueAsFloat("nativeVertRes", nativeResolution.d_height)}};
    }
};

} // namespace gui
