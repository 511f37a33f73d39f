/*
 * Follows the companions from the tavern, where they are met, to the battle order, the catalogue
 * and the training window. Most tests press buttons as a player would and compare the requests
 * sent with the client's data or the sample server's. Messages meant for Lua are checked by
 * replacing the script functions that receive them. A meeting is followed by a reveal lasting some
 * seconds, which tests must play out before they go on.
 */
#include "app/session/send.h"
#include "game/activities/companions/battle_order.h"
#include "game/activities/companions/companion_data.h"
#include "game/activities/companions/companion_lists.h"
#include "game/activities/tavern/tavern_dialog.h"
#include "protocol/attr.h"
#include "protocol/task.h"
#include "protocol/xiake.h"
#include "samples/server/game/activities/activities.h"
#include "tests/game/activities/at_herald.h"

namespace {

using namespace test;
namespace xiake = kestal::gsp::xiake;

struct Companions : AtHerald {
    // Takes the free table, which sends clicktype 1 without ingots. The reveal is still running on
    // return, so callers play about 4200 ms before using the tavern's other buttons.
    void meetSomebody()
    {
        askHerald({"companions", "tavern"});
        press("quackdirecternew/tenyear");
    }
};

TEST_F(Companions, MessagesGoToTheScripts)
{
    enterWorld();
    record({"XiakeMng.RefreshSkillInfo", "XiakeMng.UpgradeSkillPreview", "XiakeMng.ProcessSOpenXiakeJiuguan"});
    receive(xiake::SSkillInfo(1, 2, 3));
    receive(xiake::SUpgradeSkillPreview(4, 5, 6));
    // Each entry of the map becomes a call of its own, in the order of the keys: 1 comes before 3
    // although it was given last.
    receive(xiake::SOpenXiakeJiuguan({{3, 1}, {1, 2}}));
    EXPECT_EQ(takeCalls(), "RefreshSkillInfo(1,2,3) UpgradeSkillPreview(4,5,6) ProcessSOpenXiakeJiuguan(1,2) "
                           "ProcessSOpenXiakeJiuguan(3,1)");

    // Keeps the table in a global, so that evaluate can look into it afterwards.
    RunScriptString("function XiakeMng.RefreshXiake(values) got = values end");
    kestal::gsp::attr::SRefreshXiaKeData values;
    values.xiakekey = 7;
    // The key must reach Lua as the string '140'; looking it up by number gives nil. 120.5 has an
    // exact float value, so it prints unrounded.
    values.datas = {{140, 120.5f}};
    receive(values);
    EXPECT_EQ(evaluate("got.xiakekey, got.datas['140'], got.datas[140]"), "7, 120.5, nil");
}

TEST_F(Companions, TheTavernRevealsOneAndAsksOnceBeforeItCharges)
{
    meetSomebody();
    playFor(1900);
    EXPECT_TRUE(window("quackdirecternew/hundred").isDisabled());
    savePicture("tavern_reveal");
    // One colour channel of a point in the village. It must be above zero here and less than half
    // as bright 2.2 seconds later, which proves that the darkening is gradual.
    const uint32_t dimmed = pixel(20, 20) & 0xFF;
    playFor(2200);
    EXPECT_TRUE(dimmed > 0 && dimmed < (pixel(20, 20) & 0xFF) / 2) << "the village is still seen behind the card";
    savePicture("tavern");
    EXPECT_THAT(textOf("quackdirecternew/npcback/name"), HasSubstr("Sister Lan"));
    EXPECT_THAT(textOf("quackdirecternew/time1"), HasSubstr("00:5"));

    // Leaves the next order unanswered, so the press after it must send nothing: the free order
    // and this one make two.
    server.setMute(true);
    press("quackdirecternew/hundred");
    ASSERT_TRUE(answerBox("OK"));
    press("quackdirecternew/thousand");
    EXPECT_EQ(sent<xiake::CClickXiakeJiuguan>().size(), 2) << "the last one has yet to be answered";

    // Frames so slow that none falls into the moment of the turn.
    CXiaKeJiuGuanDlg& tavern = *CXiaKeJiuGuanDlg::GetSingleton();
    // Takes the place of the answer that the mute server holds back.
    tavern.setXiaKeId(606);
    for (int frame = 0; frame < 6; ++frame)
        tavern.setImgScale(5);
    step();
    EXPECT_THAT(textOf("quackdirecternew/npcback/name"), HasSubstr("Old Crane"));
    EXPECT_FALSE(window("quackdirecternew/hundred").isDisabled());
    // No box is answered this time, as the player has already agreed to pay once.
    press("quackdirecternew/thousand");
    std::vector<std::pair<int, int>> orders;
    for (const auto& order : sent<xiake::CClickXiakeJiuguan>())
        orders.emplace_back(order.clicktype, order.useyuanbao);
    // The free table, then the two paid ones. The thousand appears once, since its first press was
    // dropped.
    EXPECT_THAT(orders, ElementsAre(std::pair(1, 0), std::pair(2, 1), std::pair(3, 1)));
}

TEST_F(Companions, NobodyIsMetTwice)
{
    enterWorld();
    // No herald is visited here, so the server is told to answer directly.
    server.setMute(false);
    xiake::CClickXiakeJiuguan order;
    order.clicktype = 1;
    order.useyuanbao = 1;
    // One order more than there are companions to meet. Seven cost 2 ingots each, leaving 186 of
    // 200; the eighth brings the tip and costs nothing.
    for (int count = 0; count < 8; ++count)
        Send(order);
    exchange();
    EXPECT_EQ(GetXiaKeDataManager()->GetXiakeList().size(), 7);
    EXPECT_EQ(GetMainRoleDataManager()->GetYuanBaoNumber(), 200 - 7 * 2);
    EXPECT_THAT(tips(), Contains("You have met them all."));
}

TEST_F(Companions, WhoHasTooFewIngotsMaySitDownAtTheFreeTable)
{
    askHerald({"companions", "tavern"});
    // Empties the purse, so the paid order can't succeed. It is still sent, and must not keep the
    // free table's order from following.
    server.forEachPlayer(
        [](const sample::Player& player) { sample::takeYuanbao(player, sample::recordOf(player).yuanbao); });
    press("quackdirecternew/hundred");
    ASSERT_TRUE(answerBox("OK"));
    press("quackdirecternew/tenyear");
    EXPECT_EQ(sent<xiake::CClickXiakeJiuguan>().size(), 2);
}

TEST_F(Companions, AQuestionGoesWithTheTavern)
{
    enterWorld();
    CXiaKeJiuGuanDlg::GetSingletonDialogAndShowIt();
    playFor(400);
    press("quackdirecternew/hundred");
    // Leaves while the question about payment is open; its box must close too, so there is no OK
    // left to tap.
    CXiaKeJiuGuanDlg::OnExit();
    playFor(600);
    EXPECT_FALSE(answerBox("OK"));
}

TEST_F(Companions, OneIsSentIntoBattle)
{
    meetSomebody();
    playFor(4200);
    press("Lable/button2");
    playFor(400);
    EXPECT_FALSE(CXiaKeJiuGuanDlg::GetSingleton());
    press("1000QuackMemberSortList/Member1");
    savePicture("companion_order");
    press("QuackMemberSort/Back/btn");
    playFor(500);
    EXPECT_THAT(textOf("QuackMemberSort/Back/Team1/Name"), HasSubstr("Sister Lan"));
    EXPECT_FALSE(shows("QuackMemberSort/Back/btn"));

    // Slots count from 1 to 4. A newcomer pushes the rest back and the fourth drops out: 9 in slot
    // 2 of {1, 2, 3, 4} gives {1, 9, 2, 3}. One already in the order moves instead: 2 in slot 4
    // gives {1, 3, 4, 2}. A slot beyond the end appends, so {5} with 9 in slot 4 gives {5, 9}.
    // Nothing is sent for a companion already in place or for slot 5.
    const struct {
        std::vector<int> before;
        int slot, id;
        std::vector<int> after; ///< empty: nothing is sent
    } cases[] = {{{5, 7}, 1, 7, {7, 5}},
                 {{5}, 4, 9, {5, 9}},
                 {{1, 2, 3, 4}, 2, 9, {1, 9, 2, 3}},
                 {{1, 2, 3, 4}, 4, 2, {1, 3, 4, 2}},
                 {{5, 7}, 2, 7, {}},
                 {{5}, 5, 9, {}}};
    for (const auto& [before, slot, id, after] : cases) {
        // Without this, lists[0] would be the request of an earlier case.
        server.forgetRequests();
        GetXiaKeDataManager()->RefreshBattleOrder(before);
        CDaxiaBattleOrderDlg::GetSingleton()->FlyCallBack(slot, id);
        const auto lists = sent<xiake::CChangeXiakeBattleList>();
        EXPECT_EQ(lists.empty() ? std::vector<int>() : lists[0].myxiakebattlelist, after);
    }
}

TEST_F(Companions, WhoWasSentIntoBattleStaysReadyUntilHeIsLetRest)
{
    meetSomebody();
    playFor(4200);
    Send(xiake::CChangeXiakeBattleList({603}));
    exchange();
    // A new login drops what the client remembered, so the order checked below must come from the
    // server.
    server.disconnectAll();
    ASSERT_TRUE(waitFor("loginquicksimple/LoginBtn1"));
    enterWorld();
    EXPECT_THAT(GetXiaKeDataManager()->GetBattleOrder(), ElementsAre(603));

    askHerald({"companions", "tavern"});
    press("Lable/button2");
    playFor(400);
    // Pressing the head of someone in the order takes him out. The name goes at once, before the
    // server has been told.
    press("QuackMemberSort/Back/Team1/Head");
    EXPECT_EQ(textOf("QuackMemberSort/Back/Team1/Name"), "");
    exchange();
    server.forEachPlayer([](const sample::Player& player) { EXPECT_TRUE(sample::companionsInBattle(player).empty()); });
}

TEST_F(Companions, TheCatalogueShowsThePressedOne)
{
    askHerald({"companions", "book of heroes"});
    press("1QuackMember/Member2");
    savePicture("companion_catalogue");
    EXPECT_EQ(textOf("QuackDirecter/Tpye"), "Fencer");
    EXPECT_EQ(centreOf("QuackMember/Light"), centreOf("1QuackMember/Member2"));
    // Looks at the latest request, since others may have gone out before this press.
    EXPECT_EQ(sent<xiake::CReqXiakeSWTask>().back().xiakeid, 605);
    EXPECT_TRUE(shows("2QuackMember/Member1") && !shows("2QuackMember/Member2"));

    // The scripts choose the buttons, and whom they are for.
    press("QuackDirecter/Go");
    const auto flights = sent<kestal::gsp::task::CReqGoto>();
    ASSERT_EQ(flights.size(), 1);
    EXPECT_THAT((std::array{flights[0].mapid, flights[0].xpos, flights[0].ypos}), ElementsAre(sample::kHills, 18, 47));
    playFor(500);
    EXPECT_FALSE(shows("QuackDirecter")) << "it covers the walk";
    CDaXiaLuDlg::GetSingletonDialogAndShowIt();
    playFor(300);
    window("QuackDirecter/Go").hide();
    window("QuackDirecter/OK").show();
    // The button's ID is the companion that the request will name.
    window("QuackDirecter/OK").setID(605);
    press("QuackDirecter/OK");
    EXPECT_EQ(sent<xiake::CRecruitXiake>().at(0).xiakeid, 605);
}

TEST_F(Companions, APracticeIsComparedAndKept)
{
    meetSomebody();
    playFor(4200);
    tapCloseButton(*CXiaKeJiuGuanDlg::GetSingleton());
    playFor(500);
    askHerald({"companions", "train"});
    savePicture("companion_list");
    press("0QuackMemberSortList/Member1");
    playFor(500);
    const std::string study = "QuackDirecterInfomation/";
    // Reads the raw text, because the colour tags are part of what is checked.
    const auto markupOf = [&](const char* name) { return gui::toUtf8(window(study + name).getText()); };
    EXPECT_EQ(markupOf("Left/Detail/Hp"), "240");
    press(study + "Right/Type2");
    press(study + "Right/ButtonBack/OK");
    savePicture("companion_study");
    // A gain is written in green: 280 against the 240 before. The loss of speed below is red.
    EXPECT_THAT(markupOf("Left/Detail/Hp"), testing::EndsWith("FF00FF00']280"));
    EXPECT_THAT(markupOf("Left/Detail/Speed"), testing::EndsWith("FFFF0000']39"));
    // Cancelling throws the result away, so the same practice is done again before it is kept. The
    // kept value then stands without a colour tag.
    press(study + "Right/ButtonBack/Cansel");
    EXPECT_THAT(markupOf("Left/Base/Hp"), testing::EndsWith("+ 0"));
    press(study + "Right/Type2");
    press(study + "Right/ButtonBack/OK");
    press(study + "Right/ButtonBack/Sure");
    EXPECT_EQ(markupOf("Left/Detail/Hp"), "280");
}

} // namespace
