#include "gui/window/property_access.h"

#include "gui/system/errors.h"
#include "gui/window/parts.h"
#include "gui/window/window_extras.h"

namespace gui {
namespace {

struct MissingProperty : CEGUI::Property {
    MissingProperty(const char* name) : Property(name, "", "", false) {}

    String get(const CEGUI::PropertyReceiver*) const override { return {}; }
    void set(CEGUI::PropertyReceiver* receiver, const String&) override
    {
        // Nobody sees a window that lies nowhere: it stands in for one that is missing.
        if (const auto& window = *static_cast<const Window*>(receiver); window.getParent())
            logError("The window " + of(window).describe() + " has no property '" + getName() + "'.");
    }
    Property* clone() const override { return new MissingProperty(*this); }
};

// Shared by all windows that need them, so they hold no values.
MissingProperty standIns[] = {"Image",        "ImageColours",   "ImageSizeEnable", "NormalImage",
                              "HoverImage",   "PushedImage",    "TextColours",     "BorderEnable",
                              "BorderColour", "HorzFormatting", "FrameEnabled",    "BackgroundEnabled"};

void requireProperty(const Window& window, const String& name, const char* caller, const char* gap)
{
    if (!hasProperty(window, name))
        throw CEGUI::UnknownObjectException(caller + (" There is no Property named '" + name) +
                                            "' available in the set." + gap + "CEGUIWindow is " + window.getName());
}

} // namespace

void standInForMissingProperties(Window& window)
{
    of(window).hasStandIns = true;
    for (MissingProperty& property : standIns)
        if (!window.isPropertyPresent(property.getName()))
            window.addProperty(&property);
}

StandInsAside::StandInsAside(Window& window) : m_window(of(window).hasStandIns ? &window : nullptr)
{
    if (m_window)
        for (const MissingProperty& property : standIns)
            if (!hasProperty(window, property.getName()))
                window.removeProperty(property.getName());
}

StandInsAside::~StandInsAside()
{
    // Runs the same check again: if the new look has brought "Image", that one stays and at most
    // the other eleven return.
    if (m_window)
        standInForMissingProperties(*m_window);
}

bool hasProperty(const Window& window, const String& name)
{
    // Presence comes first, because getPropertyInstance throws for an unknown name.
    return window.isPropertyPresent(name) && !dynamic_cast<const MissingProperty*>(window.getPropertyInstance(name));
}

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
