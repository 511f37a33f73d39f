#pragma once

#include "net/protocol/protocol.h"

namespace aio {

/// An event of the client's own that travels with the received messages, to keep its place in their order.
/// It is never registered and never sent.
template <class T>
class LocalProtocol : public Protocol {
public:
    static constexpr uint32_t PROTOCOL_TYPE = 0;

    OctetsStream& marshal(OctetsStream&) const override { throw std::runtime_error("FakeProtocol"); }
    const OctetsStream& unmarshal(const OctetsStream&) override { throw std::runtime_error("FakeProtocol"); }
    std::unique_ptr<Protocol> Clone() const override { return std::make_unique<T>(static_cast<const T&>(*this)); }

protected:
    LocalProtocol() : Protocol(PROTOCOL_TYPE) {}
};

} // namespace aio
