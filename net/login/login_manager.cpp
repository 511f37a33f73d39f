/*
 * Finds the login that a network event belongs to and passes the event on. New and failed
 * connections are matched by login id, everything later by session id. Messages go through
 * route(), which holds back what may not come before the keys and gives the rest to the owner's
 * dispatch(). Failures take the same way as AuthError messages, so that the owner hears of them on
 * its own thread. One recursive mutex covers the map and the calls made with a login found in it.
 */
#include "net/login/login_manager.h"

#include "base/log.h"
#include "net/io/session.h"
#include "net/login/login_impl.h"
#include "net/protocol/local_protocol.h"
#include "net/protocol/names.h"

namespace authc {
namespace {

/// Carries a failure from the network thread to the owner's.
struct AuthError final : aio::LocalProtocol<AuthError> {
    AuthError(int64_t loginId, Action action, int code, std::string text)
        : loginId(loginId), action(action), code(code), text(std::move(text))
    {
    }

    void Process(aio::Manager*, aio::SessionId) override
    {
        // Looks everything up anew, because the login or the manager may have gone while this was
        // queued; the error is then dropped. It goes by login id, since a failed connection has no
        // session to search by.
        LoginManager* manager = getLoginManager();
        if (const auto login = manager ? manager->findLogin(loginId) : nullptr)
            login->report(action, code, text);
    }

    int64_t loginId;
    Action action;
    int code;
    std::string text;
};

/// Whoever can write to the socket can send in clear, so that must neither let the client in nor reach the game.
bool mayComeInClear(uint32_t type)
{
    // Challenge (101) may pass, for example, but OnlineAnnounce (110) and types that aren't in the
    // login table may not.
    return isLoginProtocol(type) && type != gnet::OnlineAnnounce::PROTOCOL_TYPE;
}

} // namespace

void LoginManager::add(std::shared_ptr<LoginImpl> login)
{
    const std::scoped_lock lock(m_loginMutex);
    // std::move() is only a cast here; the pointer is moved inside emplace(), after getId() has
    // been read.
    m_logins.emplace(login->getId(), std::move(login));
}

void LoginManager::remove(int64_t id)
{
    const std::scoped_lock lock(m_loginMutex);
    m_logins.erase(id);
}

std::shared_ptr<LoginImpl> LoginManager::findLogin(int64_t id)
{
    const std::scoped_lock lock(m_loginMutex);
    const auto found = m_logins.find(id);
    return found == m_logins.end() ? nullptr : found->second;
}

std::shared_ptr<LoginImpl> LoginManager::findLoginBySession(aio::SessionId sid)
{
    const std::scoped_lock lock(m_loginMutex);
    for (const auto& [id, login] : m_logins) {
        // Logins that aren't connected yet have session 0, so the caller must pass the id of a
        // real session.
        if (login->GetSessionID() == sid)
            return login;
    }
    return nullptr;
}

template <class Message>
void LoginManager::route(aio::SessionId sid, uint32_t type, Message message)
{
    // Stays locked until the owner's dispatch() returns, so remove() can't finish in between and
    // leave the owner to be destroyed during the call. The lookup below locks a second time, which
    // the recursive mutex allows.
    const std::scoped_lock lock(m_loginMutex);
    const auto login = findLoginBySession(sid);
    if (!login)
        return Close(sid, "Dispatch: Login has closed");
    // Done before the message is handed on, so an owner that replies at once finds send() open.
    if (login->isInputSecured() && !isLoginProtocol(type))
        login->onGameMessage();
    if (login->isInputSecured() || mayComeInClear(type))
        return login->owner().dispatch(this, sid, std::move(message));
    // The login server has more to say than concerns the login.
    if constexpr (std::is_same_v<Message, aio::LuaProtocol>) {
        // Costs only the message; the session goes on, unlike in the other branch.
        base::log(base::LogPriority::Warning, "net",
                  "dropped message " + aio::numberOf(type) + ", which came before the keys");
    } else {
        // Must come before the throw, which leaves this function. The owner gets the offending
        // type as the error code.
        report(*login, Action::HandshakeFailed, static_cast<int>(type), aio::nameOf(*message) + " is not enciphered");
        throw aio::ProtocolException(type, 0, "not enciphered");
    }
}

void LoginManager::Dispatch(aio::SessionId sid, std::unique_ptr<aio::Protocol> protocol)
{
    const uint32_t type = protocol->getType();
    // The echo is also routed on below like other messages; LoginImpl::process() then ignores it.
    if (type == gnet::KeepAlive::PROTOCOL_TYPE) {
        const std::scoped_lock lock(m_loginMutex);
        if (const auto login = findLoginBySession(sid))
            login->onEcho(static_cast<const gnet::KeepAlive&>(*protocol));
    }
    route(sid, type, std::move(protocol));
}

void LoginManager::DispatchLuaProtocols(aio::SessionId sid, aio::LuaProtocol protocol)
{
    // Read beforehand: route() takes the message by value, and the order in which arguments are
    // evaluated isn't fixed, so the type could otherwise be read from a protocol already moved
    // from.
    const uint32_t type = protocol.type;
    route(sid, type, std::move(protocol));
}

void LoginManager::report(LoginImpl& login, Action action, int code, std::string text)
{
    login.owner().dispatch(this, login.GetSessionID(),
                           std::make_unique<AuthError>(login.getId(), action, code, std::move(text)));
}

void LoginManager::OnAddSession(aio::SessionId sid, const GNET::Connector& connector, const std::string& peer)
{
    // Makes lookup and onConnected() one step against close(). Either remove() came first and the
    // session is closed here, or m_sid is set by the time remove() gets the lock, and close()
    // closes it.
    const std::scoped_lock lock(m_loginMutex);
    if (const auto login = findLogin(connector.loginId))
        login->onConnected(sid, peer);
    else
        Close(sid, "OnAddSession: Login has closed");
}

void LoginManager::OnDelSession(const Session& session)
{
    const std::scoped_lock lock(m_loginMutex);
    // A login that was closed by its owner is no longer in the map, so its own close() brings no
    // SessionClosed.
    if (const auto login = findLoginBySession(session.id()))
        report(*login, Action::SessionClosed, 0, session.getCloseInfo());
}

void LoginManager::AbortSession(const GNET::SockAddr&, const GNET::Connector& connector)
{
    const std::scoped_lock lock(m_loginMutex);
    if (const auto login = findLogin(connector.loginId))
        report(*login, Action::ConnectFailed, connector.errorCode, connector.errorText);
}

void LoginManager::OnInputSecured(aio::SessionId sid)
{
    if (const auto login = findLoginBySession(sid))
        login->onInputSecured();
}

} // namespace authc
