#pragma once

#include "gui/library.h"

namespace gui {

/// A bar behind a row: the names of its two ends and its stretched middle in the imageset "component5".
struct Brush {
    const char *left, *middle, *right;

    /// Draws nothing unless all three pictures exist.
    void draw(CEGUI::GeometryBuffer& buffer, const Rectf& area, float alpha, const Rectf& clip) const;
};

inline constexpr char kBrushImageset[] = "component5";
inline constexpr Brush kSelectionBrush{"SelectionBrushLeft", "SelectionBrushMiddle", "SelectionBrushRight"};
inline constexpr Brush kNormalBrush{"NormalBrushLeft", "NormalBrushMinddle", "NormalBrushRight"};

} // namespace gui
