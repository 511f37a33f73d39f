/*
 * Fights in company: with hired travellers and companions, with a second player, and behind a
 * leader who leaves or is left. Company sets up the team on the sample server and speaks for the
 * second player, whose commands are sent by a Fellow without a game of his own. Deserted adds the
 * fight in which one of the two runs away. A round is played only when the commands of both
 * players are in, and the Fellow must report the end of his show, so the tests have to keep this
 * order: command, wait for the show, report.
 */
#include "app/session/send.h"
#include "game/battle/battle.h"
#include "game/role/role.h"
#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/objects/characters/character.h"
#include "game/scene/scene.h"
#include "protocol/xiake.h"
#include "samples/server/game/fight/course.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"
#include "samples/server/game/social/social.h"
#include "tests/game/fight/sample_fight.h"
#include "tests/game/fixture/fellow.h"

using namespace test;
using namespace testing;

namespace {

struct Company : SampleFight {
    static constexpr int kFriendsPlace = 2;

    // Enters the world only when there is no battle manager yet, so a test that has already
    // entered may call it too. The list replaces the members, and its first id is the leader.
    void teamUp(const std::vector<int64_t>& members)
    {
        if (!GetBattleManager())
            enterWorld();
        server.setMute(false);
        server.forEachPlayer([&](const sample::Player& player) { sample::teamOf(player).members = members; });
    }

    /// To him and to his pet.
    static void command(Fellow& fellow, int operation)
    {
        kestal::gsp::battle::CSendAction action;
        // The pet comes first and always defends; only the character gets the operation asked for.
        // Both commands are needed before the round can start.
        for (const bool isCharacter : {false, true}) {
            action.operation.operatetype = isCharacter ? operation : eDefenceOperate;
            action.ischaracter = isCharacter;
            fellow.send(action);
        }
    }

    void sendCompanionsIntoBattle()
    {
        namespace xiake = kestal::gsp::xiake;
        // The money has to be there before the first order, since the orders below are paid with
        // it.
        server.forEachPlayer([](const sample::Player& player) { sample::giveYuanbao(player, 100); });
        xiake::CClickXiakeJiuguan order;
        order.useyuanbao = true;
        xiake::CChangeXiakeBattleList ready;
        // Two orders of each of the three kinds, six in all.
        for (order.clicktype = 1; order.clicktype <= 3; ++order.clicktype) {
            Send(order);
            Send(order);
        }
        for (int id = 601; id <= 607; ++id)
            ready.myxiakebattlelist.push_back(id);
        Send(ready);
        exchange();
    }

    static std::vector<int> places()
    {
        std::vector<int> found;
        battle().forEachBattler([&](const CBattler& one) { found.push_back(one.GetBattleID()); });
        // Sorted, because the callers compare the places in rising order and not in the order of
        // the visit.
        std::ranges::sort(found);
        return found;
    }
};

TEST_F(Company, TravellersAndCompanionsStandBesideThePlayer)
{
    teamUp({kRoleId, sample::kFirstTraveller});
    sendCompanionsIntoBattle();
    begin();
    playFor(1000);
    EXPECT_THAT(places(), ElementsAre(kHero, 2, kFox, 11, 12, 13, 14, kWolf, kBoar, kToadstool, 18, 19));
    savePicture("fight_company");
    const int hp = hpOf(kWolf);
    tapOn(kDefend);
    tapOn("PetOperateDlg/defend");
    ASSERT_TRUE(awaitBar());
    // The wolf has either fallen or lost health. Asking for its hp alone would fail if it is
    // already gone.
    EXPECT_FALSE(battle().FindBattlerByID(kWolf) && hpOf(kWolf) == hp) << "they fight";
}

TEST_F(Company, WhoHasFallenStillCommandsHisPet)
{
    teamUp({kRoleId, sample::kFirstTraveller});
    // With a single point of health the first blow fells him, while his pet lives on.
    server.forEachPlayer([](sample::Player& player) { sample::setAttributes(player, {{sample::AttrType::HP, 1}}); });
    begin();
    tapBattler(kWolf);
    tapOn("PetOperateDlg/defend");
    // In the second round only the pet's commands may come up; the bar of the fallen player stays
    // away.
    ASSERT_TRUE(hurryUntil([] { return battle().GetRoundCount() == 2 && shows("PetOperateDlg"); }));
    EXPECT_TRUE(battle().mainCharacter()->IsGeneralDie());
    EXPECT_FALSE(shows(kBar));
    savePicture("fight_fallen");
    tapOn("PetOperateDlg/auto");
    ASSERT_TRUE(hurryUntil([] { return !isInBattle(); }));
    exchange();
    // One more than the 4 that are left after an escape, so the victory counts for the fallen too.
    EXPECT_EQ(bagItemCount(sample::kPelt), 5) << "the others have won";
    EXPECT_EQ(currentMapId(), sample::kVillage);
}

TEST_F(Company, AnotherPlayerIsWaitedForAndFightsOnAlone)
{
    enterWorld();
    server.setMute(false);
    Fellow other(server);
    teamUp({kRoleId, Fellow::kId});
    begin();
    // The friend stands in place 2 and his pet next to the fox, which makes seven battlers.
    const std::vector<int> all{kHero, kFriendsPlace, kFox, kFox + 1, kWolf, kBoar, kToadstool};
    EXPECT_EQ(places(), all);

    tapOn(kDefend);
    tapOn("PetOperateDlg/defend");
    playFor(2000);
    // The player and his pet have chosen, but two seconds later the round has still not begun.
    EXPECT_EQ(battle().GetBattleState(), eBattleStateWait) << "the friend is still choosing";
    command(other, eDefenceOperate);
    ASSERT_TRUE(comesTrue([] { return battle().GetBattleState() == eBattleStateDemo; }));

    // Sent before the player's link is cut, so that the friend does not hold up the round that
    // goes on without the player.
    other.send(kestal::gsp::battle::CSendRoundPlayEnd());
    server.findPlayer(kRoleId)->link.hangUp();
    ASSERT_TRUE(waitFor("loginquicksimple/LoginBtn1"));
    enterWorld();
    server.setMute(false);
    EXPECT_TRUE(isInBattle()) << "the fight has gone on meanwhile";
    ASSERT_TRUE(hurryUntil([] { return shows("BattleAutoFightDlg"); }));
    // The client that has come back must rebuild the same places from what the server sends it.
    EXPECT_EQ(places(), all);
    // The fight has put the returning player on automatic; the bar comes back only after this is
    // stopped.
    tapOn("BattleAutoFightDlg/stop");
    ASSERT_TRUE(awaitBar());
    EXPECT_GT(battle().GetRoundCount(), 1);

    tapOn(kEscape);
    tapOn("PetOperateDlg/defend");
    ASSERT_TRUE(hurryUntil([] { return !isInBattle(); }));
    EXPECT_TRUE(sample::isFighting(*server.findPlayer(Fellow::kId)));
    EXPECT_TRUE(GetScene()->FindCharacterByID(Fellow::kId)->IsSetCharacterState(eCharacterStateBattle));
    // Running away brings no pelt, though the friend fights on.
    EXPECT_EQ(bagItemCount(sample::kPelt), 4);
}

/// The player follows one who leads him into a fight, and they are parted by it.
struct Deserted : Company {
    // Both defend in the round before, so the flight happens in a fight that is already under way.
    static constexpr int kRoundOfFlight = 2;

    void bothGoTo(int map)
    {
        server.forEachPlayer([=](sample::Player& player) { sample::sendTo(player, map, sample::cell(30, 50)); });
        exchange();
    }

    /// Either the leader or the player.
    void fightUntilOneRuns(Fellow& leader, bool isLeader)
    {
        // One pass for each round: wait until somebody is asked, choose for the player and his
        // pet, then for the leader and his. It returns while the round of the flight is still
        // being shown, so the callers have to wait for its outcome themselves.
        begin();
        for (int round = 1; round <= kRoundOfFlight; ++round) {
            const auto isAsked = [] { return shows(kBar) || shows("PetOperateDlg"); };
            ASSERT_TRUE(hurryUntil([=] { return battle().GetRoundCount() == round && isAsked(); }));
            // A player who fell in the first round has no bar any more, but his pet must still be
            // given its command.
            if (shows(kBar))
                tapOn(round == kRoundOfFlight && !isLeader ? kEscape : kDefend);
            tapOn("PetOperateDlg/defend");
            command(leader, round == kRoundOfFlight && isLeader ? eRunawayOperate : eDefenceOperate);
            ASSERT_TRUE(comesTrue([] { return battle().GetBattleState() == eBattleStateDemo; }));
            // Without the leader's report the server would go on waiting for him, and the next
            // round would not come.
            leader.send(kestal::gsp::battle::CSendRoundPlayEnd());
        }
    }

    // The role must be on the server, as a missing player is not checked for.
    int mapOf(int64_t role) { return sample::whereIs(*server.findPlayer(role)).map; }
};

TEST_F(Deserted, TheFallenIsCarriedHomeWithoutTheLeader)
{
    enterWorld();
    server.setMute(false);
    Fellow leader(server);
    bothGoTo(sample::kHills);
    teamUp({Fellow::kId, kRoleId});
    // Makes sure that the player falls in the fight while the leader gets away.
    sample::setAttributes(*server.findPlayer(kRoleId), {{sample::AttrType::HP, 1}});
    fightUntilOneRuns(leader, true);
    ASSERT_TRUE(hurryUntil([] { return !isInBattle(); }));
    playFor(200);
    EXPECT_EQ(currentMapId(), sample::kVillage);
    // The team must not pull the leader along when the fallen member is carried to the village.
    EXPECT_EQ(mapOf(Fellow::kId), sample::kHills);
    EXPECT_TRUE(GetMainCharacter()->CanActiveMoveTo());
}

TEST_F(Deserted, TheLeaderTravelsOnAndThePlayerFightsToTheEnd)
{
    enterWorld();
    server.setMute(false);
    Fellow leader(server);
    bothGoTo(sample::kHills);
    teamUp({Fellow::kId, kRoleId});
    fightUntilOneRuns(leader, true);
    // The bar is back, so the player is in a round after the leader's flight and fights without
    // him.
    ASSERT_TRUE(hurryUntil([] { return shows(kBar); }));
    // The leader changes the map while the member is still fighting. The member must neither leave
    // his fight nor follow.
    sample::sendTo(*server.findPlayer(Fellow::kId), sample::kVillage, sample::cell(50, 48));
    playFor(500);
    EXPECT_TRUE(isInBattle());
    EXPECT_EQ(mapOf(kRoleId), sample::kHills);
    tapOn(kEscape);
    tapOn("PetOperateDlg/defend");
    ASSERT_TRUE(hurryUntil([] { return !isInBattle(); }));
    playFor(200);
    // After the escape he stays where he fought, and does not catch up with the leader's journey.
    EXPECT_EQ(currentMapId(), sample::kHills);
    EXPECT_TRUE(GetMainCharacter()->CanActiveMoveTo());
}

TEST_F(Deserted, WhoRunsFromTheLeadersFightNeedNotWaitForItsEnd)
{
    enterWorld();
    server.setMute(false);
    Fellow leader(server);
    bothGoTo(sample::kHills);
    teamUp({Fellow::kId, kRoleId});
    fightUntilOneRuns(leader, false);
    ASSERT_TRUE(hurryUntil([] { return !isInBattle(); }));
    // The leader's fight is still on, and yet the player who ran can walk again at once.
    EXPECT_TRUE(sample::isFighting(*server.findPlayer(Fellow::kId)));
    EXPECT_TRUE(GetMainCharacter()->CanActiveMoveTo());
}

} // namespace
