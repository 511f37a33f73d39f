#include "samples/server/link/listener.h"

#include "base/log.h"
#include "base/type_name.h"

#include <atomic>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <system_error>
#include <unistd.h>

namespace sample {
namespace {

void switchOn(int socket, int level, int option)
{
    const int on = 1;
    setsockopt(socket, level, option, &on, sizeof on);
}

} // namespace

struct Listener::Connection {
    Connection(int socket, const Serve& serve) : link(socket), thread([this, &serve] { run(serve); }) {}

    void run(const Serve& serve)
    {
        try {
            serve(link);
        } catch (const std::exception& error) {
            base::log(base::LogPriority::Warning, "server", "a connection ends: " + base::reasonOf(error));
        }
        link.hangUp();
        ended = true;
    }

    Link link;
    std::atomic<bool> ended = false;
    std::jthread thread;
};

Listener::Listener(Serve serve, uint16_t port)
    : m_serve(std::move(serve)), m_socket(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
{
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    auto* const generic = reinterpret_cast<sockaddr*>(&address);
    socklen_t size = sizeof address;
    if (port != 0)
        switchOn(m_socket, SOL_SOCKET, SO_REUSEADDR);
    if (bind(m_socket, generic, size) != 0 || listen(m_socket, SOMAXCONN) != 0 ||
        getsockname(m_socket, generic, &size) != 0) {
        const std::system_error error(errno, std::generic_category(), "can't listen on port " + std::to_string(port));
        close(m_socket);
        throw error;
    }
    m_port = std::to_string(ntohs(address.sin_port));
    m_accepting = std::thread(&Listener::acceptAll, this);
}

Listener::~Listener()
{
    shutdown(m_socket, SHUT_RDWR);
    m_accepting.join();
    close(m_socket);
    for (Connection& connection : m_connections)
        connection.link.hangUp();
}

void Listener::acceptAll()
{
    while (true) {
        const int socket = accept4(m_socket, nullptr, nullptr, SOCK_CLOEXEC);
        if (socket < 0 && errno != EINTR && errno != ECONNABORTED)
            return;
        if (socket < 0)
            continue;
        switchOn(socket, IPPROTO_TCP, TCP_NODELAY);
        m_connections.remove_if([](const Connection& connection) { return connection.ended.load(); });
        m_connections.emplace_back(socket, m_serve);
    }
}

} // namespace sample
