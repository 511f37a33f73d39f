#include "app/session/message_tasks.h"

#include "app/log/logger.h"
#include "app/script/protocol_handlers.h"
#include "net/protocol/handlers.h"

namespace ZVOR {
namespace {

/// No message from the server may end the game, or keep the messages behind it waiting.
void surviveFailureOf(uint32_t type, auto handle)
{
    const auto log = [type](const char* what) {
        app::logErrorOnce("the handler of message " + std::to_string(type) + " failed: " + what);
    };
    try {
        handle(CProtocolLuaFunManager::GetInstance());
    } catch (const GNET::Marshal::Exception&) {
        log("Marshal::Exception");
    } catch (const std::exception& error) {
        log(error.what());
    } catch (...) {
        log("unknown exception");
    }
}

} // namespace

void CMessageTask::Run()
{
    if (!m_connection.alive())
        return;
    surviveFailureOf(m_protocol->getType(), [this](auto scripts) {
        try {
            if (scripts && scripts->ProtocolScriptProcess(*m_protocol) == 0)
                return tellFate(*m_protocol, "taken by a script");
            m_protocol->Process(m_manager, m_sid);
        } catch (const base::Missing& missing) { // it came after the world was left
            tellFate(*m_protocol, missing);
        }
    });
}

void CLuaMessageTask::Run()
{
    if (!m_connection.alive())
        return;
    surviveFailureOf(m_protocol.type, [this](auto scripts) {
        if (scripts)
            scripts->LuaProtocolProcess(m_protocol);
    });
}

} // namespace ZVOR
