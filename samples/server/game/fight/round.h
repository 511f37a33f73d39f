#pragma once

// The rules of a round. Nothing in them is left to chance.

#include "protocol/battle.h"
#include "samples/server/game/game_server.h"

namespace sample {

/// The battle index from which the second side stands, and how far behind its owner a pet does.
inline constexpr int kSecondSide = 15, kBehindOwner = 5;

struct Fighter {
    enum Kind { kCharacter = 1, kPet, kMonster };

    bool stands() const { return hp > 0; }
    bool isFoeOf(const Fighter& other) const { return (index >= kSecondSide) != (other.index >= kSecondSide); }

    int index = 0;
    Kind kind = kMonster;
    int64_t id = 0;
    std::wstring name = {};
    int level = 0;
    int shape = 0;
    bool isYoung = false;
    std::map<int8_t, int32_t> components = {};
    int hp = 0, maxHp = 0;
    int mp = 0, maxMp = 0;
    int rage = 0;
    int wardedRounds = 0;
    int attack = 0, defence = 0, speed = 0;
    /// For this round. Without one it attacks.
    std::optional<kestal::gsp::battle::Operation> command = {};
};

/// As the client is told of it.
kestal::gsp::battle::FighterInfo describe(const Fighter& fighter);

struct Melee {
    enum Kind { kHunt, kDuel, kWatched };
    enum Outcome { kOpen, kWon, kLost, kFled };

    Fighter& hero() { return fighters.front(); }
    Outcome outcome() const;
    /// The hero's, in place of the pet before.
    Fighter& join(const kestal::gsp::Pet& pet);

    Kind kind = kHunt;
    /// The hero first, or another in a fight that is only watched.
    std::deque<Fighter> fighters;
    std::vector<Fighter> onlookers;
    /// The rows of the beasts that will be pets when all is over.
    std::vector<int> caught;
    /// The keys of all pets that have fought.
    std::set<int> pets;
    int round = 0;
    int blows = 0;
    bool fled = false;
};

/// Lets all carry out their commands, the fastest first. What is drunk leaves the player's bag, and a pet that is
/// called is the role's fighting pet from then on.
kestal::gsp::battle::SSendRoundScript playRound(const Player& player, Melee& melee);

} // namespace sample
