#include "samples/server/game/game_server.h"

#include "samples/server/game/roles.h"

namespace sample {
namespace {

constexpr size_t kRequestsKept = 1000;

} // namespace

void Player::send(const aio::Protocol& message) const
{
    GNET::OctetsStream payload;
    link.send(message.getType(), message.marshal(payload).view());
}

/// A player's place among those who are online.
class GameServer::Presence {
public:
    Presence(GameServer& server, Link& link) : m_server(server), m_link(link)
    {
        const std::scoped_lock lock(m_server.m_mutex);
        m_server.m_links.insert(&m_link);
    }
    ~Presence()
    {
        const std::scoped_lock lock(m_server.m_mutex);
        m_server.m_links.erase(&m_link);
    }

private:
    GameServer& m_server;
    Link& m_link;
};

GameServer::GameServer(GateRules rules, uint16_t port) : m_rules(std::move(rules))
{
    teachRoles(*this);
    m_listener.emplace([this](Link& link) { serve(link); }, port);
}

void GameServer::serve(Link& link)
{
    Gate gate(link, m_rules);
    if (!gate.admit())
        return;
    const Presence presence(*this, link);
    std::unique_lock lock(m_mutex);
    Player player{link, m_accounts[gate.account()]};
    sendRoleList(player);
    lock.unlock();

    while (std::optional<Frame> request = gate.receive())
        handle(player, std::move(*request));
}

void GameServer::handle(Player& player, Frame request)
{
    const std::scoped_lock lock(m_mutex);
    if (const auto found = m_handlers.find(request.type); found != m_handlers.end())
        Handler(found->second)(player, request);
    if (m_received.size() == kRequestsKept)
        m_received.pop_front();
    m_received.push_back(std::move(request));
}

void GameServer::setAccount(const std::string& name, Account account)
{
    const std::scoped_lock lock(m_mutex);
    m_accounts[name] = std::move(account);
}

void GameServer::on(uint32_t type, Handler handler)
{
    const std::scoped_lock lock(m_mutex);
    m_handlers[type] = std::move(handler);
}

void GameServer::send(const aio::Protocol& message)
{
    GNET::OctetsStream payload;
    send(message.getType(), message.marshal(payload).view());
}

void GameServer::send(uint32_t type, base::ByteView payload)
{
    const std::scoped_lock lock(m_mutex);
    for (Link* link : m_links)
        link->send(type, payload);
}

void GameServer::disconnectAll()
{
    const std::scoped_lock lock(m_mutex);
    for (Link* link : m_links)
        link->hangUp();
}

size_t GameServer::playerCount()
{
    const std::scoped_lock lock(m_mutex);
    return m_links.size();
}

std::vector<Frame> GameServer::received(uint32_t type)
{
    const std::scoped_lock lock(m_mutex);
    std::vector<Frame> frames;
    std::ranges::copy_if(m_received, std::back_inserter(frames),
                         [=](const Frame& frame) { return frame.type == type; });
    return frames;
}

} // namespace sample
