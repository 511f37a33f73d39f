/*
 * Carries one login from connect to close. start() asks the engine for a connection tagged with
 * m_id, and the manager hands the session back through onConnected(). Messages then arrive at
 * process(), which picks an on() overload by protocol type; the overloads shown here either pass
 * the content to the owner or keep it for a getter. Requests go the other way, through send() and
 * sendNow() to the manager, addressed by m_sid.
 */
#include "net/login/login_impl.h"

#include "net/io/engine.h"
#include "net/login/login_manager.h"

namespace authc {
namespace {

using GNET::Octets;
using GNET::Timer;

constexpr int kShortestKeepAliveMs = 1000;

int64_t nextLoginId()
{
    // Atomic, so that logins made on different threads still get different ids. The first one is
    // 1; 0 isn't handed out.
    static std::atomic<int64_t> last = 0;
    return ++last;
}

// N is deduced from the argument and must fit the field assigned to, so a different number of
// texts in the interface and in the message fails to compile.
template <size_t N>
std::array<Octets, N> toOctets(const std::array<std::string, N>& texts)
{
    std::array<Octets, N> result;
    std::ranges::transform(texts, result.begin(), [](std::string_view text) { return Octets(text); });
    return result;
}

template <size_t N>
std::array<std::string, N> toTexts(const std::array<Octets, N>& octets)
{
    std::array<std::string, N> result;
    std::ranges::transform(octets, result.begin(), &Octets::text);
    return result;
}

// Leaves `out` untouched when nothing is known yet, so callers must look at the result first.
template <class T>
bool copyIfKnown(const std::optional<T>& known, T& out)
{
    if (known)
        out = *known;
    return known.has_value();
}

} // namespace

LoginImpl::LoginImpl(std::shared_ptr<LoginManager> manager, Param param, ILoginUI& owner)
    : m_manager(std::move(manager)), m_owner(owner), m_id(nextLoginId()), m_param(std::move(param)),
      m_keepAlive([this](int64_t nowMs) { onKeepAliveTimer(nowMs); })
{
}

void LoginImpl::start()
{
    // Through a gateway the real host isn't connected to here; onConnected() names it once the
    // gateway has answered.
    const bool direct = m_param.connectType != CT_TGW;
    aio::Engine::getInstance().connect(m_manager, {.host = direct ? m_param.host : m_param.gatewayHost,
                                                   .port = direct ? m_param.port : m_param.gatewayPort,
                                                   .addressText = m_param.addressText,
                                                   .loginId = m_id});
}

void LoginImpl::onConnected(aio::SessionId sid, const std::string& peer)
{
    // Goes out while m_sid is still 0, so nothing that sendNow() addresses by m_sid can get ahead
    // of it. Host "a" and port "80" give the line "Host:a:80".
    if (m_param.connectType == CT_TGW)
        m_manager->Send(sid, Octets("tgw_l7_forward\r\nHost:" + m_param.host + ":" + m_param.port + "\r\n\r\n"));
    m_peer = peer;
    m_sid = sid;
}

void LoginImpl::close()
{
    // Holds a reference to this very object: remove() drops the manager's, and the calls after it
    // still use the members.
    const auto keptAlive = m_manager->findLogin(m_id);
    m_keepAlive.stop();
    // Removed first: a connection that opens meanwhile is then closed either here or by the manager.
    m_manager->remove(m_id);
    m_manager->StopConnecting(m_id);
    m_manager->Close(m_sid, "close");
    forgetCredentials();
}

// Doesn't ask for m_isOpen as send() does, so keep-alives go out whether or not the server has let
// the client in.
bool LoginImpl::sendNow(const Octets& frames)
{
    return m_manager->Send(m_sid, frames);
}

// Compares the type with each listed message in turn. The numbers differ, so at most one on()
// runs: type 102 runs the one for ErrorInfo. The cast relies on the number telling the class, and
// a type that isn't listed does nothing.
template <class... Message>
void LoginImpl::processAnyOf(const gnet::LoginProtocol& message)
{
    ((message.getType() == Message::PROTOCOL_TYPE ? on(static_cast<const Message&>(message)) : void()), ...);
}

void LoginImpl::process(const gnet::LoginProtocol& message)
{
    using namespace gnet;
    // Messages may still be queued when the login ends; they are dropped here.
    if (m_awaited == Step::Ended)
        return;
    // KeepAlive is left out on purpose: the manager has already given the echo to onEcho().
    processAnyOf<Challenge, KeyExchange, OnlineAnnounce, MatrixChallenge, ErrorInfo, AnnounceForbidInfo,
                 AddictionControl, InstantAddCashRep, GetUserCouponRep, CouponExchangeRep, SSOGetTicketRep>(message);
}

void LoginImpl::report(Action action, int code, const std::string& text)
{
    // Without a session there is nothing left to keep alive.
    if (action == Action::SessionClosed)
        m_keepAlive.stop();
    m_owner.onAuthError(action, code, text);
}

void LoginImpl::setupKeepAlive(int periodMs)
{
    // Zero or less turns the timer off, and short periods are raised: 200 becomes 1000, while 5000
    // stays.
    if (periodMs > 0)
        m_keepAlive.start(std::max(periodMs, kShortestKeepAliveMs));
    else
        m_keepAlive.stop();
}

void LoginImpl::onKeepAliveTimer(int64_t nowMs)
{
    gnet::KeepAlive keepAlive;
    keepAlive.value = static_cast<int32_t>(nowMs);
    // An echo can't be taken in while the session isn't being read, so a keep-alive sent then
    // doesn't count as unanswered.
    if (m_manager->IsReading(m_sid))
        ++m_unanswered;
    // Told first, or the echo could reach the owner before the news of what it answers.
    m_owner.OnSendKeepAlive(keepAlive.value);
    sendNow(keepAlive.encode());
}

/// As it arrives: the owner may process no messages for hours.
void LoginImpl::onEcho(const gnet::KeepAlive& echo)
{
    m_unanswered = 0;
    // The value was cut to 32 bits when sent, and the difference is cut likewise, so lost high
    // bits cancel out: with a 64-bit tick of 4294967350 and an echo of 4, the result is 50.
    m_pingMs = static_cast<int32_t>(Timer::GetSystemTick() - echo.value);
    m_owner.OnRecvKeepAlive(echo.value, m_pingMs);
}

void LoginImpl::on(const gnet::ErrorInfo& error)
{
    report(Action::ServerError, error.code, std::string(error.text.text()));
}

void LoginImpl::on(const gnet::AnnounceForbidInfo& announce)
{
    const gnet::RoleForbid& forbid = announce.forbid;
    m_owner.OnAnnounceForbidInfo(forbid.type, forbid.numbers[0], forbid.numbers[1], forbid.reason.view());
}

void LoginImpl::on(const gnet::AddictionControl& control)
{
    // Replaces the earlier report as a whole, so no value of it lingers under a key that the new
    // one leaves out.
    Addiction& addiction = m_addiction.emplace(Addiction{.numbers = {control.numbers[2], control.numbers[3]}});
    for (const gnet::GPair& pair : control.pairs) {
        // Keys count from 1, so key 1 fills values[0]. The peer chooses the keys; those outside
        // the array are skipped.
        if (pair.key >= 1 && pair.key <= std::ssize(addiction.values))
            addiction.values[pair.key - 1] = pair.value;
    }
}

bool LoginImpl::getAddiction(Addiction& addiction) const
{
    return copyIfKnown(m_addiction, addiction);
}

bool LoginImpl::getServerInfo(ServerInfo& info) const
{
    return copyIfKnown(m_serverInfo, info);
}

void LoginImpl::InstantAddCash(std::string_view card, std::string_view password)
{
    gnet::InstantAddCashReq request;
    request.card = Octets(card);
    request.password = Octets(password);
    send(request);
}

void LoginImpl::on(const gnet::InstantAddCashRep& reply)
{
    // The third number isn't passed on.
    m_owner.OnInstantAddCashRep(reply.numbers[0], reply.numbers[1], reply.numbers[3]);
}

void LoginImpl::on(const gnet::GetUserCouponRep& reply)
{
    m_owner.OnGetUserCouponRep(reply.numbers);
}

void LoginImpl::CouponExchange(int first, int second, int third, int fourth)
{
    gnet::CouponExchangeReq request;
    // The message has five numbers and the caller gives four; the first is sent as 0.
    request.numbers = {0, first, second, third, fourth};
    send(request);
}

void LoginImpl::on(const gnet::CouponExchangeRep& reply)
{
    m_owner.OnCouponExchangeRep(reply.numbers);
}

void LoginImpl::SSOGetTicket(const SSOGetTicketInfo& info)
{
    gnet::SSOGetTicketReq request;
    request.user.kind = info.user.kind;
    request.user.id = info.user.id;
    request.user.texts = toOctets(info.user.texts);
    request.numbers = info.numbers;
    request.texts = toOctets(info.texts);
    send(request);
}

void LoginImpl::on(const gnet::SSOGetTicketRep& reply)
{
    m_owner.OnSSOGetTicketRep(reply.result, {reply.user.kind, reply.user.id, toTexts(reply.user.texts)},
                              toTexts(reply.texts));
}

} // namespace authc
