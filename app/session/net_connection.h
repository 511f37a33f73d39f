#pragma once

#include "app/session/keep_alive_statistics.h"
#include "app/session/patience.h"
#include "base/life.h"
#include "net/login/login.h"

namespace ZVOR {

/// The game's connection to a server. It logs in as soon as it is made, hands what it receives to the GL thread, and
/// leads back to the login screen when it fails. GL thread only; it may be deleted inside its own callbacks.
class CNetConnection final : public authc::ILoginUI, public base::Life {
public:
    /// `expectedVersion` 0 accepts any server.
    CNetConnection(const std::string& account, const std::string& password, const std::string& host,
                   const std::string& port, bool exchangeFlag, int expectedVersion, std::wstring serverName,
                   std::wstring areaName, authc::Login::AUTH_TYPE authType, authc::Login::CONNECT_TYPE connectType,
                   const std::string& gatewayHost, const std::string& gatewayPort);
    /// A probe: it only asks for the server's load, and tells the login manager under `serverId`.
    CNetConnection(const std::string& host, const std::string& port, int serverId,
                   authc::Login::CONNECT_TYPE connectType, const std::string& gatewayHost,
                   const std::string& gatewayPort);
    /// A direct probe of a server that has no id; it is reported as server 0.
    CNetConnection(void*, bool, const std::string& host, const std::string& port);

    /// False when nothing was sent: the connection isn't open, the message fails a check or is too long (logged), or
    /// the world of the last server is still up. From there, only answers to this server pass, and the request to
    /// enter.
    bool send(const aio::Protocol& protocol);
    /// The same for whole frames, as the scripts build them.
    bool luasend(const GNET::Octets& frames);

    void sendMatrixCardResponse(const int codes[3]);
    void sendPhoneTokenResponse(int value);
    void ReqForSSOTicket(int) {}

    /// The server has let the role in.
    void enterWorld() { m_hasEntered = true; }
    bool hasEntered() const { return m_hasEntered; }
    /// From the first map on, the pings are reported to the server.
    void setInWorld(bool inWorld) { m_inWorld = inWorld; }
    /// Each frame. A server that is silent, or that gives a player who `waits` for it no answer, counts as
    /// disconnected.
    void limitWait(int delta, bool waits);
    /// 0 until the server has let the player in.
    uint32_t GetUserID() const { return m_userId; }

    void dispatch(aio::Manager* manager, aio::SessionId sid, std::unique_ptr<aio::Protocol> protocol) override;
    void dispatch(aio::Manager* manager, aio::SessionId sid, aio::LuaProtocol protocol) override;
    void onAuthOk(uint32_t userId, int, int, int secureLevel) override;
    void onAuthError(authc::Action action, int code, const std::string& text) override;
    void OnSendKeepAlive(int value) override;
    void OnRecvKeepAlive(int value, int pingMs) override;

private:
    void start(authc::Login::Param param);
    bool isHeldBack() const;

    const base::LifeToken m_self = token(); ///< for the network thread, which may copy but not make one
    const std::string m_host;
    const std::wstring m_serverName;
    const std::wstring m_areaName;
    const bool m_hasAccount = false;
    const int m_serverId = 0;
    uint32_t m_userId = 0;
    std::atomic<bool> m_hasEntered = false;
    std::atomic<bool> m_inWorld = false;
    std::atomic<bool> m_hasNews = false;     ///< it is the client's turn, or was since the last frame
    std::atomic<bool> m_hasAnswered = false; ///< with a message of the game
    app::Patience m_patience;
    app::KeepAliveStatistics m_keepAlives;
    authc::LoginPtr m_login; ///< last: the network thread calls in until it is closed
};

} // namespace ZVOR
