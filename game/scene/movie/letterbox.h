#pragma once

#include "ui/framework/windows.h"

#include <functional>

namespace movie {

/// The two black bars and the button that breaks a cut-scene off. While this lives they are the GUI's sheet, and the
/// game's windows wait behind it.
class Letterbox {
public:
    explicit Letterbox(std::function<void()> onBreak);
    Letterbox(const Letterbox&) = delete;
    ~Letterbox();

    /// False without its layout.
    bool isShown() const { return m_sheet.get() != nullptr; }
    /// How much stays free above and below the middle, as a share of the screen's height.
    void setOpening(float half);
    void showButton(bool shown);

private:
    ui::WindowRef m_sheet;
    ui::WindowRef m_sheetBefore;
    ui::WindowRef m_top;
    ui::WindowRef m_bottom;
    ui::WindowRef m_button;
};

} // namespace movie
