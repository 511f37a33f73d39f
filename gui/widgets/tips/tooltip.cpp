#include "gui/widgets/tips/tooltip.h"

#include "gui/system/system.h"
#include "gui/window/internals.h"

namespace gui {

Tooltip::Tooltip(const String& type, const String& name) : Extended(type, name)
{
    d_inPositionSelf = true; // keeps the library's own placing from running
}

void Tooltip::positionSelf()
{
    const Vector2f pointer = system().pointerPosition();
    const auto before = [](float end, float size) { return end >= size ? end - size : end; };
    setPosition(pixels({before(pointer.d_x, getPixelSize().d_width), before(pointer.d_y, getPixelSize().d_height)}));
}

void Tooltip::updateSelf(float elapsed)
{
    if (!isWindow(d_target)) // a window lets go only of its own tip
        d_target = nullptr;
    Extended::updateSelf(elapsed);
}

void Tooltip::destroy()
{
    // The windows that it was set for would go on showing it.
    for (auto windows = CEGUI::WindowManager::getSingleton().getIterator(); !windows.isAtEnd(); ++windows)
        if (auto& tooltip = *windows.getCurrentValue().*&internals::Opened::d_customTip; tooltip == this)
            tooltip = nullptr;
    Extended::destroy();
}

void Tooltip::onShown(WindowEventArgs& e)
{
    positionSelf();
    Extended::onShown(e);
}

void Tooltip::onTextChanged(WindowEventArgs& e)
{
    survive([&] { Extended::onTextChanged(e); }); // in a touch on the window that it tells about
    positionSelf();
}

} // namespace gui
