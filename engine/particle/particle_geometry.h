#pragma once

#include "engine/base/geometry.h"

#include <bit>
#include <cmath>
#include <span>

namespace Lorivane {

struct LINE {
    CPOINT start;
    CPOINT end;

    bool operator==(const LINE&) const = default;
};

enum PATHMIRRORTYPE : int32_t { PATHMIRRORTYPE_NONE, PATHMIRRORTYPE_LR, PATHMIRRORTYPE_TB, PATHMIRRORTYPE_LRTB };

inline constexpr float kFloatTolerance = 0.00001f;

inline bool IsEqualFloat(float a, float b)
{
    return std::abs(a - b) < kFloatTolerance;
}

constexpr uint32_t FtoDW(float value)
{
    return std::bit_cast<uint32_t>(value);
}

inline float VectorLength(FPOINT v)
{
    return std::sqrt(v.x * v.x + v.y * v.y);
}

/// From 0 to pi; 0 when a vector has no length.
float Computer2VectorAngle(FPOINT a, FPOINT b);

float ComputerDistance(POINT a, POINT b);
float PointToLineMinDis(CPOINT point, const LINE& line);

/// Near the line and strictly between its ends on both axes: never for a level or an upright line.
bool PtInLine(CPOINT point, const LINE& line);

POINT Computer3BezierCurvePoint(float t, POINT p0, POINT p1, POINT p2, POINT p3);

/// Scales, turns and then mirrors (a PATHMIRRORTYPE) the points. Answers how many they are.
int TransformPoint(std::span<POINT> points, float scale, float degrees, int mirror);

} // namespace Lorivane
