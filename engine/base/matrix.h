#pragma once

#include "engine/base/geometry.h"

namespace Lorivane {

/// A 2D transform, all zero unless given. Points are row vectors: row 3 holds the translation, and
/// `a * b` applies `a` first.
struct QZMATRIX3 {
    float _11 = 0, _12 = 0, _13 = 0;
    float _21 = 0, _22 = 0, _23 = 0;
    float _31 = 0, _32 = 0, _33 = 0;

    static constexpr QZMATRIX3 identity() { return scaling(1, 1); }
    static constexpr QZMATRIX3 scaling(float x, float y) { return {x, 0, 0, 0, y, 0, 0, 0, 1}; }
    static constexpr QZMATRIX3 translation(float x, float y) { return {1, 0, 0, 0, 1, 0, x, y, 1}; }
    static QZMATRIX3 rotation(float radians, FPOINT centre = {});

    bool operator==(const QZMATRIX3&) const = default;
    QZMATRIX3 operator*(const QZMATRIX3& other) const;
    QZMATRIX3& operator*=(const QZMATRIX3& other) { return *this = *this * other; }

    constexpr FPOINT transform(FPOINT p) const
    {
        const float w = p.x * _13 + p.y * _23 + _33;
        return {(p.x * _11 + p.y * _21 + _31) / w, (p.x * _12 + p.y * _22 + _32) / w};
    }

    /// Sets `out` to a move by (x, y) followed by this transform.
    QZMATRIX3* Translation(QZMATRIX3* out, float x, float y) const;

    /// Null, with `out` untouched, when there is no inverse.
    QZMATRIX3* inverse(QZMATRIX3* out) const;
};

// Each answers `out`.
QZMATRIX3* QZMatrixZero(QZMATRIX3* out);
QZMATRIX3* QZMatrixIdentity(QZMATRIX3* out);
QZMATRIX3* QZMatrixRotationPoint(QZMATRIX3* out, const FPOINT* centreOrNull, float radians);
FPOINT* QZVec3TransformCoord(FPOINT* out, const FPOINT* in, const QZMATRIX3* matrix);

} // namespace Lorivane
