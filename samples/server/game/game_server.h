#pragma once

#include "net/protocol/protocol.h"
#include "protocol/common_records.h"
#include "samples/server/link/gate.h"
#include "samples/server/link/listener.h"

#include <any>
#include <chrono>
#include <deque>
#include <set>
#include <typeindex>
#include <unordered_map>

namespace kestal::gsp::npc {
struct SVisitNpc;
}

namespace sample {

class GameServer;

struct Account {
    std::vector<kestal::gsp::RoleInfo> roles;
    int64_t lastPlayed = 0;
    bool inBattle = false;
    /// What the features keep, by role and by its type.
    /// Not one map by both: on ARM, types of unnamed namespaces have no consistent order.
    std::map<int64_t, std::unordered_map<std::type_index, std::any>> states;
};

/// A client that is logged in.
struct Player {
    void send(const aio::Protocol& message) const;

    /// The role that is played, or was played last.
    kestal::gsp::RoleInfo& role() const;

    /// A feature's own record of that role: made on first use, and kept from one login to the next.
    template <class State>
    State& state() const
    {
        std::any& kept = account.states[account.lastPlayed][typeid(State)];
        return kept.has_value() ? std::any_cast<State&>(kept) : kept.emplace<State>();
    }

    GameServer& server;
    Link& link;
    Account& account;
    bool inWorld = false;
};

template <class Message>
Message decode(const Frame& frame)
{
    Message message;
    message.unmarshal(GNET::Octets(frame.payload));
    return message;
}

/// What a feature has made of a visit to an NPC: it has added to the offer or not, or has answered by itself.
enum class Visit { goesOn, taken };

/// A request of the tests: its payload, a whole frame, comes back behind the answers to all earlier requests.
inline constexpr uint32_t kEcho = 0xCFFFF;

/// A server to play the sample game against, on threads of its own. It keeps nothing beyond its own life.
/// Any thread may call it. Handlers run one at a time; what one throws is logged, and play goes on.
class GameServer {
public:
    using Handler = std::function<void(Player&, const Frame&)>;
    using Service = std::function<void(Player&, int64_t npcKey)>;

    /// Knows every feature of the sample game. Port 0 picks a free one.
    explicit GameServer(GateRules rules = {}, uint16_t port = 0);

    const std::string& port() const { return m_listener->port(); }

    /// An account that was never set has no roles.
    void setAccount(const std::string& name, Account account);

    /// Sets what the server does with a request. A feature's second handler for one stops the start; tests replace any.
    void on(uint32_t type, Handler handler);
    template <class Request>
    void on(std::function<void(Player&, const Request&)> handler)
    {
        on(Request::PROTOCOL_TYPE,
           [=](Player& player, const Frame& frame) { handler(player, decode<Request>(frame)); });
    }

    // What the features do for a player, in the order in which they were taught. Filled before anybody logs in.
    /// Their share of the message that lets the role into the world.
    std::vector<std::function<void(Player&, kestal::gsp::RoleDetail&)>> beforeEntry;
    std::vector<std::function<void(Player&)>> afterEntry;
    /// For a player in the world.
    std::vector<std::function<void(Player&, int milliseconds)>> onTick;
    /// The player has left the world, by himself or because the connection has ended.
    std::vector<std::function<void(Player&)>> onLeave;
    /// The client has been told of the map, and has nobody in view: see scene/scene.h.
    std::vector<std::function<void(Player&, int map)>> onEnterMap;
    /// The player has reported a new position.
    std::vector<std::function<void(Player&)>> onWalk;
    /// Their services and quests for the answer.
    std::vector<std::function<Visit(Player&, int npcBaseId, kestal::gsp::npc::SVisitNpc&)>> onVisitNpc;
    /// By the id of the service that the player has chosen: see npc/services.h.
    std::map<int, Service> onService;
    /// Hears of every message that a feature sends. Tests set it before anybody logs in.
    std::function<void(uint32_t type, base::ByteView payload)> onSend;

    /// Time passes only through this, or from `startClock` on.
    void tick(int milliseconds);
    void startClock();
    /// In milliseconds since 1970. Whoever enters the world sets his clock by it.
    int64_t time() const { return m_time; }
    /// A mute server notes requests, but neither answers them nor ticks.
    void setMute(bool mute);
    /// As on a bad line: what comes from now on is answered that much later, and never before what has come earlier.
    void setLag(int milliseconds);
    void forEachPlayer(const std::function<void(Player&)>& action);
    /// Whether any account has a role of that name.
    bool hasRole(const std::wstring& name);
    /// Null when nobody in the world plays that role.
    Player* findPlayer(int64_t role);
    /// A feature's record of any role, whether somebody plays it or not. Null when there is none yet.
    template <class State>
    State* findState(int64_t role)
    {
        const std::scoped_lock lock(m_mutex);
        for (auto& [name, account] : m_accounts)
            if (const auto states = account.states.find(role); states != account.states.end())
                if (const auto state = states->second.find(typeid(State)); state != states->second.end())
                    return std::any_cast<State>(&state->second);
        return nullptr;
    }
    /// Nothing happens to a player who isn't in the world.
    void leaveWorld(Player& player);

    /// To every player.
    void send(const aio::Protocol& message);
    void send(uint32_t type, base::ByteView payload);
    void disconnectAll();
    size_t playerCount();

    /// How many requests have come at all.
    size_t requestCount();
    void forgetRequests();
    /// The requests that have come, the earliest first. Only the latest thousand are kept.
    std::vector<Frame> received();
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
    struct LateRequest {
        Player* player;
        Frame request;
        int64_t due;
    };

    void serve(Link& link);
    /// The later login counts: whoever plays the account returns to the login screen.
    void sendAway(const Account& account);
    void handle(Player& player, Frame request);
    void answer(Player& player, const Frame& request);
    void answerLateRequests();
    /// In the system's log, once.
    void tellUnanswered(uint32_t type);

    const GateRules m_rules;
    std::recursive_mutex m_mutex;
    std::map<std::string, Account> m_accounts;
    std::map<uint32_t, Handler> m_handlers;
    std::set<uint32_t> m_unanswered;
    std::set<Player*> m_players;
    std::deque<Frame> m_received;
    size_t m_requestCount = 0;
    int64_t m_time = std::chrono::system_clock::now().time_since_epoch() / std::chrono::milliseconds(1);
    bool m_mute = false;
    int m_lag = 0;
    std::deque<LateRequest> m_lateRequests;
    // Last: their threads use all of the above.
    std::optional<Listener> m_listener;
    std::jthread m_clock;
};

} // namespace sample
