#pragma once

// The company of fellow travellers, who answer, make friends and join the team, and of the server's other players.

#include "protocol/move_records.h"
#include "samples/server/game/game_server.h"

namespace sample {

struct Whereabouts;

/// A line of the chat has no message class; features/chat/init.lua reads it.
struct ChatLine {
    static constexpr uint32_t kType = 0xC1772;

    GNET::Octets encode() const;

    int channel = 1;
    int64_t roleId = 0;
    std::wstring name;
    std::wstring markup;
    int titleId = 0;
    int camp = 0;
    int recruitKind = 0;
};

void say(const Player& player, const ChatLine& line);
/// Travellers take a moment to think.
void answerSoon(const Player& player, std::function<void(Player&)> answer);
/// One after the other of what travellers like to say.
std::wstring smallTalk(const Player& player);
int schoolOf(const kestal::gsp::move::RoleBasicOctets& looks);

struct Team {
    /// In marching order, the leader first; the player is one of them. Empty without a team.
    std::vector<int64_t> members;
    /// The player has stepped away from it, and walks alone.
    bool isPlayerAway = false;

    bool isLedBy(int64_t id) const { return !members.empty() && members.front() == id; }
};
Team& teamOf(const Player& player);
/// Whom a fight of the player finds together, in marching order; at least himself.
std::vector<int64_t> companyOf(const Player& player);
/// The leader takes the player along.
void leadTo(const Player& player, int64_t leader, const Whereabouts& place);
/// The player has run from a fight, and walks alone if his leader is still in it.
void desertLeader(const Player& player);
/// To the player's team: his level and health.
void showCondition(const Player& player);

void teachChat(GameServer& server);
void teachFriends(GameServer& server);
void teachTeams(GameServer& server);

} // namespace sample
