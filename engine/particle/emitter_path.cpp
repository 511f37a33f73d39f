/*
 * Turns a path file into a list of points and gives each point a direction. SampledPath takes a
 * full path as it stands and samples the curves between key points. fitSpeeds then adapts a
 * description's speeds to the number of points that came out, and placedBy yields the points from
 * which an EmitterPath can be built, which works out its angles in its constructor.
 */
#include "engine/particle/emitter_path.h"

#include "engine/particle/format/object_files.h"
#include "engine/particle/format/psl.h"
#include "engine/particle/particle_math.h"

namespace Lorivane {
namespace {

constexpr size_t kMostSampledPoints = 100'000;

/// False when the curve is too long.
bool appendCurve(std::vector<POINT>& points, const PATHPOINT& from, const PATHPOINT& to, int spacing)
{
    // The straight distance stands in for the curve's length, so points on a bent curve lie
    // further apart. Key points at the same place add nothing, which keeps zero out of the divisor
    // of `step`.
    const float length = ComputerDistance(from.position, to.position);
    if (length == 0)
        return true;
    const int count = toInt(length / spacing);
    if (points.size() + count > kMostSampledPoints)
        return false;
    const float step = spacing / length;
    for (int i = 0; i < count; ++i)
        points.push_back(Computer3BezierCurvePoint(i * step, from.position, from.outgoing, to.incoming, to.position));
    // A length of 33 with a spacing of 8 gives four points, the last at 0.73 of the way, so the
    // end is added. The next curve then starts by repeating it.
    if (count * step < 1)
        points.push_back(to.position);
    return true;
}

bool fixesPointCount(const PSL& description)
{
    return description.nNumPointFullPath != -1;
}

} // namespace

std::optional<SampledPath> SampledPath::of(const CPslPathObject& file, int spacing)
{
    if (file.isFullPath)
        return SampledPath{file.points};

    SampledPath path = {.fromKeyPoints = true};
    const std::vector<PATHPOINT>& keys = file.keyPoints;
    // A single key point has no curve to sample and would otherwise leave the path empty.
    if (file.isStraight || keys.size() == 1) {
        for (const PATHPOINT& key : keys)
            path.points.push_back(key.position);
        return path;
    }
    for (size_t i = 1; i < keys.size(); ++i)
        if (!appendCurve(path.points, keys[i - 1], keys[i], spacing))
            return std::nullopt;
    return path;
}

int SampledPath::spacingFor(const PSL& description)
{
    return fixesPointCount(description) ? 3 : 8;
}

void SampledPath::fitSpeeds(PSL& description) const
{
    if (!fromKeyPoints || !fixesPointCount(description))
        return;
    // A speed of 100 chosen for 100 points becomes 300 when there are 300, so the trip still takes
    // one second.
    const float ratio = ratioOr(points.size(), description.nNumPointFullPath, 1);
    description.nEmitterSpeed = toInt(description.nEmitterSpeed * ratio);
    if (description.followsOutline()) {
        description.fSpeedMin *= ratio;
        description.fSpeedMax *= ratio;
    }
    description.nNumPointFullPath = static_cast<int>(points.size());
}

std::vector<POINT> SampledPath::placedBy(const PSL& description) const
{
    std::vector<POINT> placed = points;
    TransformPoint(placed, description.fPathZoom, description.fPathSpin, description.nPathMirrorType);
    return placed;
}

EmitterPath::EmitterPath(std::span<const POINT> points) : m_points(points.begin(), points.end())
{
    ComputePathAngle();
}

void EmitterPath::ComputePathAngle()
{
    m_angles = {0};
    float radians = 0;
    for (size_t i = 1; i + 1 < m_points.size(); ++i) {
        const FPOINT step = m_points[i + 1] - m_points[i];
        // A repeated point has no direction, so it keeps the angle before it. A step straight to
        // the right is 90 degrees from downwards and becomes 270; one to the left stays 90.
        if (VectorLength(step) >= kFloatTolerance) {
            const float fromBelow = Computer2VectorAngle(step, {0, -1});
            radians = step.x > 0 ? 2 * kPi - fromBelow : fromBelow;
        }
        m_angles.push_back(radians * kDegreesPerRadian);
    }
    m_angles.push_back(radians * kDegreesPerRadian);
    // Point 0 takes the angle of point 1. With fewer than two points there are still two entries.
    m_angles[0] = m_angles[1];
}

} // namespace Lorivane
