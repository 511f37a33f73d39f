#include "engine/core/resolution_adapter.h"

#include "base/log.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <string>

using Lorivane::CPOINT;

namespace {

constexpr CPOINT kSmallestLogic(960, 640);
constexpr CPOINT kLargestLogic(1280, 800);

CPOINT logicSizeFor(CPOINT screen)
{
    if (screen.x <= 0 || screen.y <= 0)
        return kSmallestLogic;

    const float width = screen.x, height = screen.y;
    if (screen.x < kSmallestLogic.x || screen.y < kSmallestLogic.y)
        return screen *= std::max(kSmallestLogic.x / width, kSmallestLogic.y / height);

    if (screen.x > kLargestLogic.x || screen.y > kLargestLogic.y) {
        const float across = width / kLargestLogic.x, down = height / kLargestLogic.y;
        return across >= down ? CPOINT(kLargestLogic.x, static_cast<int>(height / across + 0.5f))
                              : CPOINT(static_cast<int>(width / down + 0.5f), kLargestLogic.y);
    }
    return screen;
}

} // namespace

bool CResolutionAdapter::init()
{
    GLint viewport[4] = {};
    glGetIntegerv(GL_VIEWPORT, viewport);
    fit(viewport[2], viewport[3]);
    logSizes();
    return true;
}

void CResolutionAdapter::fit(int screenWidth, int screenHeight)
{
    m_screen = {screenWidth, screenHeight};
    m_logic = logicSizeFor(m_screen);
    m_screenUIH = screenHeight;
    m_displayUIY = 0;
}

void CResolutionAdapter::logSizes() const
{
    constexpr size_t kNumberColumn = 15;
    const std::pair<std::string, int> sizes[] = {
        {"m_logicW", get_logic_w()},           {"m_logicH", get_logic_h()},
        {"m_screenW", get_screen_w()},         {"m_screenH", get_screen_h()},
        {"m_displayX", get_display_x()},       {"m_displayY", get_display_y()},
        {"m_displayW", get_display_w()},       {"m_displayH", get_display_h()},
        {"m_logicUIW", GetLogicWidth()},       {"m_logicUIH", GetLogicHeight()},
        {"m_screenUIW", GetScreenWidth()},     {"m_screenUIH", GetScreenHeight()},
        {"m_displayUIX", GetDisplayOffsetX()}, {"m_displayUIY", GetDisplayOffsetY()},
        {"m_displayUIW", GetDisplayWidth()},   {"m_displayUIH", GetDisplayHeight()},
    };
    for (const auto& [name, value] : sizes) {
        const std::string dashes(kNumberColumn - 1 - name.size(), '-');
        base::log(base::LogPriority::Debug, "main", name + ' ' + dashes + ' ' + std::to_string(value));
    }
}
