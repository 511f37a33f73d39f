/*
 * Derives the logical screen from the size of the real one, and the rectangle in which it is
 * shown. `fit` sets both, while `resize` works out only the rectangle and so relies on an earlier
 * `fit`. Either way the result goes through `showIn`, which also brings the GUI's own height and
 * offset back in line.
 */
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
    // Without a size the ratios below would divide by zero.
    if (screen.x <= 0 || screen.y <= 0)
        return kSmallestLogic;

    const float width = screen.x, height = screen.y;
    // The larger ratio makes both sides reach the minimum: 480 x 320 doubles to 960 x 640.
    if (screen.x < kSmallestLogic.x || screen.y < kSmallestLogic.y)
        return screen *= std::max(kSmallestLogic.x / width, kSmallestLogic.y / height);

    if (screen.x > kLargestLogic.x || screen.y > kLargestLogic.y) {
        // The side that is further over the limit decides, which keeps the shape: 1920 x 1080 is
        // 1.5 times too wide but 1.35 times too high, so both are divided by 1.5 to give 1280 x
        // 720.
        const float across = width / kLargestLogic.x, down = height / kLargestLogic.y;
        return across >= down ? CPOINT(kLargestLogic.x, static_cast<int>(height / across + 0.5f))
                              : CPOINT(static_cast<int>(width / down + 0.5f), kLargestLogic.y);
    }
    return screen;
}

/// The game lies on its side, whatever way the phone is held at the start.
CPOINT lyingDown(CPOINT screen)
{
    const auto [shorter, longer] = std::minmax({screen.x, screen.y});
    return {longer, shorter};
}

/// Where `logic` shows on the screen: all over it if it was made for that shape, else whole in the middle.
CRECT placeOn(CPOINT screen, CPOINT logic)
{
    if (logicSizeFor(screen) == logic) // rounded, so a scale made from it would leave a black line
        return {0, 0, screen.x, screen.y};
    // A logical 1280 x 720 on a 1080 x 1920 screen gets the scale 0.84375, so 1080 x 608 with 656
    // rows free above and below.
    const float scale = std::min(float(screen.x) / logic.x, float(screen.y) / logic.y);
    const int width = std::lround(logic.x * scale), height = std::lround(logic.y * scale);
    return CRECT(0, 0, width, height) + CPOINT((screen.x - width) / 2, (screen.y - height) / 2);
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
    // Only the logical size is worked out lying down; `m_screen` keeps its sides as given.
    m_logic = logicSizeFor(lyingDown(m_screen));
    showIn(placeOn(m_screen, m_logic));
}

void CResolutionAdapter::resize(int screenWidth, int screenHeight)
{
    // Returning here also spares the values that the GUI has set for itself, which `showIn` would
    // overwrite.
    if (m_screen == CPOINT(screenWidth, screenHeight))
        return;
    m_screen = {screenWidth, screenHeight};
    showIn(placeOn(m_screen, m_logic));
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
        // A name may have 14 characters at most, or the unsigned subtraction wraps round.
        const std::string dashes(kNumberColumn - 1 - name.size(), '-');
        base::log(base::LogPriority::Debug, "main", name + ' ' + dashes + ' ' + std::to_string(value));
    }
}
