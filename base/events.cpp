/*
 * Passes calls on to the current script host and drops those for handlers of an earlier one.
 * Copies of a ScriptHandler share one Reference, which keeps the value of hostChanges from its
 * creation and releases the id when the last copy goes.
 */
#include "base/events.h"

namespace base {
namespace {

ScriptHandlers* currentHost = nullptr;
unsigned hostChanges = 0;

} // namespace

void setScriptHandlers(ScriptHandlers* handlers)
{
    currentHost = handlers;
    // The change to null counts too, so old handlers stay void even if the same host object is set
    // again.
    ++hostChanges;
}

struct ScriptHandler::Reference {
    explicit Reference(int handler) : id(handler) {}

    ~Reference()
    {
        if (ScriptHandlers* scripts = host())
            scripts->releaseHandler(id);
    }

    // The same number means another function to a later script host.
    ScriptHandlers* host() const { return givenAt == hostChanges ? currentHost : nullptr; }

    int id;
    unsigned givenAt = hostChanges;
};

ScriptHandler::ScriptHandler(int id) : m_reference(std::make_shared<Reference>(id)) {}

void ScriptHandler::operator()() const
{
    if (ScriptHandlers* scripts = m_reference->host())
        scripts->callHandler(m_reference->id);
}

void ScriptHandler::operator()(long long value) const
{
    if (ScriptHandlers* scripts = m_reference->host())
        scripts->callHandler(m_reference->id, static_cast<int>(value));
}

bool ScriptHandler::operator==(int id) const
{
    return m_reference->id == id && m_reference->host();
}

} // namespace base
