#pragma once

// Received messages on their way from the network thread to the GL thread. What a handler throws is logged. They end
// with their connection: the next server's player is another.

#include "base/life.h"
#include "engine/base/milliseconds.h"
#include "engine/base/runnable.h"
#include "net/protocol/protocol.h"

#include <optional>

namespace ZVOR {

/// When the message that is being handled came, by GetMilliSeconds, which after a pause is long ago; nothing while
/// none is. GL thread only.
std::optional<int> arrivalOfMessage();

/// Offers the message to its script handler, then processes it unless the script has consumed it.
class CMessageTask final : public Lorivane::IRunnable {
public:
    CMessageTask(base::LifeToken connection, std::unique_ptr<aio::Protocol> protocol, aio::Manager* manager,
                 aio::SessionId sid)
        : m_connection(std::move(connection)), m_protocol(std::move(protocol)), m_manager(manager), m_sid(sid)
    {
    }
    void Run() override;

private:
    const base::LifeToken m_connection;
    const int m_arrivedAt = Lorivane::GetMilliSeconds();
    std::unique_ptr<aio::Protocol> m_protocol;
    aio::Manager* m_manager;
    aio::SessionId m_sid;
};

/// Hands a message without a class to the scripts' catch-all handler.
class CLuaMessageTask final : public Lorivane::IRunnable {
public:
    CLuaMessageTask(base::LifeToken connection, aio::LuaProtocol protocol)
        : m_connection(std::move(connection)), m_protocol(std::move(protocol))
    {
    }
    void Run() override;

private:
    const base::LifeToken m_connection;
    const int m_arrivedAt = Lorivane::GetMilliSeconds();
    aio::LuaProtocol m_protocol;
};

} // namespace ZVOR
