#pragma once

#include "engine/base/geometry.h"
#include "engine/core/adapter.h"

/// Fills the whole screen with a logical screen of the same shape: a small screen is enlarged until it covers
/// 960 x 640, a large one reduced until it fits 1280 x 800. Once laid out, the logical screen keeps its size: if the
/// screen changes, it is shown whole in the middle.
class CResolutionAdapter : public Lorivane::iadapter {
public:
    bool init() override;
    /// What `init` does once it has the screen's size.
    void fit(int screenWidth, int screenHeight);
    /// For a screen that has changed.
    void resize(int screenWidth, int screenHeight);

    int get_screen_w() const override { return m_screen.x; }
    int get_screen_h() const override { return m_screen.y; }
    int get_logic_w() const override { return m_logic.x; }
    int get_logic_h() const override { return m_logic.y; }
    int get_display_x() const override { return m_display.left; }
    int get_display_y() const override { return m_display.top; }
    int get_display_w() const override { return m_display.Width(); }
    int get_display_h() const override { return m_display.Height(); }

    // The GUI's view. It starts out as the engine's, and can be shifted on its own.
    int GetLogicWidth() const { return m_logic.x; }
    int GetLogicHeight() const { return m_logic.y; }
    int GetScreenWidth() const { return m_screen.x; }
    int GetScreenHeight() const { return m_screenUIH; }
    int GetDisplayOffsetX() const { return m_display.left; }
    int GetDisplayOffsetY() const { return m_displayUIY; }
    int GetDisplayWidth() const { return m_display.Width(); }
    int GetDisplayHeight() const { return m_display.Height(); }
    void SetScreenHeight(int height) { m_screenUIH = height; }
    void SetDisplayOffsetY(int y) { m_displayUIY = y; }

private:
    void showIn(const Lorivane::CRECT& display);
    void logSizes() const;

    Lorivane::CPOINT m_screen;
    Lorivane::CPOINT m_logic;
    Lorivane::CRECT m_display;
    int m_screenUIH = 0;
    int m_displayUIY = 0;
};
