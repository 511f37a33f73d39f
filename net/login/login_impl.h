/*
 * Holds the state of one login, which two threads share. The manager reports connection, keys and
 * echoes on the network thread, while messages and errors are worked off on the owner's thread.
 * What both sides touch is atomic, or, like m_peer, is written before an atomic that announces it.
 * m_isOpen gates what the owner may send, and m_awaited follows the handshake until the login
 * ends.
 */
#pragma once

#include "net/io/timer.h"
#include "net/login/login.h"
#include "net/login/login_protocols.h"

#include <optional>

namespace authc {

class LoginManager;

class LoginImpl final : public Login {
public:
    LoginImpl(std::shared_ptr<LoginManager> manager, Param param, ILoginUI& owner);

    void start() override;
    void close() override;
    bool send(const aio::Protocol& protocol) override { return send(protocol.encode()); }
    // Returns false and sends nothing until m_isOpen is set. The requests below, such as
    // GetUserCoupon(), pass through this test too.
    bool send(const GNET::Octets& frames) override { return m_isOpen && sendNow(frames); }
    void setupKeepAlive(int periodMs) override;

    void sendMatrixCardResponse(const int codes[3]) override;
    void sendHandSetResponse(int value) override;
    void sendPhoneTokenResponse(int value) override { sendHandSetResponse(value); }
    void InstantAddCash(std::string_view card, std::string_view password) override;
    void GetUserCoupon() override { send(gnet::GetUserCouponReq()); }
    void CouponExchange(int first, int second, int third, int fourth) override;
    void SSOGetTicket(const SSOGetTicketInfo& info) override;

    int64_t getId() const override { return m_id; }
    aio::SessionId GetSessionID() const override { return m_sid; }
    // Reads m_sid first: once it is nonzero, m_peer is complete and no longer changes, so it can
    // be copied without a lock.
    std::string getHostAddress() const override { return m_sid != 0 ? m_peer : std::string(); }
    bool getAddiction(Addiction& addiction) const override;
    bool getServerInfo(ServerInfo& info) const override;
    int getServerVersion() const override { return m_param.version; }
    int getSecureLevel() const override { return m_secureLevel; }
    int getServerPing() const override { return m_pingMs; }
    int getUnansweredKeepAlives() const override { return m_unanswered; }

    // For the manager, on the network thread.
    ILoginUI& owner() const { return m_owner; }
    void onConnected(aio::SessionId sid, const std::string& peer);
    void onInputSecured() { m_inputSecured = true; }
    bool isInputSecured() const { return m_inputSecured; }
    // Game traffic after the keys shows that the server has let the client in, even if its
    // OnlineAnnounce still waits for the owner's thread. Opening here lets the owner answer
    // without waiting for that.
    void onGameMessage() { m_isOpen = true; }
    void onEcho(const gnet::KeepAlive& echo);

    // For the messages, on the owner's thread.
    void process(const gnet::LoginProtocol& message);
    void report(Action action, int code, const std::string& text);

private:
    /// What the handshake waits for.
    enum class Step { Challenge, KeyExchange, OnlineAnnounce, Nothing, Ended };
    /// The high half of a matrix challenge's kind.
    enum class MatrixMode { None = 0, Card = 1, HandSet = 2, PhoneToken = 6 };

    void on(const gnet::Challenge& challenge);
    void on(const gnet::KeyExchange& exchange);
    void on(const gnet::OnlineAnnounce& announce);
    void on(const gnet::MatrixChallenge& challenge);
    void on(const gnet::ErrorInfo& error);
    void on(const gnet::AnnounceForbidInfo& announce);
    void on(const gnet::AddictionControl& control);
    void on(const gnet::InstantAddCashRep& reply);
    void on(const gnet::GetUserCouponRep& reply);
    void on(const gnet::CouponExchangeRep& reply);
    void on(const gnet::SSOGetTicketRep& reply);
    template <class... Message>
    void processAnyOf(const gnet::LoginProtocol& message);

    void finishProbe(const gnet::Challenge& challenge);
    bool ProcessChallenge(const gnet::Challenge& challenge);
    bool ProcessKeyExchange(const GNET::Octets& serverNonce);
    void failStep(const aio::Protocol& message, const char* step);
    void end(Action action, int code, const char* text);
    void forgetCredentials();
    void sendMatrixResponse(int value);
    bool sendNow(const GNET::Octets& frames);

    void onKeepAliveTimer(int64_t nowMs);

    // Login and manager hold each other, so neither is freed until LoginManager::remove() takes
    // the login out of the map.
    const std::shared_ptr<LoginManager> m_manager;
    // Not owned. It must live as long as the manager can reach it through this login, which
    // remove() puts an end to.
    ILoginUI& m_owner;
    // Known before there is a session, so connection attempts, including failed ones, are matched
    // to the login by this.
    const int64_t m_id;
    Param m_param;

    // Is 0 until onConnected(), then the key by which the manager finds the login for incoming
    // traffic.
    std::atomic<aio::SessionId> m_sid = 0;
    std::string m_peer; ///< written once, before m_sid
    // Needs no atomic, since the manager sets and asks it on the network thread.
    bool m_inputSecured = false;

    std::atomic<bool> m_isOpen = false; ///< the server has let the client in, or speaks of the game already
    Step m_awaited = Step::Challenge;
    MatrixMode m_matrixMode = MatrixMode::None;
    std::optional<ServerInfo> m_serverInfo;
    // Empty until the server sends an AddictionControl; getAddiction() returns false until then.
    std::optional<Addiction> m_addiction;
    int m_secureLevel = 0;
    std::atomic<int> m_pingMs = 0;
    // Raised by the timer and cleared by any echo, so it counts the keep-alives since the last
    // echo, not the total lost.
    std::atomic<int> m_unanswered = 0;

    // Declared last, so it is built after the members its callback uses and destroyed before them.
    GNET::PeriodicTimer m_keepAlive;
};

} // namespace authc
