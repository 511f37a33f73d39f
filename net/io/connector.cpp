/*
 * Finds the IPv4 address for a connector, first by host name, which may wait for a name server,
 * then from the dotted text, which AI_NUMERICHOST keeps from any name look-up. If both fail, the
 * result is the all-zero address.
 */
#include "net/io/connector.h"

#include <arpa/inet.h>
#include <cstring>
#include <netdb.h>
#include <optional>

namespace GNET {
namespace {

std::optional<SockAddr> lookUp(const std::string& host, const std::string& port, int flags)
{
    const addrinfo hints{.ai_flags = flags, .ai_family = AF_INET, .ai_socktype = SOCK_STREAM};
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), port.c_str(), &hints, &found) != 0)
        return std::nullopt;
    SockAddr address;
    // Takes the first result only, and copies it before the list that holds it is freed.
    std::memcpy(&address, found->ai_addr, sizeof address);
    freeaddrinfo(found);
    return address;
}

} // namespace

SockAddr resolve(const Connector& connector)
{
    if (const auto address = lookUp(connector.host, connector.port, 0))
        return *address;
    return lookUp(connector.addressText, connector.port, AI_NUMERICHOST).value_or(SockAddr{});
}

std::string dottedText(const SockAddr& address)
{
    char text[INET_ADDRSTRLEN];
    return inet_ntop(AF_INET, &address.sin_addr, text, sizeof text);
}

} // namespace GNET
