#pragma once

#include "net/marshal/marshal.h"

#include <memory>

namespace aio {

class Manager;
using SessionId = uint32_t;

/// A message between client and server: a record with a type number.
/// Each class names its number `static constexpr uint32_t PROTOCOL_TYPE`.
class Protocol : public GNET::Marshal {
public:
    uint32_t getType() const { return m_type; }

    virtual int PriorPolicy() const { return 0; }
    virtual int WaitingProtocol() const { return -1; }
    /// Whether a payload of `size` bytes may be sent.
    virtual bool SizePolicy(size_t /*size*/) const { return true; }
    /// Acts on a received message. Unless overridden, calls what ProtocolHandlers holds for the type.
    virtual void Process(Manager* manager, SessionId sid);
    virtual std::unique_ptr<Protocol> Clone() const = 0;

    /// The whole frame; empty when SizePolicy refuses the payload. Lets through what `marshal` throws.
    GNET::Octets encode() const;

    /// How to make the message of one type number.
    struct Stub {
        uint32_t type;
        std::unique_ptr<Protocol> (*create)();
    };
    template <class T>
    static constexpr Stub TStub{T::PROTOCOL_TYPE, [] { return std::unique_ptr<Protocol>(new T); }};

    // The registry has no lock: change it only while no session is open.

    /// Aborts the program when the type is taken.
    static void AddStub(const Stub& stub);
    static void DelStub(uint32_t type);
    static void DelStub(const Stub& stub) { DelStub(stub.type); }
    /// Null for a type that isn't registered.
    static std::unique_ptr<Protocol> Create(uint32_t type);

protected:
    explicit Protocol(uint32_t type) : m_type(type) {}

private:
    uint32_t m_type;
};

/// A frame whose type has no class; the scripts decode it.
struct LuaProtocol {
    uint32_t type = 0;
    GNET::Octets data;
};

/// A received frame that can't be what it says it is.
class ProtocolException : public std::runtime_error {
public:
    ProtocolException(uint32_t type, size_t size, std::string_view description);
};

/// Type, size, payload: a message as it travels.
GNET::Octets frameOf(uint32_t type, const GNET::Octets& payload);

} // namespace aio
