#pragma once

#include "engine/base/geometry.h"

namespace Lorivane {

/// One critically damped value.
class Smooth {
public:
    /// A move in the opposite direction turns the velocity round; `reset` zeroes it.
    void SetTarget(float from, float to, bool reset);
    /// Advances by `time` and answers the new value.
    float GetPostion(float time) { return m_current = SmoothCD(m_velocity, time); }
    float SmoothCD(float& velocity, float time) const;

private:
    static constexpr float kSmoothTime = 50;

    float m_current = 0;
    float m_target = 0;
    float m_velocity = 0;
};

/// Whether a value that set out by `delta` has come within 1 of its target, or past it.
template <class T>
constexpr bool ArrivalTarget(T position, T delta, T target)
{
    return delta >= 0 ? position >= target - 1 : position <= target + 1;
}

struct CTargetChooser {
    /// The point between a sprite and its waypoint that a view now around `centre` should aim at.
    static FPOINT ChooseTarget(FPOINT sprite, FPOINT waypoint, FPOINT centre);
};

/// A view that moves softly over a world, and is centred on a world smaller than itself.
class CCameraSmoother {
public:
    FPOINT position() const { return {m_x.position, m_y.position}; }
    FPOINT centre() const { return {m_x.centre(), m_y.centre()}; }
    /// Whether that point is in view once the move is over.
    bool willShow(FPOINT point) const { return m_x.willShow(point.x) && m_y.willShow(point.y); }

    void setWorldSize(FPOINT size);
    /// The view's size at scale 1.
    void setBaseViewSize(FPOINT size);
    /// Keeps the centre. A scale not above 0 is ignored.
    void SetViewScale(float scale);

    /// Jumps to the point.
    void SetFocus(FPOINT focus);
    /// Starts a move to the point.
    void FocusTo(FPOINT focus);
    /// Starts a move that leads from a sprite towards its waypoint.
    void FocusTo(FPOINT sprite, FPOINT waypoint);
    /// True when the position changed.
    bool Update(float seconds);

private:
    struct Axis {
        float view;
        float world = 1000;
        float position = 0;
        float target = 0;
        float delta = 0;
        float elapsed = 0;
        Smooth smooth;

        float centre() const { return position + view * 0.5f; }
        bool willShow(float place) const { return target <= place && place <= target + view; }
        float clamped(float start) const;
        float focusNearEdges(float sprite, float wanted) const;
        void resize(float length);
        void jumpTo(float focus);
        void headFor(float focus);
        /// True once it has arrived.
        bool advance(float seconds);
    };

    FPOINT m_baseViewSize{800, 600};
    Axis m_x{m_baseViewSize.x};
    Axis m_y{m_baseViewSize.y};
    FPOINT m_focus;
    float m_scale = 1;
    bool m_arrived = true;
};

} // namespace Lorivane
