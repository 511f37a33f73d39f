#pragma once

#include "base/singleton.h"

#include <unordered_map>

namespace aio {
class Protocol;
struct LuaProtocol;
} // namespace aio

namespace ZVOR {

/// The scripts' handlers for received messages. It owns the handler references it is given. GL thread only.
class CProtocolLuaFunManager : public CSingleton<CProtocolLuaFunManager> {
public:
    /// Replaces the handler of that message type.
    void RegisterProtocolScriptHandler(unsigned type, int handler);
    void UnRegisterProtocolScriptHandler(unsigned type);
    /// Sets the handler of all messages that have no class.
    void RegisterLuaProtocolHandler(int handler);

    /// Offers a message to its handler. 0: the handler consumed it (or failed); 1: its `Process` is still to run.
    int ProtocolScriptProcess(const aio::Protocol& protocol);
    int LuaProtocolProcess(const aio::LuaProtocol& protocol);

private:
    std::unordered_map<unsigned, int> m_handlers;
    int m_catchAll = 0;
};

} // namespace ZVOR
