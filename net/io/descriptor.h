/*
 * Closes a file descriptor when its owner is destroyed. A move leaves -1 behind, which is never
 * closed, so ownership passes on without a second close.
 */
#pragma once

#include <unistd.h>
#include <utility>

namespace GNET {

/// Owns a file descriptor.
class Descriptor {
public:
    explicit Descriptor(int fd = -1) : m_fd(fd) {}
    Descriptor(Descriptor&& other) noexcept : m_fd(std::exchange(other.m_fd, -1)) {}
    // The old descriptor is swapped into the parameter, which closes it on return.
    Descriptor& operator=(Descriptor other) noexcept
    {
        std::swap(m_fd, other.m_fd);
        return *this;
    }
    ~Descriptor()
    {
        if (*this)
            ::close(m_fd);
    }

    explicit operator bool() const { return m_fd >= 0; }
    int get() const { return m_fd; }

private:
    int m_fd;
};

} // namespace GNET
