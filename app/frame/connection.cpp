#include "app/frame/application.h"
#include "app/session/account_file.h"
#include "app/session/net_connection.h"
#include "app/settings/ini_manager.h"
#include "base/utf8.h"

namespace {

constexpr int kMostVisitedServers = 29;

} // namespace

void CGameApplication::CreateConnection(const std::string& account, const std::string& password,
                                        const std::string& host, const std::string& port, bool exchangeFlag,
                                        const std::wstring& serverName, const std::wstring& areaName,
                                        authc::Login::AUTH_TYPE authType, const std::string& accountSuffix,
                                        authc::Login::CONNECT_TYPE connectType, const std::string& gatewayHost,
                                        const std::string& gatewayPort)
{
    DestroyNetConnection();
    const std::string fullAccount = accountSuffix.empty() ? account : account + "$" + accountSuffix;
    constexpr int kAnyVersion = 0;
    m_connection =
        std::make_unique<ZVOR::CNetConnection>(fullAccount, password, host, port, exchangeFlag, kAnyVersion, serverName,
                                               areaName, authType, connectType, gatewayHost, gatewayPort);
}

void CGameApplication::CreateCrossConnection(const std::string& account, const std::string& password,
                                             const std::string& host, const std::string& port,
                                             authc::Login::AUTH_TYPE authType, authc::Login::CONNECT_TYPE connectType,
                                             const std::string& gatewayHost, const std::string& gatewayPort)
{
    CreateConnection(account, password, host, port, true, {}, {}, authType, {}, connectType, gatewayHost, gatewayPort);
}

void CGameApplication::DestroyNetConnection()
{
    m_connection.reset();
    m_connectionLost = false; // the loss of this connection must not end the next
}

void CGameApplication::SetAreaServerInfo(const std::wstring& area, const std::wstring& server)
{
    m_areaName = area;
    m_serverName = server;
    if (server.empty())
        return;

    const CIniManager accounts(app::kAccountFile);
    const std::string name = base::toUtf8(server);
    for (int place = 1; place <= kMostVisitedServers; ++place) {
        const std::string number = std::to_string(place);
        std::string visited;
        if (!accounts.GetValueByName("ServerList", "server" + number, visited)) {
            // The area first: a crash between the two then leaves no server without one.
            accounts.WriteValueByName("AreaList", "area" + number, base::toUtf8(area));
            accounts.WriteValueByName("ServerList", "server" + number, name);
            return;
        }
        if (visited == name)
            return;
    }
}
