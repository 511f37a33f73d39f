#pragma once

#include "net/io/manager.h"
#include "net/io/poll_io.h"
#include "net/security/security.h"

#include <deque>

namespace aio {

/// One open TCP connection with its two transforms. The public functions are for any thread.
///
/// A peer can't fill the memory with messages: after each kLongestBacklog bytes the session dispatches a marker of
/// type 0, and goes on only when that has been deleted.
class Manager::Session final : public GNET::PollIO {
public:
    static constexpr size_t kLongestBacklog = 1 << 20;

    Session(GNET::Descriptor socket, std::shared_ptr<Manager> manager);

    /// Unique in the process, never 0.
    SessionId id() const { return m_id; }
    std::string getCloseInfo() const;
    /// Network thread.
    bool isReading() const { return !isBacklogFull(); }

    /// False for no bytes, and once the session is closing. `urgent` counts only in SendMode::UrgentFirst.
    bool Send(GNET::Octets bytes, bool urgent = false);
    void SetSendMode(SendMode mode);
    /// Ends the session once what was sent has left. A later text replaces an earlier one.
    void Close(std::string text);
    /// Both throw std::invalid_argument for an unknown id or a key that the transform refuses.
    void SetISecurity(uint32_t id, const GNET::Octets& key);
    void SetOSecurity(uint32_t id, const GNET::Octets& key);

private:
    void PollIn() override;
    void PollOut() override;
    void PollClose() override;

    /// What the step throws becomes the close text.
    void runOrClose(void (Session::*step)());
    void receive();
    void OnRecv();
    void parseReceived();
    bool isBacklogFull() const { return m_backlog >= kLongestBacklog; }
    void pause();
    void resume();
    void sendWaiting();
    void closeAtOnce(std::string text);

    // Under the lock.
    bool hasOutput() const { return !m_output.empty() || !m_queue.empty(); }
    void outputFirstQueued();
    void outputAllQueued();

    const SessionId m_id;
    const std::shared_ptr<Manager> m_manager;

    // Network thread.
    GNET::Octets m_received;
    base::ByteView m_unparsed; ///< the rest of m_received, while the backlog is full
    GNET::Octets m_frames;     ///< plain input that makes no whole frame yet
    size_t m_backlog = 0;      ///< bytes dispatched since the last marker
    bool m_inputIsBroken = false;
    bool m_ended = false;

    mutable std::mutex m_mutex; ///< for all below; never held while the manager is called
    std::unique_ptr<GNET::Security> m_inputTransform = GNET::Security::Create(GNET::Security::kNull);
    std::unique_ptr<GNET::Security> m_outputTransform = GNET::Security::Create(GNET::Security::kNull);
    bool m_inputTransformIsNew = false;
    SendMode m_sendMode = SendMode::InOrder;
    std::deque<GNET::Octets> m_queue; ///< plain frames, whose order can still change
    GNET::Octets m_output;            ///< transformed
    size_t m_written = 0;             ///< how much of m_output has left
    bool m_closing = false;
    std::string m_closeText;
};

} // namespace aio
