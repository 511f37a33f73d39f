#pragma once

#include "samples/server/link/link.h"

#include <functional>
#include <list>
#include <thread>

namespace sample {

/// Accepts connections on the loopback address and serves each on a thread of its own.
class Listener {
public:
    using Serve = std::function<void(Link&)>;

    /// Port 0 picks a free one. Throws std::system_error when it can't listen.
    /// The connection ends when `serve` returns or throws.
    explicit Listener(Serve serve, uint16_t port = 0);
    /// Hangs up on everybody and waits for their threads.
    ~Listener();

    /// In decimal, as a client wants it.
    const std::string& port() const { return m_port; }

private:
    struct Connection;

    void acceptAll();

    const Serve m_serve;
    const int m_socket;
    std::string m_port;
    std::list<Connection> m_connections;
    std::thread m_accepting;
};

} // namespace sample
