#include "gui/window/property_access.h"

#include "gui/window/parts.h"

namespace gui {
namespace {

void requireProperty(const Window& window, const String& name, const char* caller, const char* gap)
{
    if (!window.isPropertyPresent(name))
        throw CEGUI::UnknownObjectException(caller + (" There is no Property named '" + name) +
                                            "' available in the set." + gap + "CEGUIWindow is " + window.getName());
}

} // namespace

void setProperty(Window& window, const String& name, const String& value)
{
    requireProperty(window, name, "Window::setProperty", "     ");
    if ((name == "Name" || name == "AutoWindow") && isPart(window))
        throw CEGUI::InvalidRequestException("'" + window.getName() + "' is a part of its parent, and keeps its name.");
    window.setProperty(name, value);
}

String getProperty(const Window& window, const String& name)
{
    requireProperty(window, name, "Window::getProperty", " ");
    return window.getProperty(name);
}

} // namespace gui
