/*
 * Replaces the server connection and remembers which server was chosen. Both ways of connecting
 * end in `CreateConnection`, which hands the work to `onceLeft`, so a world that is being left is
 * gone before the new connection is made.
 */
#include "app/frame/application.h"
#include "app/session/account_file.h"
#include "app/session/net_connection.h"

void CGameApplication::CreateConnection(const std::string& account, const std::string& password,
                                        const std::string& host, const std::string& port, bool exchangeFlag,
                                        const std::wstring& serverName, const std::wstring& areaName,
                                        authc::Login::AUTH_TYPE authType, const std::string& accountSuffix,
                                        authc::Login::CONNECT_TYPE connectType, const std::string& gatewayHost,
                                        const std::string& gatewayPort)
{
    // With account "ann" and suffix "s2" this gives "ann$s2"; without a suffix no "$" is added.
    const std::string fullAccount = accountSuffix.empty() ? account : account + "$" + accountSuffix;
    // The arguments are captured by copy, because the work may run after the caller's strings are
    // gone.
    onceLeft(base::whileAlive(m_connectingLater, [=, this] {
        constexpr int kAnyVersion = 0;
        // The old connection ends before the new one is built; the assignment alone would build
        // the new one first, while the old still existed.
        DestroyNetConnection();
        m_connection = std::make_unique<ZVOR::CNetConnection>(fullAccount, password, host, port, exchangeFlag,
                                                              kAnyVersion, serverName, areaName, authType, connectType,
                                                              gatewayHost, gatewayPort);
    }));
}

void CGameApplication::CreateCrossConnection(const std::string& account, const std::string& password,
                                             const std::string& host, const std::string& port,
                                             authc::Login::AUTH_TYPE authType, authc::Login::CONNECT_TYPE connectType,
                                             const std::string& gatewayHost, const std::string& gatewayPort)
{
    // Goes with the exchange flag set, and without server name, area name or account suffix.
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
    app::rememberVisitedServer(area, server);
}
