#include "app/script/protocol_handlers.h"

#include "app/script/calls.h"
#include "base/log.h"
#include "base/type_name.h"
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
    if (base::isVerbose())
        base::logVerbose("received %s", base::typeName(typeid(protocol)).c_str());
    const auto entry = m_handlers.find(protocol.getType());
    ScriptEngine* engine = GetScriptEngine();
    if (entry == m_handlers.end() || !engine)
        return 1;
    return engine->executeProtocolHandler(entry->second, protocol);
}

int CProtocolLuaFunManager::LuaProtocolProcess(const aio::LuaProtocol& protocol)
{
    base::logVerbose("received message %u", protocol.type);
    if (ScriptEngine* engine = GetScriptEngine())
        engine->executeLuaProtocolHandler(m_catchAll, protocol);
    return 1;
}

} // namespace ZVOR
