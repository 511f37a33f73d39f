#include "protocol/catalogue.h"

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
