#pragma once

#include "engine/base/geometry.h"
#include "engine/base/vertex.h"

#include <memory>

namespace Lorivane {

class Renderer;

/// An area to test points against.
class QZIShape {
public:
    enum Type { Circle, Polygon };

    virtual ~QZIShape() = default;

    virtual int GetType() const = 0;
    virtual bool IsVaild() const = 0;
    virtual bool IsPointIn(int x, int y) const = 0;
    virtual float DistanceTo(int x, int y) const = 0;
    /// The shape grown by `delta` on every side, or shrunk when that is negative.
    virtual std::unique_ptr<QZIShape> Extension(int delta) const = 0;
    /// Draws the shape as `view` shows it, with square handles that reach `handleSize` (0: none) to each side.
    virtual void Render(Renderer* renderer, const CRECT& view, QZCOLOR color, QZFILLMODE fill,
                        int handleSize) const = 0;
};

class QZCircle : public QZIShape {
public:
    QZCircle(CPOINT centre, int radius) : centre(centre), radius(radius) {}

    int GetType() const override { return Circle; }
    bool IsVaild() const override { return radius > 0; }
    bool IsPointIn(int x, int y) const override { return DistanceTo(x, y) < 0; }
    /// Negative inside.
    float DistanceTo(int x, int y) const override { return distance(centre, CPOINT(x, y)) - radius; }
    std::unique_ptr<QZIShape> Extension(int delta) const override;
    void Render(Renderer* renderer, const CRECT& view, QZCOLOR color, QZFILLMODE fill, int handleSize) const override;

    CPOINT centre;
    int radius;
};

class QZPolygon : public QZIShape {
public:
    QZPolygon() = default;
    explicit QZPolygon(std::vector<CPOINT> vertices) : vertices(std::move(vertices)) {}

    int GetType() const override { return Polygon; }
    bool IsVaild() const override { return vertices.size() >= 3; }
    /// By the even-odd rule.
    bool IsPointIn(int x, int y) const override;
    /// To the nearest edge, also from inside.
    float DistanceTo(int x, int y) const override;
    /// Null when the polygon isn't valid.
    std::unique_ptr<QZIShape> Extension(int delta) const override;
    void Render(Renderer* renderer, const CRECT& view, QZCOLOR color, QZFILLMODE fill, int handleSize) const override;

    std::vector<CPOINT> vertices;
};

} // namespace Lorivane
