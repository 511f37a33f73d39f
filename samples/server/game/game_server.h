#pragma once

#include "net/protocol/protocol.h"
#include "protocol/common_records.h"
#include "samples/server/link/gate.h"
#include "samples/server/link/listener.h"

#include <deque>
#include <set>

namespace sample {

struct Account {
    std::vector<kestal::gsp::RoleInfo> roles;
    int64_t lastPlayed = 0;
    bool inBattle = false;
};

/// A client that is logged in.
struct Player {
    void send(const aio::Protocol& message) const;

    Link& link;
    Account& account;
};

template <class Message>
Message decode(const Frame& frame)
{
    Message message;
    message.unmarshal(GNET::Octets(frame.payload));
    return message;
}

/// A server to play the sample game against, on threads of its own. It keeps nothing beyond its own life.
/// Any thread may call it. Handlers run one at a time; one that throws ends its player's connection.
class GameServer {
public:
    using Handler = std::function<void(Player&, const Frame&)>;

    /// Knows the role list, role creation, entering the world and leaving it. Port 0 picks a free one.
    explicit GameServer(GateRules rules = {}, uint16_t port = 0);

    const std::string& port() const { return m_listener->port(); }

    /// An account that was never set has no roles.
    void setAccount(const std::string& name, Account account);

    /// Sets or replaces what the server does with a request.
    void on(uint32_t type, Handler handler);
    template <class Request>
    void on(std::function<void(Player&, const Request&)> handler)
    {
        on(Request::PROTOCOL_TYPE,
           [=](Player& player, const Frame& frame) { handler(player, decode<Request>(frame)); });
    }

    /// To every player.
    void send(const aio::Protocol& message);
    void send(uint32_t type, base::ByteView payload);
    void disconnectAll();
    size_t playerCount();

    /// The requests of one type that have come, the earliest first. Only the latest thousand of all are kept.
    std::vector<Frame> received(uint32_t type);
    template <class Request>
    std::vector<Request> received()
    {
        std::vector<Request> requests;
        for (const Frame& frame : received(Request::PROTOCOL_TYPE))
            requests.push_back(decode<Request>(frame));
        return requests;
    }

private:
    class Presence;

    void serve(Link& link);
    void handle(Player& player, Frame request);

    const GateRules m_rules;
    std::recursive_mutex m_mutex;
    std::map<std::string, Account> m_accounts;
    std::map<uint32_t, Handler> m_handlers;
    std::set<Link*> m_links;
    std::deque<Frame> m_received;
    std::optional<Listener> m_listener; ///< last: its threads use all of the above
};

} // namespace sample
