/*
 * Puts a plain text window on the GUI sheet in place of the previous one, and leaves its removal
 * to the window's own lifetime.
 */
#include "ui/framework/notice.h"

#include "gui/system/system.h"
#include "gui/window/window_extras.h"
#include "ui/framework/windows.h"

namespace ui {
namespace {

constexpr char kName[] = "root_wnd/notice";
constexpr float kWidth = 720, kHeight = 96;

} // namespace

void showNotice(std::wstring_view text)
{
    gui::Window* sheet = gui::system().getGUISheet();
    if (text.empty() || !sheet)
        return;
    // The old notice goes first, because the new window takes the same name.
    destroyWindow(gui::findWindow(kName));

    gui::Window& notice = createWindow({"TaharezLook/Notice", "TaharezLook/StaticText"}, kName);
    sheet->addChild(&notice);
    // Centred: the left edge lies 360 pixels left of the sheet's middle, and the width is 720.
    notice.setArea({0.5f, -kWidth / 2}, {0, 0}, {0, kWidth}, {0, kHeight});
    if (notice.isPropertyPresent("HorzFormatting"))
        notice.setProperty("HorzFormatting", "WordWrapCentreAligned");
    notice.setMousePassThroughEnabled(true);
    gui::of(notice).setTopMost(true);
    gui::of(notice).d_destroyAfterLifeTime = true;
    setPlainText(notice, text);
}

} // namespace ui
