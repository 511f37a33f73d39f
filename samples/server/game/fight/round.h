#pragma once

// The rules of a round. Nothing in them is left to chance.

#include "protocol/battle.h"
#include "samples/server/game/game_server.h"

namespace sample {

/// The battle index from which the second side stands, and how far behind its owner a pet does.
inline constexpr int kSecondSide = 15, kBehindOwner = 5;

struct Fighter {
    enum Kind { kCharacter = 1, kPet, kMonster };
    enum Breed { kUsual = 0, kYoung = 3, kCompanion = 5 };

    bool stands() const { return hp > 0 && !hasFled; }
    bool isFoeOf(const Fighter& other) const { return (index >= kSecondSide) != (other.index >= kSecondSide); }
    /// The server commands all others.
    bool isCommandedByPlayer() const { return player != 0 && kind != kMonster; }

    int index = 0;
    Kind kind = kMonster;
    int64_t id = 0;
    /// The role whom it belongs to; 0 for whoever is no player's.
    int64_t player = 0;
    int petKey = 0;
    std::wstring name = {};
    int level = 0;
    int shape = 0;
    Breed breed = kUsual;
    std::map<int8_t, int32_t> components = {};
    int hp = 0, maxHp = 0;
    int mp = 0, maxMp = 0;
    int rage = 0;
    int wardedRounds = 0;
    int attack = 0, defence = 0, speed = 0;
    bool hasFled = false;
    /// For this round. Without one it attacks.
    std::optional<kestal::gsp::battle::Operation> command = {};
};

/// As the client is told of it.
kestal::gsp::battle::FighterInfo describe(const Fighter& fighter);

struct Melee {
    enum Kind { kHunt, kDuel, kWatched };
    enum Outcome { kOpen, kWon, kLost };

    /// One who plays, or looks on.
    struct Member {
        /// The character's.
        int index = 0;
        bool hasFled = false;
        /// All that have fought, by key, as they were when they left the field.
        std::map<int, Fighter> pets = {};
        /// The rows of the beasts that will be pets when all is over.
        std::vector<int> caught = {};
    };

    /// For the players' side, which has lost when only pets are left of it.
    Outcome outcome() const;
    /// In place of that player's pet before.
    Fighter& join(const Player& player, const kestal::gsp::Pet& pet);

    Kind kind = kHunt;
    /// A player first, or another in a fight that is only watched.
    std::deque<Fighter> fighters;
    std::vector<Fighter> onlookers;
    /// By role.
    std::map<int64_t, Member> members;
    int round = 0;
    int blows = 0;
};

/// Lets all carry out their commands, the fastest first. What is drunk leaves the player's bag, and a pet that is
/// called is the role's fighting pet from then on.
kestal::gsp::battle::SSendRoundScript playRound(GameServer& server, Melee& melee);

} // namespace sample
