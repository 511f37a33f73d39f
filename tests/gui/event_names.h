#pragma once

#include "gui/library.h"
#include "gui/text/strings.h"

#include <set>
#include <string>

namespace test {

/// In the place of the library's global event set it notes the names of all events, whoever fires them.
class EventNames : public CEGUI::GlobalEventSet {
public:
    /// The library owns it from then on.
    static EventNames& install()
    {
        delete getSingletonPtr();
        return *new EventNames;
    }

    void fireEvent(const gui::String& name, gui::EventArgs&, const gui::String&) override
    {
        names.insert(gui::toUtf8(name));
    }

    std::set<std::string> names;
};

} // namespace test
