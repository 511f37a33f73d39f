#include "samples/server/game/fight/fight.h"

#include "protocol/attr.h"
#include "protocol/task.h"
#include "samples/server/game/fight/lineup.h"
#include "samples/server/game/npc/services.h"
#include "samples/server/game/quests/quests.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"

namespace sample {
namespace {

using namespace kestal::gsp;

constexpr int kWatchedFight = 10, kBetweenPlayers = 21, kAgainstWildBeasts = 30;
constexpr int kHasChosen = 2;
constexpr int kCarriedPets = 1;

constexpr int kSecondsToChoose = 30, kSecondsToWatch = 3;
// In milliseconds. The client commands by itself when its time is up, so it is given a little longer.
constexpr int kOpeningTime = 2000, kPatience = 3000, kLastLookTime = 1500;

// Rows of samples/features/fight.
constexpr int kFightsMenu = 9021, kWatchDuel = 9022, kHaveDuel = 9023, kLendNet = 9024;
/// The beasts and their pets follow in the same order.
constexpr int kWolf = 301, kWolfPet = 500002;
constexpr int kHowl = 9020, kFallingLeaves = 1;
constexpr int kVictoryTip = 149020, kDefeatTip = 149021, kDuelIsOverTip = 149022, kActivitiesTip = 149023;

constexpr int kLastLevelWithAdvice = 19;

constexpr int64_t kChallenger = kFirstTraveller + 1;

const Pos kDen = cell(58, 56), kWolfPlace = cell(63, 54);
constexpr int kDenReach = 3;
/// In milliseconds. A walk to the wolf that its pack has cut short goes on after the fight, and is no second challenge.
constexpr int kTruce = 5000;

struct Fighting {
    enum Phase { kNone, kOpening, kChoosing, kShowing, kClosing };

    void enter(Phase next, int milliseconds = 0) { phase = next, timeLeft = milliseconds; }

    Phase phase = kNone;
    int timeLeft = 0;
    Melee melee;
    bool isAtDen = false;
    int truce = 0;
};

void askForCommands(const Player& player, Fighting& fight)
{
    const bool isWatched = fight.melee.kind == Melee::kWatched;
    battle::SSendRoundStart round;
    round.operatetime = isWatched ? kSecondsToWatch : kSecondsToChoose;
    round.environmentid = fight.melee.kind == Melee::kHunt ? kFallingLeaves : 0;
    if (++fight.melee.round == 1 && fight.melee.kind == Melee::kHunt)
        round.aiactions = {{kSecondSide, kHowl}};
    fight.enter(Fighting::kChoosing, round.operatetime * 1000 + (isWatched ? 0 : kPatience));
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
    if (fight.phase != Fighting::kChoosing || fight.melee.kind == Melee::kWatched)
        return;
    const int hero = fight.melee.hero().index, pet = hero + kBehindOwner;
    bool allHaveChosen = true;
    for (Fighter& fighter : fight.melee.fighters) {
        if (fighter.index == (action.ischaracter ? hero : pet)) {
            fighter.command = action.operation;
            battle::SSendBattlerOperateState mark;
            mark.battleid = fighter.index;
            mark.state = kHasChosen;
            player.send(mark);
        }
        const bool isOwn = fighter.index == hero || fighter.index == pet;
        allHaveChosen &= !isOwn || fighter.command || !fighter.stands();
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

/// The hero keeps the wounds of a hunt. The pets, and who has had a duel, are at once as they were before.
void settleHealth(const Player& player, Fighting& fight)
{
    const Fighter& hero = fight.melee.hero();
    const auto left = [&](int attribute, int afterHunt) {
        return std::pair(attribute, fight.melee.kind == Melee::kHunt ? afterHunt : attributeOf(player, attribute));
    };
    setAttributes(player, {left(AttrType::HP, hero.stands() ? hero.hp : hero.maxHp / 2), left(AttrType::MP, hero.mp),
                           left(AttrType::SP, std::min(hero.rage, attributeOf(player, AttrType::MAX_SP)))});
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
    fight.enter(Fighting::kNone);
    fight.truce = kTruce;
    player.send(battle::SSendBattleEnd());
    settleHealth(player, fight);
    if (fight.melee.kind != Melee::kHunt) {
        tell(player, kDuelIsOverTip);
    } else if (fight.melee.outcome() == Melee::kWon) {
        tell(player, kVictoryTip);
        giveExperience(player, 40 * player.role().level);
        giveItem(player, kPelt);
        noteFightWon(player, std::ranges::count(fight.melee.fighters, Fighter::kMonster, &Fighter::kind));
        for (const int beast : fight.melee.caught)
            givePet(player, beast - kWolf + kWolfPet, player.role().level,
                    [beast](kestal::gsp::Pet& pet) { pet.name = beast == kWolf ? L"Wolf" : L"Boar"; });
    } else if (fight.melee.outcome() == Melee::kLost) {
        sendTo(player, kVillage, Whereabouts().pos);
        if (player.role().level <= kLastLevelWithAdvice)
            player.send(battle::SDeadLess20());
        else
            tell(player, kDefeatTip);
    }
}

void passTime(Player& player, int milliseconds)
{
    auto& fight = player.state<Fighting>();
    fight.truce -= std::min(fight.truce, milliseconds);
    if (fight.timeLeft <= 0 || (fight.timeLeft -= milliseconds) > 0)
        return;
    if (fight.phase == Fighting::kOpening)
        askForCommands(player, fight);
    else if (fight.phase == Fighting::kChoosing)
        showRound(player, fight);
    else
        endFight(player, fight);
}

void meetThePack(Player& player)
{
    if (player.state<Fighting>().truce == 0)
        startFight(player);
}

/// Who has fought there must leave before the next fight.
void watchTheDen(Player& player)
{
    const bool isThere = whereIs(player).map == kHills && isNear(whereIs(player).pos, kDen, kDenReach);
    if (!std::exchange(player.state<Fighting>().isAtDen, isThere) && isThere)
        meetThePack(player);
}

void start(Player& player, const std::function<Melee()>& lineUp)
{
    auto& fight = player.state<Fighting>();
    if (fight.phase != Fighting::kNone)
        return;
    fight.melee = lineUp();
    fight.enter(Fighting::kOpening, kOpeningTime);

    if (fight.melee.kind == Melee::kWatched) {
        battle::SSendWatchBattleStart start;
        start.battletype = kWatchedFight;
        player.send(start);
    } else {
        battle::SSendBattleStart start;
        start.battletype = fight.melee.kind == Melee::kDuel ? kBetweenPlayers : kAgainstWildBeasts;
        start.enemyside = fight.melee.hero().index >= kSecondSide;
        player.send(start);
    }
    battle::SSendAddFighters joining;
    std::ranges::transform(fight.melee.fighters, std::back_inserter(joining.fighters), describe);
    std::ranges::transform(fight.melee.onlookers, std::back_inserter(joining.fighters), describe);
    player.send(joining);
}

void answerChallenge(Player& player, const battle::CSendAgreePK& answer)
{
    if (answer.agree && answer.inviterid == kChallenger)
        start(player, [&] { return lineUpForDuel(player, kChallenger); });
}

void stopWatching(Player& player, const battle::CEndWatchBattle&)
{
    auto& fight = player.state<Fighting>();
    if (fight.phase != Fighting::kNone && fight.melee.kind == Melee::kWatched)
        endFight(player, fight);
}

} // namespace

void startFight(Player& player)
{
    start(player, [&] { return lineUpForHunt(player); });
}

void teachFights(GameServer& server)
{
    server.afterEntry.push_back([](Player& player) { player.state<Fighting>().enter(Fighting::kNone); });
    server.onEnterMap.push_back([](Player& player, int map) {
        if (map == kHills)
            showNpc(player, npcKeyOf(kWolfPack), kWolfPack, kWolfPlace, 5);
    });
    server.onVisitNpc.push_back([](Player& player, int baseId, npc::SVisitNpc&) {
        return baseId == kWolfPack ? (meetThePack(player), Visit::taken) : Visit::goesOn;
    });
    server.onWalk.push_back(watchTheDen);
    server.onTick.push_back(passTime);
    server.on<battle::CSendAction>(takeCommand);
    server.on<battle::CSendRoundPlayEnd>(goOnAfterRound);
    server.on<battle::CSendAgreePK>(answerChallenge);
    server.on<battle::CEndWatchBattle>(stopWatching);
    server.on<task::activelist::CRefreshActivityListFinishTimes>(
        [](Player& player, const auto&) { tell(player, kActivitiesTip); });
    addService(server, kHerald, kFightsMenu);
    addService(server, kHunter, kLendNet, [](Player& player, int64_t) { giveItem(player, kNet); });
    server.onService[kWatchDuel] = [](Player& player, int64_t) {
        start(player, [&] { return lineUpToWatch(player); });
    };
    server.onService[kHaveDuel] = [](Player& player, int64_t) {
        battle::SSendPKRequest challenge;
        challenge.inviterid = kChallenger;
        challenge.invitername = travellerOf(kChallenger)->rolename;
        player.send(challenge);
    };
}

} // namespace sample
