/*
 * Plays the arena against the sample server and checks what the player sees and what is sent. One
 * test goes through the herald's menu and presses buttons; the others feed messages to the client
 * or call the manager, partly from Lua. Results are read from GetPKManager, the ranking's rows and
 * the recorded requests.
 */
#include "base/time_text.h"
#include "game/activities/arena/arena_manager.h"
#include "game/activities/arena/rank_list_dialog.h"
#include "game/ui/reminders/warnings.h"
#include "protocol/battle.h"
#include "tests/game/activities/at_herald.h"
#include "tests/support/captured_log.h"

namespace test {
namespace {

namespace battle = kestal::gsp::battle;
using Arena = AtHerald;

constexpr int kRefusalTip = 140783;

TEST_F(Arena, AChallengeMovesThePlayerUpTheRanking)
{
    askHerald({"Contests", "arena"});
    EXPECT_EQ(textOf("PKDialog/opponent1/rank"), "Rank 8");
    press("PKDialog/opponent2/challenge");
    EXPECT_EQ(sent<battle::CReqPkRole>().at(0).roleid, -9);
    EXPECT_EQ(textOf("PKDialog/line1"), "You beat Drunken Li, and hold rank 9.");
    EXPECT_THAT(tips(), Contains("20 valour for rank 9."));
    EXPECT_EQ(GetPKManager()->getWuxun(), 45 + 20);
    playFor(5000);
    savePicture("arena");
    const int valour = GetPKManager()->getWuxun();
    // Twenty minutes in milliseconds, one full reward period; the reward adds 50 to the valour
    // noted just before.
    server.tick(20 * 60'000);
    exchange();
    EXPECT_EQ(GetPKManager()->getWuxun(), valour + 50) << "the next reward has come";

    press("PKDialog/ranking");
    // Index 2 is the third row, rank 3. On the next page the same row holds rank 9, so a page has
    // six rows.
    EXPECT_EQ(rowsOf("pkranklist/main").at(2), "3|Old Thunder|36|No school|200");
    EXPECT_FALSE(isEnabled("pkranklist/before"));
    savePicture("arena_ranking");
    press("pkranklist/next");
    EXPECT_THAT(rowsOf("pkranklist/main").at(2), testing::StartsWith("9|Autumn Reed|"));
    EXPECT_TRUE(isEnabled("pkranklist/before") && !isEnabled("pkranklist/next"));

    // The window closes right after a page is asked for. The late page must not open it again, but
    // the ranking button must.
    GetPKManager()->turnRankPage(-1);
    CPkranklistDlg::OnExit();
    playFor(500);
    EXPECT_FALSE(CPkranklistDlg::GetSingleton());
    press("PKDialog/ranking");
    EXPECT_TRUE(CPkranklistDlg::GetSingleton());

    // With the server mute the page stays away for good, and the unfinished turn must not block
    // the button.
    server.setMute(true);
    press("pkranklist/next");
    CPkranklistDlg::OnExit();
    server.setMute(false);
    press("PKDialog/ranking");
    EXPECT_TRUE(CPkranklistDlg::GetSingleton()) << "the turned page never came";
}

TEST_F(Arena, ChallengesAwaitTheirAnswerOrRefusalKeepAPauseAndTheirLongIds)
{
    enterWorld();
    // 2^40 does not fit in 32 bits, so the id shows whether it passes from Lua to the request
    // uncut. The second call comes while the first is unanswered and sends nothing.
    evaluate("GetPKManager():RequestPk(3, 2^40), GetPKManager():RequestPk(4, 1)");
    playFor(600);
    evaluate("GetPKManager():RequestPk(4, 1)");
    EXPECT_EQ(sent<battle::CReqPkRole>().size(), 1) << "the first has yet to be answered";
    receive(battle::SSendPKRole());
    evaluate("GetPKManager():RequestPk(5, 2)");
    const auto requests = sent<battle::CReqPkRole>();
    ASSERT_EQ(requests.size(), 2);
    EXPECT_EQ(requests[0].roleid, int64_t{1} << 40);
    // The first argument is the rank. A 5 here proves that the dropped challenges to rank 4 were
    // not queued.
    EXPECT_EQ(requests[1].rank, 5);

    // A refusal comes as a tip instead of a message, and must also free the next challenge.
    server.forEachPlayer([](const sample::Player& player) { sample::tell(player, kRefusalTip); });
    playFor(600);
    evaluate("GetPKManager():RequestPk(6, 3)");
    EXPECT_EQ(sent<battle::CReqPkRole>().size(), 3);
}

TEST_F(Arena, TheLogIsKeptOldestFirstAndTheLastChallengeEndsTheReminder)
{
    enterWorld();
    GetWarningManager()->SetShow(ePKWarning, true);
    GetWarningManager()->Click(ePKWarning);
    EXPECT_EQ(sent<battle::CReqPk>().size(), 1);

    // The message has the newest entry first, while getMsg(1) is the oldest.
    battle::SSendRoleMesList log;
    log.messages.emplace_back().rolename = L"new";
    log.messages.emplace_back().rolename = L"old";
    receive(log);
    battle::SSendAddMessage noEntry;
    // An entry with this id adds no line to the log, so getMsg(3) stays nil.
    noEntry.message.roleid = -1;
    receive(noEntry);
    EXPECT_EQ(evaluate("GetPKManager():getMsg(1).m_sRoleName, GetPKManager():getMsg(3), GetPKManager():getOpponent(0)"),
              "old, nil, nil");
    EXPECT_FALSE(GetWarningManager()->IsLit(ePKWarning));
}

TEST_F(Arena, WhatABattleHoldsBackDoesNotReplaceWhatCameLater)
{
    enterWorld();
    receive(battle::SSendBattleStart());
    battle::SSendPKRole opponents;
    opponents.wuxun = 10;
    {
        const CapturedLog verbose;
        receive(opponents);
        EXPECT_THAT(verbose.text(), HasSubstr("SSendPKRole 0xC1BCB: put off"));
    }
    // This total arrives after the one put off. When the battle ends, the older 10 must not
    // overwrite the 30.
    battle::SAddWuxun gain;
    gain.wuxun = 30;
    receive(gain);
    receive(battle::SSendBattleEnd());
    EXPECT_EQ(GetPKManager()->getWuxun(), 30);
}

TEST_F(Arena, TheRewardComesEveryTwentyMinutes)
{
    enterWorld();
    battle::SSendJingJIRank ranking;
    receive(ranking);
    EXPECT_EQ(GetPKManager()->getTimeCountdown(), L"none");
    ranking.myrank = 5;
    ranking.records.emplace_back().rank = 2;
    receive(ranking);
    EXPECT_THAT(rowsOf("pkranklist/main"), ElementsAre("2||40|No school|-"));
    // Rewards fall on minutes 0, 20 and 40. At 39:30 there are 30 seconds left, at 18:55 it is
    // 1:05, and at exactly 40:00 a whole period begins instead of showing zero.
    for (const auto& [minute, second, text] : {std::tuple(39, 30, L"30"), {18, 55, L"1:05"}, {40, 0, L"20:00"}}) {
        std::tm time{};
        std::tie(time.tm_year, time.tm_mday, time.tm_hour, time.tm_min, time.tm_sec) =
            std::tuple(120, 1, 10, minute, second);
        // SetTime takes milliseconds, timeOf gives seconds.
        game().SetTime(1000 * StringCover::timeOf(time));
        EXPECT_EQ(GetPKManager()->getTimeCountdown(), text);
    }
}

} // namespace
} // namespace test
