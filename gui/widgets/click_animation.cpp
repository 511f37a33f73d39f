/*
 * Turns elapsed time into a button's scale by walking a table of stages: press starts the walk,
 * release jumps to the spring back, and advance steps on when a stage's time is up.
 */
#include "gui/widgets/click_animation.h"

#include <cmath>
#include <cstddef>
#include <iterator>
#include <limits>
#include <utility>

namespace gui {
namespace {

struct Course {
    float from, to, duration;
};

// Dividing by infinity gives 0, so such a stage keeps its `from` scale and advance doesn't end it.
constexpr float kUntilTold = std::numeric_limits<float>::infinity();
/// By stage.
constexpr Course kCourses[] = {
    {1, 1, kUntilTold}, {1, 0.9f, 0.16f}, {0.9f, 0.9f, kUntilTold}, {0.9f, 1.2f, 0.12f}, {1.2f, 1, 0.1f},
};

} // namespace

float ClickAnimation::scale() const
{
    const Course& course = kCourses[static_cast<size_t>(m_stage)];
    return std::lerp(course.from, course.to, m_time / course.duration);
}

void ClickAnimation::press()
{
    if (!isRunning())
        m_stage = Stage::Pressing;
}

void ClickAnimation::release(bool clicks)
{
    if (!isRunning())
        return;
    m_stage = Stage::Releasing;
    m_time = 0;
    m_clickPending |= clicks;
}

bool ClickAnimation::advance(float elapsed)
{
    const auto stage = static_cast<size_t>(m_stage);
    m_time += elapsed;
    if (m_time <= kCourses[stage].duration)
        return false;
    m_stage = static_cast<Stage>((stage + 1) % std::size(kCourses));
    m_time = 0;
    // The flag is taken only at rest, so a click waits out both closing stages.
    return !isRunning() && std::exchange(m_clickPending, false);
}

} // namespace gui
