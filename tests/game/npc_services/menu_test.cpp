/*
 * Leads the NPC menu through its branches: sub menus that the client opens by itself, services
 * that it refuses or handles, and those that it passes to the server as CNpcService. Menus
 * injected with offer() let a test count exactly what the client sends, while the quiz and the
 * wheel are played against the sample server through visit(). Config rows are replaced with
 * setRows() before enterWorld(), and the dialog must have been opened by a menu before a test
 * calls its methods directly.
 */
#include "config/role.h"
#include "game/npc/guide/guide.h"
#include "game/npc/quests/task_manager.h"
#include "game/social/team/team_manager.h"
#include "protocol/common.h"
#include "protocol/pet.h"
#include "protocol/task.h"
#include "protocol/team.h"
#include "tests/game/npc_services/at_npc.h"

namespace test {
namespace {

using NpcMenu = AtNpc;
using testing::Not;

constexpr int kSomeQuest = 200001;

TEST_F(NpcMenu, SubMenusLeadDownAndBackAndANewVisitStartsAtTheTop)
{
    enterWorld();
    offer({9001, 777, 13, 10004});
    EXPECT_EQ(textOf("NpcDialog/name"), "Elder Wen");
    EXPECT_EQ(GetMainRoleDataManager()->lastVisitedNpc, sample::npcKeyOf(sample::kElder));
    savePicture("npc_menu");

    choose("about this place");
    EXPECT_THAT(talk(), HasSubstr("What would you like"));
    choose("in the hills");
    EXPECT_THAT(talk(), HasSubstr("Wolves, mostly"));
    choose("Something else");
    EXPECT_THAT(menu(), HasSubstr("Test my wits"));

    choose("about this place");
    // This menu arrives while a sub menu is open and lacks the line about wits. Going back up must
    // therefore lead to this new list and not to the one that was stored before.
    offer({9001, 10004});
    choose("about this place");
    choose("Something else");
    EXPECT_THAT(menu(), Not(HasSubstr("Test my wits")));
    choose("Farewell");
    EXPECT_FALSE(CNpcDialog::GetSingleton());
    // Moving between menus and saying farewell are settled in the client, without a request.
    EXPECT_TRUE(sent<npc::CNpcService>().empty());
}

TEST_F(NpcMenu, WhatNoScriptTakesGoesToTheServerAlsoAtOnce)
{
    enterWorld();
    offer({3});
    choose("Tend my wounds");
    EXPECT_FALSE(CNpcDialog::GetSingleton());
    // With 9007 in the list no dialog stays open: that service is sent on arrival and the 3 beside
    // it is not. Together with the tapped 3 from above this makes two requests, 3 and then 9007.
    offer({9007, 3});
    EXPECT_FALSE(CNpcDialog::GetSingleton());

    const auto asked = sent<npc::CNpcService>();
    ASSERT_EQ(asked.size(), 2);
    EXPECT_EQ(asked[0].npckey, sample::npcKeyOf(sample::kElder));
    EXPECT_EQ(asked[0].serviceid, 3);
    EXPECT_EQ(asked[1].serviceid, 9007);
}

TEST_F(NpcMenu, AQuestThatIsNotHeldIsAskedFor)
{
    enterWorld();
    // The empty menu brings the dialog into being, so that the next line has an instance to call.
    offer({});
    CNpcDialog::GetSingleton()->ParseVistNpc(sample::npcKeyOf(sample::kElder), {3}, {kSomeQuest});
    choose(gui::toUtf8(gui::fromWide(GetTaskManager()->GetQuestName(kSomeQuest))));
    const auto asked = sent<kestal::gsp::task::CCommitScenarioQuest>();
    ASSERT_EQ(asked.size(), 1);
    EXPECT_EQ(asked[0].questid, kSomeQuest);
}

TEST_F(NpcMenu, NativeServicesMindTheLevel)
{
    enterWorld(32);
    // Level 32 is short of both 60 and 35, so each service must answer with the level it wants.
    const std::pair<int, const char*> refusals[] = {{486, "level 60"}, {514, "level 35"}};
    for (const auto& [service, words] : refusals) {
        offer({});
        CNpcDialog::GetSingleton()->DispatchHandler(service);
        EXPECT_THAT(talk(), HasSubstr(words));
    }
    CNpcDialog::GetSingleton()->DispatchHandler(513);
    press("NpcDialog/RichEditBox"); // the refusal is no menu
    EXPECT_FALSE(CNpcDialog::GetSingleton());
    EXPECT_TRUE(sent<kestal::gsp::pet::PetEgg::CRequestPetislandHasOpen>().empty());
    EXPECT_TRUE(sent<npc::CNpcService>().empty());

    for (const int service : {460, 581}) {
        offer({});
        // The counterpart to the tap above: after a fresh visit the same tap must leave the dialog
        // open, whereas after a refusal it closes it.
        press("NpcDialog/RichEditBox");
        ASSERT_TRUE(CNpcDialog::GetSingleton());
        CNpcDialog::GetSingleton()->DispatchHandler(service);
        EXPECT_FALSE(CNpcDialog::GetSingleton());
    }
    // Between them the two services send one request of each kind.
    EXPECT_EQ(sent<kestal::gsp::task::CWuJueLingTimesTask>().size(), 1);
    EXPECT_EQ(sent<npc::CNpcService>().size(), 1);
}

TEST_F(NpcMenu, OneServiceComesLastAndTheWayToTheOwnSchoolIsLeftOut)
{
    setRows("npc.CNpcServerConfig", "<record id='80' severStr='Last'/><record id='3' severStr='First'/>"
                                    "<record id='1598' severStr='Travel'><childservice><int>3</int><int>80</int>"
                                    "</childservice></record>");
    enterWorld();
    const auto& school = kestal::gsp::role::GetSchoolInfoTableInstance().getRecorder(mainRole().school);
    // Makes 80 the transport of the player's own school by changing the loaded row in place, so
    // this has to happen before the menu is built.
    const_cast<int&>(school.menpaichuansong) = 80;
    offer({});
    // Service 80 is passed first and must still be shown last. Under Travel, whose children are 3
    // and 80, it is missing altogether, because there it is the way to the own school.
    CNpcDialog::GetSingleton()->ParseVistNpc(82, {80, 3, 1598}, {});
    EXPECT_THAT(menu(), testing::ContainsRegex("First.*Travel.*Last"));
    choose("Travel");
    EXPECT_THAT(menu(), testing::AllOf(HasSubstr("First"), Not(HasSubstr("Last"))));
}

TEST_F(NpcMenu, OneServiceComesFirstInKorea)
{
    setRows("npc.CNpcServerConfig", "<record id='3' severStr='Heal'/><record id='1806' severStr='Coupon'/>");
    enterWorld();
    // The platform has to be known before the menu arrives, since the order of its lines depends
    // on it.
    host.answer("getPlatformID", "krlg");
    offer({3, 1806});
    // The second half rules out that the coupon is put in front and also left in its old place
    // after Heal.
    EXPECT_THAT(menu(),
                testing::AllOf(testing::ContainsRegex("Coupon.*Heal"), Not(testing::ContainsRegex("Heal.*Coupon"))));
}

TEST_F(NpcMenu, TheFirstVisitOfSomeNpcsIsGuided)
{
    // Both guide rows share everything after their id. They name the menu box as button and
    // usebutton, which is why the tap inside choose() finishes the guide.
    const std::string guide = " level='50' screen='1' text='Tap a line' button='NpcDialog/RichEditBox1' "
                              "usebutton='NpcDialog/RichEditBox1'/>";
    setRows("task.CArrowEffect", "<record id='30001'" + guide + "<record id='30019'" + guide);
    setRows("npc.CNPCConfig", "<record id='10014' name='Porter' modelID='101'/>"
                              "<record id='10260' name='Smith' modelID='101'/>");
    enterWorld();
    const std::pair<int, int> guides[] = {{10014, 30001}, {10260, 30019}};
    for (const auto& [baseId, id] : guides) {
        EXPECT_FALSE(isGuideFinish(id));
        server.forEachPlayer(
            [=](sample::Player& player) { sample::showNpc(player, baseId, baseId, sample::cell(44, 54)); });
        exchange();
        npc::SVisitNpc visit;
        // The NPC was shown with its base id as its key too, so the base id finds it here.
        visit.npckey = baseId;
        visit.services = {3};
        receive(visit);
        EXPECT_TRUE(shows(std::to_string(id) + "guidedlg"));
        choose("Tend my wounds");
        EXPECT_FALSE(shows(std::to_string(id) + "guidedlg"));
        EXPECT_TRUE(isGuideFinish(id));
    }
}

TEST_F(NpcMenu, ItClosesForAStrangerAndBehindAPlayerWhoLeaves)
{
    enterWorld();
    npc::SVisitNpc stranger;
    stranger.npckey = 1;
    receive(stranger);
    EXPECT_FALSE(CNpcDialog::GetSingleton());

    offer({3});
    // Waiting as long beside the NPC as later beside the farmer shows that distance closes the
    // dialog and not time.
    playFor(2000);
    EXPECT_TRUE(CNpcDialog::GetSingleton());
    standAt(sample::kFarmer);
    playFor(2000);
    EXPECT_FALSE(CNpcDialog::GetSingleton());
}

TEST_F(NpcMenu, AQuizRunsToItsEnd)
{
    enterWorld();
    const int64_t money = packMoney();
    visit(sample::kElder);
    choose("Test my wits");
    EXPECT_THAT(talk(), HasSubstr("Which tree"));
    // A tap on the question itself must not end the quiz; the answers are still needed in the next
    // step.
    press("NpcDialog/RichEditBox");
    choose("willow");
    EXPECT_THAT(tips(), Contains("Right!"));
    savePicture("npc_quiz");
    choose("A fox");
    EXPECT_THAT(talk(), HasSubstr("last question"));
    EXPECT_EQ(packMoney(), money + 100);
}

TEST_F(NpcMenu, AQuizEndsAtMidnight)
{
    enterWorld();
    visit(sample::kElder);
    choose("Test my wits");
    kestal::gsp::SGameTime clock;
    // Sets the clock to 6 seconds before midnight, cut to whole seconds: 86400500 becomes 86400000
    // and then 86394000. After 500 the question still stands and after 1000 more the quiz is over,
    // so it ends a few seconds ahead of midnight and not on the stroke.
    clock.servertime = GetTaskManager()->nextMidnight / 1000 * 1000 - 6000;
    receive(clock);
    playFor(500);
    EXPECT_THAT(talk(), HasSubstr("Which tree"));
    playFor(1000);
    EXPECT_THAT(talk(), HasSubstr("last question"));
    EXPECT_EQ(menu(), "");
    npc::SAskQuestion late;
    late.questionid = 2;
    late.npckey = sample::npcKeyOf(sample::kElder);
    // A question that was still under way when the quiz ended must not start it again.
    receive(late);
    EXPECT_THAT(talk(), HasSubstr("last question"));
}

TEST_F(NpcMenu, AnAnswerEchoesTheFirstQuestion)
{
    enterWorld();
    offer({});
    CNpcDialog::GetSingleton()->ParseServerSendQuestion(0, 1, 11, sample::npcKeyOf(sample::kElder), 22);
    // The second question takes the place of the first, but its 33 and 44 are dropped. The answer
    // names question 2 and still carries 11 and 22 from the first one.
    CNpcDialog::GetSingleton()->ParseServerSendQuestion(0, 2, 33, 0, 44);
    choose("A sword");
    const npc::CAnswerQuestion answer = sent<npc::CAnswerQuestion>().at(0);
    EXPECT_EQ(std::tuple(answer.questionid, answer.answer, answer.echo1, answer.echo2), std::tuple(2, 4, 11, 22));
}

TEST_F(NpcMenu, TheWheelTurnsAgain)
{
    enterWorld();
    visit(sample::kFarmer);
    choose("harvest wheel");
    EXPECT_THAT(talk(), HasSubstr("20 coins"));
    choose("once more");
    // The character before the 5 must not be a digit, or 15 or 25 coins would match as well.
    EXPECT_THAT(talk(), testing::ContainsRegex("[^0-9]5 coins"));
}

TEST_F(NpcMenu, ATeamMustBeOfAgeNoPairAndGathered)
{
    namespace team = kestal::gsp::team;
    enterWorld(32);
    team::SCreateTeam created;
    created.teamid = 77;
    receive(created);
    const auto join = [&](int64_t id, const wchar_t* name, int level, int state = eTeamMemberNormal) {
        team::SAddTeamMember added;
        auto& member = added.members.emplace_back();
        std::tie(member.roleid, member.rolename, member.level, member.state) = std::tuple(id, name, level, state);
        receive(added);
    };
    // The team grows step by step so that a different rule fails each time. With Willow there are
    // two members, which is neither one nor three.
    join(kRoleId, kRoleName, 32);
    join(9001, L"Willow", 29);
    offer({460});
    CNpcDialog::GetSingleton()->DispatchHandler(460);
    // Now the number is right, and the check goes on to the levels: 29 and 12 are both below 30,
    // so the tip has to name both players.
    join(9002, L"Ox", 12);
    CNpcDialog::GetSingleton()->DispatchHandler(460);
    // An absent member stops 9007, which would otherwise be sent as soon as the menu arrives.
    join(9003, L"Rain", 40, eTeamMemberAbsent);
    offer({9007});
    EXPECT_THAT(tips(), testing::IsSupersetOf({"Come alone, or as three.", "Not yet at level 30:Willow, Ox.",
                                               "Wait for your whole team."}));
    EXPECT_FALSE(CNpcDialog::GetSingleton());
    EXPECT_TRUE(sent<npc::CNpcService>().empty() && sent<kestal::gsp::task::CWuJueLingTimesTask>().empty());
}

} // namespace
} // namespace test
