#pragma once

#include "gui/library.h"

namespace gui {

/// A bar behind a row: the names of its two ends and its stretched middle.
struct Brush {
    const char *imageset, *left, *middle, *right;

    /// Draws nothing unless all three pictures exist.
    void draw(CEGUI::GeometryBuffer& buffer, const Rectf& area, float alpha, const Rectf& clip) const;
};

inline constexpr char kBrushImageset[] = "component5";
inline constexpr Brush kSelectionBrush{kBrushImageset, "SelectionBrushLeft", "SelectionBrushMiddle",
                                       "SelectionBrushRight"};
inline constexpr Brush kNormalBrush{kBrushImageset, "NormalBrushLeft", "NormalBrushMinddle", "NormalBrushRight"};

} // namespace gui
