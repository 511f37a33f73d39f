// From a session's plain input to messages.

#include "net/io/manager.h"

#include <optional>

namespace aio {
namespace {

/// Decoded, a message can take thirty times its size. None that has a class may be sent above half of this.
constexpr size_t kLargestDecodedPayload = 2 << 20;

// Filled in the order of the stream: the type first, then the size of the payload that follows.
struct FrameHeader {
    uint32_t type;
    uint32_t size;
};

/// Nothing when the stream ends inside the frame.
std::optional<FrameHeader> readHeaderOfWholeFrame(const GNET::OctetsStream& stream)
{
    FrameHeader header;
    try {
        // Running out of bytes here is no error: the rest of the header may still arrive, so the
        // caller keeps what it has.
        stream.uncompact_uint32(header.type).uncompact_uint32(header.size);
    } catch (const GNET::Marshal::Exception&) {
        return std::nullopt;
    }
    // Checked before the payload is waited for. Otherwise a frame that announces more than
    // 16777216 bytes would let the input grow until all of them had come.
    if (header.size > Manager::kLargestPayload)
        throw ProtocolException(header.type, header.size, "data.size too large");
    return header.size <= stream.remaining() ? std::optional(header) : std::nullopt;
}

} // namespace

void Manager::Process(SessionId sid, GNET::Octets& input)
{
    size_t consumed = 0;
    // `consumed` advances only after a whole frame has been dispatched, because `break` skips the
    // step. With 50 bytes that hold two frames of 20 and the start of a third, it ends at 40 and
    // the last 10 bytes stay in `input`.
    for (const GNET::OctetsStream stream(input); !stream.eos(); consumed = stream.position()) {
        const auto header = readHeaderOfWholeFrame(stream);
        if (!header)
            break;
        // Confines the stream to this frame, so `remaining` and `eos` in `dispatchFrame` speak of
        // its payload alone. It ends with the loop body, before the position is read.
        const GNET::OctetsStream::Window payload(stream, header->size);
        dispatchFrame(sid, header->type, stream);
    }
    input.erase(size_t{0}, consumed);
}

void Manager::dispatchFrame(SessionId sid, uint32_t type, const GNET::OctetsStream& payload)
{
    const size_t size = payload.remaining();
    try {
        std::unique_ptr<Protocol> protocol = Protocol::Create(type);
        // A type without a class goes on as raw bytes. The limit below doesn't apply to it, since
        // nothing is decoded here.
        if (!protocol)
            return DispatchLuaProtocols(sid, {type, GNET::Octets(payload.take(size))});
        // Refuses more than 2097152 bytes before decoding, which is the step that multiplies the
        // memory.
        if (size > kLargestDecodedPayload)
            throw ProtocolException(type, size, "data.size too large");
        protocol->unmarshal(payload);
        // Bytes left over mean that the sender's layout of the message differs from this one.
        if (!payload.eos())
            throw ProtocolException(type, size, "data.size not match");
        Dispatch(sid, std::move(protocol));
    } catch (const ProtocolException&) {
        throw;
    } catch (const GNET::Marshal::Exception&) {
        throw ProtocolException(type, size, "Marshal::Exception");
    } catch (const std::exception& error) {
        // Dispatch is inside the `try` as well, so an exception from processing a message on the
        // spot also ends up here, with the type and size of its frame.
        throw ProtocolException(type, size, error.what());
    }
}

void Manager::DispatchUnknownProtocol(SessionId, uint32_t type, const GNET::Octets& data)
{
    throw ProtocolException(type, data.size(), "Protocol Unknown");
}

} // namespace aio
