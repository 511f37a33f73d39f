#pragma once

#include "net/io/descriptor.h"

#include <cstdint>
#include <memory>

namespace GNET {

/// A non-blocking descriptor that the network thread watches.
/// Any thread may make requests; they take effect at the next poll. The callbacks run on the network thread.
class PollIO : public std::enable_shared_from_this<PollIO> {
public:
    /// The poller keeps `io` alive until it is closed.
    static void Register(const std::shared_ptr<PollIO>& io, bool input, bool output);
    /// Ends the current or the next wait.
    static void WakeUp();
    /// Applies the requests, waits for events and hands them out. Network thread.
    static void Poll(int timeoutMs);
    /// Closes all that is registered. Only when no thread polls.
    static void CloseAll();

    virtual ~PollIO() = default;

    void PermitRecv() { request(kInput, 0); }
    void ForbidRecv() { request(0, kInput); }
    void PermitSend() { request(kOutput, 0); }
    void ForbidSend() { request(0, kOutput); }
    void Close() { request(kClosing, 0); }

protected:
    explicit PollIO(Descriptor descriptor) : m_descriptor(std::move(descriptor)) {}

    /// There is input, an error or a hang-up.
    virtual void PollIn() = 0;
    virtual void PollOut() {}
    /// The last call: the descriptor is no longer watched, and is closed afterwards unless it is moved away.
    virtual void PollClose() {}

    Descriptor m_descriptor;

private:
    class Poller;
    static constexpr uint32_t kInput = 1;
    static constexpr uint32_t kOutput = 4;
    static constexpr uint32_t kRegistered = 1u << 30;
    static constexpr uint32_t kClosing = 1u << 31;

    void request(uint32_t add, uint32_t remove);

    uint32_t m_requested = 0; ///< under the poller's lock
    bool m_changed = false;   ///< under the poller's lock
    uint32_t m_watched = 0;   ///< what epoll knows
};

} // namespace GNET
