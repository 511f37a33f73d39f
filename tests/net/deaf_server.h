/*
 * Fills the connection queue of a listening loopback socket, so that later attempts hang instead
 * of being accepted or refused. It counts the hanging ones in Linux's table of TCP sockets, which
 * covers sockets of the code under test as well as its own. The sockets that fill the queue stay
 * open as long as the object does.
 */
#pragma once

#include "net/io/descriptor.h"

#include <chrono>
#include <fstream>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <thread>
#include <vector>

namespace test {

/// An address that never answers: its queue of connections is full, so the system drops every further attempt.
class DeafServer {
public:
    DeafServer()
    {
        bind(m_listener.get(), address(), sizeof m_address);
        listen(m_listener.get(), 0);
        socklen_t size = sizeof m_address;
        // The socket was bound to port 0, which lets the system choose one; this reads the choice
        // back.
        getsockname(m_listener.get(), address(), &size);
        // Non-blocking connects return at once. Sockets are added until one stays in the
        // connecting state, which shows that the queue is full.
        while (callers() == 0)
            connect(m_queue.emplace_back(newSocket()).get(), address(), sizeof m_address);
        // Remembered so that `awaitCallers` can subtract the sockets stuck here from the total.
        m_ownCallers = callers();
    }

    std::string port() const { return std::to_string(ntohs(m_address.sin_port)); }

    /// Waits until so many sockets are trying to connect.
    void awaitCallers(int count) const
    {
        using namespace std::chrono;
        const auto end = steady_clock::now() + 30s;
        // Waits for equality, so it serves for a falling number as well as a rising one.
        while (callers() - m_ownCallers != count && steady_clock::now() < end)
            std::this_thread::sleep_for(1ms);
        EXPECT_EQ(callers() - m_ownCallers, count);
    }

private:
    static GNET::Descriptor newSocket() { return GNET::Descriptor(::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0)); }
    sockaddr* address() { return reinterpret_cast<sockaddr*>(&m_address); }

    int callers() const
    {
        char waiting[32];
        std::snprintf(waiting, sizeof waiting, "0100007F:%04X 02 ", unsigned{ntohs(m_address.sin_port)});
        int count = 0;
        std::ifstream table("/proc/net/tcp");
        for (std::string line; std::getline(table, line);)
            count += line.find(waiting) != std::string::npos;
        return count;
    }

    sockaddr_in m_address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    GNET::Descriptor m_listener = newSocket();
    std::vector<GNET::Descriptor> m_queue;
    int m_ownCallers = 0;
};

} // namespace test
