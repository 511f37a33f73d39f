/*
 * Builds the readable names of messages for logs and errors from their C++ class and type number.
 */
#include "net/protocol/names.h"

#include "base/type_name.h"
#include "net/protocol/protocol.h"

#include <cstdio>

std::string aio::nameOf(const Protocol& message)
{
    return nameOf(message.getType(), typeid(message));
}

std::string aio::nameOf(uint32_t type, const std::type_info& message)
{
    const std::string name = base::nameOf(message);
    // Without a colon `rfind` gives `npos`, and adding 1 wraps to 0, which keeps the whole name.
    return name.substr(name.rfind(':') + 1) + ' ' + numberOf(type);
}

std::string aio::numberOf(uint32_t type)
{
    char number[16];
    std::snprintf(number, sizeof number, "0x%X", type);
    return number;
}
