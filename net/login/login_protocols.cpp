/*
 * Keeps the table of login messages and hands a received one to its login. The table serves both
 * registration and isLoginProtocol(), which the manager's routing relies on.
 */
#include "net/login/login_protocols.h"

#include "net/login/login_impl.h"
#include "net/login/login_manager.h"
#include "net/protocol/handlers.h"

void gnet::LoginProtocol::Process(aio::Manager*, aio::SessionId sid)
{
    // Not the manager that was passed: a message may still be queued when that one is gone.
    const auto manager = authc::getLoginManager();
    const auto login = manager ? manager->findLoginBySession(sid) : nullptr;
    if (login)
        login->process(*this);
    tellFate(*this, login ? "handled" : "dropped, for its login has ended");
}

namespace authc {
namespace {

using namespace gnet;

template <class... T>
constexpr std::array kStubsOf{aio::Protocol::TStub<T>...};

// A message left out here isn't just unregistered: isLoginProtocol() denies it, so before the keys
// it is refused, and after them it counts as game traffic and opens the login for sending.
constexpr auto kStubs =
    kStubsOf<AddictionControl, AnnounceForbidInfo, Challenge, CouponExchangeRep, CouponExchangeReq, ErrorInfo,
             GetUserCouponRep, GetUserCouponReq, InstantAddCashRep, InstantAddCashReq, KeepAlive, KeyExchange,
             MatrixChallenge, MatrixResponse, OnlineAnnounce, PortForward, Response, SSOGetTicketRep, SSOGetTicketReq>;

} // namespace

void RegisterProtocols()
{
    for (const auto& stub : kStubs)
        aio::Protocol::AddStub(stub);
}

void UnregisterProtocols()
{
    for (const auto& stub : kStubs)
        aio::Protocol::DelStub(stub);
}

bool isLoginProtocol(uint32_t type)
{
    // Compares the type with every stub, which is cheap for so short a table.
    return std::ranges::count(kStubs, type, &aio::Protocol::Stub::type) > 0;
}

} // namespace authc
