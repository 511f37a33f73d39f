#pragma once

// Logging in to a server: challenge, response, key exchange, then enciphered traffic with a keep-alive.

#include "net/protocol/protocol.h"

#include <array>
#include <map>
#include <string>

namespace authc {

/// Why a login ended. A step that fails closes the session, so Action::SessionClosed follows it.
enum class Action {
    ConnectFailed = 0,
    ServerError = 1,   ///< with the server's code and text
    SessionClosed = 2, ///< with the session's close text
    GivenUp = 3,
    WrongVersion = 4,    ///< with the server's version
    HandshakeFailed = 5, ///< with the type of the message that failed
    ProbeFinished = 6,
};

struct SSOUser {
    int8_t kind = 0;
    int64_t id = 0;
    std::array<std::string, 3> texts;
};

struct SSOGetTicketInfo {
    SSOUser user;
    std::array<int32_t, 3> numbers{};
    std::array<std::string, 4> texts;
};

/// The owner of a login. Every received message, those of the handshake too, is handed to `dispatch`; the owner calls
/// its Process on a thread of its choice, and there the later callbacks run. They may close the login.
class ILoginUI {
public:
    using MatrixCells = std::array<int, 3>;
    using CouponReply = std::array<int32_t, 7>;

    // On the network thread.
    virtual void dispatch(aio::Manager* manager, aio::SessionId sid, std::unique_ptr<aio::Protocol> protocol) = 0;
    virtual void dispatch(aio::Manager* manager, aio::SessionId sid, aio::LuaProtocol protocol) = 0;
    virtual void OnSendKeepAlive(int /*value*/) {}
    virtual void OnRecvKeepAlive(int /*value*/, int /*pingMs*/) {}

    virtual void onAuthOk(uint32_t userId, int first, int second, int secureLevel) = 0;
    virtual void onAuthError(Action action, int code, const std::string& text) = 0;

    virtual void onAuthHandSet(int /*challenge*/) {}
    virtual void onAuthMatrixCard(const MatrixCells& /*first*/, const MatrixCells& /*second*/) {}
    virtual void onAuthPhoneToken() {}
    virtual void OnAnnounceForbidInfo(char /*type*/, int /*first*/, int /*second*/, base::ByteView /*reason*/) {}
    virtual void OnInstantAddCashRep(int /*first*/, int /*second*/, int /*fourth*/) {}
    virtual void OnGetUserCouponRep(const CouponReply&) {}
    virtual void OnCouponExchangeRep(const CouponReply&) {}
    virtual void OnSSOGetTicketRep(int /*result*/, const SSOUser&, const std::array<std::string, 3>& /*texts*/) {}

    virtual ~ILoginUI() = default;
};

/// One connection to a server, used on the thread where its owner processes messages.
class Login {
public:
    enum AUTH_TYPE {
        AT_NORMAL = 0, ///< answers the challenge with a digest
        AT_AUANY = 1,  ///< answers with the password itself, a token, in clear
    };
    enum CONNECT_TYPE {
        CT_NORMAL = 0,
        CT_TGW = 1, ///< through a gateway, which is told the server's host and port
    };

    struct Param {
        std::string host;
        std::string addressText; ///< dotted, for when the host can't be resolved
        std::string port;
        std::string account; ///< empty for a probe, which only learns the server's version and attributes
        std::string password;
        bool checkVersion = false;
        int version = 0;
        int exchangeFlag = 0;
        AUTH_TYPE authType = AT_NORMAL;
        std::string platform = "qelmar";
        int extraNumber = 0;
        std::string extraText;
        CONNECT_TYPE connectType = CT_NORMAL;
        std::string gatewayHost;
        std::string gatewayPort;
    };

    struct Addiction {
        std::array<int, 2> numbers{}; ///< the report's third and fourth
        std::array<int, 3> values{};  ///< of its keys 1, 2 and 3
    };

    struct ServerInfo {
        int flags = 0;
        int8_t load = 0;
        std::map<int, int> extra;
    };

    /// A server that doesn't answer is never given up: only the owner knows whether anybody waits.
    virtual void start() = 0;
    /// Closes the session and ends this object. Once it returns, the owner is not called again.
    virtual void close() = 0;

    /// False when nothing was queued, as always before the server has let the client in or sent a message of the game:
    /// it would take this one for a part of the login, and hang up. Lets through what the message's `marshal` throws.
    virtual bool send(const aio::Protocol& protocol) = 0;
    virtual bool send(const GNET::Octets& frames) = 0;
    /// A period below a second is taken as a second; 0 or less stops the keep-alive.
    virtual void setupKeepAlive(int periodMs) = 0;

    virtual void sendMatrixCardResponse(const int codes[3]) = 0;
    virtual void sendHandSetResponse(int value) = 0;
    virtual void sendPhoneTokenResponse(int value) = 0;
    virtual void InstantAddCash(std::string_view card, std::string_view password) = 0;
    virtual void GetUserCoupon() = 0;
    virtual void CouponExchange(int first, int second, int third, int fourth) = 0;
    virtual void SSOGetTicket(const SSOGetTicketInfo& info) = 0;

    virtual int64_t getId() const = 0;
    /// 0 until the connection is open.
    virtual aio::SessionId GetSessionID() const = 0;
    virtual std::string getHostAddress() const = 0;
    /// False until the server has sent a report.
    virtual bool getAddiction(Addiction& addiction) const = 0;
    /// False until a probe has finished.
    virtual bool getServerInfo(ServerInfo& info) const = 0;
    /// The expected version, or the one a probe found.
    virtual int getServerVersion() const = 0;
    virtual int getSecureLevel() const = 0;
    virtual int getServerPing() const = 0;
    /// How many keep-alives have left since the last echo, not counting those whose echo waits behind a full backlog.
    virtual int getUnansweredKeepAlives() const = 0;
    bool IsCanEnterWorld() const { return true; }

    struct Closer {
        void operator()(Login* login) const { login->close(); }
    };

protected:
    virtual ~Login() = default;
};

using LoginPtr = std::unique_ptr<Login, Login::Closer>;

/// Registers the login server's messages and starts the network thread.
void startup();
/// Closes all sessions and ends the network thread. Logins that are left can only be closed.
void cleanup();

/// A login that waits for its `start`. Throws std::logic_error outside startup and cleanup.
LoginPtr newLogin(Login::Param param, ILoginUI& owner);
/// Null once it is closed.
Login* getLogin(int64_t id);

/// For an owner without a task queue of its own: `dispatch` pushes, and ProcessProtocol, called on the owner's
/// thread, processes all that has come.
void PushProtocol(aio::Manager* manager, aio::SessionId sid, std::unique_ptr<aio::Protocol> protocol);
void ProcessProtocol();

} // namespace authc
