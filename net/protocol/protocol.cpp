/*
 * Keeps the registry from type numbers to factory functions, and turns messages into frames.
 * `encode` lets the message marshal itself, asks `SizePolicy` about the result and passes it to
 * `frameOf`. In the other direction `Create` makes a message for a type number, and `Process`
 * hands a received one to the handler table.
 */
#include "net/protocol/protocol.h"

#include "net/protocol/handlers.h"
#include "net/protocol/names.h"

#include <cstdio>
#include <cstdlib>
#include <unordered_map>

namespace aio {
namespace {

constexpr size_t kLongestHeader = 10;

// Built on first use, so stubs can be added during static initialization whatever the order of the
// source files.
std::unordered_map<uint32_t, Protocol::Stub>& stubMap()
{
    static std::unordered_map<uint32_t, Protocol::Stub> stubs;
    return stubs;
}

std::string describe(uint32_t type, size_t size, std::string_view description)
{
    const std::unique_ptr<Protocol> message = Protocol::Create(type);
    char text[1024];
    // The precision bounds the description, which needn't end in a null character; text beyond
    // 1023 characters is cut off.
    std::snprintf(text, sizeof text, "ProtocolException type=%s size=%d desc='%.*s'",
                  (message ? nameOf(*message) : numberOf(type)).c_str(), static_cast<int>(size),
                  static_cast<int>(description.size()), description.data());
    return text;
}

} // namespace

void Protocol::Process(Manager*, SessionId)
{
    ProtocolHandlers::instance().handle(*this);
}

GNET::Octets Protocol::encode() const
{
    OctetsStream payload;
    marshal(payload);
    return SizePolicy(payload.size()) ? frameOf(m_type, payload) : GNET::Octets();
}

void Protocol::AddStub(const Stub& stub)
{
    // `emplace` leaves an existing entry in place, so the first registration is still intact when
    // the clash is reported.
    if (!stubMap().emplace(stub.type, stub).second) {
        std::fprintf(stderr, "message %s is registered twice\n", nameOf(*stub.create()).c_str());
        std::abort();
    }
}

void Protocol::DelStub(uint32_t type)
{
    stubMap().erase(type);
}

std::unique_ptr<Protocol> Protocol::Create(uint32_t type)
{
    const auto& stubs = stubMap();
    const auto found = stubs.find(type);
    return found == stubs.end() ? nullptr : found->second.create();
}

ProtocolException::ProtocolException(uint32_t type, size_t size, std::string_view description)
    : runtime_error(describe(type, size, description))
{
}

GNET::Octets frameOf(uint32_t type, const GNET::Octets& payload)
{
    GNET::OctetsStream frame{GNET::Octets(kLongestHeader + payload.size())};
    frame.compact_uint32(type) << payload;
    return frame;
}

} // namespace aio
