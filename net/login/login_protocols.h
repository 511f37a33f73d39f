/*
 * Describes each login message as a struct whose `fields` lists its members in wire order. Record
 * turns that list into marshalling and unmarshalling, and Message adds the type number, the size
 * bound and cloning. A received message is processed through LoginProtocol, which passes it to the
 * login of its session. Reordering a `fields` list, or dropping a member from it, changes the wire
 * format, even if the member's value isn't used.
 */
#pragma once

// The messages of the login server. What the client does with them is in handshake.cpp and login_impl.cpp.

#include "net/marshal/containers.h"
#include "net/protocol/protocol.h"

#include <map>
#include <tuple>

namespace gnet {

using GNET::Octets;

/// Marshals what `T::fields` lists, in that order.
template <class T, class Base = GNET::Marshal>
struct Record : Base {
    using Base::Base;

    GNET::OctetsStream& marshal(GNET::OctetsStream& out) const override
    {
        // The cast is sound because T derives from Record<T>; a record must therefore name itself
        // as the first argument. The fold writes from left to right, so a GPair goes out as key,
        // then value.
        std::apply([&](const auto&... field) { (out << ... << field); }, T::fields(static_cast<const T&>(*this)));
        return out;
    }
    const GNET::OctetsStream& unmarshal(const GNET::OctetsStream& in) override
    {
        // `fields` takes its argument by `auto&`, so the same list yields const references for
        // writing and writable ones here. When the data runs out, the exception leaves the fields
        // read so far already overwritten.
        std::apply([&](auto&... field) { (in >> ... >> field); }, T::fields(static_cast<T&>(*this)));
        return in;
    }
};

class LoginProtocol : public aio::Protocol {
public:
    int PriorPolicy() const override { return 1; }
    /// Hands the message to the login that owns the session, if that is still open.
    void Process(aio::Manager* manager, aio::SessionId sid) override;

protected:
    explicit LoginProtocol(uint32_t type) : Protocol(type) {}
};

// For a new message, derive from this with the struct itself as T, a number not yet taken and a
// `fields` list, then add it to kStubs in login_protocols.cpp.
template <class T, uint32_t Type, size_t SizeBound>
struct Message : Record<T, LoginProtocol> {
    static constexpr uint32_t PROTOCOL_TYPE = Type;

    // Record inherits its base's constructors, and so the number reaches LoginProtocol through it.
    Message() : Record<T, LoginProtocol>(Type) {}
    // The bound itself is still allowed: a KeepAlive of 16 bytes passes, one of 17 doesn't.
    bool SizePolicy(size_t size) const override { return size <= SizeBound; }
    // Copies as T, so the message's own fields come along and not just the base.
    std::unique_ptr<aio::Protocol> Clone() const override { return std::make_unique<T>(static_cast<const T&>(*this)); }
};

struct GPair : Record<GPair> {
    int32_t key = 0;
    int32_t value = 0;
    static auto fields(auto& r) { return std::tie(r.key, r.value); }
};

struct ServerAttr : Record<ServerAttr> {
    int32_t flags = 0;
    int8_t load = 0;
    std::map<int32_t, int32_t> extra;
    static auto fields(auto& r) { return std::tie(r.flags, r.load, r.extra); }
};

struct RoleForbid : Record<RoleForbid> {
    int8_t type = 0;
    std::array<int32_t, 2> numbers{};
    Octets reason;
    static auto fields(auto& r) { return std::tie(r.type, r.numbers, r.reason); }
};

struct SSOUser : Record<SSOUser> {
    int8_t kind = 0;
    int64_t id = 0;
    // Always three texts, each with its own length but with no count before them; both ends must
    // agree on the three.
    std::array<Octets, 3> texts;
    static auto fields(auto& r) { return std::tie(r.kind, r.id, r.texts); }
};

/// A message of nothing but numbers that the client passes on unread.
template <class T, uint32_t Type, size_t SizeBound, size_t Count>
struct Numbers : Message<T, Type, SizeBound> {
    // Travels without a count, so Count is part of the format. Numbers that nobody sets go out as
    // 0, as in GetUserCouponReq, which GetUserCoupon() sends as it is.
    std::array<int32_t, Count> numbers{};
    static auto fields(auto& m) { return std::tie(m.numbers); }
};

struct KeepAlive : Message<KeepAlive, 100, 16> {
    int32_t value = 0; ///< the sender's clock; the server echoes it
    static auto fields(auto& m) { return std::tie(m.value); }
};

struct Challenge : Message<Challenge, 101, 65535> {
    Octets nonce;
    int32_t version = 0;
    // A nested record: its fields stand in line after the version, in ServerAttr's own order.
    ServerAttr attributes;
    static auto fields(auto& m) { return std::tie(m.nonce, m.version, m.attributes); }
};

struct ErrorInfo : Message<ErrorInfo, 102, 256> {
    int32_t code = 0;
    Octets text;
    static auto fields(auto& m) { return std::tie(m.code, m.text); }
};

struct Response : Message<Response, 103, 1024> {
    Octets account;
    Octets response;
    int32_t authType = 0;
    Octets platform;
    int32_t extraNumber = 0;
    Octets extraText;
    static auto fields(auto& m)
    {
        return std::tie(m.account, m.response, m.authType, m.platform, m.extraNumber, m.extraText);
    }
};

// A body of 32 bytes has room for a nonce of 27 at most, beside one byte of length and four of
// flag.
struct KeyExchange : Message<KeyExchange, 106, 32> {
    Octets nonce;
    int32_t flag = 0;
    static auto fields(auto& m) { return std::tie(m.nonce, m.flag); }
};

struct PortForward : Message<PortForward, 109, 65536> {
    std::array<int32_t, 3> numbers{};
    Octets data;
    static auto fields(auto& m) { return std::tie(m.numbers, m.data); }
};

// The one login message that LoginManager refuses in clear, because it lets the client in.
struct OnlineAnnounce : Message<OnlineAnnounce, 110, 64> {
    int32_t userId = 0;
    // Read only so that the numbers after them are taken from the right place.
    std::array<int32_t, 2> unused{};
    std::array<int32_t, 2> forOwner{};
    int32_t secureLevel = 0;
    static auto fields(auto& m) { return std::tie(m.userId, m.unused, m.forOwner, m.secureLevel); }
};

struct AnnounceForbidInfo : Message<AnnounceForbidInfo, 119, 384> {
    std::array<int32_t, 2> unused{};
    RoleForbid forbid;
    static auto fields(auto& m) { return std::tie(m.unused, m.forbid); }
};

struct InstantAddCashReq : Message<InstantAddCashReq, 208, 128> {
    // Sent as zeros; they hold the places that the format has before the card.
    std::array<int32_t, 2> unusedHead{};
    Octets card;
    Octets password;
    int32_t unusedTail = 0;
    static auto fields(auto& m) { return std::tie(m.unusedHead, m.card, m.password, m.unusedTail); }
};

// The owner gets the numbers at 0, 1 and 3 of these four.
struct InstantAddCashRep : Numbers<InstantAddCashRep, 209, 64, 4> {};
struct GetUserCouponReq : Numbers<GetUserCouponReq, 216, 32, 1> {};
struct GetUserCouponRep : Numbers<GetUserCouponRep, 217, 128, 7> {};
// The number at 0 is sent as 0, and the caller's four follow it.
struct CouponExchangeReq : Numbers<CouponExchangeReq, 218, 64, 5> {};
struct CouponExchangeRep : Numbers<CouponExchangeRep, 219, 128, 7> {};

struct MatrixChallenge : Message<MatrixChallenge, 551, 64> {
    int32_t kind = 0;
    int32_t value = 0;
    static auto fields(auto& m) { return std::tie(m.kind, m.value); }
};

struct MatrixResponse : Message<MatrixResponse, 552, 64> {
    int32_t response = 0;
    static auto fields(auto& m) { return std::tie(m.response); }
};

// The bound allows 61 pairs: 16 bytes of numbers, one of count and 61 times 8 make 505, and one
// more pair would make 513.
struct AddictionControl : Message<AddictionControl, 556, 512> {
    // LoginImpl keeps only the last two of these.
    std::array<int32_t, 4> numbers{};
    std::vector<GPair> pairs;
    static auto fields(auto& m) { return std::tie(m.numbers, m.pairs); }
};

struct SSOGetTicketReq : Message<SSOGetTicketReq, 8016, 2048> {
    SSOUser user;
    std::array<int32_t, 3> numbers{};
    std::array<Octets, 4> texts;
    static auto fields(auto& m) { return std::tie(m.user, m.numbers, m.texts); }
};

struct SSOGetTicketRep : Message<SSOGetTicketRep, 8017, 2048> {
    int32_t result = 0;
    SSOUser user;
    std::array<Octets, 3> texts;
    static auto fields(auto& m) { return std::tie(m.result, m.user, m.texts); }
};

} // namespace gnet

namespace authc {

void RegisterProtocols();
void UnregisterProtocols();
// True for the types in the login table alone. The manager uses it to tell the login's messages
// from the game's.
bool isLoginProtocol(uint32_t type);

} // namespace authc
