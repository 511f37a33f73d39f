#pragma once

#include "gui/library.h"

namespace gui {

/// A scaling of the screen: a point goes to point × scale + offset.
struct Zoom {
    Vector2f scale{1, 1};
    Vector2f offset{0, 0};

    static Zoom about(const Vector2f& origin, const Vector2f& scale) { return {scale, origin - origin * scale}; }

    Vector2f operator()(const Vector2f& point) const { return point * scale + offset; }
    Rectf operator()(const Rectf& area) const { return {(*this)(area.d_min), (*this)(area.d_max)}; }
    /// First `inner`, then this.
    Zoom operator*(const Zoom& inner) const { return {scale * inner.scale, (*this)(inner.offset)}; }
};

} // namespace gui
