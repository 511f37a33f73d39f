/*
 * Opens connections and passes calls on to sessions by their id. An attempt waits in
 * `m_connecting` until its first event or until it is given up. Its `PollClose` then either makes
 * a session from the same socket or reports AbortSession. Calls by id look the session up under
 * the mutex but use it after unlocking, and the virtual functions are called without the lock, so
 * they may call the manager again.
 */
#include "net/io/manager.h"

#include "net/io/session.h"

#include <sys/socket.h>

namespace aio {

/// A socket that is connecting. At its first event it becomes a session, or the attempt has failed.
class Manager::ActiveIO final : public GNET::PollIO {
public:
    ActiveIO(std::shared_ptr<Manager> manager, const GNET::SockAddr& address, GNET::Connector connector)
        : PollIO(GNET::Descriptor(::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, IPPROTO_TCP))),
          m_manager(std::move(manager)), m_address(address), m_connector(std::move(connector))
    {
    }

    /// False when it has failed already.
    bool start()
    {
        const int on = 1;
        const int socket = m_descriptor.get();
        // The tests run in order and stop at the first failure. An all-zero address, the mark of a
        // failed look-up, has family 0 and ends here. A non-blocking connect normally answers
        // EINPROGRESS, and its outcome arrives later as an event.
        return m_address.sin_family == AF_INET && m_descriptor &&
               setsockopt(socket, SOL_SOCKET, SO_KEEPALIVE, &on, sizeof on) == 0 &&
               (connect(socket, reinterpret_cast<const sockaddr*>(&m_address), sizeof m_address) == 0 ||
                errno == EINPROGRESS);
    }

private:
    // A failed connection can show as readable too, so either event leads to the same check.
    void PollIn() override { PollOut(); }

    void PollOut() override
    {
        int error = 0;
        socklen_t size = sizeof error;
        // Both events may arrive for one attempt. After a refusal the first read gives
        // ECONNREFUSED and a second would give 0, which would pass for success.
        if (!m_outcomeKnown) // reading the error clears it
            m_connected = getsockopt(m_descriptor.get(), SOL_SOCKET, SO_ERROR, &error, &size) == 0 && error == 0;
        m_outcomeKnown = true;
        Close();
    }

    void PollClose() override
    {
        m_manager->endConnecting(m_connector.loginId);
        // Also false when the attempt was closed before any event, so one that was given up or
        // couldn't start is reported here as well.
        if (!m_connected)
            return m_manager->AbortSession(m_address, m_connector);
        // The descriptor moves into the session, so the end of this object doesn't close the
        // connection.
        const auto session = std::make_shared<Session>(std::move(m_descriptor), m_manager);
        Register(session, true, false);
        m_manager->AddSession(session, m_connector, GNET::dottedText(m_address));
    }

    std::shared_ptr<Manager> m_manager;
    GNET::SockAddr m_address;
    GNET::Connector m_connector;
    bool m_outcomeKnown = false;
    bool m_connected = false;
};

void Manager::connectTo(const GNET::SockAddr& address, const GNET::Connector& connector)
{
    // The attempt shares ownership of the manager, which therefore lives at least as long as the
    // attempt.
    const auto attempt = std::make_shared<ActiveIO>(shared_from_this(), address, connector);
    {
        const std::scoped_lock lock(m_mutex);
        m_connecting[connector.loginId] = attempt;
    }
    // Whoever loses interest after this question finds the attempt.
    if (IsWanted(connector) && attempt->start())
        GNET::PollIO::Register(attempt, true, true);
    else
        attempt->Close();
}

void Manager::StopConnecting(int64_t loginId)
{
    const std::scoped_lock lock(m_mutex);
    // An attempt that has already ended is no longer in the table, and then nothing happens.
    if (const auto attempt = m_connecting.find(loginId); attempt != m_connecting.end())
        attempt->second->Close();
}

void Manager::endConnecting(int64_t loginId)
{
    const std::scoped_lock lock(m_mutex);
    m_connecting.erase(loginId);
}

void Manager::AddSession(const std::shared_ptr<Session>& session, const GNET::Connector& connector,
                         const std::string& peer)
{
    {
        // The session is in the table before OnAddSession, which may therefore send or close by id
        // at once. The inner scope frees the mutex first, since those calls lock it and it can't
        // be locked twice by one thread.
        const std::scoped_lock lock(m_mutex);
        m_sessions.emplace(session->id(), session);
    }
    OnAddSession(session->id(), connector, peer);
}

void Manager::DelSession(const Session& session)
{
    {
        const std::scoped_lock lock(m_mutex);
        // From here on, calls with this id find nothing, even those made inside OnDelSession.
        m_sessions.erase(session.id());
    }
    OnDelSession(session);
}

std::shared_ptr<Manager::Session> Manager::find(SessionId sid)
{
    const std::scoped_lock lock(m_mutex);
    const auto found = m_sessions.find(sid);
    // The copy of the shared pointer keeps the session alive for the caller, even if another
    // thread removes it from the table right after the unlock.
    return found == m_sessions.end() ? nullptr : found->second;
}

bool Manager::Send(SessionId sid, const GNET::Octets& bytes, bool urgent)
{
    const auto session = find(sid);
    return session && session->Send(bytes, urgent);
}

void Manager::SetSendMode(SessionId sid, SendMode mode)
{
    if (const auto session = find(sid))
        session->SetSendMode(mode);
}

void Manager::Close(SessionId sid, const char* text)
{
    if (const auto session = find(sid))
        session->Close(text ? text : "Protocol::Manager::Close");
}

bool Manager::IsReading(SessionId sid)
{
    const auto session = find(sid);
    return session && session->isReading();
}

void Manager::CloseAll()
{
    std::unique_lock lock(m_mutex);
    // Takes the whole table in one step, so the ids are unknown from now on, and the sessions can
    // be closed without holding the lock.
    const auto sessions = std::exchange(m_sessions, {});
    lock.unlock();
    for (const auto& [sid, session] : sessions)
        session->Close("Protocol::Manager::CloseAll");
}

void Manager::SetISecurity(SessionId sid, uint32_t id, const GNET::Octets& key)
{
    if (const auto session = find(sid))
        session->SetISecurity(id, key);
}

void Manager::SetOSecurity(SessionId sid, uint32_t id, const GNET::Octets& key)
{
    if (const auto session = find(sid))
        session->SetOSecurity(id, key);
}

} // namespace aio
