#include "samples/server/game/fight/fight.h"

#include "protocol/attr.h"
#include "protocol/msg.h"
#include "samples/server/game/fight/round.h"
#include "samples/server/game/npc/services.h"
#include "samples/server/game/quests/quests.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"

namespace sample {
namespace {

using namespace kestal::gsp;

constexpr int kHeroIndex = 1, kFirstBeastIndex = 15;
constexpr int kAgainstMonsters = 10;
constexpr int kHasChosen = 2;
constexpr int kCarriedPets = 1;

constexpr int kSecondsToChoose = 30;
// In milliseconds. The client commands by itself when its time is up, so it is given a little longer.
constexpr int kOpeningTime = 2000, kCommandTime = (kSecondsToChoose + 3) * 1000, kLastLookTime = 700;

// Rows of samples/features/fight.
constexpr int kShowFamousFight = 9020;
constexpr int kHowl = 9020;
constexpr int kVictoryTip = 149020, kDefeatTip = 149021;

const Pos kDen = cell(58, 56), kWolfPlace = cell(63, 54);
constexpr int kDenReach = 3;

/// Its strength follows the player's level.
struct Beast {
    int row;
    int toughness;
    int lead; ///< in speed, over the player
};
constexpr Beast kPack[] = {{301, 7, 2}, {302, 8, -3}, {303, 4, -5}};

struct Fighting {
    enum Phase { kNone, kOpening, kChoosing, kShowing, kClosing };

    void enter(Phase next, int milliseconds = 0) { phase = next, timeLeft = milliseconds; }

    Phase phase = kNone;
    int timeLeft = 0;
    Melee melee;
    bool isAtDen = false;
};

Melee lineUp(const Player& player)
{
    const auto own = [&](int attribute) { return attributeOf(player, attribute); };
    using A = AttrType;
    Melee melee;
    melee.fighters = {{.index = kHeroIndex,
                       .kind = Fighter::kCharacter,
                       .id = player.role().roleid,
                       .name = player.role().rolename,
                       .hp = std::max(own(A::HP), 1),
                       .maxHp = own(A::MAX_HP),
                       .mp = own(A::MP),
                       .maxMp = own(A::MAX_MP),
                       .rage = own(A::SP),
                       .attack = own(A::ATTACK),
                       .defence = own(A::DEFEND),
                       .speed = own(A::SPEED)}};
    if (const Pet* pet = findPet(player, recordOf(player).fightingPet))
        melee.join(*pet);

    const int level = player.role().level, base = 10 + level;
    for (int index = kFirstBeastIndex; const Beast& beast : kPack)
        melee.fighters.push_back({.index = index++,
                                  .id = beast.row,
                                  .hp = base * beast.toughness,
                                  .maxHp = base * beast.toughness,
                                  .attack = 2 * base + level,
                                  .defence = base,
                                  .speed = base + beast.lead});
    return melee;
}

void askForCommands(const Player& player, Fighting& fight)
{
    battle::SSendRoundStart round;
    round.operatetime = kSecondsToChoose;
    if (++fight.melee.round == 1)
        round.aiactions = {{kFirstBeastIndex, kHowl}};
    fight.enter(Fighting::kChoosing, kCommandTime);
    player.send(round);
}

void showRound(const Player& player, Fighting& fight)
{
    fight.enter(Fighting::kShowing);
    player.send(playRound(player, fight.melee));
}

void takeCommand(Player& player, const battle::CSendAction& action)
{
    auto& fight = player.state<Fighting>();
    if (fight.phase != Fighting::kChoosing)
        return;
    bool allHaveChosen = true;
    for (Fighter& fighter : fight.melee.fighters) {
        if (fighter.kind == (action.ischaracter ? Fighter::kCharacter : Fighter::kPet)) {
            fighter.command = action.operation;
            battle::SSendBattlerOperateState mark;
            mark.battleid = fighter.index;
            mark.state = kHasChosen;
            player.send(mark);
        }
        allHaveChosen &= fighter.kind == Fighter::kMonster || fighter.command || !fighter.stands();
    }
    if (allHaveChosen)
        showRound(player, fight);
}

void goOnAfterRound(Player& player, const battle::CSendRoundPlayEnd&)
{
    auto& fight = player.state<Fighting>();
    if (fight.phase == Fighting::kShowing && fight.melee.outcome() == Melee::kOpen)
        askForCommands(player, fight);
    else if (fight.phase == Fighting::kShowing)
        fight.enter(Fighting::kClosing, kLastLookTime);
}

/// The hero keeps the wounds; the pets are at once as they were before.
void settleHealth(const Player& player, Fighting& fight)
{
    const Fighter& hero = fight.melee.hero();
    setAttributes(player, {{AttrType::HP, hero.stands() ? hero.hp : hero.maxHp / 2},
                           {AttrType::MP, hero.mp},
                           {AttrType::SP, std::min(hero.rage, attributeOf(player, AttrType::MAX_SP))}});
    for (const int key : fight.melee.pets) {
        const Pet* pet = findPet(player, key);
        if (!pet)
            continue;
        attr::SRefreshPetData rested;
        rested.columnid = kCarriedPets;
        rested.petkey = pet->key;
        rested.datas = {{AttrType::HP, static_cast<float>(pet->hp)}, {AttrType::MP, static_cast<float>(pet->mp)}};
        player.send(rested);
    }
}

void endFight(Player& player, Fighting& fight)
{
    const auto tell = [&](int tip) {
        msg::SSendMsgNotify words;
        words.msgid = tip;
        player.send(words);
    };
    fight.enter(Fighting::kNone);
    player.send(battle::SSendBattleEnd());
    settleHealth(player, fight);
    if (fight.melee.outcome() == Melee::kWon) {
        tell(kVictoryTip);
        giveExperience(player, 40 * player.role().level);
        giveItem(player, kPelt);
        noteFightWon(player);
    } else if (fight.melee.outcome() == Melee::kLost) {
        sendTo(player, kVillage, Whereabouts().pos);
        tell(kDefeatTip);
    }
}

void passTime(Player& player, int milliseconds)
{
    auto& fight = player.state<Fighting>();
    if (fight.timeLeft <= 0 || (fight.timeLeft -= milliseconds) > 0)
        return;
    if (fight.phase == Fighting::kOpening)
        askForCommands(player, fight);
    else if (fight.phase == Fighting::kChoosing)
        showRound(player, fight);
    else
        endFight(player, fight);
}

/// Who has fought there must leave before the next fight.
void watchTheDen(Player& player)
{
    const bool isThere = whereIs(player).map == kHills && isNear(whereIs(player).pos, kDen, kDenReach);
    if (!std::exchange(player.state<Fighting>().isAtDen, isThere) && isThere)
        startFight(player);
}

} // namespace

void startFight(Player& player)
{
    auto& fight = player.state<Fighting>();
    if (fight.phase != Fighting::kNone)
        return;
    fight.melee = lineUp(player);
    fight.enter(Fighting::kOpening, kOpeningTime);

    battle::SSendBattleStart start;
    start.battletype = kAgainstMonsters;
    player.send(start);
    battle::SSendAddFighters joining;
    for (const Fighter& fighter : fight.melee.fighters)
        joining.fighters.push_back(describe(fighter, player.role()));
    player.send(joining);
}

void teachFights(GameServer& server)
{
    server.afterEntry.push_back([](Player& player) { player.state<Fighting>().enter(Fighting::kNone); });
    server.onEnterMap.push_back([](Player& player, int map) {
        if (map == kHills)
            showNpc(player, npcKeyOf(kWolfPack), kWolfPack, kWolfPlace, 5);
    });
    server.onVisitNpc.push_back([](Player& player, int baseId, npc::SVisitNpc&) {
        return baseId == kWolfPack ? (startFight(player), Visit::taken) : Visit::goesOn;
    });
    server.onWalk.push_back(watchTheDen);
    server.onTick.push_back(passTime);
    server.on<battle::CSendAction>(takeCommand);
    server.on<battle::CSendRoundPlayEnd>(goOnAfterRound);
    addService(server, kHerald, kShowFamousFight);
}

} // namespace sample
