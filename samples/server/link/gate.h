#pragma once

// The server's half of the login.

#include "samples/server/link/link.h"

#include <functional>
#include <map>

namespace sample {

// Types of frames.
inline constexpr uint32_t kKeepAlive = 100;
inline constexpr uint32_t kChallenge = 101;
inline constexpr uint32_t kErrorInfo = 102;
inline constexpr uint32_t kResponse = 103;
inline constexpr uint32_t kKeyExchange = 106;
inline constexpr uint32_t kOnlineAnnounce = 110;

// Codes of kErrorInfo, at which a client returns to the login screen.
inline constexpr int kWrongPassword = 3;
inline constexpr int kPlayedElsewhere = 20;
inline constexpr int kUserId = 4711;
inline constexpr int kSecureLevel = 2;

/// Ways to put a client to the test.
enum class Misbehaviour {
    None,
    ByteByByte,
    ShortNonce,
    KeysBeforeChallenge,
    AnnounceWithoutKeys,
    AnnounceInClear, ///< in one write with the key exchange
    // The rest come after a sound login.
    SecondKeyExchange,
    Silence, ///< no keep-alive is echoed
    CutFrame,
    HugeFrame,
    BrokenCompression,
};

struct GateRules {
    /// Passwords, or tokens, by account. With none, everybody is let in whose password is the account's name, and
    /// everybody with a token.
    std::map<std::string, std::string> passwords;
    int version = 1;
    int load = 40;
    /// Plays the gateway too, and expects this preface.
    std::string preface;
    Misbehaviour misbehaviour = Misbehaviour::None;
    /// What is said between the keys and the announcement that the client is online.
    std::function<void(Link&)> beforeAnnounce = [](Link&) {};
};

void refuse(Link& link, int code, std::string_view why);

/// Leads one connection through the login, then hands out the client's frames.
class Gate {
public:
    Gate(Link& link, GateRules rules) : m_link(link), m_rules(std::move(rules)) {}

    /// True when the client is online; false for a probe, a refusal, or a misbehaviour that ends the login.
    bool admit();
    /// The next frame that isn't a keep-alive; nothing once the connection has ended.
    std::optional<Frame> receive();

    const std::string& account() const { return m_account; }
    int exchangeFlag() const { return m_exchangeFlag; }

private:
    bool misbehaves(Misbehaviour how) const { return m_rules.misbehaviour == how; }
    std::optional<Frame> expect(uint32_t type);
    bool checkResponse();
    bool exchangeKeys();
    bool misbehaveOnline();
    bool waitForClientToLeave();
    std::string sign(std::string_view bytes) const;

    Link& m_link;
    const GateRules m_rules;
    std::string m_account;
    std::string m_password;
    int m_exchangeFlag = 0;
};

} // namespace sample
