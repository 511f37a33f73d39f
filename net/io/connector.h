#pragma once

#include <cstdint>
#include <netinet/in.h>
#include <string>

namespace GNET {

/// An IPv4 address with its port. One that is all zero stands for "none".
using SockAddr = sockaddr_in;

/// A request for a connection; it comes back with the outcome.
struct Connector {
    std::string host;
    std::string port;
    std::string addressText; ///< dotted, for when `host` can't be resolved
    int errorCode = 0;
    std::string errorText;
    int64_t loginId = 0;
};

/// Where to connect to. May block for long.
SockAddr resolve(const Connector& connector);

std::string dottedText(const SockAddr& address);

} // namespace GNET
