/*
 * Walks the catalogue's stubs to add them to the protocol registry, remove them from it, or name a
 * message by its number.
 */
#include "protocol/catalogue.h"

#include "net/protocol/names.h"

#include <algorithm>

std::string kestal::gsp::nameOf(uint32_t type)
{
    for (const ModuleStubs stubs : catalogue()) {
        // The name is taken from an instance, so a throwaway message is created; an unknown number
        // falls through to the plain number below.
        if (const auto stub = std::ranges::find(stubs, type, &aio::Protocol::Stub::type); stub != stubs.end())
            return aio::nameOf(*stub->create());
    }
    return aio::numberOf(type);
}

namespace ProtocolDef {

void RegisterProtocols()
{
    for (const kestal::gsp::ModuleStubs stubs : kestal::gsp::catalogue()) {
        for (const aio::Protocol::Stub& stub : stubs)
            aio::Protocol::AddStub(stub);
    }
}

void UnregisterProtocols()
{
    for (const kestal::gsp::ModuleStubs stubs : kestal::gsp::catalogue()) {
        for (const aio::Protocol::Stub& stub : stubs)
            aio::Protocol::DelStub(stub);
    }
}

} // namespace ProtocolDef
