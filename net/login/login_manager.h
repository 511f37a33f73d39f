#pragma once

#include "net/io/manager.h"
#include "net/login/login.h"

namespace authc {

class LoginImpl;

/// Keeps the open logins, and routes what happens to a session to the owner of its login.
class LoginManager final : public aio::Manager {
public:
    void add(std::shared_ptr<LoginImpl> login);
    /// Waits for a call of its owner that is under way on the network thread.
    void remove(int64_t id);

    /// Null when there is none. The pointer keeps a login in memory that is closed meanwhile.
    std::shared_ptr<LoginImpl> findLogin(int64_t id);
    std::shared_ptr<LoginImpl> findLoginBySession(aio::SessionId sid);

    void Dispatch(aio::SessionId sid, std::unique_ptr<aio::Protocol> protocol) override;
    void DispatchLuaProtocols(aio::SessionId sid, aio::LuaProtocol protocol) override;

private:
    void OnAddSession(aio::SessionId sid, const GNET::Connector& connector, const std::string& peer) override;
    void OnDelSession(const Session& session) override;
    void AbortSession(const GNET::SockAddr& address, const GNET::Connector& connector) override;
    bool IsWanted(const GNET::Connector& connector) override { return findLogin(connector.loginId) != nullptr; }
    void OnInputSecured(aio::SessionId sid) override;

    template <class Message>
    void route(aio::SessionId sid, uint32_t type, Message message);
    void report(LoginImpl& login, Action action, int code, std::string text);

    /// Held while the network thread calls an owner, who may call back.
    std::recursive_mutex m_loginMutex;
    std::map<int64_t, std::shared_ptr<LoginImpl>> m_logins;
};

/// Null outside startup and cleanup.
LoginManager* getLoginManager();

} // namespace authc
