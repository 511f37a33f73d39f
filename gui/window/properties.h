#pragma once

#include "gui/library.h"

#include <functional>

namespace gui {

/// A property of windows that two functions read and write. One object serves all windows that have it.
class WindowProperty : public CEGUI::Property {
public:
    using Getter = std::function<String(const Window&)>;
    using Setter = std::function<void(Window&, const String&)>;

    WindowProperty(const String& name, const String& defaultValue, Getter get, Setter set, bool writesXml = true);

    String get(const CEGUI::PropertyReceiver* receiver) const override;
    void set(CEGUI::PropertyReceiver* receiver, const String& value) override;
    WindowProperty* clone() const override { return new WindowProperty(*this); }

private:
    Getter m_get;
    Setter m_set;
};

/// Adds what every window has beside the library's properties, and the older names of those.
void addWindowProperties(Window& window);
/// Keeps the properties that a look sets on its automatic children out of written layouts.
void banWindowPropertiesFromXml(Window& window);

} // namespace gui
