/*
 * Handles on the GL thread what the network thread has received. Scripts see a message first, and
 * its own Process follows unless they consumed it. While either runs, handledArrivedAt holds the
 * time of arrival; CNetConnection reads it to tell an answer to a message from a request made
 * outside any handler.
 */
#include "app/session/message_tasks.h"

#include "app/frame/hooks.h"
#include "app/log/logger.h"
#include "app/script/protocol_handlers.h"
#include "app/session/awaited.h"
#include "base/survive.h"
#include "net/login/login_protocols.h"
#include "net/protocol/handlers.h"
#include "net/protocol/names.h"

namespace ZVOR {
namespace {

std::optional<int> handledArrivedAt;

// Clears the time even when an exception leaves the scope. It doesn't bring back an earlier value,
// so handlings must not nest.
struct Handling {
    explicit Handling(int arrivedAt) { handledArrivedAt = arrivedAt; }
    ~Handling() { handledArrivedAt.reset(); }
};

/// No message from the server may end the game, or keep the messages behind it waiting.
void process(aio::Protocol& message, aio::Manager* manager, aio::SessionId sid)
{
    const auto fail = [&](const std::string& why) {
        app::logError("the handler of message " + aio::nameOf(message) + " failed: " + why);
        tellFate(message, "its handler failed");
    };
    try {
        message.Process(manager, sid);
    } catch (const base::Missing& missing) { // it came after the world was left
        tellFate(message, missing);
    } catch (const std::exception& error) {
        fail(base::reasonOf(error));
    } catch (...) {
        fail("unknown exception");
    }
}

} // namespace

std::optional<int> arrivalOfMessage()
{
    return handledArrivedAt;
}

void CMessageTask::Run()
{
    // This also drops echoes of an ended connection: what Awaited knows of the line is shared by
    // all connections.
    if (!m_connection.alive())
        return;
    const Handling handling(m_arrivedAt);
    // Taken before the scripts run, so that they can't withhold an echo by consuming it.
    if (m_protocol->getType() == gnet::KeepAlive::PROTOCOL_TYPE)
        app::Awaited::takeEcho(static_cast<const gnet::KeepAlive&>(*m_protocol).value);
    base::survive([this] { app::hooks().messageArrives(m_protocol->getType()); });
    CProtocolLuaFunManager* scripts = CProtocolLuaFunManager::m_pInstance;
    // Zero from the scripts means that they have consumed the message.
    if (!scripts || scripts->ProtocolScriptProcess(*m_protocol) != 0)
        process(*m_protocol, m_manager, m_sid);
}

void CLuaMessageTask::Run()
{
    const Handling handling(m_arrivedAt);
    CProtocolLuaFunManager* scripts = CProtocolLuaFunManager::m_pInstance;
    if (m_connection.alive() && scripts)
        scripts->LuaProtocolProcess(m_protocol);
}

} // namespace ZVOR
