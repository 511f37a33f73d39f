/*
 * Leads a fight through its phases: an opening, then rounds of choosing and showing until the
 * outcome is settled, then a last look and the end. goOn makes each step, called either when the
 * time is up or when the last awaited place has reported. The members share one Fight through
 * their Fighting state, which outlasts a lost connection. A player who drops out is no longer
 * waited for, and on his return he gets the field shown again or learns that all is over.
 */
#include "samples/server/game/fight/course.h"

#include "samples/server/game/fight/outcome.h"
#include "samples/server/game/scene/scene.h"

namespace sample {
namespace {

using namespace kestal::gsp::battle;

constexpr int kWatchedFight = 10, kBetweenPlayers = 21, kAgainstWildBeasts = 30;
constexpr int kFallingLeaves = 1; ///< a row of samples/features/battlers
enum CommandState { kIsBack = 0, kHasChosen = 2, kIsOffLine = 3 };

constexpr int kSecondsToChoose = 30, kSecondsToWatch = 3;
// In milliseconds. The client commands by itself when its time is up, so it is given a little longer.
constexpr int kOpeningTime = 2000, kPatience = 3000, kLastLookTime = 1500;
/// For all to see a round, and from the first who has seen it to the last.
constexpr int kLongestRound = 120'000, kPatienceWithOthers = 10'000;

/// It lives as long as one of its members is there.
struct Fight {
    enum Phase { kOpening, kChoosing, kShowing, kClosing, kOver };

    void enter(Phase next, int milliseconds = 0) { phase = next, timeLeft = milliseconds; }

    GameServer& server;
    Melee melee;
    Phase phase = kOpening;
    int timeLeft = kOpeningTime;
    /// Those whose command, or whose player's report, is still to come.
    std::set<int> awaited = {};
};

/// Kept by a role that has lost its connection, too.
struct Fighting {
    // May point to a fight that is over, for a role that was away when it ended; comeBack clears
    // it.
    std::shared_ptr<Fight> fight;
    bool truce = false;
};

/// Whoever lets the fight go on holds it: it may end with that.
std::shared_ptr<Fight> fightOf(const Player& player)
{
    return player.state<Fighting>().fight;
}

std::vector<Player*> playersIn(const Fight& fight)
{
    std::vector<Player*> players;
    // Leaves out those who are off line and those already released or in another fight. The order
    // is that of the members, which passTime relies on to agree on one first player.
    for (const auto& [role, member] : fight.melee.members)
        if (Player* player = fight.server.findPlayer(role); player && fightOf(*player).get() == &fight)
            players.push_back(player);
    return players;
}

void sendToAll(const Fight& fight, const aio::Protocol& message)
{
    for (const Player* player : playersIn(fight))
        player->send(message);
}

void tellState(const Fight& fight, int place, CommandState state)
{
    SSendBattlerOperateState mark;
    mark.battleid = place;
    mark.state = state;
    sendToAll(fight, mark);
}

void showField(const Player& player, const Fight& fight)
{
    const Melee& melee = fight.melee;
    if (melee.kind == Melee::kWatched) {
        SSendWatchBattleStart start;
        start.battletype = kWatchedFight;
        player.send(start);
    } else {
        SSendBattleStart start;
        start.battletype = melee.kind == Melee::kDuel ? kBetweenPlayers : kAgainstWildBeasts;
        // The place tells the side, as those of the second side begin at kSecondSide. The player
        // must be a member.
        start.enemyside = melee.members.at(player.role().roleid).index >= kSecondSide;
        start.roundnum = melee.round;
        player.send(start);
    }
    SSendAddFighters joining;
    for (const Fighter& fighter : melee.fighters)
        if (fighter.stands() || (fighter.kind == Fighter::kCharacter && !fighter.hasFled))
            joining.fighters.push_back(describe(fighter));
    std::ranges::transform(melee.onlookers, std::back_inserter(joining.fighters), describe);
    player.send(joining);
}

void askForCommands(Fight& fight)
{
    const bool isWatched = fight.melee.kind == Melee::kWatched;
    ++fight.melee.round;
    SSendRoundStart round;
    round.operatetime = isWatched ? kSecondsToWatch : kSecondsToChoose;
    round.environmentid = fight.melee.kind == Melee::kHunt ? kFallingLeaves : 0;
    // A fight with commands gets 30 s and 3 s of patience, 33,000 in all. One that is only watched
    // gets just its 3 s, as no command is to come.
    fight.enter(Fight::kChoosing, round.operatetime * 1000 + (isWatched ? 0 : kPatience));
    sendToAll(fight, round);

    // Waits only for fighters who stand and whose player is there. The others, apart from
    // monsters, are marked at once. If nobody is awaited, the time alone ends this phase.
    for (const Fighter& fighter : fight.melee.fighters) {
        const bool isOffLine = fighter.isCommandedByPlayer() && !fight.server.findPlayer(fighter.player);
        if (fighter.isCommandedByPlayer() && fighter.stands() && !isOffLine)
            fight.awaited.insert(fighter.index);
        else if (fighter.kind != Fighter::kMonster)
            tellState(fight, fighter.index, isOffLine ? kIsOffLine : kHasChosen);
    }
}

void showRound(Fight& fight)
{
    fight.enter(Fight::kShowing, kLongestRound);
    sendToAll(fight, playRound(fight.server, fight.melee));
    // The same set now holds one place for each player, waiting for his report that he has seen
    // the round. Those who have just fled are among them, since they are released only after it.
    for (const Player* player : playersIn(fight))
        fight.awaited.insert(fight.melee.members[player->role().roleid].index);
}

// The caller must hold the fight itself, since this may drop the last other reference to it.
void release(const Player& player)
{
    player.state<Fighting>().fight.reset();
    player.send(SSendBattleEnd());
    showOccupation(player, kAtPeace);
}

void letGo(const Fight& fight, const std::vector<Player*>& players)
{
    // First all: where one is sent, others may follow.
    for (const Player* player : players)
        release(*player);
    for (Player* player : players)
        settle(*player, fight.melee);
}

void letRunnersGo(const Fight& fight)
{
    std::vector<Player*> runners = playersIn(fight);
    // Keeps those who have fled; the rest fight on.
    std::erase_if(runners,
                  [&](const Player* player) { return !fight.melee.members.at(player->role().roleid).hasFled; });
    letGo(fight, runners);
}

void end(Fight& fight)
{
    // Set before anyone is let go, and kept for members who are away: comeBack knows by it that
    // the fight ended without them.
    fight.enter(Fight::kOver);
    letGo(fight, playersIn(fight));
}

void goOn(Fight& fight)
{
    // When the time ran out, places may still be left here, and the next phase would wait for them
    // in vain.
    fight.awaited.clear();
    switch (fight.phase) {
    case Fight::kOpening: askForCommands(fight); break;
    case Fight::kChoosing: showRound(fight); break;
    case Fight::kShowing:
        letRunnersGo(fight);
        // If all have fled, nobody is left for a last look.
        if (playersIn(fight).empty())
            fight.enter(Fight::kOver);
        else if (fight.melee.outcome() == Melee::kOpen)
            askForCommands(fight);
        else
            fight.enter(Fight::kClosing, kLastLookTime);
        break;
    // After the last look, kClosing comes here.
    default: end(fight);
    }
}

// Goes on only if this call crossed out the last place. A repeated report, or one from a place not
// awaited, therefore cannot push the fight ahead. All places are crossed out before the test, so
// the fight goes on once at most.
void stopWaitingFor(Fight& fight, std::initializer_list<int> places)
{
    size_t found = 0;
    for (const int place : places)
        found += fight.awaited.erase(place);
    if (found > 0 && fight.awaited.empty())
        goOn(fight);
}

void takeCommand(Player& player, const CSendAction& action)
{
    const std::shared_ptr<Fight> fight = fightOf(player);
    if (!fight || fight->phase != Fight::kChoosing)
        return;
    // A player may have both a character and a pet in the fight, and each needs a command of its
    // own.
    const Fighter::Kind kind = action.ischaracter ? Fighter::kCharacter : Fighter::kPet;
    for (Fighter& fighter : fight->melee.fighters) {
        if (fighter.player != player.role().roleid || fighter.kind != kind)
            continue;
        // A second command in the same phase replaces the first, even though the place is no
        // longer awaited.
        fighter.command = action.operation;
        tellState(*fight, fighter.index, kHasChosen);
        return stopWaitingFor(*fight, {fighter.index});
    }
}

void noteRoundSeen(Player& player, const CSendRoundPlayEnd&)
{
    const std::shared_ptr<Fight> fight = fightOf(player);
    if (!fight || fight->phase != Fight::kShowing)
        return;
    SSendRoundPlayEnd seen;
    seen.battleid = fight->melee.members.at(player.role().roleid).index;
    sendToAll(*fight, seen);
    // The first report cuts the wait from up to two minutes to ten seconds, and later ones cannot
    // lengthen it. This must precede stopWaitingFor, which may already set the time of the next
    // phase.
    fight->timeLeft = std::min(fight->timeLeft, kPatienceWithOthers);
    stopWaitingFor(*fight, {seen.battleid});
}

void passTime(Player& player, int milliseconds)
{
    // The truce lasts while the player stays on kHills; once lost, it does not come back by
    // returning there.
    player.state<Fighting>().truce &= whereIs(player).map == kHills;
    const std::shared_ptr<Fight> fight = fightOf(player);
    // The tick comes for each player, so only the first one in the fight counts its time.
    // Otherwise it would pass twice as fast for two.
    if (fight && playersIn(*fight).front() == &player && (fight->timeLeft -= milliseconds) <= 0)
        goOn(*fight);
}

/// The server commands for him until he comes back.
void leave(Player& player)
{
    const std::shared_ptr<Fight> fight = fightOf(player);
    if (!fight)
        return;
    // With no player left, no tick would count the time, so the fight is over at once.
    if (playersIn(*fight).empty())
        return fight->enter(Fight::kOver);
    const int place = fight->melee.members.at(player.role().roleid).index;
    tellState(*fight, place, kIsOffLine);
    // His pet stands kBehindOwner places after him, and its command will not come either. While a
    // round is shown only his own place can be awaited.
    stopWaitingFor(*fight, {place, place + kBehindOwner});
}

void comeBack(Player& player)
{
    const std::shared_ptr<Fight> fight = fightOf(player);
    // Such a role was not there to be settled with the others, so the catch is fetched from the
    // fight before the pointer to it is dropped.
    if (fight && fight->phase == Fight::kOver)
        bringHomeCatch(player, fight->melee);
    if (!fight || fight->phase == Fight::kOver) {
        player.state<Fighting>().fight.reset();
        return showOccupation(player, kAtPeace);
    }
    showField(player, *fight);
    // He is not awaited again in the current phase; if it is kChoosing, he may still send a
    // command.
    tellState(*fight, fight->melee.members.at(player.role().roleid).index, kIsBack);
}

} // namespace

bool isFighting(const Player& player)
{
    return fightOf(player) != nullptr;
}

bool hasTruce(const Player& player)
{
    return player.state<Fighting>().truce;
}

void beginFight(GameServer& server, Melee melee)
{
    const auto fight = std::make_shared<Fight>(server, std::move(melee));
    for (const auto& [role, member] : fight->melee.members) {
        // Every member must be on line at this moment, as the result is used without a test.
        const Player& player = *server.findPlayer(role);
        // The truce starts with the fight and is kept when release clears the pointer.
        player.state<Fighting>() = {.fight = fight, .truce = true};
        showField(player, *fight);
        showOccupation(player, fight->melee.kind == Melee::kWatched ? kWatchesFight : kFights);
    }
}

void stopWatching(Player& player)
{
    if (const std::shared_ptr<Fight> fight = fightOf(player); fight && fight->melee.kind == Melee::kWatched)
        end(*fight);
}

void teachCourse(GameServer& server)
{
    server.afterEntry.push_back(comeBack);
    server.onLeave.push_back(leave);
    server.onTick.push_back(passTime);
    server.on<CSendAction>(takeCommand);
    server.on<CSendRoundPlayEnd>(noteRoundSeen);
}

} // namespace sample
