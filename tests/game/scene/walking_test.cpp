/*
 * Checks how the hero walks and what the server hears of it: stretches, path nodes and stops,
 * corrections, errands at the end of a walk, journeys between maps, patrols and following in a
 * team. A test starts a walk by a tap, by ActiveMoveTo() or through the map walker, lets time
 * pass, and compares the hero's place with the requests recorded by sent<>(). Those add up until
 * forgetRequests(), so it is called just before the part that is to be counted. Where the server
 * is left muted, the test itself hands in what the server would say.
 */
#include "app/frame/application.h"
#include "game/scene/movie/movie_manager.h"
#include "protocol/battle.h"
#include "protocol/common.h"
#include "protocol/npc.h"
#include "protocol/task.h"
#include "protocol/team.h"
#include "tests/game/scene/on_map.h"

namespace {

using namespace testing;
using namespace test;
using game::pointOf;
using kestal::gsp::npc::CVisitNpc;

struct Walking : OnMap {
    /// What the server does when it doesn't agree about the place.
    void correct(CPOINT place)
    {
        // A move message that names the hero's own role is a correction. Its destpos is where the
        // server has him now, not where he is to go.
        move::SRoleMove correction;
        correction.roleid = kRoleId;
        correction.destpos = game::posOf(place);
        receive(correction);
    }
};

TEST_F(Walking, ALongWalkIsAnnouncedInStretchesAndEveryNodeReportedOnce)
{
    enterWorld();
    // Goes far to the west first, so that the way to column 92 is long enough to be announced in
    // more than one stretch.
    ASSERT_TRUE(hero().ActiveMoveTo(cell(14, 50)) && finishWalk());
    server.forgetRequests();
    const CPOINT start = hero().GetLogicLocation();
    ASSERT_TRUE(hero().ActiveMoveTo(cell(92, 70)));
    astar::Path route;
    // Taken before a frame is played, while the path still holds the whole route.
    hero().GetPath(route);
    std::vector<CPOINT> nodes, reported;
    for (const astar::Point& node : route)
        nodes.emplace_back(std::lround(node.x), std::lround(node.y));
    ASSERT_TRUE(finishWalk());

    for (const auto& check : sent<move::CCheckMove>())
        std::ranges::transform(check.path, std::back_inserter(reported), pointOf);
    // The reports are joined in the order they were sent, so a missing, repeated or misplaced node
    // makes the lists differ.
    EXPECT_EQ(reported, nodes);
    const auto stretches = sent<move::CRoleMove>();
    ASSERT_GE(stretches.size(), 2);
    CPOINT from = start;
    for (const auto& stretch : stretches) {
        // Each stretch has to start where the one before ended; 1 is allowed for rounding.
        EXPECT_LE(game::axisDistance(pointOf(stretch.srcpos), from), 1);
        // The assignment inside the check moves from on to this stretch's end, which the next
        // round and the comparison with the goal after the loop rely on.
        EXPECT_THAT(nodes, Contains(from = pointOf(stretch.destpos)));
        EXPECT_EQ(stretch.sceneid, sample::kVillage);
    }
    EXPECT_EQ(from, cell(92, 70));
    // Reaching the goal is not a stop: a stop is sent when a walk is broken off.
    EXPECT_THAT(sent<move::CRoleStop>(), IsEmpty());
    EXPECT_TRUE(Lorivane::GetEngine()->GetViewport().PtInRect(hero().GetLocation())) << "the camera has followed";

    server.forgetRequests();
    playFor(1200);
    EXPECT_THAT(sent<move::CCheckMove>(), IsEmpty());
}

TEST_F(Walking, AStopIsReportedAndACorrectionLeadsOnToTheSameGoal)
{
    enterWorld();
    hero().ActiveMoveTo(cell(70, 50));
    playFor(700);
    hero().StopMove();
    ASSERT_EQ(sent<move::CRoleStop>().size(), 1);
    EXPECT_EQ(pointOf(sent<move::CRoleStop>()[0].pos), hero().GetLogicLocation());

    hero().ActiveMoveTo(cell(70, 50));
    playFor(700);
    // Drops the walk's own announcement, so that the one counted below can come only from the
    // correction.
    server.forgetRequests();
    correct(cell(44, 54));
    ASSERT_EQ(sent<move::CRoleMove>().size(), 1);
    EXPECT_EQ(pointOf(sent<move::CRoleMove>()[0].srcpos), cell(44, 54));
    ASSERT_TRUE(finishWalk());
    EXPECT_EQ(hero().GetLogicLocation(), cell(70, 50));

    // The same for a goal given to the map walker instead of straight to the hero.
    hero().GetMapWalker().SetTarget(cell(50, 54).x, cell(50, 54).y, currentMapId());
    playFor(700);
    correct(cell(68, 52));
    ASSERT_TRUE(finishWalk());
    EXPECT_EQ(hero().GetLogicLocation(), cell(50, 54)) << "a journey goes on, too";
}

TEST_F(Walking, ACorrectionDoesNotSetOffWhoHasBeenStopped)
{
    enterWorld();
    const auto visit = [this](int64_t npcKey) {
        kestal::gsp::npc::SVisitNpc visited;
        visited.npckey = npcKey;
        receive(visited);
    };
    // Three ways to be stopped. The last names an NPC who is not in view, so the stop must not
    // depend on finding the figure.
    const std::function<void()> stops[] = {[] { stopMainCharacter(); },
                                           [&] { visit(sample::npcKeyOf(sample::kHerald)); },
                                           [&] { visit(sample::npcKeyOf(sample::kHunter)); }}; // out of view
    for (const int map : {sample::kVillage, sample::kHills}) {
        for (const auto& stop : stops) {
            SCOPED_TRACE(std::to_string(map) + ", " + std::to_string(&stop - stops));
            // With the second map the goal lies across the border, so that a pending journey is
            // covered as well as a plain walk.
            hero().GetMapWalker().SetTarget(cell(70, 50).x, cell(70, 50).y, map, sample::kHealer);
            playFor(700);
            EXPECT_TRUE(hero().hasPath());
            stop();
            // Has to come after the stop, which may send requests itself, and before the
            // correction, which must not send a move.
            server.forgetRequests();
            correct(cell(50, 54));
            playFor(1000);
            EXPECT_EQ(hero().GetLogicLocation(), cell(50, 54));
            EXPECT_THAT(sent<move::CRoleMove>(), IsEmpty());
        }
    }
}

TEST_F(Walking, WhatAWalkWasForIsNotDoneMinutesLater)
{
    enterWorld();
    // Runs the given steps between the start and the end of a battle.
    const auto battle = [this](const std::function<void()>& play) {
        receive(kestal::gsp::battle::SSendBattleStart());
        play();
        receive(kestal::gsp::battle::SSendBattleEnd());
    };
    // A walk with an errand: the second argument is the NPC to be visited at its end.
    const auto setOut = [] { hero().ActiveMoveTo(cell(52, 50), sample::kHerald); };
    const std::pair<const char*, std::function<void()>> turns[] = {
        {"the walk ends in a battle", [&] { setOut(), battle([this] { finishWalk(); }); }},
        {"it begins in one", [&] { battle(setOut); }},
        {"one to another map begins there",
         [&] { battle([] { hero().GetMapWalker().SetTarget(cell(24, 52).x, cell(24, 52).y, sample::kHills); }); }},
        {"the player follows a leader meanwhile",
         [&] {
             setOut();
             setTeam(sample::kFirstTraveller, 1);
             setTeam(kRoleId, 2);
             // State 2 frees the hero from following again, so an errand that had merely been held
             // back by the team could now come through.
             setTeam(kRoleId, 2, 2);
         }},
        {"the server puts the player elsewhere",
         [&] {
             setOut();
             move::SSetRoleLocation placed;
             placed.roleid = kRoleId;
             placed.pos = sample::cell(44, 54);
             receive(placed);
         }},
        {"the map changes", [&] { setOut(), changeMap(sample::kVillage, cell(44, 54)); }},
    };
    for (const auto& [name, turn] : turns) {
        SCOPED_TRACE(name);
        // Puts the hero back to the same place for each case, as the one before may have left him
        // anywhere.
        hero().InitPosition(cell(44, 54), false);
        turn();
        showFigures();
        server.forgetRequests();
        // Corrects him to where he already stands. That moves nothing, but it would set off again
        // whatever goal or errand was left over.
        correct(hero().GetLogicLocation());
        playFor(1000);
        EXPECT_THAT(sent<CVisitNpc>(), IsEmpty());
        EXPECT_THAT(sent<move::CRoleMove>(), IsEmpty());
    }
}

TEST_F(Walking, WhoIsPutBackAfterABattleWalksAgainWithItsErrand)
{
    enterWorld();
    hero().InitPosition(cell(44, 54), false);
    hero().ActiveMoveTo(cell(52, 50), sample::kHerald);
    receive(kestal::gsp::battle::SSendBattleStart());
    finishWalk();
    receive(kestal::gsp::battle::SSendBattleEnd());
    playFor(2000);
    // The walk ended during the battle, and its visit is not made up for afterwards.
    EXPECT_THAT(sent<CVisitNpc>(), IsEmpty());
    // The requests are not forgotten in between, so the count is a running total. The first
    // correction leads to a new walk and the visit; after the second he walks again, but the total
    // stays at 1.
    for (const int visits : {1, 1}) {
        correct(cell(44, 54));
        ASSERT_TRUE(finishWalk());
        EXPECT_EQ(hero().GetLogicLocation(), cell(52, 50));
        EXPECT_EQ(sent<CVisitNpc>().size(), visits);
    }
}

TEST_F(Walking, WhatARefusedFlightWasForIsForgotten)
{
    enterWorld();
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"on foot", [] { hero().GetMapWalker().SetTarget(cell(24, 52).x, cell(24, 52).y, sample::kHills); }},
        {"behind a leader",
         [&] {
             setTeam(sample::kFirstTraveller, 1);
             setTeam(kRoleId, 2);
         }},
    };
    for (const auto& [name, setOut] : ways) {
        SCOPED_TRACE(name);
        changeMap(sample::kVillage, cell(44, 54));
        // Two things now wait for the map change, the patrol and the visit to the hunter. Setting
        // out in another way has to cancel both.
        scene().SetPacingAfterMapChange(true);
        hero().FlyToPos(sample::kHills, 22, 52, sample::kHunter, 0, true);
        setOut();
        server.forgetRequests();
        // The change to the hills arrives all the same, now as part of the new way and not of the
        // flight.
        changeMap(sample::kHills, cell(22, 54));
        move::SAddUserScreen view;
        // Brings the hunter into view near the hero, so that a visit left over would have its NPC
        // at hand.
        move::NpcBasic& hunter = view.npcs.emplace_back();
        hunter.npckey = sample::npcKeyOf(sample::kHunter);
        hunter.npcbaseid = sample::kHunter;
        hunter.pos = sample::cell(18, 47);
        receive(view);
        playFor(500);
        EXPECT_NE(hero().GetMoveState(), ePacingMove);
        EXPECT_THAT(sent<CVisitNpc>(), IsEmpty());
    }
}

TEST_F(Walking, AWalkIntoAWallOrOverAGapEndsBeforeIt)
{
    enterWorld();
    changeMap(sample::kHills, cell(70, 44));
    // Neither wish can be reached, yet the walk is accepted and cut short. It must end on open
    // ground in the area where it began, not beyond the gap.
    for (const CPOINT wish : {cell(90, 40), cell(70, 0)}) {
        ASSERT_TRUE(hero().ActiveMoveTo(wish) && finishWalk());
        const CPOINT end = hero().GetLogicLocation();
        EXPECT_NE(end, wish);
        EXPECT_TRUE(!scene().IsMoveBlock(end, eMoveMaskNormal) && scene().IsTheSameArea(end, cell(70, 44), false));
    }
}

// A window of twice the usual width, so that an NPC 14 cells away is in view and can be tapped.
struct WalkingOnALargeScreen : OnMap {
    WalkingOnALargeScreen() : OnMap(1920, 1080) {}
};

TEST_F(WalkingOnALargeScreen, ATapOnAnNpcVisitsItAndOneOnTheGroundWalksThere)
{
    enterWorld();
    server.setMute(false);
    // Needed before the first tap, as a figure can be hit only once it has been drawn.
    showFigures();
    const CNpc& elder = *sceneNpcOfBase(sample::kElder);
    tapOnFigure(elder);
    EXPECT_THAT(sent<CVisitNpc>(), IsEmpty()) << "he is 14 cells away";
    ASSERT_TRUE(finishWalk());
    EXPECT_THAT(sent<CVisitNpc>(), ElementsAre(Field(&CVisitNpc::npckey, elder.GetID())));
    EXPECT_EQ(sent<move::CRoleTurn>().size(), 1);
    savePicture("scene-visit");

    // Clears away the dialog of the visit before the ground is tapped. The number of visits must
    // then stay at 1, as the second walk carries no errand.
    manager().CloseDialogBeforeMapChange();
    playFor(2000);
    tapOnMap(cell(47, 50));
    ASSERT_TRUE(finishWalk());
    EXPECT_LE(game::axisDistance(hero().GetLogicLocation(), cell(47, 50)), 1);
    EXPECT_EQ(sent<CVisitNpc>().size(), 1);
}

TEST_F(Walking, AFarItemIsPickedUpOnArrival)
{
    enterWorld();
    server.setMute(false);
    showFigures();
    tapOnMap(pointOf(sample::kBundlePlace) - CPOINT(0, 8));
    // The tap alone must not pick anything up; the request belongs to the arrival.
    EXPECT_THAT(sent<move::CPickUpItem>(), IsEmpty());
    ASSERT_TRUE(finishWalk());
    EXPECT_THAT(sent<move::CPickUpItem>(), ElementsAre(Field(&move::CPickUpItem::dropid, sample::kBundleKey)));
    // The unmuted server has answered the request, and the item is gone from the scene.
    EXPECT_FALSE(scene().FindSceneItemByID(sample::kBundleKey));
}

TEST_F(Walking, AWalkToTheOtherMapGoesOnThere)
{
    enterWorld();
    server.setMute(false);
    // Nothing leads to this map, with or without the flag, so the target is refused at once and no
    // step is announced.
    EXPECT_FALSE(hero().GetMapWalker().SetTarget(100, 100, 1003));
    EXPECT_FALSE(hero().GetMapWalker().SetTarget(100, 100, 1003, 0, CMapWalker::kThroughLinan)) << "no link";
    EXPECT_THAT(sent<move::CRoleMove>(), IsEmpty());

    tapOn("Place/travel");
    playFor(4000);
    savePicture("scene-on-the-way");
    // Waits for the walker and not for the path: the path is also empty at the border, where
    // finishWalk() would take the journey for finished.
    ASSERT_TRUE(playUntil([] { return !hero().GetMapWalker().IsActive(); }));
    EXPECT_EQ(textOf("Place/name"), "Wolf Hills");
    EXPECT_LE(game::axisDistance(hero().GetLogicLocation(), cell(24, 52)), 16);
    savePicture("scene-hills");
}

TEST_F(Walking, ABattleAtTheBorderOnlyInterruptsAWalk)
{
    enterWorld();
    ASSERT_TRUE(hero().GetMapWalker().SetTarget(cell(24, 52).x, cell(24, 52).y, sample::kHills));
    // This walk ends at the border, where the muted server does not answer, so the test sends the
    // map change itself.
    ASSERT_TRUE(finishWalk());
    changeMap(sample::kHills, cell(11, 50));
    receive(kestal::gsp::battle::SSendBattleStart());
    playFor(3000);
    receive(kestal::gsp::battle::SSendBattleEnd());
    // The path has to come back first. Without this wait, finishWalk() would find no path and
    // return at once.
    ASSERT_TRUE(playUntil([] { return hero().hasPath(); }) && finishWalk());
    EXPECT_EQ(hero().GetLogicLocation(), cell(24, 52));
}

TEST_F(Walking, AFlightEndsWithItsVisit)
{
    enterWorld();
    server.setMute(false);
    hero().FlyOrWarkToPos(sample::kHills, 22, 52, sample::kHunter);
    // No frame is played in between: the flight, the map change and the visit all happen within
    // the call.
    EXPECT_THAT(sent<CVisitNpc>(), ElementsAre(Field(&CVisitNpc::npckey, sample::npcKeyOf(sample::kHunter))));
}

TEST_F(Walking, AFlightIntoACutSceneEndsWithItsVisitToo)
{
    enterWorld();
    server.setMute(false);
    kestal::gsp::SStartPlayCG start;
    start.movieid = sample::kHillsCutScene;
    receive(start);
    hero().FlyOrWarkToPos(sample::kHills, 22, 52, sample::kHunter);
    // The film holds the visit back; leaving it lets the visit through, once.
    EXPECT_THAT(sent<CVisitNpc>(), IsEmpty());
    GetSceneMovieManager()->ExitMovieScene();
    EXPECT_EQ(sent<CVisitNpc>().size(), 1);
}

TEST_F(Walking, PacingGoesToAndFroUntilAnotherWalk)
{
    enterWorld();
    hero().ReadyToPacing();
    // The patrol runs between the place where the hero stands, (44, 54), and this goal.
    hero().ActiveMoveTo(cell(54, 54));
    ASSERT_EQ(hero().GetMoveState(), ePacingMove);
    for (const CPOINT end : {cell(44, 54), cell(54, 54), cell(44, 54)})
        ASSERT_TRUE(playUntil([&] { return hero().GetLastMoveTarget() == end; }, 3000));

    receive(kestal::gsp::battle::SSendBattleStart());
    // He finishes the stretch to (44, 54) but starts no new one during the battle, so the next
    // target, (54, 54), appears after it.
    ASSERT_TRUE(finishWalk());
    receive(kestal::gsp::battle::SSendBattleEnd());
    EXPECT_EQ(hero().GetLastMoveTarget(), cell(54, 54)) << "a battle only interrupts it";

    GetGameApplication()->EnterLittleGameState();
    ASSERT_TRUE(finishWalk());
    GetGameApplication()->ExitLittleGameState();
    // Here one frame is needed after the little game before the next stretch begins.
    step();
    EXPECT_EQ(hero().GetLastMoveTarget(), cell(44, 54)) << "and so does a little game";

    hero().ActiveMoveTo(cell(44, 50));
    EXPECT_EQ(hero().GetMoveState(), eNormalMove);
    EXPECT_THAT(tips(), Contains("You stop patrolling."));

    scene().SetPacingAfterMapChange(true);
    // A walk of the player's own withdraws the patrol planned for after the map change.
    tapOnMap(cell(47, 50));
    changeMap(sample::kHills, cell(70, 44));
    EXPECT_EQ(hero().GetMoveState(), eNormalMove) << "the map has not changed for that";
}

TEST_F(Walking, WhoIsToPatrolSomewhereBeginsThere)
{
    enterWorld();
    const auto patrolAt = [](CPOINT place, int map) {
        return hero().GetMapWalker().SetTarget(place.x, place.y, map, 0, CMapWalker::kThenPace);
    };
    EXPECT_TRUE(patrolAt(cell(54, 54), sample::kVillage));
    // The tip belongs to the start of the patrol, so there is none while he is still on his way.
    EXPECT_THAT(tips(), IsEmpty());
    EXPECT_TRUE(playUntil([] { return hero().GetMoveState() == ePacingMove; }));
    EXPECT_LE(game::axisDistance(hero().GetLogicLocation(), cell(54, 54)), game::kCell);
    EXPECT_THAT(tips(), ElementsAre("You begin to patrol."));

    constexpr int kNoWayThere = 1003;
    for (const int map : {sample::kVillage, kNoWayThere}) {
        hero().InitPosition(cell(54, 54), false);
        // False means that no walk was started, because he is there already or there is no way. He
        // patrols in both cases, so the result alone does not tell whether a patrol is on.
        EXPECT_FALSE(patrolAt(cell(54, 54), map));
        EXPECT_EQ(hero().GetMoveState(), ePacingMove) << map;
    }
}

TEST_F(Walking, WhoeverTheServerNamesFirstATeamWalksInOrder)
{
    enterWorld();
    meet(stranger(300), cell(44, 56));
    meet(stranger(301), cell(44, 58));
    // The last in line is named first, before those he is to follow are in the team. Whom each one
    // follows must therefore be settled again as the others arrive.
    for (const auto& [role, index] : {std::pair(kRoleId, 3), std::pair(int64_t{301}, 2), std::pair(int64_t{300}, 1)})
        setTeam(role, index);
    EXPECT_EQ(hero().GetTeamFollowTarget(), sceneCharacter(301));
    EXPECT_EQ(sceneCharacter(301)->GetTeamFollowTarget(), sceneCharacter(300));

    // The lead passes on.
    setTeam(300, 2);
    // Until this call, 300 and 301 both have index 2. Afterwards the order is 301, 300, hero, so
    // the hero's target changes although no message named him.
    setTeam(301, 1);
    EXPECT_EQ(sceneCharacter(300)->GetTeamFollowTarget(), sceneCharacter(301));
    EXPECT_EQ(hero().GetTeamFollowTarget(), sceneCharacter(300));
}

TEST_F(Walking, AMemberFollowsInSilenceAndReturnsOnFoot)
{
    enterWorld();
    const int64_t leader = sample::kFirstTraveller;
    setTeam(leader, 1);
    setTeam(kRoleId, 2);
    // As a follower he may not choose his own way.
    EXPECT_FALSE(hero().ActiveMoveTo(cell(60, 50)));
    ASSERT_TRUE(playUntil([&] { return hero().distanceTo(sceneCharacter(leader)->GetLogicLocation()) < 48; }));
    playFor(600);
    // None of the three kinds of walking request may be sent while he is being led.
    EXPECT_EQ(sent<move::CRoleMove>().size() + sent<move::CCheckMove>().size() + sent<move::CRoleStop>().size(), 0);

    setTeam(kRoleId, 2, 2);
    // Moves the leader away from the goal given below. The return is asked for on meeting him, so
    // the walk has to look for where he stands now and not stop at (44, 54).
    sceneCharacter(leader)->InitPosition(cell(60, 50), false);
    ASSERT_TRUE(hero().GetMapWalker().SetTarget(cell(44, 54).x, cell(44, 54).y, sample::kVillage, 0, 0, true));
    ASSERT_TRUE(finishWalk());
    EXPECT_EQ(sent<kestal::gsp::team::CAbsentReturnTeam>().size(), 1) << "the leader has been found where he is now";
}

} // namespace
