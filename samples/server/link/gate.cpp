#include "samples/server/link/gate.h"

#include <nettle/hmac.h>
#include <random>

namespace sample {
namespace {

constexpr size_t kNonceSize = 16;
constexpr int kTokenLogin = 1;
constexpr uint32_t kUnusedType = 9999;

std::string freshNonce(size_t size = kNonceSize)
{
    std::random_device random;
    std::string nonce(size, '\0');
    std::ranges::generate(nonce, std::ref(random));
    return nonce;
}

base::Bytes keyExchange(std::string_view nonce)
{
    return frameBytes(kKeyExchange, Writer().octets(nonce).int32(0));
}

base::Bytes onlineAnnounce()
{
    return frameBytes(kOnlineAnnounce, Writer().int32(kUserId).int32(2).int32(3).int32(4).int32(5).int32(kSecureLevel));
}

} // namespace

void refuse(Link& link, int code, std::string_view why)
{
    link.send(kErrorInfo, Writer().int32(code).octets(why));
}

std::string Gate::sign(std::string_view text) const
{
    const std::string secret = m_account + m_password;
    uint8_t digest[MD5_DIGEST_SIZE];
    md5_ctx md5;
    md5_init(&md5);
    md5_update(&md5, secret.size(), base::bytesOf(secret).data());
    md5_digest(&md5, sizeof digest, digest);

    hmac_md5_ctx hmac;
    hmac_md5_set_key(&hmac, sizeof digest, digest);
    hmac_md5_update(&hmac, text.size(), base::bytesOf(text).data());
    hmac_md5_digest(&hmac, sizeof digest, digest);
    return std::string(base::textOf(digest));
}

std::optional<Frame> Gate::expect(uint32_t type)
{
    std::optional<Frame> frame = m_link.receive();
    if (frame && frame->type != type)
        throw std::runtime_error("expected a frame of type " + std::to_string(type));
    return frame;
}

bool Gate::admit()
{
    if (!m_rules.preface.empty() && m_link.receivePreface() != m_rules.preface)
        return false;
    if (misbehaves(Misbehaviour::ByteByByte))
        m_link.trickle();
    if (misbehaves(Misbehaviour::KeysBeforeChallenge)) {
        m_link.sendPlain(keyExchange(freshNonce()));
        return waitForClientToLeave();
    }
    if (!checkResponse())
        return false;
    if (misbehaves(Misbehaviour::AnnounceWithoutKeys)) {
        m_link.sendPlain(onlineAnnounce());
        return waitForClientToLeave();
    }
    if (misbehaves(Misbehaviour::AnnounceInClear)) {
        m_link.sendPlain(Writer().raw(keyExchange(freshNonce())).raw(onlineAnnounce()));
        return waitForClientToLeave();
    }
    if (!exchangeKeys())
        return false;
    m_rules.beforeAnnounce(m_link);
    m_link.sendPlain(onlineAnnounce());
    return misbehaveOnline();
}

bool Gate::checkResponse()
{
    const std::string nonce = freshNonce(misbehaves(Misbehaviour::ShortNonce) ? kNonceSize - 1 : kNonceSize);
    m_link.send(kChallenge, Writer().octets(nonce).int32(m_rules.version).int32(0).int8(m_rules.load).compact(0));
    const std::optional<Frame> frame = expect(kResponse);
    if (!frame)
        return false;

    Reader reader(frame->payload);
    m_account = reader.octets();
    const std::string response = reader.octets();
    const bool withToken = reader.int32() == kTokenLogin;
    const auto known = m_rules.passwords.find(m_account);
    const bool open = m_rules.passwords.empty();
    if (open || known != m_rules.passwords.end()) {
        m_password = !open ? known->second : withToken ? response : m_account;
        if (response == (withToken ? m_password : sign(nonce)))
            return true;
    }
    refuse(m_link, kWrongPassword, "wrong password");
    return false;
}

bool Gate::exchangeKeys()
{
    const std::string nonce = freshNonce();
    m_link.setInputKey(base::bytesOf(sign(m_account + nonce)));
    m_link.sendPlain(keyExchange(nonce));
    const std::optional<Frame> frame = expect(kKeyExchange);
    if (!frame)
        return false;
    Reader reader(frame->payload);
    m_link.setOutputKey(base::bytesOf(sign(m_account + reader.octets())));
    m_exchangeFlag = reader.int32();
    return true;
}

bool Gate::misbehaveOnline()
{
    switch (m_rules.misbehaviour) {
    case Misbehaviour::CutFrame: m_link.sendPlain(Writer().compact(kUnusedType).compact(10).int32(0)); return false;
    case Misbehaviour::SecondKeyExchange: m_link.sendPlain(keyExchange(freshNonce())); break;
    case Misbehaviour::HugeFrame: m_link.sendPlain(Writer().compact(kUnusedType).compact(0xFFFFFFFF)); break;
    case Misbehaviour::BrokenCompression: m_link.sendCompressed(MppcCodes().copy(8000, 3).endBlock().bytes); break;
    default: return true;
    }
    return waitForClientToLeave();
}

bool Gate::waitForClientToLeave()
{
    while (m_link.receive()) {
    }
    return false;
}

std::optional<Frame> Gate::receive()
{
    std::optional<Frame> frame;
    while ((frame = m_link.receive()) && frame->type == kKeepAlive) {
        if (!misbehaves(Misbehaviour::Silence))
            m_link.send(kKeepAlive, frame->payload);
    }
    return frame;
}

} // namespace sample
