#pragma once

#include "engine/base/geometry.h"

#include <optional>
#include <span>

namespace Lorivane {

struct CPslPathObject;
struct PSL;

/// A path file turned into points.
struct SampledPath {
    /// Curves get a point about every `spacing` pixels. Nothing for a path that would need absurdly many.
    static std::optional<SampledPath> of(const CPslPathObject& file, int spacing);
    static int spacingFor(const PSL& description);

    /// Changes the description's speeds, which count points, so that the way takes as long as it was meant to.
    /// Doing it again changes nothing.
    void fitSpeeds(PSL& description) const;
    /// The points scaled, turned and mirrored as the description asks.
    std::vector<POINT> placedBy(const PSL& description) const;

    std::vector<POINT> points;
    bool fromKeyPoints = false;
};

/// The points of a path emitter around its centre, with y pointing up.
class EmitterPath {
public:
    static constexpr int kWhole = -1;
    /// Where on the screen the particles of a path without points stand.
    static constexpr FPOINT kNowhere = {100, 100};

    EmitterPath() = default;
    explicit EmitterPath(std::span<const POINT> points);

    int fullCount() const { return static_cast<int>(m_points.size()); }
    /// How many points are in use: those up to the key point.
    int count() const { return m_keyPoint == kWhole ? fullCount() : m_keyPoint + 1; }
    int keyPoint() const { return m_keyPoint; }
    /// Below `fullCount()`, or `kWhole`.
    void setKeyPoint(int index) { m_keyPoint = index; }

    /// As an offset on the screen.
    FPOINT offsetAt(int index) const { return {m_points[index].x, -m_points[index].y}; }
    /// In degrees: 0 where the path goes down, 180 where it goes up. Points 0 and 1 always have one.
    float angleAt(int index) const { return m_angles[index]; }

private:
    void ComputePathAngle();

    std::vector<FPOINT> m_points;
    std::vector<float> m_angles = {0, 0};
    int m_keyPoint = kWhole;
};

} // namespace Lorivane
