/*
 * Carries the result of a melee over to a player's lasting state. settle looks up his fighter,
 * writes back the rage and, after a hunt, the wounds, hands over the catch and then picks one
 * ending: the duel's notice, flight, reward or the way home. The player must have an entry in
 * melee.members, as at() throws without one.
 */
#include "samples/server/game/fight/outcome.h"

#include "samples/server/game/character/character.h"
#include "samples/server/game/quests/quests.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"
#include "samples/server/game/social/social.h"

namespace sample {
namespace {

/// Rows of samples/features/fight. The beasts and their pets follow in the same order.
constexpr int kWolf = 301, kWolfPet = 500002;
constexpr int kVictoryTip = 149020, kDefeatTip = 149021, kDuelIsOverTip = 149022;

constexpr int kLastLevelWithAdvice = 19;

std::vector<kestal::gsp::Pet*> petsThatFought(const Player& player, const Melee::Member& member)
{
    std::vector<kestal::gsp::Pet*> pets;
    for (const auto& [key, seenLast] : member.pets)
        if (kestal::gsp::Pet* pet = findPet(player, key)) // it may have been released meanwhile
            pets.push_back(pet);
    return pets;
}

void takeWounds(const Player& player, const Melee::Member& member, const Fighter& hero)
{
    // One who was struck down gets up with half his health: 150 of 300.
    setAttributes(player, {{AttrType::HP, hero.hp > 0 ? hero.hp : hero.maxHp / 2}, {AttrType::MP, hero.mp}});
    const auto pets = petsThatFought(player, member);
    for (kestal::gsp::Pet* pet : pets) {
        pet->hp = member.pets.at(pet->key).hp;
        pet->mp = member.pets.at(pet->key).mp;
    }
    // Comes after the pets have their wounds, so that the reserves meet their health as the fight
    // left it.
    drawOnReserves(player, pets);
}

/// The client has counted the wounds of a duel.
void forgetWounds(const Player& player, const Melee::Member& member)
{
    restore(player, 0, 0);
    for (const kestal::gsp::Pet* pet : petsThatFought(player, member))
        sendPet(player, *pet);
}

void reward(Player& player, const Melee& melee, const Melee::Member& member)
{
    tell(player, kVictoryTip);
    // At level 10 this is 400, and 200 for each pet that took part and can still be found.
    giveExperience(player, 40 * player.role().level);
    for (kestal::gsp::Pet* pet : petsThatFought(player, member))
        giveExperience(player, *pet, 20 * player.role().level);
    giveItem(player, kPelt);
    noteFightWon(player, static_cast<int>(std::ranges::count_if(
                             melee.fighters, [&](const Fighter& one) { return one.isFoeOf(melee.fighters.front()); })));
}

/// A leader takes his followers along.
void carryHome(Player& player)
{
    if (whereIs(player).map != kVillage)
        sendTo(player, kVillage, Whereabouts().pos);
    if (player.role().level <= kLastLevelWithAdvice)
        player.send(kestal::gsp::battle::SDeadLess20());
    else
        tell(player, kDefeatTip);
}

} // namespace

void bringHomeCatch(const Player& player, const Melee& melee)
{
    // A pet's row lies as far from kWolfPet as the beast's from kWolf: 302 gives 500003.
    for (const int beast : melee.members.at(player.role().roleid).caught)
        givePet(player, beast - kWolf + kWolfPet, player.role().level);
}

void settle(Player& player, const Melee& melee)
{
    const Melee::Member& member = melee.members.at(player.role().roleid);
    const auto hero = std::ranges::find(melee.fighters, member.index, &Fighter::index);
    if (hero != melee.fighters.end()) { // else he has only looked on
        // Blows add rage without a limit, so it is cut to the maximum here.
        setAttributes(player, {{AttrType::SP, std::min(hero->rage, attributeOf(player, AttrType::MAX_SP))}});
        melee.kind == Melee::kHunt ? takeWounds(player, member, *hero) : forgetWounds(player, member);
    }
    bringHomeCatch(player, melee);
    // Flight is asked about before the outcome, because the others may go on to win without him.
    if (melee.kind != Melee::kHunt)
        tell(player, kDuelIsOverTip);
    else if (member.hasFled)
        desertLeader(player);
    else if (melee.outcome() == Melee::kWon)
        reward(player, melee, member);
    else
        carryHome(player);
}

} // namespace sample
