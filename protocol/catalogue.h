#pragma once

#include "net/protocol/protocol.h"

#include <span>

namespace kestal::gsp {

using ModuleStubs = std::span<const aio::Protocol::Stub>;

/// How to make each message of the game server, module by module.
std::span<const ModuleStubs> catalogue();

/// "SWeather 0xC9001", or only the number of a message without a class. Any thread, whether or not all are registered.
std::string nameOf(uint32_t type);

} // namespace kestal::gsp

/// The registry has no lock: call these only while the network thread isn't running.
namespace ProtocolDef {

/// From now on a received frame of the catalogue becomes its message. Not twice without UnregisterProtocols between.
void RegisterProtocols();
void UnregisterProtocols();

} // namespace ProtocolDef
