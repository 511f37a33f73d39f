#pragma once

#include "app/session/account_file.h"
#include "app/session/login_background.h"
#include "base/singleton.h"
#include "net/login/login.h"
#include "protocol/common_records.h"

#include <functional>
#include <optional>

class ProtocolHandlers;

namespace ZVOR {
class CNetConnection;
}

namespace kestal::gsp {
class SRoleList;
}

/// Carries the player from the account platform's login over the choice of server and role to the request to enter
/// the world. The dialogs are the scripts'; this holds their data. Made anew at every return to the login screen.
/// GL thread only.
class CLoginManager : public CSingleton<CLoginManager> {
public:
    using HistoryAccountInfo = app::Credentials;
    using RoleList = std::vector<kestal::gsp::RoleInfo>;

    enum class State { Idle = 0, Started = 1, SelectingRole = 3, CreatingRole = 4, ChoosingServer = 5 };

    /// Starts the login screen's picture and music, and reads what was remembered.
    CLoginManager();
    ~CLoginManager() override;

    void Init();
    void Exit() { m_state = State::Idle; }
    void Run(int now, int delta);
    void Draw();
    /// Lets go of all that only the login screens need.
    void Clear();
    State GetLoginState() const { return m_state; }

    // The account.
    /// The account platform has logged the player in: its user id and token become account and password, and the
    /// choice of server opens.
    void onLogined();
    const std::wstring& GetAccount() const { return m_login.current.account; }
    const std::wstring& GetPassword() const { return m_login.current.password; }
    const std::wstring& GetSessionID() const { return m_sessionId; }
    void SetAccountInfo(const std::wstring& account);
    void SetPassword(const std::wstring& password);
    /// Counted from the latest; empty beyond the list.
    std::string GetHistoryAccount(int index) const;
    std::string GetHistoryPassword(int index) const;
    /// Moves the account to the front of the history and writes the account file.
    void SaveAccount();

    // The server.
    void ToServerChoose(const std::wstring& area, const std::wstring& server);
    void SetSelectServerInfo(const std::wstring& area, const std::wstring& server, const std::wstring& host,
                             const std::wstring& port, int hostType);
    const std::wstring& GetSelectArea() const { return m_login.server.area; }
    const std::wstring& GetSelectServer() const { return m_login.server.server; }
    const std::wstring& GetHost() const { return m_login.server.host; }
    const std::wstring& GetPort() const { return m_login.server.port; }
    int GetHostType() const { return m_hostType; }
    /// The server has let the player in.
    void LoginIn();

    // The servers' load: server_probes.cpp.
    /// Asks now and then every minute. The server list hears the answer, or -1 after a minute without one.
    void CheckLoad(const std::string& host, const std::string& port, int serverId, int connectType = 0,
                   const std::string& gatewayHost = {}, const std::string& gatewayPort = {});
    void SetServerLoad(int serverId, const authc::Login::ServerInfo& info);
    const std::map<int, authc::Login::ServerInfo>& GetServerInfos() const { return m_serverInfos; }
    void ClearConnections();

    // The roles: role_choice.cpp.
    static void registerMessages(ProtocolHandlers& handlers);
    const RoleList& GetRoleList() const { return m_roles; }
    /// Null when the list has no such role.
    const kestal::gsp::RoleInfo* GetRoleInfoByID(int64_t roleId) const;
    /// The role that was played or created last.
    int64_t GetPreLoginRoleID() const { return m_roleIdToEnter; }
    /// Enters the world with an only role; else lets the player create or choose one.
    void UpdateRoleList();
    void ShowSelectRoleDialog();
    void ShowCreateRoleDialog();

private:
    struct ProbeTarget {
        std::string host;
        std::string port;
        int connectType = 0;
        std::string gatewayHost;
        std::string gatewayPort;
    };

    struct CheckServer {
        ProbeTarget target;
        int remainingMs = 0;
        bool answered = false;
        std::unique_ptr<ZVOR::CNetConnection> connection;
    };

    /// Whoever has asked to leave means the manager that comes next, but goes on with this one.
    void change(std::function<void(CLoginManager&)> how);
    const HistoryAccountInfo* historyAt(int index) const;
    void startProbe(int serverId, ProbeTarget target);
    void ageProbes(int delta);
    static void onRoleList(const kestal::gsp::SRoleList& list);
    void onRoleCreated(const kestal::gsp::RoleInfo& role);

    State m_state = State::Idle;
    std::optional<app::LoginBackground> m_background{std::in_place};
    app::RememberedLogin m_login = app::readAccountFile();
    std::wstring m_sessionId;
    int m_hostType = 0;
    std::map<int, CheckServer> m_probes;
    std::map<int, authc::Login::ServerInfo> m_serverInfos;
    RoleList m_roles;
    int64_t m_roleIdToEnter = 0;
};

inline base::Maybe<CLoginManager> GetLoginManager()
{
    return CLoginManager::GetInstance();
}
