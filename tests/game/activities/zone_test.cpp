/*
 * Takes the player through a zone of three stages: the record with its tiers, the run, the reward,
 * the quick sweep and the ways out. The record is the place to enter from and to return to, while
 * a strip with a panel follows the run on the map. Longer stories are played against the sample
 * server, and the rules at the edges with messages and tables written by the test. Entries and
 * rewards are counted over a day, so earlier runs in a test decide what the later ones may do.
 */
#include "app/frame/application.h"
#include "game/activities/zone/zone_record.h"
#include "game/activities/zone/zone_strip.h"
#include "game/battle/battle.h"
#include "game/scene/map/positions.h"
#include "protocol/battle.h"
#include "protocol/instancezone.h"
#include "protocol/ranklist.h"
#include "protocol/task.h"
#include "tests/game/activities/at_herald.h"
#include "tests/game/scene/on_map.h"

namespace {

using namespace test;
using namespace kestal::gsp::instancezone::enchou;

struct PartnerZone : AtHerald {
    void openRecord()
    {
        askHerald({"Contests", "debts"});
        playFor(300);
    }
    // Needs the strip on screen. A failed wait returns from this helper, not from the calling
    // test.
    void leaveZone()
    {
        press("partnermini/leave");
        ASSERT_TRUE(playUntil([] { return currentMapId() == 1001 && !isChangingMap(); }));
        playFor(600);
    }
};

TEST_F(PartnerZone, ARunIsMadeAndRewarded)
{
    askHerald({"Contests", "debts"});
    EXPECT_THAT(lastTip(), HasSubstr("level 30"));
    // The first try was refused with a tip about level 30; after the herald's help with an exam
    // the same question opens the record.
    askHerald({"sit an exam", "school me"});
    openRecord();
    savePicture("zone_record");
    press("PartnerRecord/gobtn");
    ASSERT_TRUE(playUntil([] { return currentMapId() == 1418 && !isChangingMap(); }));
    EXPECT_FALSE(CPartnerRecordDlg::GetSingleton());
    press("partnermini/info");
    playFor(300);
    savePicture("zone_strip");
    // Stages count from 0, so 3 means that all three are done and the run is settled.
    ASSERT_TRUE(playUntil([] { return CPartnerMiniDlg::GetSingleton()->getStageId() == 3; }, 15'000));
    EXPECT_THAT(textOf("partnermini/main"), HasSubstr("settled"));
    EXPECT_EQ(textOf("partnerinfodlg/info3"), "100%");

    press("partnermini/closed");
    playFor(500);
    // The closed strip still exists but has slid out over the left edge, so its right side lies at
    // 0 or below.
    EXPECT_LE(window("partnermini").getUnclippedOuterRect().get().right(), 0);
    press("partnermini/open");
    playFor(500);
    leaveZone();
    EXPECT_FALSE(CPartnerMiniDlg::GetSingleton() || CPartnerInfoDlg::GetSingleton());

    openRecord();
    savePicture("zone_reward");
    press("enchoulu/Get");
    EXPECT_EQ(sent<CDrawReward>().at(0).awardid, 12);
    playFor(500);
    press("PartnerRecord/gobbtn1");
    playFor(300);
    savePicture("zone_sweep");
    // Taken before the sweep, as both later sums are measured from here: 300 for the plain sweep,
    // then 600 more for the doubled one.
    const int64_t money = packMoney();
    press("partnerrecordsecond/btn");
    // A sweep is sent as an entry too, so it uses up the second one of the day and leads to the
    // zone's map again.
    EXPECT_EQ(sent<CEnterEnChouZone>().size(), 2);
    EXPECT_EQ(packMoney(), money + 300);

    ASSERT_TRUE(playUntil([] { return currentMapId() == 1418 && !isChangingMap(); }));
    playFor(600);
    leaveZone();
    openRecord();
    EXPECT_EQ(textOf("PartnerRecord/Back/Top/num"), "0");
    CPartnerRecordDlg::OnExit();
    // One day in milliseconds, 86,400,000, after which the two entries are back.
    server.tick(24 * 60 * 60'000);
    // Pays for the VIP rank that the doubled sweep below requires.
    server.forEachPlayer([](const sample::Player& player) { sample::giveYuanbao(player, 50); });
    RunScriptString("VipDialog.getInstanceAndShow()");
    playFor(300);
    savePicture("vip");
    press("Vip/buy");
    ASSERT_TRUE(answerBox("OK"));
    press("Vip/close");
    openRecord();
    EXPECT_EQ(textOf("PartnerRecord/Back/Top/num"), "2") << "of the new day";
    press("PartnerRecord/gobbtn1");
    playFor(300);
    press("partnerrecordsecond/btn1");
    EXPECT_EQ(packMoney(), money + 300 + 600) << "twice the coins, for a VIP";
}

TEST_F(PartnerZone, WhoLeavesByTheGateOrALinkKeepsHisNextEntry)
{
    enterWorld(50);
    server.setMute(false);
    // Neither way uses the strip's button: one walks to the gate, the other asks the server for a
    // place in the village.
    const std::function<void()> waysOut[] = {
        [] { GetMainCharacter()->ActiveMoveTo(game::pointOf(sample::cell(4, 50))); },
        [] { Send(kestal::gsp::task::CReqGoto(sample::kVillage, 44, 54)); }};
    for (const auto& leave : waysOut) {
        openRecord();
        press("PartnerRecord/gobtn");
        ASSERT_TRUE(playUntil([] { return currentMapId() == sample::kFeudHills && !isChangingMap(); }));
        // A new run must begin at stage 0 and not with the 3 that the round before ended on.
        EXPECT_EQ(CPartnerMiniDlg::GetSingleton()->getStageId(), 0);
        ASSERT_TRUE(playUntil([] { return CPartnerMiniDlg::GetSingleton()->getStageId() == 3; }, 15'000));
        leave();
        ASSERT_TRUE(playUntil([] { return currentMapId() == sample::kVillage && !isChangingMap(); }));
        playFor(600);
        openRecord();
        if (shows("enchoulu/Get"))
            press("enchoulu/Get");
        // The count runs over both rounds: the reward is drawn once, and the second run brings no
        // other.
        EXPECT_EQ(sent<CDrawReward>().size(), 1);
        CPartnerRecordDlg::OnExit();
    }
}

TEST_F(PartnerZone, TheLevelChoosesTheTier)
{
    enterWorld();
    // The first entry is written as a pair and gives the list its type; the braces after it
    // follow. Level 29 is below the first tier and must send no request at all, while 30 opens
    // tier 1 and 50 tier 2.
    for (const auto& [level, tier] : {std::pair(29, 0), {30, 1}, {50, 2}, {99, 4}, {155, 5}}) {
        server.forgetRequests();
        CPartnerRecordDlg& record = *CPartnerRecordDlg::GetSingletonDialog();
        record.setStageSelectPannel(level);
        const auto requests = sent<CRequestEnChouRank>();
        EXPECT_EQ(requests.empty() ? 0 : requests[0].zoneid, tier);
        EXPECT_EQ(window("2_partnerrecordcell").isDisabled(), tier < 2);
        // Destroyed so that the next level starts with a new dialog instead of the selection of
        // this one.
        record.DestroyDialog();
    }
}

TEST_F(PartnerZone, BadInputCostsOnlyItself)
{
    allowError("cannot be read");
    enterWorld(50);
    SEnChouInfo info;
    info.score = 999; // no award's rank
    receive(info);
    playFor(400);
    press("enchoulu/Get");
    EXPECT_TRUE(sent<CDrawReward>().empty());

    kestal::gsp::ranklist::EnChouLuRankData entry;
    // 1 << 40 has no bits in its lower half, so an id cut to 32 bits would turn into 0.
    entry.roleid = int64_t{1} << 40;
    entry.rolename = L"[image='x']";
    kestal::gsp::ranklist::SRequestRankList ranking;
    // The middle entry is a bare number and can't be decoded. It is skipped, and its neighbours,
    // whose name looks like a markup tag, still make two rows.
    ranking.list = {sample::encoded(entry), sample::encoded(7), sample::encoded(entry)};
    receive(ranking);
    step(1);
    EXPECT_EQ(rowsOf("PartnerRecord/Back/Bot").size(), 2);

    // Without an entry left, one is offered for sale.
    CEnChouRewardDlg::OnExit();
    playFor(500);
    press("PartnerRecord/gobtn");
    ASSERT_TRUE(answerBox("OK"));
    // The offer is for the tier that level 50 has chosen, which is 2.
    EXPECT_EQ(sent<CAddEnterTimes>().at(0).zoneid, 2);
}

TEST_F(PartnerZone, ASweepIsRefusedSentOrLeadsToTheVipOffer)
{
    enterWorld(50);
    // An empty table is enough for the call to be recorded if the script has not been loaded.
    RunScriptString("VipDialog = VipDialog or {}");
    record({"VipDialog.getInstanceAndShow"});
    const struct {
        int stage, sweepValue, vipValue;
        size_t requests;
        // A stage other than 0 refuses the sweep, and so does a sweep value of 0. With both in
        // order the request goes out, unless the VIP value is 0, which leads to the offer instead.
        const char* calls;
    } cases[] = {{1, 5, 1, 0, ""}, {0, 0, 1, 0, ""}, {0, 5, 1, 1, ""}, {0, 5, 0, 0, "getInstanceAndShow()"}};
    for (const auto& [stage, sweepValue, vipValue, requests, calls] : cases) {
        server.forgetRequests();
        CPartnerQuickDlg::GetSingletonDialogAndShowIt()->SetData(sweepValue, stage, vipValue, 2);
        playFor(400);
        press("partnerrecordsecond/btn1");
        const auto sweeps = sent<CSweepEnchou>();
        ASSERT_EQ(sweeps.size(), requests);
        EXPECT_TRUE(sweeps.empty() || (sweeps[0].zoneid == 2 && sweeps[0].sweeptype == 2));
        EXPECT_EQ(takeCalls(), calls);
    }
}

TEST_F(PartnerZone, ABattleHidesTheStrip)
{
    enterWorld();
    receive(SEnterEnChouZone());
    playFor(400);
    ASSERT_TRUE(shows("partnermini"));
    receive(kestal::gsp::battle::SSendBattleStart());
    playFor(600);
    // The next stage is announced in the middle of the battle. The strip has to take it in without
    // showing itself, and afterwards read "Stage 2", since stage ids start at 0.
    SEnterEnChouZone nextStage;
    nextStage.zoneid = nextStage.stageid = 1;
    receive(nextStage);
    EXPECT_FALSE(shows("partnermini"));
    receive(kestal::gsp::battle::SSendBattleEnd());
    EXPECT_TRUE(playUntil([] { return !isInBattle() && shows("partnermini"); }, 8000));
    EXPECT_THAT(textOf("partnermini/main"), HasSubstr("Stage 2"));
}

// Its end is told to nobody, so nothing may wait for it.
TEST_F(PartnerZone, ALittleGameDoesNot)
{
    enterWorld();
    GetGameApplication()->EnterLittleGameState();
    receive(SEnterEnChouZone());
    EXPECT_TRUE(shows("partnermini"));
}

// GetParam is static, so it can be used while OnMap, the first base, is still being built.
struct ZoneOnScreen : OnMap, testing::WithParamInterface<std::pair<int, int>> {
    ZoneOnScreen() : OnMap(GetParam().first, GetParam().second) {}
};

TEST_P(ZoneOnScreen, LeavesTheGateToTheFinger)
{
    enterWorld(50);
    server.setMute(false);
    server.forEachPlayer(
        [](sample::Player& player) { sample::sendTo(player, sample::kFeudHills, sample::cell(14, 49)); });
    ASSERT_TRUE(playUntil([] { return CPartnerMiniDlg::GetSingleton() && !isChangingMap(); }));
    playFor(600);
    // A finger on the gate must reach the map. If the strip lay over that cell on one of the three
    // screens, the player would not walk and the wait would run out.
    tapOnMap(cell(4, 50));
    EXPECT_TRUE(playUntil([] { return currentMapId() == sample::kVillage; }, 10'000));
}

INSTANTIATE_TEST_SUITE_P(WideAndHigh, ZoneOnScreen,
                         testing::Values(std::pair(1680, 720), std::pair(1280, 720), std::pair(1024, 768)));

struct ZoneWithTiers : AtHerald, testing::WithParamInterface<int> {};

TEST_P(ZoneWithTiers, HasACellForEachUpToFive)
{
    std::string rows;
    for (int id = 1; id <= GetParam(); ++id)
        rows += "<record id=\"" + std::to_string(id) + "\" type=\"Tier\"/>";
    // Set before the world is entered, so that the record finds two or seven tiers when it opens.
    setRows("game.Cenchoulutype", rows);
    enterWorld(155);
    receive(SEnChouInfo());
    playFor(400);
    for (int tier = 1; tier <= 7; ++tier)
        EXPECT_EQ(shows(std::to_string(tier) + "_partnerrecordcell"), tier <= std::min(GetParam(), 5)) << tier;
    press("2_partnerrecordcell");
    EXPECT_EQ(sent<CRequestEnChouRank>().back().zoneid, 2);
}

INSTANTIATE_TEST_SUITE_P(TooFewAndTooMany, ZoneWithTiers, testing::Values(2, 7));

} // namespace
