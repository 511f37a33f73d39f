/*
 * Plays the partner zone from the herald's menu to the reward, and then checks its dialogs one at
 * a time. The full run goes through the sample server: the record dialog leads into the zone, the
 * strip shows the stages, and the way out leads back to the herald for the reward. The other tests
 * feed messages or levels straight to the client and look at the requests and windows that follow.
 */
#include "game/activities/companions/battle_order.h"
#include "game/activities/exam/exam_dialogs.h"
#include "game/activities/tavern/tavern_dialog.h"
#include "game/activities/zone/zone_record.h"
#include "game/activities/zone/zone_strip.h"
#include "protocol/common.h"
#include "protocol/instancezone.h"
#include "protocol/ranklist.h"
#include "tests/game/exams/at_herald.h"

namespace {

using namespace test;
using namespace kestal::gsp::instancezone::enchou;

using PartnerZone = AtHerald;

TEST_F(PartnerZone, ARunIsMadeAndRewarded)
{
    enterWorld();
    // The role is still too low here and gets only a tip. The exam and the school come in between,
    // and the same line then opens the record.
    askHerald({"debts"});
    EXPECT_THAT(lastTip(), HasSubstr("level 30"));
    askHerald({"sit an exam", "school me"});
    askHerald({"debts"});
    playFor(300);
    savePicture("zone_record");
    press("PartnerRecord/gobtn");
    ASSERT_TRUE(playUntil([] { return currentMapId() == 1418 && !isChangingMap(); }));
    EXPECT_FALSE(CPartnerRecordDlg::GetSingleton());
    press("partnermini/info");
    playFor(300);
    savePicture("zone_strip");
    ASSERT_TRUE(playUntil([] { return CPartnerMiniDlg::GetSingleton()->getStageId() == 3; }, 15'000));
    EXPECT_THAT(textOf("partnermini/main"), HasSubstr("settled"));

    press("partnermini/closed");
    playFor(500);
    // A right edge at or below 0 means that the whole strip has slid out over the left side of the
    // screen.
    EXPECT_LE(window("partnermini").getUnclippedOuterRect().get().right(), 0);
    press("partnermini/open");
    playFor(500);
    press("partnermini/leave");
    ASSERT_TRUE(playUntil([] { return currentMapId() == 1001 && !isChangingMap(); }));
    playFor(600);
    EXPECT_FALSE(CPartnerMiniDlg::GetSingleton() || CPartnerInfoDlg::GetSingleton());

    askHerald({"debts"});
    playFor(300);
    savePicture("zone_reward");
    press("enchoulu/Get");
    EXPECT_EQ(sent<CDrawReward>().at(0).awardid, 12);
    playFor(500);
    press("PartnerRecord/gobbtn1");
    playFor(300);
    savePicture("zone_sweep");
    press("partnerrecordsecond/btn");
    // Nothing has been forgotten since the start, so the first request is the one from gobtn and
    // the second comes from the sweep.
    EXPECT_EQ(sent<CEnterEnChouZone>().size(), 2);
}

TEST_F(PartnerZone, TheLevelChoosesTheTier)
{
    enterWorld();
    for (const auto& [level, tier] : {std::pair(29, 0), {30, 1}, {50, 2}, {99, 4}, {155, 5}}) {
        server.forgetRequests();
        CPartnerRecordDlg& record = *CPartnerRecordDlg::GetSingletonDialog();
        record.setStageSelectPannel(level);
        const auto requests = sent<CRequestEnChouRank>();
        // A tier of 0 in the table means that no request may be sent at all, as at level 29.
        EXPECT_EQ(requests.empty() ? 0 : requests[0].zoneid, tier);
        // The second cell opens with tier 2, so it is still locked at level 30 and free at level
        // 50.
        EXPECT_EQ(window("2_partnerrecordcell").isDisabled(), tier < 2);
        // The next level must start with a new dialog, not with the state of this one.
        record.DestroyDialog();
    }
}

TEST_F(PartnerZone, TheWorldIsLeftWithEverythingOpen)
{
    enterWorld(30);
    receive(SEnChouInfo());
    receive(SEnterEnChouZone());
    receive(npc::SSendKejuXS());
    CPartnerQuickDlg::GetSingletonDialog()->SetData(1, 0, 0, 1);
    CDaxiaBattleOrderDlg::GetSingletonDialog();
    CXiaKeJiuGuanDlg::GetSingletonDialog()->setXiaKeId(601);
    playFor(1200);

    server.setMute(false);
    Send(kestal::gsp::CReturnToLogin());
    ASSERT_TRUE(playUntil([] { return !GetKeJuManager(); }, 3000));
    // Two more frames, in case a closed dialog is still touched after the managers have gone.
    step(2);
    EXPECT_FALSE(CXiaKeJiuGuanDlg::GetSingleton() || CPartnerMiniDlg::GetSingleton() || isInExam());
    EXPECT_EQ(CPartnerQuickDlg::GetInstzoneid(), CPartnerQuickDlg::kNoTier);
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
    // Too large for 32 bits, so an id cut short on the way would not stay the same.
    entry.roleid = int64_t{1} << 40;
    // A name that looks like the markup of a text must do no harm in the list.
    entry.rolename = L"[image='x']";
    kestal::gsp::ranklist::SRequestRankList ranking;
    // The middle one is a bare number and cannot be read as an entry. It is left out, and the good
    // ones before and after it make the two rows.
    ranking.list = {sample::encoded(entry), sample::encoded(7), sample::encoded(entry)};
    receive(ranking);
    step(1);
    EXPECT_EQ(static_cast<gui::MultiColumnList&>(window("PartnerRecord/Back/Bot")).getRowCount(), 2);

    // Without an entry left, one is offered for sale.
    CEnChouRewardDlg::OnExit();
    playFor(500);
    press("PartnerRecord/gobtn");
    ASSERT_TRUE(answerBox("OK"));
    // Level 50 belongs to tier 2, as in TheLevelChoosesTheTier.
    EXPECT_EQ(sent<CAddEnterTimes>().at(0).zoneid, 2);
}

} // namespace
