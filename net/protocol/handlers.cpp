/*
 * Finds the handler of a received message by its type number, runs it, and in verbose mode logs
 * what came of the message. The handler's answer decides the wording: null for handled, `kPutOff`
 * for later, otherwise the class that was absent.
 */
#include "net/protocol/handlers.h"

#include "base/log.h"
#include "net/protocol/names.h"

void tellFate(const aio::Protocol& message, const char* fate)
{
    if (base::isVerbose())
        base::logVerbose("received %s: %s", aio::nameOf(message).c_str(), fate);
}

void tellFate(const aio::Protocol& message, const base::Missing& missing)
{
    tellFate(message, ("dropped, for " + std::string(missing.what())).c_str());
}

ProtocolHandlers& ProtocolHandlers::instance()
{
    static ProtocolHandlers handlers;
    return handlers;
}

void ProtocolHandlers::set(uint32_t type, const std::type_info& name, Handler handler)
{
    if (!m_handlers.emplace(type, std::make_shared<Handler>(std::move(handler))).second)
        throw std::logic_error("message " + aio::nameOf(type, name) + " gets a second handler");
}

bool ProtocolHandlers::handle(aio::Protocol& message) const
{
    const auto found = m_handlers.find(message.getType());
    if (found == m_handlers.end()) {
        tellFate(message, "known to nobody");
        return false;
    }
    // A handler may remove its own entry; this reference keeps the function alive until the call
    // returns.
    const std::shared_ptr<Handler> keptAlive = found->second;
    const Absent absent = (*keptAlive)(message);
    if (!absent)
        tellFate(message, "handled");
    else if (absent == kPutOff)
        tellFate(message, "put off");
    else if (base::isVerbose())
        tellFate(message, base::Missing(*absent));
    return true;
}
