#include "samples/server/link/link.h"

#include <sys/socket.h>
#include <sys/time.h>
#include <unistd.h>
#include <utility>

namespace sample {
namespace {

void crypt(std::optional<arcfour_ctx>& cipher, std::span<uint8_t> bytes)
{
    if (cipher && !bytes.empty())
        arcfour_crypt(&*cipher, bytes.size(), bytes.data(), bytes.data());
}

} // namespace

Link::Link(int socket) : m_socket(socket)
{
    // Whoever sends may keep everybody waiting meanwhile.
    const timeval patience{.tv_sec = 5};
    setsockopt(socket, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
}

Link::~Link()
{
    close(m_socket);
}

void Link::hangUp()
{
    shutdown(m_socket, SHUT_RDWR);
}

void Link::setInputKey(base::ByteView key)
{
    arcfour_set_key(&m_inputCipher.emplace(), key.size(), key.data());
}

void Link::setOutputKey(base::ByteView key)
{
    const std::scoped_lock lock(m_sending);
    arcfour_set_key(&m_outputCipher.emplace(), key.size(), key.data());
}

bool Link::readMore()
{
    uint8_t chunk[16384];
    const ssize_t count = TEMP_FAILURE_RETRY(recv(m_socket, chunk, sizeof chunk, 0));
    if (count <= 0)
        return false;
    crypt(m_inputCipher, {chunk, chunk + count});
    m_input.insert(m_input.end(), chunk, chunk + count);
    return true;
}

std::optional<Frame> Link::receive()
{
    do {
        try {
            Reader reader(m_input);
            const uint32_t type = reader.compact();
            const base::ByteView payload = reader.raw(reader.compact());
            Frame frame{type, {payload.begin(), payload.end()}};
            m_input.erase(m_input.begin(), m_input.end() - static_cast<ptrdiff_t>(reader.remaining()));
            return frame;
        } catch (const std::out_of_range&) {
            // The frame isn't whole yet.
        }
    } while (readMore());
    return std::nullopt;
}

std::string Link::receivePreface()
{
    while (!base::textOf(m_input).ends_with("\r\n\r\n") && readMore()) {
    }
    return std::string(base::textOf(std::exchange(m_input, {})));
}

base::Bytes Link::encipher(base::Bytes bytes)
{
    crypt(m_outputCipher, bytes);
    return bytes;
}

base::Bytes Link::seal(base::ByteView plain)
{
    const std::scoped_lock lock(m_sending);
    return m_outputCipher ? encipher(m_compressor.compress(plain)) : base::Bytes(plain.begin(), plain.end());
}

void Link::sendPlain(base::ByteView bytes)
{
    const std::scoped_lock lock(m_sending);
    sendSealed(seal(bytes));
}

void Link::sendCompressed(base::Bytes bytes)
{
    const std::scoped_lock lock(m_sending);
    sendSealed(encipher(std::move(bytes)));
}

void Link::sendSealed(base::ByteView bytes)
{
    const std::scoped_lock lock(m_sending);
    while (!bytes.empty()) {
        const ssize_t count =
            TEMP_FAILURE_RETRY(::send(m_socket, bytes.data(), m_trickling ? 1 : bytes.size(), MSG_NOSIGNAL));
        if (count <= 0)
            return hangUp();
        bytes = bytes.subspan(count);
    }
}

} // namespace sample
