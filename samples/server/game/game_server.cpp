#include "samples/server/game/game_server.h"

#include "base/repeats.h"
#include "base/type_name.h"
#include "protocol/catalogue.h"
#include "samples/server/game/features.h"
#include "samples/server/game/roles.h"

namespace sample {
namespace {

constexpr size_t kRequestsKept = 1000;
constexpr int kTickMs = 100;

/// A feature's mistake is told, and play goes on.
void survive(auto work, auto describe)
{
    try {
        work();
    } catch (const std::exception& error) {
        base::logCounted(base::LogPriority::Error, "server", describe() + (" failed: " + base::reasonOf(error)));
    }
}

} // namespace

void Player::send(const aio::Protocol& message) const
{
    GNET::OctetsStream payload;
    message.marshal(payload);
    if (server.onSend)
        server.onSend(message.getType(), payload.view());
    link.send(message.getType(), payload.view());
}

kestal::gsp::RoleInfo& Player::role() const
{
    return *std::ranges::find(account.roles, account.lastPlayed, &kestal::gsp::RoleInfo::roleid);
}

/// A player's place among those who are online.
class GameServer::Presence {
public:
    Presence(GameServer& server, Player& player) : m_server(server), m_player(player)
    {
        const std::scoped_lock lock(m_server.m_mutex);
        m_server.sendAway(player.account);
        m_server.m_players.insert(&m_player);
    }
    ~Presence()
    {
        const std::scoped_lock lock(m_server.m_mutex);
        m_server.leaveWorld(m_player);
        m_server.m_players.erase(&m_player);
        std::erase_if(m_server.m_lateRequests, [this](const LateRequest& late) { return late.player == &m_player; });
    }

private:
    GameServer& m_server;
    Player& m_player;
};

GameServer::GameServer(GateRules rules, uint16_t port) : m_rules(std::move(rules))
{
    teachRoles(*this);
    teachFeatures(*this);
    m_listener.emplace([this](Link& link) { serve(link); }, port);
}

void GameServer::serve(Link& link)
{
    Gate gate(link, m_rules);
    if (!gate.admit())
        return;
    std::unique_lock lock(m_mutex);
    Player player{*this, link, m_accounts[gate.account()]};
    const Presence presence(*this, player);
    sendRoleList(player);
    lock.unlock();

    while (std::optional<Frame> request = gate.receive())
        handle(player, std::move(*request));
}

void GameServer::tellUnanswered(uint32_t type)
{
    if (m_unanswered.insert(type).second)
        base::log(base::LogPriority::Info, "server", "no feature answers message " + kestal::gsp::nameOf(type));
}

void GameServer::sendAway(const Account& account)
{
    for (Player* player : std::vector(m_players.begin(), m_players.end())) {
        if (&player->account != &account)
            continue;
        leaveWorld(*player);
        m_players.erase(player);
        refuse(player->link, kPlayedElsewhere, "played elsewhere");
    }
}

void GameServer::handle(Player& player, Frame request)
{
    const std::scoped_lock lock(m_mutex);
    if (!m_players.contains(&player)) // sent away
        return;
    if (request.type == kEcho)
        return player.link.sendPlain(request.payload);
    ++m_requestCount;
    if (m_lag > 0 || !m_lateRequests.empty())
        m_lateRequests.push_back({&player, request, m_time + m_lag});
    else
        answer(player, request);
    if (m_received.size() == kRequestsKept)
        m_received.pop_front();
    m_received.push_back(std::move(request));
}

void GameServer::answer(Player& player, const Frame& request)
{
    if (const auto found = m_handlers.find(request.type); found == m_handlers.end())
        tellUnanswered(request.type);
    else if (!m_mute)
        survive([&, handler = found->second] { handler(player, request); },
                [&] { return "the answer to message " + kestal::gsp::nameOf(request.type); });
}

void GameServer::answerLateRequests()
{
    while (!m_lateRequests.empty() && m_lateRequests.front().due <= m_time) {
        const LateRequest late = std::move(m_lateRequests.front());
        m_lateRequests.pop_front();
        if (m_players.contains(late.player))
            answer(*late.player, late.request);
    }
}

void GameServer::setAccount(const std::string& name, Account account)
{
    const std::scoped_lock lock(m_mutex);
    Account& known = m_accounts[name];
    for (Player* player : m_players) {
        if (&player->account == &known)
            leaveWorld(*player); // while there still is the role that he plays
    }
    known = std::move(account);
}

void GameServer::on(uint32_t type, Handler handler)
{
    const std::scoped_lock lock(m_mutex);
    if (!m_listener && m_handlers.contains(type))
        throw std::logic_error("two features answer message " + kestal::gsp::nameOf(type));
    m_handlers[type] = std::move(handler);
}

void GameServer::setLag(int milliseconds)
{
    const std::scoped_lock lock(m_mutex);
    m_lag = milliseconds;
}

void GameServer::forEachPlayer(const std::function<void(Player&)>& action)
{
    const std::scoped_lock lock(m_mutex);
    for (Player* player : m_players)
        action(*player);
}

bool GameServer::hasRole(const std::wstring& name)
{
    const std::scoped_lock lock(m_mutex);
    return std::ranges::any_of(m_accounts, [&](const auto& entry) {
        return std::ranges::count(entry.second.roles, name, &kestal::gsp::RoleInfo::rolename) > 0;
    });
}

Player* GameServer::findPlayer(int64_t role)
{
    Player* found = nullptr;
    forEachPlayer([&](Player& player) {
        if (player.inWorld && player.account.lastPlayed == role)
            found = &player;
    });
    return found;
}

void GameServer::leaveWorld(Player& player)
{
    if (!std::exchange(player.inWorld, false))
        return;
    for (const auto& feature : onLeave)
        survive([&] { feature(player); }, [] { return "what happens when a player leaves"; });
}

void GameServer::tick(int milliseconds)
{
    const std::scoped_lock lock(m_mutex);
    m_time += milliseconds;
    answerLateRequests();
    forEachPlayer([&](Player& player) {
        for (const auto& feature : onTick) {
            if (player.inWorld && !m_mute)
                survive([&] { feature(player, milliseconds); }, [] { return "what happens with time"; });
        }
    });
}

void GameServer::startClock()
{
    m_clock = std::jthread([this](const std::stop_token& stop) {
        for (auto next = std::chrono::steady_clock::now(); !stop.stop_requested();
             std::this_thread::sleep_until(next)) {
            tick(kTickMs);
            next += std::chrono::milliseconds(kTickMs);
        }
    });
}

void GameServer::setMute(bool mute)
{
    const std::scoped_lock lock(m_mutex);
    m_mute = mute;
}

void GameServer::send(const aio::Protocol& message)
{
    GNET::OctetsStream payload;
    send(message.getType(), message.marshal(payload).view());
}

void GameServer::send(uint32_t type, base::ByteView payload)
{
    forEachPlayer([&](Player& player) { player.link.send(type, payload); });
}

void GameServer::disconnectAll()
{
    forEachPlayer([](Player& player) { player.link.hangUp(); });
}

size_t GameServer::playerCount()
{
    const std::scoped_lock lock(m_mutex);
    return m_players.size();
}

size_t GameServer::requestCount()
{
    const std::scoped_lock lock(m_mutex);
    return m_requestCount;
}

void GameServer::forgetRequests()
{
    const std::scoped_lock lock(m_mutex);
    m_received.clear();
}

std::vector<Frame> GameServer::received()
{
    const std::scoped_lock lock(m_mutex);
    return {m_received.begin(), m_received.end()};
}

std::vector<Frame> GameServer::received(uint32_t type)
{
    std::vector<Frame> frames = received();
    std::erase_if(frames, [=](const Frame& frame) { return frame.type != type; });
    return frames;
}

} // namespace sample
