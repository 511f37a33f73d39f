/*
 * Opens a session with a game server, hands its messages to the GL thread as tasks and sends the
 * game's requests. A connection with an account is the player's; one without it probes a server
 * for the server list, and its failure doesn't touch the game. Arriving messages set flags that
 * limitWait reads to judge whether the server still answers. The login ends in onAuthOk or
 * onAuthError. Both call scripts that may delete the connection, so from there on they use only
 * local copies.
 */
#include "app/session/net_connection.h"

#include "app/frame/application.h"
#include "app/frame/game_state.h"
#include "app/frame/hooks.h"
#include "app/log/logger.h"
#include "app/script/calls.h"
#include "app/session/account_file.h"
#include "app/session/awaited.h"
#include "app/session/login_manager.h"
#include "app/session/message_tasks.h"
#include "app/session/send.h"
#include "base/log.h"
#include "base/utf8.h"
#include "config/texts.h"
#include "engine/core/engine.h"
#include "net/login/login_protocols.h"
#include "net/protocol/names.h"
#include "protocol/common.h"

namespace ZVOR {
namespace {

using authc::Action;
using authc::Login;

// Texts.
constexpr int kCannotConnect = 1135;
constexpr int kDisconnected = 1136;
constexpr int kWrongVersion = 1137;
constexpr int kOtherFailure = 1140; // the reason follows it

struct ServerErrorTip {
    int code;
    int tip;
};
constexpr ServerErrorTip kServerErrorTips[] = {{3, 140471}, {20, 144808}};

// The player hears only of the codes in the table; the log gets every code with its text.
void onServerError(int code, const std::string& text)
{
    for (const auto [known, tip] : kServerErrorTips) {
        if (code == known)
            GetGameApplication()->TellPlayer(VARQ_UTILS::GetTipsMsg(tip), app::TipEcho::chat);
    }
    app::logError("onServerError,e=" + std::to_string(code) + ",detail=" + text + "\n");
}

void returnToLoginScreen(Action action, int code, const std::string& text)
{
    const bool disconnected = action == Action::SessionClosed;
    GetGameApplication()->ExitGame(eExitToLoginTypeLogout, disconnected ? kExitReasonDisconnected : kExitReasonOther);

    const auto showTip = [](int id, const std::wstring& detail = {}) {
        GetGameApplication()->TellPlayer(VARQ_UTILS::GETSTRING(id) + detail);
    };
    switch (action) {
    case Action::ConnectFailed: return showTip(kCannotConnect);
    case Action::ServerError: return onServerError(code, text);
    case Action::SessionClosed: return showTip(kDisconnected);
    case Action::WrongVersion: return showTip(kWrongVersion);
    // Ends without a tip, though the player is back at the login screen by now.
    case Action::GivenUp: return;
    // These show the reason as it was given, behind the general text.
    case Action::HandshakeFailed:
    default: return showTip(kOtherFailure, base::toWide(text));
    }
}

} // namespace

CNetConnection::CNetConnection(const std::string& account, const std::string& password, const std::string& host,
                               const std::string& port, bool exchangeFlag, int expectedVersion, std::wstring serverName,
                               std::wstring areaName, Login::AUTH_TYPE authType, Login::CONNECT_TYPE connectType,
                               const std::string& gatewayHost, const std::string& gatewayPort)
    : m_host(host), m_serverName(std::move(serverName)), m_areaName(std::move(areaName)), m_hasAccount(!account.empty())
{
    // An expected version of 0 turns the version check off.
    start({.host = host,
           .port = port,
           .account = account,
           .password = password,
           .checkVersion = expectedVersion != 0,
           .version = expectedVersion,
           .exchangeFlag = exchangeFlag,
           .authType = authType,
           .connectType = connectType,
           .gatewayHost = gatewayHost,
           .gatewayPort = gatewayPort});
}

// Serves the server list: it passes no account, and m_serverId tells onAuthError whose load it
// reports.
CNetConnection::CNetConnection(const std::string& host, const std::string& port, int serverId,
                               Login::CONNECT_TYPE connectType, const std::string& gatewayHost,
                               const std::string& gatewayPort)
    : m_serverId(serverId)
{
    start({.host = host,
           .port = port,
           .exchangeFlag = 1,
           .connectType = connectType,
           .gatewayHost = gatewayHost,
           .gatewayPort = gatewayPort});
}

CNetConnection::CNetConnection(void*, bool, const std::string& host, const std::string& port)
    : CNetConnection(host, port, 0, Login::CT_NORMAL, {}, {})
{
}

void CNetConnection::start(Login::Param param)
{
    // Stored before it starts, because the callbacks, such as onAuthError, reach the login through
    // m_login.
    m_login = authc::newLogin(std::move(param), *this);
    m_login->start();
}

// Holds back a request only when a world is open that this connection hasn't entered and no
// message is being handled. What a handler sends in answer to a message therefore passes. The test
// is whether there is an arrival time, so a time of 0 counts as well.
bool CNetConnection::isHeldBack() const
{
    if (m_hasEntered || arrivalOfMessage() || !GetGameApplication()->IsWorldOpen())
        return false;
    base::logVerbose("a request from the last server's world is not sent");
    return true;
}

bool CNetConnection::luasend(const GNET::Octets& frames)
{
    // takeRequest hands the result through and counts the request if it went out; Awaited::sendBy
    // compares that count to learn whether its sender has sent anything.
    return !isHeldBack() && app::Awaited::takeRequest(m_login->send(frames));
}

bool CNetConnection::send(const aio::Protocol& protocol)
{
    // The request to enter the next world has to go out even while the last one is still open.
    if (protocol.getType() != kestal::gsp::CEnterWorld::PROTOCOL_TYPE && isHeldBack())
        return false;
    const auto refuse = [&](const char* why) {
        app::logError("message " + aio::nameOf(protocol) + " is not sent: " + why);
        return false;
    };
    try {
        const GNET::Octets frame = protocol.encode();
        return frame.empty() ? refuse("it is too long") : app::Awaited::takeRequest(m_login->send(frame));
    } catch (const GNET::Marshal::Exception&) {
        // Caught here so that a bad field costs only this message: the caller gets false, as for
        // one that is too long.
        return refuse("a field fails its check");
    }
}

void CNetConnection::sendMatrixCardResponse(const int codes[3])
{
    // The player's answer counts as news, so the next limitWait doesn't take the time before it
    // for waiting on the server.
    m_hasNews = true;
    m_login->sendMatrixCardResponse(codes);
}

void CNetConnection::sendPhoneTokenResponse(int value)
{
    m_hasNews = true;
    m_login->sendPhoneTokenResponse(value);
}

void CNetConnection::dispatch(aio::Manager* manager, aio::SessionId sid, std::unique_ptr<aio::Protocol> protocol)
{
    // An echo shows only that the line is up, not that an answer is on its way. limitWait judges
    // echoes by the number still missing.
    if (protocol->getType() != gnet::KeepAlive::PROTOCOL_TYPE)
        m_hasNews = true;
    // Messages of the login itself don't count as an answer, so limitWait goes on waiting until
    // the first one beyond them.
    if (!authc::isLoginProtocol(protocol->getType()))
        m_hasAnswered = true;
    // The type is read above because the message is moved away here. The token lets the task
    // notice that the connection ended before its turn came.
    Lorivane::GetEngine()->PutTask(std::make_unique<CMessageTask>(m_self, std::move(protocol), manager, sid));
}

void CNetConnection::dispatch(aio::Manager*, aio::SessionId, aio::LuaProtocol protocol)
{
    m_hasNews = m_hasAnswered = true;
    Lorivane::GetEngine()->PutTask(std::make_unique<CLuaMessageTask>(m_self, std::move(protocol)));
}

void CNetConnection::onAuthOk(uint32_t userId, int, int, int)
{
    m_userId = userId;
    // A local copy, because the names are needed once more after LoginIn, when this object may be
    // gone.
    const app::ServerChoice server{.area = m_areaName, .server = m_serverName, .host = base::toWide(m_host)};
    app::rememberReachedServer(server, m_login->getHostAddress());

    // From here on a script may have deleted this connection.
    if (const auto manager = GetLoginManager())
        manager->LoginIn();
    GetGameApplication()->SetAreaServerInfo(server.area, server.server);
}

void CNetConnection::onAuthError(Action action, int code, const std::string& text)
{
    const bool isProbe = !m_hasAccount;
    // For a probe a closed session is an ordinary end, so it is logged as information and not as
    // an error.
    const bool endsWell = isProbe && (action == Action::ProbeFinished || action == Action::SessionClosed);
    const int serverId = m_serverId;
    Login::ServerInfo info;
    // Fetched before the scripts run, for m_login goes with the connection.
    m_login->getServerInfo(info);

    // From here on a script, or leaving the game, may have deleted this connection.
    app::log(endsWell ? ZVOR::Informative : ZVOR::Errors, "OnAuthError,a=" + std::to_string(static_cast<int>(action)) +
                                                              ",e=" + std::to_string(code) + ",detail=" + text + "\n");
    CallScriptFunction("LoginWaitingDialog.DestroyDialog");
    CallScriptFunction("OnAuthError");

    // A listed server that misbehaves must not throw the player out of the server list.
    if (!isProbe)
        returnToLoginScreen(action, code, text);
    else if (action == Action::ProbeFinished && GetLoginManager())
        GetLoginManager()->SetServerLoad(serverId, info);
}

void CNetConnection::limitWait(int delta, bool waits)
{
    // Reads and clears the flag in one step, so that news arriving meanwhile is kept for the next
    // call.
    const bool hasNews = m_hasNews.exchange(false);
    const int unanswered = m_login->getUnansweredKeepAlives();
    const int limit = GetGameApplication()->getTimeoutCount();
    // Before the login succeeds, being heard takes news as well as no missing echo; afterwards the
    // echoes are enough. Waiting counts only outside the world, when nothing new has come and
    // either the caller waits or no message beyond the login has arrived. With a limit of 3, three
    // missing echoes are borne and a fourth makes the line silent; a limit of 0 turns that test
    // off.
    if (!m_patience.endsWith({.delta = delta,
                              .isSeen = !IsInBackground(),
                              .isHeard = unanswered == 0 && (hasNews || m_userId != 0),
                              .waits = !hasNews && !m_inWorld && (waits || !m_hasAnswered),
                              .isSilent = limit > 0 && unanswered > limit}))
        return;
    // In the world the connection is only marked as lost and stays, so a late echo can still take
    // the mark back in OnRecvKeepAlive.
    if (m_inWorld)
        return GetGameApplication()->SetConnectionLost();
    // Without a session id the server was never reached, and the player is told so instead of
    // hearing of a disconnection.
    const bool isConnected = m_login->GetSessionID() != 0;
    // A script may have deleted this connection afterwards.
    onAuthError(isConnected ? Action::SessionClosed : Action::ConnectFailed, 0, "no answer");
}

void CNetConnection::OnSendKeepAlive(int value)
{
    if (m_inWorld)
        m_keepAlives.sent(value, GetServerTime());
}

void CNetConnection::OnRecvKeepAlive(int value, int pingMs)
{
    if (!m_inWorld)
        return;
    // One echo is enough to take back the mark that limitWait set.
    GetGameApplication()->SetConnectionLost(false);
    // Empty for most echoes: a report comes only with the one that completes a batch.
    if (const auto report = m_keepAlives.answered(value, pingMs)) {
        kestal::gsp::CPingStat message;
        message.starttime = report->startTime;
        message.stat.maxping = report->longestMs;
        message.stat.minping = report->shortestMs;
        message.stat.avgping = report->averageMs;
        message.losspercent = report->lossPercent;
        send(message);
    }
}

} // namespace ZVOR

// Before the game any connection may send, as the login needs; in the game only one that has
// entered the world. False also when there is no connection.
bool Send(const aio::Protocol& request)
{
    ZVOR::CNetConnection* connection = GetNetConnection();
    // Native dialogs may outlive their world.
    return connection && (connection->hasEntered() || !app::isInGame()) && connection->send(request);
}
