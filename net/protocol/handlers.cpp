#include "net/protocol/handlers.h"

ProtocolHandlers& ProtocolHandlers::instance()
{
    static ProtocolHandlers handlers;
    return handlers;
}

void ProtocolHandlers::set(uint32_t type, const std::type_info& name, Handler handler)
{
    if (!m_handlers.emplace(type, std::make_shared<Handler>(std::move(handler))).second)
        throw std::logic_error("message " + std::to_string(type) + " (" + name.name() + ") gets a second handler");
}

bool ProtocolHandlers::handle(aio::Protocol& message) const
{
    const auto found = m_handlers.find(message.getType());
    if (found == m_handlers.end())
        return false;
    const std::shared_ptr<Handler> keptAlive = found->second;
    (*keptAlive)(message);
    return true;
}
