/*
 * Builds the Melee that each kind of fight starts from, by copying players, pets, travellers and
 * companions into Fighter values with a place on the field. A player's entry in members has to be
 * made before his pet joins, since the pet's place is reckoned from it. In a hunt or a duel the
 * player's own side goes into the list first, because the outcome is judged from the first
 * fighter.
 */
#include "samples/server/game/fight/lineup.h"

#include "samples/server/game/activities/activities.h"
#include "samples/server/game/fight/course.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"
#include "samples/server/game/social/social.h"

namespace sample {
namespace {

constexpr int kFirstWatcher = 31;
/// Behind the characters; the last one is half hidden by the commands.
constexpr int kCompanionPlaces[] = {11, 12, 14, 13};

struct Beast {
    int row;
    int toughness;
    int lead; ///< in speed, over the player
    Fighter::Breed breed = Fighter::kUsual;
};
// Toughness multiplies a base of 10 plus the level. At level 10 the base is 20, so the first beast
// has 140 health and a speed of 22, the third 80 and 15.
constexpr Beast kPack[] = {{301, 7, 2}, {302, 8, -3, Fighter::kYoung}, {303, 4, -5}};

Fighter ownFighter(const Player& player, int index)
{
    using A = AttrType;
    const auto own = [&](int attribute) { return attributeOf(player, attribute); };
    return {.index = index,
            .kind = Fighter::kCharacter,
            .id = player.role().roleid,
            .player = player.role().roleid,
            .name = player.role().rolename,
            .shape = player.role().shape,
            .components = player.role().components,
            .hp = std::max(own(A::HP), 1),
            .maxHp = own(A::MAX_HP),
            .mp = own(A::MP),
            .maxMp = own(A::MAX_MP),
            .rage = own(A::SP),
            .attack = own(A::ATTACK),
            .defence = own(A::DEFEND),
            .speed = own(A::SPEED)};
}

void addOwnFighters(const Player& player, Melee& melee, int index)
{
    melee.members[player.role().roleid].index = index;
    melee.fighters.push_back(ownFighter(player, index));
    if (const kestal::gsp::Pet* pet = findPet(player, recordOf(player).fightingPet))
        melee.join(player, *pet);
}

// Names no player, so its turns are plain attacks. One of level 30 who is held to level 12 gets a
// base of 22, and with it 320 health, 88 attack and 44 defence. The id must be known, as value()
// throws otherwise.
Fighter traveller(int64_t id, int index, int highestLevel = INT_MAX)
{
    const auto looks = travellerOf(id).value();
    const int level = std::min(looks.level, highestLevel), base = 10 + level, hp = 80 + 20 * level;
    return {.index = index,
            .kind = Fighter::kCharacter,
            .id = id,
            .name = looks.rolename,
            .shape = looks.shape,
            .hp = hp,
            .maxHp = hp,
            .attack = 4 * base,
            .defence = 2 * base,
            .speed = base};
}

/// As long as there are places left.
void addCompanions(const Player& player, Melee& melee, size_t& placesTaken)
{
    // placesTaken runs on from one player to the next, so the whole company shares the four
    // places, and whoever comes first fills them.
    for (const auto& [id, values] : companionsInBattle(player)) {
        if (placesTaken == std::size(kCompanionPlaces))
            return;
        const auto value = [&](int attribute) { return static_cast<int>(values.at(attribute)); };
        melee.fighters.push_back({.index = kCompanionPlaces[placesTaken++],
                                  .id = id,
                                  .player = player.role().roleid,
                                  .level = value(AttrType::LEVEL),
                                  .breed = Fighter::kCompanion,
                                  .hp = value(AttrType::MAX_HP),
                                  .maxHp = value(AttrType::MAX_HP),
                                  .attack = value(AttrType::ATTACK),
                                  .defence = value(AttrType::DEFEND),
                                  .speed = value(AttrType::SPEED)});
    }
}

/// Another beast comes for every two who come along.
void addPack(Melee& melee, int level)
{
    // The one taken off is the player himself, and pets don't count. Two team mates and two
    // companions make four followers, so 3 + 2 = 5 beasts come, the last two from the first two
    // rows again.
    const auto followers =
        std::ranges::count_if(melee.fighters, [](const Fighter& one) { return one.kind != Fighter::kPet; }) - 1;
    const int base = 10 + level, size = static_cast<int>(std::size(kPack) + followers / 2);
    for (int number = 0; number < size; ++number) {
        const Beast& beast = kPack[number % std::size(kPack)];
        melee.fighters.push_back({.index = kSecondSide + number,
                                  .id = beast.row,
                                  .level = level,
                                  .breed = beast.breed,
                                  .hp = base * beast.toughness,
                                  .maxHp = base * beast.toughness,
                                  .attack = 2 * base + level,
                                  .defence = base,
                                  .speed = base + beast.lead});
    }
}

} // namespace

Melee lineUpForHunt(const Player& player)
{
    Melee melee;
    const int level = player.role().level;
    std::vector<const Player*> players;
    for (int index = 1; const int64_t id : companyOf(player)) {
        const Player* member = player.server.findPlayer(id);
        // Whoever is fighting already stays out. The index moves on only for those who join, so no
        // place is left empty between them.
        if (member && isFighting(*member))
            continue;
        if (member)
            addOwnFighters(*players.emplace_back(member), melee, index++);
        else
            melee.fighters.push_back(traveller(id, index++, level));
    }
    // Companions wait until all characters stand, and the pack comes last because its size is
    // counted from those already there.
    for (size_t placesTaken = 0; const Player* member : players)
        addCompanions(*member, melee, placesTaken);
    addPack(melee, level);
    return melee;
}

Melee lineUpForDuel(const Player& player, int64_t challenger)
{
    Melee melee{.kind = Melee::kDuel};
    addOwnFighters(player, melee, kSecondSide);
    melee.fighters.push_back(traveller(challenger, 1));
    return melee;
}

Melee lineUpToWatch(const Player& player)
{
    Melee melee{.kind = Melee::kWatched};
    // settle looks for this index among the fighters, finds none there, and so leaves the
    // onlooker's health and rage alone.
    melee.members[player.role().roleid].index = kFirstWatcher;
    melee.fighters = {traveller(kFirstTraveller, 1), traveller(kFirstTraveller + 1, kSecondSide)};
    melee.onlookers = {ownFighter(player, kFirstWatcher)};
    return melee;
}

} // namespace sample
