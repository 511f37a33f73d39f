#include "samples/server/game/fight/lineup.h"

#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"

namespace sample {
namespace {

constexpr int kFirstWatcher = 31;

struct Beast {
    int row;
    int toughness;
    int lead; ///< in speed, over the player
    bool isYoung = false;
};
constexpr Beast kPack[] = {{301, 7, 2}, {302, 8, -3, true}, {303, 4, -5}};

Fighter ownFighter(const Player& player, int index)
{
    using A = AttrType;
    const auto own = [&](int attribute) { return attributeOf(player, attribute); };
    return {.index = index,
            .kind = Fighter::kCharacter,
            .id = player.role().roleid,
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
    melee.fighters = {ownFighter(player, index)};
    if (const kestal::gsp::Pet* pet = findPet(player, recordOf(player).fightingPet))
        melee.join(*pet);
}

Fighter traveller(int64_t id, int index)
{
    const auto looks = travellerOf(id).value();
    const int base = 10 + looks.level, hp = 80 + 20 * looks.level;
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

} // namespace

Melee lineUpForHunt(const Player& player)
{
    Melee melee;
    addOwnFighters(player, melee, 1);
    const int level = player.role().level, base = 10 + level;
    for (int index = kSecondSide; const Beast& beast : kPack)
        melee.fighters.push_back({.index = index++,
                                  .id = beast.row,
                                  .level = level,
                                  .isYoung = beast.isYoung,
                                  .hp = base * beast.toughness,
                                  .maxHp = base * beast.toughness,
                                  .attack = 2 * base + level,
                                  .defence = base,
                                  .speed = base + beast.lead});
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
    melee.fighters = {traveller(kFirstTraveller, 1), traveller(kFirstTraveller + 1, kSecondSide)};
    melee.onlookers = {ownFighter(player, kFirstWatcher)};
    return melee;
}

} // namespace sample
