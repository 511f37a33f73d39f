#pragma once

#include "samples/server/link/compressor.h"
#include "samples/server/link/wire.h"

#include <mutex>
#include <nettle/arcfour.h>
#include <optional>

namespace sample {

/// The server's end of one connection, on a blocking socket. One thread receives; any may send or hang up.
/// What is sent to a client that has gone is lost in silence, and one that has stopped reading is hung up on.
class Link {
public:
    explicit Link(int socket);
    ~Link();

    /// Nothing once the connection has ended.
    std::optional<Frame> receive();
    /// Unframed text up to and with the first empty line.
    std::string receivePreface();

    void send(uint32_t type, base::ByteView payload) { sendPlain(frameBytes(type, payload)); }
    /// Compresses and enciphers once the output has a key.
    void sendPlain(base::ByteView bytes);
    /// Enciphers bytes that are to pass for compressed ones.
    void sendCompressed(base::Bytes bytes);
    /// The two halves of sendPlain. Sealed bytes must be sent in the order they were made.
    base::Bytes seal(base::ByteView plain);
    void sendSealed(base::ByteView bytes);

    void setInputKey(base::ByteView key);
    void setOutputKey(base::ByteView key);
    /// From now on every byte is a write of its own.
    void trickle() { m_trickling = true; }
    void hangUp();

private:
    bool readMore();
    base::Bytes encipher(base::Bytes bytes);

    const int m_socket;
    base::Bytes m_input;
    std::optional<arcfour_ctx> m_inputCipher;

    std::recursive_mutex m_sending;
    std::optional<arcfour_ctx> m_outputCipher;
    Compressor m_compressor;
    bool m_trickling = false;
};

} // namespace sample
