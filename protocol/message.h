#pragma once

#include "net/protocol/protocol.h"

namespace kestal::gsp {

/// What every message `T` of schema/messages is. Make one, fill its fields by name and send it; to receive one, give
/// ProtocolHandlers a function for it.
///
/// `marshal` throws Marshal::Exception before it writes anything when a check fails; `unmarshal` throws it when the
/// data runs out or, after reading every field, when a check fails.
template <class T, uint32_t Type, size_t MaxSize = 65535, int Priority = 1>
class Message : public aio::Protocol {
public:
    static constexpr uint32_t PROTOCOL_TYPE = Type;

    /// Whether every check holds, those of the carried records too. A message that has checks hides this one.
    bool _validator_() const { return true; }

    int PriorPolicy() const override { return Priority; }
    bool SizePolicy(size_t size) const override { return size <= MaxSize; }
    std::unique_ptr<Protocol> Clone() const override
    {
        // Not make_unique: a unique_ptr of its own for each of a thousand classes is slow to compile.
        return std::unique_ptr<Protocol>(new T(static_cast<const T&>(*this)));
    }

protected:
    Message() : Protocol(Type) {}
};

} // namespace kestal::gsp
