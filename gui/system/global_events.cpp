#include "gui/system/global_events.h"

#include "gui/window/subscribers.h"

namespace gui {
namespace {

class ThriftyGlobalEventSet : public BasicEventSource<CEGUI::GlobalEventSet> {
public:
    void fireEvent(const String& name, EventArgs& args, const String& eventNamespace) override
    {
        // The name is only read before the first subscriber is called, so events may nest.
        if (!d_events.empty())
            tellSubscribers(*this, m_fullName.assign(eventNamespace).append(1, '/').append(name), args);
    }

private:
    String m_fullName;
};

} // namespace

void replaceGlobalEventSet()
{
    delete CEGUI::GlobalEventSet::getSingletonPtr();
    new ThriftyGlobalEventSet;
}

} // namespace gui
