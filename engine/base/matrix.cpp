#include "engine/base/matrix.h"

#include <cmath>

namespace Lorivane {

QZMATRIX3 QZMATRIX3::rotation(float radians, FPOINT centre)
{
    const float s = std::sin(radians), c = std::cos(radians);
    const float x = -centre.x * c + s * centre.y + centre.x;
    const float y = -centre.x * s - centre.y * c + centre.y;
    return {c, s, 0, -s, c, 0, x, y, 1};
}

QZMATRIX3 QZMATRIX3::operator*(const QZMATRIX3& o) const
{
    // clang-format off
    return {_11 * o._11 + _12 * o._21 + _13 * o._31, _11 * o._12 + _12 * o._22 + _13 * o._32, _11 * o._13 + _12 * o._23 + _13 * o._33,
            _21 * o._11 + _22 * o._21 + _23 * o._31, _21 * o._12 + _22 * o._22 + _23 * o._32, _21 * o._13 + _22 * o._23 + _23 * o._33,
            _31 * o._11 + _32 * o._21 + _33 * o._31, _31 * o._12 + _32 * o._22 + _33 * o._32, _31 * o._13 + _32 * o._23 + _33 * o._33};
    // clang-format on
}

QZMATRIX3* QZMATRIX3::Translation(QZMATRIX3* out, float x, float y) const
{
    *out = translation(x, y) * *this;
    return out;
}

QZMATRIX3* QZMATRIX3::inverse(QZMATRIX3* out) const
{
    constexpr float kSmallestDeterminant = 1.0e-5f;

    const float c11 = _22 * _33 - _23 * _32;
    const float c12 = _23 * _31 - _21 * _33;
    const float c13 = _21 * _32 - _22 * _31;
    const float d = c11 * _11 + c12 * _12 + c13 * _13;
    if (std::abs(d) < kSmallestDeterminant)
        return nullptr;

    *out = {c11 / d, (_13 * _32 - _12 * _33) / d, (_12 * _23 - _13 * _22) / d,
            c12 / d, (_11 * _33 - _13 * _31) / d, (_13 * _21 - _11 * _23) / d,
            c13 / d, (_12 * _31 - _11 * _32) / d, (_11 * _22 - _12 * _21) / d};
    return out;
}

QZMATRIX3* QZMatrixZero(QZMATRIX3* out)
{
    *out = {};
    return out;
}

QZMATRIX3* QZMatrixIdentity(QZMATRIX3* out)
{
    *out = QZMATRIX3::identity();
    return out;
}

QZMATRIX3* QZMatrixRotationPoint(QZMATRIX3* out, const FPOINT* centreOrNull, float radians)
{
    *out = QZMATRIX3::rotation(radians, centreOrNull ? *centreOrNull : FPOINT());
    return out;
}

FPOINT* QZVec3TransformCoord(FPOINT* out, const FPOINT* in, const QZMATRIX3* matrix)
{
    *out = matrix->transform(*in);
    return out;
}

} // namespace Lorivane
