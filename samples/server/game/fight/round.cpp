/*
 * Reckons one round of a melee and writes it down as a script for the client. playRound puts the
 * fighters in order of speed and gives each a Turn, which changes the fighters directly and
 * returns what is to be shown; endOfRound then counts down the wards. Later turns thus see the
 * health, rage and wards that earlier ones left. There is no chance in it: critical blows and
 * dodges follow from a count of blows kept in the melee. The commands must be set before
 * playRound, which clears them at the end.
 */
#include "samples/server/game/fight/round.h"

#include "protocol/pet.h"
#include "samples/server/game/role/role.h"

namespace sample {
namespace {

using namespace kestal::gsp::battle;

constexpr int kBlowsPerCritical = 5;
constexpr int kBlowsPerDodge = 3;
constexpr int kRagePerBlow = 30;
constexpr int kTooStrongTip = 141614, kTooManyPetsTip = 143417;

/// A row of samples/features/battlers.
constexpr int kWard = 501001;
constexpr int kRoundsOfWard = 2, kWardIsGone = -1;
/// Whoever joins with it lies on the ground.
constexpr int kLiesDefeated = 500033;

/// A row of samples/features/fight, and when it is heard.
constexpr int kHowl = 9020, kBeforeTurn = -1;

// What a skill costs and whom it reaches. An art that names no cost of its own takes 10 mp and no
// rage.
struct Art {
    enum Reach { kOneFoe, kAllFoes, kOneFriend };
    Reach reach;
    /// Of the caster's attack.
    int percent;
    int mp = 10;
    int rage = 0;
};

/// The skills of all schools end alike; a pet's strike one foe.
Art artOf(int skill)
{
    constexpr int kRoar = 400001;

    // Has to be asked first by its full id: its last three digits are 1, which the switch would
    // take for a strike at one foe.
    if (skill == kRoar)
        return {.reach = Art::kAllFoes, .percent = 100, .mp = 0, .rage = 60};
    switch (skill % 1000) {
    case 102: return {Art::kAllFoes, 70};
    case 201: return {Art::kOneFriend, 150};
    default: return {Art::kOneFoe, 150};
    }
}

/// The level of the acupoint that has opened the skill, as a bonus in percent.
int trainingOf(const Player& player, int skill)
{
    const std::map<int, int>& levels = recordOf(player).acupoints;
    // The acupoint is the skill's id without its last two digits: 100201 belongs to 1002. At level
    // 7 it adds 7 percent, and a skill whose acupoint isn't found adds nothing.
    const auto acupoint = levels.find(skill / 100);
    return acupoint != levels.end() ? acupoint->second : 0;
}

// hp and mp are changes, not new values: negative for a loss, positive for a gain.
NewDemoResult resultOn(const Fighter& target, int bits, int hp = 0, int mp = 0)
{
    NewDemoResult result;
    result.targetid = target.index;
    result.resultmap = {{NewDemoResult::HP, hp}, {NewDemoResult::MP, mp}, {NewDemoResult::TARGET_BITS, bits}};
    return result;
}

DemoBuff changeOfWard(const Fighter& bearer, int rounds)
{
    DemoBuff change;
    change.battleid = bearer.index;
    change.buffid = kWard;
    change.buffdata = rounds;
    return change;
}

// Gives no more than is missing, and reports what was really given. With 250 of 300 health a
// remedy of 80 mends 50.
NewDemoResult mend(Fighter& target, Remedy remedy)
{
    const int hp = std::min(remedy.hp, target.maxHp - target.hp), mp = std::min(remedy.mp, target.maxMp - target.mp);
    target.hp += hp;
    target.mp += mp;
    return resultOn(target, ResultBits::HP_CHANGE | ResultBits::MP_CHANGE, hp, mp);
}

// Force 100 against defence 30 leaves 85; a ward makes it 43, and a defending target takes 15 of
// that. Both divisions round up, so a blow costs at least 1. The result shows the whole damage,
// even where less health was left.
NewDemoResult wound(Fighter& target, int force, int bits = 0)
{
    int damage = std::max(force - target.defence / 2, 1);
    if (target.wardedRounds > 0)
        damage = (damage + 1) / 2;
    // The command stays in place until the round is over, so defending helps against faster foes
    // as well as slower ones.
    if (target.command && target.command->operatetype == Operation::DEFENCE) {
        damage = (damage + 2) / 3;
        bits |= ResultBits::DEFENCE;
    }
    target.hp = std::max(target.hp - damage, 0);
    if (!target.stands())
        bits |= target.kind == Fighter::kCharacter ? ResultBits::DEATH : ResultBits::FLIES_OUT;
    NewDemoResult result = resultOn(target, ResultBits::HP_CHANGE | bits, -damage);
    if (target.kind == Fighter::kCharacter) {
        target.rage += kRagePerBlow;
        result.resultmap[NewDemoResult::SP] = kRagePerBlow;
        result.resultmap[NewDemoResult::TARGET_BITS] |= ResultBits::SP_CHANGE;
    }
    return result;
}

/// One fighter's turn.
struct Turn {
    NewResultItem play()
    {
        demo.execute.attackerid = actor.index;
        demo.execute.operatetype = command.operatetype;
        // Without a player at hand the turn is a plain attack, so the other branches may rely on
        // player not being null.
        switch (player ? command.operatetype : Operation::ATTACK) {
        case Operation::SKILL: cast(); break;
        case Operation::ITEM: useItem(); break;
        case Operation::SUMMON: summon(); break;
        case Operation::ESCAPE: flee(); break;
        default: attack();
        }
        return demo;
    }

    std::vector<Fighter*> standing(bool foes) const
    {
        std::vector<Fighter*> found;
        for (Fighter& other : melee.fighters)
            if (other.stands() && other.isFoeOf(actor) == foes)
                found.push_back(&other);
        return found;
    }

    /// The one that was aimed at, while it stands. Beasts and companions take their foes in turn.
    Fighter& target(bool foe) const
    {
        // The aim is sought only on the side the action is meant for, so an attack aimed at a
        // friend goes to a foe instead. With foe set, at least one must be standing; playRound
        // sees to that by giving turns only while the outcome is open.
        const std::vector<Fighter*> choice = standing(foe);
        if (const auto aimedAt = std::ranges::find(choice, command.aim, &Fighter::index); aimedAt != choice.end())
            return **aimedAt;
        if (!foe)
            return actor;
        // At place 13 in round 2, with four foes standing, (2 + 13) % 4 = 3 picks the fourth.
        // Characters and pets fall back on the first.
        return *choice[actor.kind == Fighter::kMonster ? (melee.round + actor.index) % choice.size() : 0];
    }

    void attack()
    {
        demo.execute.operatetype = Operation::ATTACK;
        Fighter& victim = target(true);
        // All fighters share this count. The dodge is asked about first, so the fifteenth blow
        // misses a pet but is critical against anyone else. The half more of a critical blow is
        // added before defence is taken off.
        ++melee.blows;
        if (victim.kind == Fighter::kPet && melee.blows % kBlowsPerDodge == 0)
            demo.demoresults = {resultOn(victim, ResultBits::DODGE)};
        else if (melee.blows % kBlowsPerCritical == 0)
            demo.demoresults = {wound(victim, actor.attack * 3 / 2, ResultBits::CRITICAL)};
        else
            demo.demoresults = {wound(victim, actor.attack)};
    }

    void cast()
    {
        const Art art = artOf(command.operateid);
        // Whoever can't pay strikes a plain blow and spends nothing.
        if (actor.mp < art.mp || actor.rage < art.rage)
            return attack();
        // The script carries the cost as a negative change, which is then added to the caster:
        // with 40 mp and a cost of 10 it shows -10 and leaves 30.
        actor.mp += demo.execute.mpconsume = -art.mp;
        actor.rage += demo.execute.spconsume = -art.rage;
        demo.execute.operateid = command.operateid;
        // An attack of 80 with 150 percent and a training of 7 gives 80 * 157 / 100 = 125.
        const int force = actor.attack * (art.percent + trainingOf(*player, command.operateid)) / 100;
        if (art.reach == Art::kOneFriend) {
            Fighter& warded = target(false);
            demo.demoresults = {mend(warded, {.hp = force})};
            // The current round counts as the first of the two, since endOfRound takes one off
            // right away. Casting again sets the count back to two rather than adding to it.
            demo.demoresults.front().buffs = {changeOfWard(warded, warded.wardedRounds = kRoundsOfWard)};
            return;
        }
        for (Fighter* victim : art.reach == Art::kAllFoes ? standing(true) : std::vector{&target(true)})
            demo.demoresults.push_back(wound(*victim, force));
    }

    void useItem()
    {
        // The command names a stack in the bag, while the script shows the item's id. An item that
        // is no remedy turns into a plain attack and isn't used up.
        const auto* stack = findItem(*player, BagTypes::BAG, command.operateid);
        const int item = stack ? stack->id : 0;
        if (item == kNet)
            return throwNet();
        if (remedyOf(item) == Remedy{})
            return attack();
        demo.execute.operateid = item;
        demo.demoresults = {mend(target(false), remedyOf(item))};
        takeFromStack(*player, BagTypes::BAG, command.operateid, 1);
    }

    /// It holds no beast that still has half its health.
    void throwNet()
    {
        Fighter& beast = target(true);
        const RoleRecord& record = recordOf(*player);
        std::vector<int>& caught = member().caught;
        // Beasts caught in this fight count as pets already, though they are handed over only
        // later: four pets and one catch fill a capacity of five.
        const bool hasRoom = std::ssize(record.pets) + std::ssize(caught) < record.petCapacity;
        // A beast with 140 health at most must be below 70. A failed throw keeps the net, and
        // where both reasons hold, the lack of room is the one told.
        if (!hasRoom || 2 * beast.hp >= beast.maxHp) {
            demo.execute.operatetype = Operation::FAILURE;
            demo.execute.operateid = hasRoom ? kTooStrongTip : kTooManyPetsTip;
            return;
        }
        // Without health the beast gets no more turns and no longer holds its side, so catching
        // the last one wins the fight.
        beast.hp = 0;
        caught.push_back(static_cast<int>(beast.id));
        demo.execute.operateid = kNet;
        demo.demoresults = {resultOn(beast, ResultBits::CAUGHT)};
        takeFromStack(*player, BagTypes::BAG, command.operateid, 1);
    }

    void summon()
    {
        const kestal::gsp::Pet* pet = findPet(*player, command.operateid);
        // The owner's pets hold each one that has joined this fight, so none can be called a
        // second time, whether it fell or was replaced.
        if (!pet || member().pets.contains(pet->key))
            return attack();
        Fighter& newcomer = melee.join(*player, *pet);
        // The newcomer may take over the place of a pet whose turn is still to come. Defending
        // makes playRound pass that place over, and also softens the blows it takes this round.
        newcomer.command.emplace().operatetype = Operation::DEFENCE; // it looks around first
        kestal::gsp::pet::SSetFightPet chosen;
        chosen.petkey = recordOf(*player).fightingPet = pet->key;
        player->send(chosen);
        demo.execute.operateid = pet->key;
        demo.newfighters = {describe(newcomer)};
        demo.demoresults = {resultOn(actor, ResultBits::SUMMONED)};
    }

    /// With all who follow the player. In the first round the beasts are too watchful.
    void flee()
    {
        const bool escapes = melee.round > 1 && actor.kind == Fighter::kCharacter;
        demo.demoresults = {resultOn(actor, escapes ? ResultBits::ESCAPED : 0)};
        if (!escapes)
            return;
        // settle reads this mark on the member, while the marks on the fighters below take his
        // character, pet and companions off the field. Team mates have another player id and fight
        // on.
        member().hasFled = true;
        for (Fighter& own : melee.fighters) {
            own.hasFled |= own.player == actor.player;
            if (own.player == actor.player && own.kind == Fighter::kMonster)
                demo.demoresults.push_back(resultOn(own, ResultBits::ESCAPED));
        }
    }

    Melee::Member& member() const { return melee.members.at(actor.player); }

    /// Null for whoever fights by himself.
    const Player* player;
    Melee& melee;
    Fighter& actor;
    Operation command;
    NewResultItem demo = {};
};

/// Lets the wards fall whose time is up.
NewResultItem endOfRound(Melee& melee)
{
    // A ward cast in round 3 goes from 2 to 1 at the end of that round and falls at the end of
    // round 4.
    NewResultItem end;
    end.execute.operatetype = Operation::ROUND_END;
    for (Fighter& fighter : melee.fighters)
        if (fighter.wardedRounds > 0 && --fighter.wardedRounds == 0)
            end.demoresults.emplace_back(resultOn(fighter, 0)).buffs = {changeOfWard(fighter, kWardIsGone)};
    return end;
}

} // namespace

// Seen from the side of the first fighter, even when he is down himself. Pets alone can't hold a
// side, and loss is asked about first, so a melee where neither side holds counts as lost.
Melee::Outcome Melee::outcome() const
{
    const auto holds = [this](bool foes) {
        return std::ranges::any_of(fighters, [&](const Fighter& one) {
            return one.stands() && one.kind != Fighter::kPet && one.isFoeOf(fighters.front()) == foes;
        });
    };
    return !holds(false) ? kLost : holds(true) ? kOpen : kWon;
}

// Needs the owner's entry in members with its index set. Each owner has one place for a pet, so a
// newcomer overwrites the one before it, along with its command and ward. A known skill turns a
// value of 60 into 72.
Fighter& Melee::join(const Player& player, const kestal::gsp::Pet& pet)
{
    // Rows of samples/features/role and pets, each worth a fifth.
    constexpr int kNimble = 200002, kThickHide = 200003;
    const auto grownBy = [&pet](int skill, int value) {
        const bool isKnown = std::ranges::count(pet.skills, skill, &kestal::gsp::Petskill::skillid) > 0;
        return isKnown ? value * 6 / 5 : value;
    };
    Member& owner = members.at(player.role().roleid);
    const int index = owner.index + kBehindOwner;
    auto place = std::ranges::find(fighters, index, &Fighter::index);
    // The pet that leaves is noted down before it is overwritten; otherwise the wounds it took
    // this round would be lost to settle.
    if (place == fighters.end())
        place = fighters.emplace(place);
    else
        owner.pets[place->petKey] = *place;
    *place = {.index = index,
              .kind = Fighter::kPet,
              .id = pet.id,
              .player = player.role().roleid,
              .petKey = pet.key,
              .name = pet.name,
              .hp = std::max(pet.hp, 1),
              .maxHp = pet.maxhp,
              .mp = pet.mp,
              .maxMp = pet.maxmp,
              .attack = pet.attack,
              .defence = grownBy(kThickHide, pet.defend),
              .speed = grownBy(kNimble, pet.speed)};
    // Noted at once, as summon goes by this entry to tell who has been in the fight.
    owner.pets[pet.key] = *place;
    return *place;
}

FighterInfo describe(const Fighter& fighter)
{
    FighterInfo info;
    info.fightertype = fighter.kind;
    info.dataid = fighter.id;
    info.name = fighter.name;
    info.battleid = fighter.index;
    // A monster has its level in place of a limit.
    info.fighterattrs = {fighter.maxHp, fighter.kind == Fighter::kMonster ? fighter.level : fighter.maxHp, fighter.hp,
                         fighter.shape, fighter.breed};
    info.components = fighter.components;
    if (fighter.wardedRounds > 0)
        info.buffs[kWard] = fighter.wardedRounds;
    if (!fighter.stands())
        info.buffs[kLiesDefeated] = 1;
    return info;
}

SSendRoundScript playRound(GameServer& server, Melee& melee)
{
    std::vector<Fighter*> order;
    for (Fighter& fighter : melee.fighters)
        order.push_back(&fighter);
    // Equal speeds keep the order of the melee: 22, 17 and 22 act as first, third, second.
    std::ranges::stable_sort(order, std::greater(), &Fighter::speed);

    SSendRoundScript script;
    // melee.round is only read here, so whoever calls this must move it on; the howl and the
    // chance to flee both hang on it.
    if (melee.round == 1 && melee.kind == Melee::kHunt) {
        AIAction& howl = script.aiactions.emplace_back();
        howl.executetime = kBeforeTurn;
        howl.battlerid = kSecondSide;
        howl.aiactionid = kHowl;
    }
    for (Fighter* actor : order) {
        const Operation command = actor->command.value_or(Operation());
        // Asked anew before each turn, because an earlier one may have felled this fighter or
        // decided the fight. Defenders leave no entry of their own in the script.
        if (actor->stands() && command.operatetype != Operation::DEFENCE && melee.outcome() == Melee::kOpen)
            script.results.push_back(Turn{server.findPlayer(actor->player), melee, *actor, command}.play());
    }
    script.results.push_back(endOfRound(melee));
    // Comes after all turns, since wound still reads the commands. The copies of the pets bring
    // their state up to date for settle, which takes their wounds from the members and not from
    // the fighters.
    for (Fighter& fighter : melee.fighters) {
        fighter.command.reset();
        if (fighter.kind == Fighter::kPet)
            melee.members.at(fighter.player).pets[fighter.petKey] = fighter;
    }
    return script;
}

} // namespace sample
