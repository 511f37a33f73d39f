/*
 * Puts a window above the GUI sheet and moves it by pixels. Without a sheet no window is made, and
 * moveTo then does nothing.
 */
#include "game/role/flights/flight.h"

#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "ui/tips/tips.h"

FlyingWindow::FlyingWindow(const char* type, const gui::String& name, const gui::Vector2f& at)
{
    gui::Window* sheet = gui::system().getGUISheet();
    if (!sheet)
        return;
    gui::Window& window = ui::createWindow({type}, name);
    m_window = &window;
    // Clicks reach whatever the window passes over.
    window.setMousePassThroughEnabled(true);
    sheet->addChild(&window);
    window.setAlwaysOnTop(true);
    moveTo(at);
}

void FlyingWindow::moveTo(const gui::Vector2f& place) const
{
    // A window that is already there isn't set again, as while a flight rests.
    if (gui::Window* window = get(); window && window->getPosition() != gui::pixels(place))
        window->setPosition(gui::pixels(place));
}

gui::Window* windowNamedByTip(int tip)
{
    return gui::findWindow(gui::fromWide(TipText(tip)));
}
