#include "engine/core/resolution_adapter.h"

#include "base/log.h"
#include "platform/app.h"

#include <algorithm>
#include <cmath>
#include <string>

using Lorivane::CPOINT;
using Lorivane::CRECT;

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
    fit(plat::app().frame_width(), plat::app().frame_height());
    logSizes();
    return true;
}

void CResolutionAdapter::fit(int screenWidth, int screenHeight)
{
    m_screen = {screenWidth, screenHeight};
    m_logic = logicSizeFor(m_screen);
    showIn({0, 0, screenWidth, screenHeight});
}

void CResolutionAdapter::resize(int screenWidth, int screenHeight)
{
    if (m_screen == CPOINT(screenWidth, screenHeight))
        return;
    m_screen = {screenWidth, screenHeight};
    const float scale = std::min(float(screenWidth) / m_logic.x, float(screenHeight) / m_logic.y);
    const int width = std::lround(m_logic.x * scale), height = std::lround(m_logic.y * scale);
    showIn(CRECT(0, 0, width, height) + CPOINT((screenWidth - width) / 2, (screenHeight - height) / 2));
    logSizes();
}

void CResolutionAdapter::showIn(const CRECT& display)
{
    m_display = display;
    m_screenUIH = m_screen.y;
    m_displayUIY = display.top;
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
