#pragma once

#include "net/protocol/protocol.h"

#include <span>

namespace kestal::gsp {

using ModuleStubs = std::span<const aio::Protocol::Stub>;

/// How to make each message of the game server, module by module.
std::span<const ModuleStubs> catalogue();

} // namespace kestal::gsp

/// The registry has no lock: call these only while the network thread isn't running.
namespace ProtocolDef {

/// From now on a received frame of the catalogue becomes its message. Not twice without UnregisterProtocols between.
void RegisterProtocols();
void UnregisterProtocols();

} // namespace ProtocolDef
