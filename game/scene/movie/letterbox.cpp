/*
 * Loads the layout with the bars and the break button, makes it the GUI's sheet, and puts the
 * former sheet back at the end. If the layout doesn't load, the sheet stays as it was and the
 * other methods do nothing.
 */
#include "game/scene/movie/letterbox.h"

#include "gui/system/names.h"
#include "gui/system/system.h"
#include "gui/window/window_extras.h"

namespace movie {

Letterbox::Letterbox(std::function<void()> onBreak) : m_sheet(gui::system().loadWindowLayout("SceneAniBack.layout"))
{
    if (!isShown())
        return;
    gui::of(*m_sheet.get()).setAllowModalState(true);
    m_top = gui::findWindow("SceneAniBack/TopPanel");
    m_bottom = gui::findWindow("SceneAniBack/BottomPanel");
    m_button = gui::findWindow("SceneAniBack/TopPanel/btn");
    if (gui::Window* button = m_button.get()) {
        button->subscribeEvent(CEGUI::PushButton::EventClicked, [onBreak](const gui::EventArgs&) {
            onBreak();
            return true;
        });
    }
    showButton(false);
    m_sheetBefore = gui::system().setGUISheet(m_sheet.get());
}

Letterbox::~Letterbox()
{
    // The old sheet returns before the layout is destroyed, so the GUI never has a destroyed
    // window as its sheet.
    if (m_sheetBefore.get())
        gui::system().setGUISheet(m_sheetBefore.get());
    ui::destroyWindow(m_sheet.get());
}

// With 0.3 the top bar ends at 0.2 of the height and the bottom one begins at 0.8. With 0 they
// meet in the middle, with 0.5 they are gone.
void Letterbox::setOpening(float half)
{
    if (gui::Window* top = m_top.get()) {
        CEGUI::URect area = top->getArea();
        area.d_max.d_y = {0.5f - half, 0};
        top->setArea(area);
    }
    if (gui::Window* bottom = m_bottom.get()) {
        CEGUI::URect area = bottom->getArea();
        area.d_min.d_y = {0.5f + half, 0};
        bottom->setArea(area);
    }
}

void Letterbox::showButton(bool shown)
{
    if (gui::Window* button = m_button.get())
        button->setVisible(shown);
}

} // namespace movie
