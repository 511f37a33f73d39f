#pragma once

#include "net/marshal/marshal.h"
#include "tests/support/files.h"

namespace test {

inline std::string payloadHex(const GNET::Marshal& value)
{
    GNET::OctetsStream out;
    value.marshal(out);
    return toHex(out.view());
}

/// Whether `payload` is accepted and used up, as the network demands of a frame.
inline bool decodes(GNET::Marshal& value, base::ByteView payload)
{
    const GNET::OctetsStream in{GNET::Octets(payload)};
    try {
        return value.unmarshal(in).eos();
    } catch (const GNET::Marshal::Exception&) {
        return false;
    }
}

} // namespace test
