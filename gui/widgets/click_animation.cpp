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

constexpr float UNTIL_TOLD = std::numeric_limits<float>::infinity();
/// By stage.
constexpr Course COURSES[] = {
    {1, 1, UNTIL_TOLD}, {1, 0.9f, 0.16f}, {0.9f, 0.9f, UNTIL_TOLD}, {0.9f, 1.2f, 0.12f}, {1.2f, 1, 0.1f},
};

} // namespace

float ClickAnimation::scale() const
{
    const Course& course = COURSES[static_cast<size_t>(m_stage)];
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
    if (m_time <= COURSES[stage].duration)
        return false;
    m_stage = static_cast<Stage>((stage + 1) % std::size(COURSES));
    m_time = 0;
    return !isRunning() && std::exchange(m_clickPending, false);
}

} // namespace gui
