// The steps from the server's challenge to its word that the client is online. Each is taken only in its turn.

#include "net/login/login_impl.h"
#include "net/login/login_manager.h"
#include "net/security/hashes.h"

namespace authc {
namespace {

using GNET::Octets;
using GNET::Security;

constexpr size_t kNonceSize = 16;
constexpr int kKeepAlivePeriodMs = 5000;
constexpr int kMatrixRows = 8;
constexpr int kMatrixCells = 80;

Octets MakePassword(const Login::Param& param)
{
    return GNET::MD5Hash::Digest(Octets(param.account).append(base::bytesOf(param.password)));
}

// Returns the HMAC-MD5 of the bytes, keyed with the MD5 digest of account and password joined.
// `bytes` is a copy that Final overwrites with the result.
Octets signWithPassword(const Login::Param& param, Octets bytes)
{
    GNET::HMAC_MD5Hash mac;
    mac.SetParameter(MakePassword(param));
    mac.Update(bytes);
    mac.Final(bytes);
    return bytes;
}

Octets GenerateKeyByPassword(const Login::Param& param, const Octets& nonce)
{
    return signWithPassword(param, Octets(param.account).append(nonce.view()));
}

// Null when the random source throws; the key exchange then fails too, instead of going on without
// a fresh nonce.
std::optional<Octets> freshNonce()
{
    try {
        Octets nonce;
        GNET::Random().Update(nonce.resize(kNonceSize));
        return nonce;
    } catch (const std::runtime_error&) {
        return std::nullopt;
    }
}

} // namespace

void LoginImpl::on(const gnet::Challenge& challenge)
{
    if (m_awaited != Step::Challenge)
        return failStep(challenge, "ProcessChallenge");
    // Before the version check, since a probe is there to learn the version.
    if (m_param.account.empty())
        return finishProbe(challenge);
    if (m_param.checkVersion && challenge.version != m_param.version)
        return end(Action::WrongVersion, challenge.version, "version not match");
    if (!ProcessChallenge(challenge))
        return failStep(challenge, "ProcessChallenge");
    m_awaited = Step::KeyExchange;
}

void LoginImpl::finishProbe(const gnet::Challenge& challenge)
{
    const gnet::ServerAttr& attributes = challenge.attributes;
    m_serverInfo = ServerInfo{attributes.flags, attributes.load, attributes.extra};
    m_param.version = challenge.version;
    end(Action::ProbeFinished, 0, "server attr");
}

bool LoginImpl::ProcessChallenge(const gnet::Challenge& challenge)
{
    // A token is sent as it is. Only the digest needs the nonce, so only then is its size checked.
    const bool withToken = m_param.authType == AT_AUANY;
    if (!withToken && challenge.nonce.size() != kNonceSize)
        return false;
    gnet::Response response;
    response.account = Octets(m_param.account);
    response.response = withToken ? Octets(m_param.password) : signWithPassword(m_param, challenge.nonce);
    response.authType = m_param.authType;
    response.platform = Octets(m_param.platform);
    response.extraNumber = m_param.extraNumber;
    response.extraText = Octets(m_param.extraText);

    // A response that is too long would leave both sides waiting. A closed session, in contrast, reports itself.
    const Octets frame = response.encode();
    sendNow(frame);
    return !frame.empty();
}

void LoginImpl::on(const gnet::KeyExchange& exchange)
{
    // The step is tested first, so a message out of turn changes no keys.
    if (m_awaited != Step::KeyExchange || !ProcessKeyExchange(exchange.nonce))
        return failStep(exchange, "ProcessKeyExchange");
    // Not earlier: both keys are derived from account and password.
    forgetCredentials();
    m_awaited = Step::OnlineAnnounce;
}

bool LoginImpl::ProcessKeyExchange(const Octets& serverNonce)
{
    const std::optional<Octets> nonce = freshNonce();
    if (!nonce)
        return false;
    // Both keys are set before the answer is sent. It goes out under the new output key, made from
    // the server's nonce, and it tells the server the nonce for the input key, so enciphered input
    // can follow at once.
    m_manager->SetOSecurity(m_sid, Security::kARCFour, GenerateKeyByPassword(m_param, serverNonce));
    m_manager->SetISecurity(m_sid, Security::kDecompressARCFour, GenerateKeyByPassword(m_param, *nonce));
    gnet::KeyExchange answer;
    answer.nonce = *nonce;
    answer.flag = m_param.exchangeFlag;
    sendNow(answer.encode());
    return true;
}

void LoginImpl::on(const gnet::OnlineAnnounce& announce)
{
    if (m_awaited != Step::OnlineAnnounce)
        return failStep(announce, "ProcessOnlineAnnounce");
    m_awaited = Step::Nothing;
    m_isOpen = true;
    m_secureLevel = announce.secureLevel;
    setupKeepAlive(kKeepAlivePeriodMs);
    // Comes last, so that the owner finds the login open and can change the keep-alive or close
    // the login from here.
    m_owner.onAuthOk(announce.userId, announce.forOwner[0], announce.forOwner[1], announce.secureLevel);
}

void LoginImpl::on(const gnet::MatrixChallenge& challenge)
{
    // The upper 16 bits choose the kind of question: 0x20005 gives mode 2. The mode is kept, since
    // the later answer depends on it.
    m_matrixMode = static_cast<MatrixMode>(challenge.kind >> 16);
    switch (m_matrixMode) {
    case MatrixMode::HandSet: return m_owner.onAuthHandSet(challenge.value);
    case MatrixMode::PhoneToken: return m_owner.onAuthPhoneToken();
    case MatrixMode::Card: break;
    default: m_matrixMode = MatrixMode::None; return failStep(challenge, "ProcessMatrixChallenge");
    }

    ILoginUI::MatrixCells first;
    ILoginUI::MatrixCells second;
    // The value holds three cell numbers as digits to the base 80, lowest first. 14573 gives 13,
    // 22 and 2, hence first = {6, 7, 3}, within 1 to 8, and second = {1, 2, 0}, within 0 to 9.
    uint32_t cells = challenge.value;
    for (size_t k = 0; k < first.size(); ++k, cells /= kMatrixCells) {
        const int cell = static_cast<int>(cells % kMatrixCells);
        first[k] = cell % kMatrixRows + 1;
        second[k] = cell / kMatrixRows;
    }
    m_owner.onAuthMatrixCard(first, second);
}

void LoginImpl::sendMatrixCardResponse(const int codes[3])
{
    // Two decimal digits for each code: 12, 34 and 56 make 123456, and 1, 2 and 3 make 10203. If
    // the last question wasn't for a card, 0 is sent.
    sendMatrixResponse(m_matrixMode == MatrixMode::Card ? codes[0] * 10000 + codes[1] * 100 + codes[2] : 0);
}

void LoginImpl::sendHandSetResponse(int value)
{
    sendMatrixResponse(m_matrixMode == MatrixMode::HandSet || m_matrixMode == MatrixMode::PhoneToken ? value : 0);
}

void LoginImpl::sendMatrixResponse(int value)
{
    gnet::MatrixResponse response;
    response.response = value;
    sendNow(response.encode());
}

void LoginImpl::failStep(const aio::Protocol& message, const char* step)
{
    end(Action::HandshakeFailed, static_cast<int>(message.getType()), step);
}

void LoginImpl::end(Action action, int code, const char* text)
{
    m_awaited = Step::Ended;
    forgetCredentials();
    m_manager->Close(m_sid, text);
    // The report comes last, as the owner may close the login in it.
    report(action, code, text);
}

void LoginImpl::forgetCredentials()
{
    for (std::string* secret : {&m_param.account, &m_param.password}) {
        // clear() alone would leave the characters in the buffer. The writes are volatile, since
        // the compiler could drop plain ones to memory that isn't read again.
        std::fill_n(static_cast<volatile char*>(secret->data()), secret->size(), '*');
        secret->clear();
    }
}

} // namespace authc
