/*
 * Hands received messages to script functions. A message with a class is looked up by its type,
 * while those without one share a single handler. The engine is asked for anew with each message,
 * and what became of the message is noted for diagnosis.
 */
#include "app/script/protocol_handlers.h"

#include "app/script/calls.h"
#include "base/log.h"
#include "net/protocol/handlers.h"
#include "net/protocol/names.h"

#include <utility>

namespace ZVOR {
namespace {

constexpr char kTaken[] = "taken by a script";
constexpr char kFailed[] = "the scripts' handler failed";
constexpr char kUnknown[] = "known to nobody, for the scripts' handler didn't answer true";

} // namespace

void CProtocolLuaFunManager::RegisterProtocolScriptHandler(unsigned type, int handler)
{
    // Releases the old reference first; with handler 0 the type is then left without one.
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
    // At first this releases 0, which the engine ignores because no function is held there.
    ReleaseScriptHandler(std::exchange(m_catchAll, handler));
}

int CProtocolLuaFunManager::ProtocolScriptProcess(const aio::Protocol& protocol)
{
    const auto entry = m_handlers.find(protocol.getType());
    ScriptEngine* engine = GetScriptEngine();
    // With nobody to ask, 1 lets the message's own `Process` run.
    if (entry == m_handlers.end() || !engine)
        return 1;
    // A handler that fails gives false like one that consumed the message; only hasFailed tells
    // the two apart.
    const bool goesOn = engine->executeProtocolHandler(entry->second, protocol);
    if (!goesOn)
        tellFate(protocol, engine->hasFailed() ? kFailed : kTaken);
    return goesOn;
}

int CProtocolLuaFunManager::LuaProtocolProcess(const aio::LuaProtocol& protocol)
{
    ScriptEngine* engine = m_catchAll != 0 ? GetScriptEngine() : nullptr;
    const bool known = engine && engine->executeLuaProtocolHandler(m_catchAll, protocol) != 0;
    // hasFailed counts only when the answer was 0, which may be a failure or a plain refusal.
    const char* fate = known ? kTaken : engine && engine->hasFailed() ? kFailed : kUnknown;
    if (base::isVerbose())
        base::logVerbose("received message %s: %s", aio::numberOf(protocol.type).c_str(), fate);
    return 1;
}

} // namespace ZVOR
