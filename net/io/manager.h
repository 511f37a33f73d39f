#pragma once

#include "net/io/connector.h"
#include "net/protocol/protocol.h"

#include <map>
#include <mutex>

namespace aio {

/// Owns sessions and turns their input into messages. Must itself be owned by a std::shared_ptr.
/// Any thread may call it; an unknown session id is ignored. The virtual functions run on the network thread.
class Manager : public std::enable_shared_from_this<Manager> {
public:
    class Session;

    /// A frame that announces more than this ends its session. No message comes near it.
    static constexpr size_t kLargestPayload = 16 << 20;

    enum class SendMode {
        InOrder,     ///< what a session starts with
        UrgentFirst, ///< frames wait until the one before them has left, so that an urgent one can overtake them
    };

    virtual ~Manager() = default;

    void connectTo(const GNET::SockAddr& address, const GNET::Connector& connector);
    /// Gives up what is still being opened for that login; AbortSession hears of it.
    void StopConnecting(int64_t loginId);

    /// False when nothing was queued: no such session, no bytes, or a message that its SizePolicy refuses.
    bool Send(SessionId sid, const GNET::Octets& bytes, bool urgent = false);
    bool Send(SessionId sid, const Protocol& message, bool urgent = false)
    {
        return Send(sid, message.encode(), urgent);
    }
    void SetSendMode(SessionId sid, SendMode mode);
    /// The session ends once what is queued has left. `text` becomes its close text.
    void Close(SessionId sid, const char* text = nullptr);
    void CloseAll();
    /// False while the session waits for what it has dispatched to be processed. Network thread.
    bool IsReading(SessionId sid);
    /// Replace the transform for the bytes that are received, or sent, from now on.
    void SetISecurity(SessionId sid, uint32_t id, const GNET::Octets& key);
    void SetOSecurity(SessionId sid, uint32_t id, const GNET::Octets& key);

    /// Dispatches the complete frames at the front of `input` and removes them.
    /// A bad frame throws ProtocolException; `input` is of no use then.
    virtual void Process(SessionId sid, GNET::Octets& input);
    /// Unless overridden, processes the message on the spot.
    virtual void Dispatch(SessionId sid, std::unique_ptr<Protocol> protocol) { protocol->Process(this, sid); }
    virtual void DispatchLuaProtocols(SessionId /*sid*/, LuaProtocol /*protocol*/) {}
    /// For a manager that wants no frames of unknown types: throws ProtocolException.
    virtual void DispatchUnknownProtocol(SessionId sid, uint32_t type, const GNET::Octets& data);

protected:
    virtual void OnAddSession(SessionId sid, const GNET::Connector& connector, const std::string& peer) = 0;
    virtual void OnDelSession(const Session& session) = 0;
    /// The connection could not be opened.
    virtual void AbortSession(const GNET::SockAddr& address, const GNET::Connector& connector) = 0;
    /// Asked when the address is known, which may take long: whether to connect at all.
    virtual bool IsWanted(const GNET::Connector& /*connector*/) { return true; }
    /// Every frame from here on has come whole through the transform that SetISecurity set.
    virtual void OnInputSecured(SessionId /*sid*/) {}

private:
    class ActiveIO;

    void endConnecting(int64_t loginId);
    void AddSession(const std::shared_ptr<Session>& session, const GNET::Connector& connector, const std::string& peer);
    void DelSession(const Session& session);
    std::shared_ptr<Session> find(SessionId sid);
    void dispatchFrame(SessionId sid, uint32_t type, const GNET::OctetsStream& payload);

    std::mutex m_mutex; ///< for the tables alone
    std::map<SessionId, std::shared_ptr<Session>> m_sessions;
    std::map<int64_t, std::shared_ptr<ActiveIO>> m_connecting; ///< by login
};

} // namespace aio
