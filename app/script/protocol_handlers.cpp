#include "app/script/protocol_handlers.h"

#include "app/script/calls.h"
#include "base/log.h"
#include "net/protocol/protocol.h"

#include <utility>

namespace ZVOR {

void CProtocolLuaFunManager::RegisterProtocolScriptHandler(unsigned type, int handler)
{
    UnRegisterProtocolScriptHandler(type);
    if (handler != 0)
        m_handlers[type] = handler;
}

void CProtocolLuaFunManager::UnRegisterProtocolScriptHandler(unsigned type)
{
    if (const auto entry = m_handlers.extract(type))
        ReleaseScriptHandler(entry.mapped());
}

void CProtocolLuaFunManager::RegisterLuaProtocolHandler(int handler)
{
    ReleaseScriptHandler(std::exchange(m_catchAll, handler));
}

int CProtocolLuaFunManager::ProtocolScriptProcess(const aio::Protocol& protocol)
{
    const auto entry = m_handlers.find(protocol.getType());
    ScriptEngine* engine = GetScriptEngine();
    if (entry == m_handlers.end() || !engine)
        return 1;
    return engine->executeProtocolHandler(entry->second, protocol);
}

int CProtocolLuaFunManager::LuaProtocolProcess(const aio::LuaProtocol& protocol)
{
    ScriptEngine* engine = GetScriptEngine();
    const bool known = engine && engine->executeLuaProtocolHandler(m_catchAll, protocol) != 0;
    base::logVerbose("received message %u: %s", protocol.type,
                     known ? "taken by a script" : "known to nobody, for the scripts' handler didn't answer true");
    return 1;
}

} // namespace ZVOR
