/*
 * Sits the county, capital and palace exams and checks their clocks, answers and results, and
 * whether the player may walk meanwhile. Some tests go through the herald with the sample server
 * answering; others feed single questions to the client to control number and time. Further tests
 * cover where exchanged scores end up, the countdown behind the clocks, and the money tree, whose
 * waiting time runs down in a similar way.
 */
#include "game/activities/arena/arena_manager.h"
#include "game/activities/exam/exam_dialogs.h"
#include "game/activities/money_tree/money_tree.h"
#include "game/npc/shop/shop_dialog.h"
#include "protocol/battle.h"
#include "tests/game/activities/at_herald.h"

namespace {

using namespace test;

struct Exams : AtHerald {
    // Serves the messages of the three exams, which share the kejuinfo part. The time left is in
    // milliseconds: 125'000 shows as 02:05.
    template <class Message>
    static Message question(int number, int64_t timeLeft = 100'000)
    {
        Message message;
        message.kejuinfo.questionid = 3;
        message.kejuinfo.questionnum = number;
        message.kejuinfo.lefttime = timeLeft;
        message.kejuinfo.result = -1;
        return message;
    }
};

TEST_F(Exams, TheCountyExamIsSatAndItsScoreSpent)
{
    askHerald({"sit an exam", "county"});
    ASSERT_TRUE(answerBox("Accept"));
    EXPECT_FALSE(GetMainCharacter()->CanMove());
    // Options are chosen by their words because their places are shuffled.
    for (const char* words : {"The inkstone", "Rice", "The plum"}) {
        answer("Examine1", words);
        playFor(250);
        // The second tap must not count as another answer; three questions have to give exactly
        // three requests.
        answer("Examine1", words); // by a slow double tap
        playFor(600);
        // Turns one side into a string so that the words are compared and not the pointers. This
        // question has three options, so the fourth button is hidden.
        if (words == std::string("The inkstone")) {
            savePicture("exam_county");
            EXPECT_FALSE(shows("Examine1/main/answer4"));
        }
    }

    std::vector<int> answers;
    for (const auto& request : sent<npc::CSendKejuAnswer>())
        answers.push_back(request.answer);
    // These numbers belong to the options themselves and stay the same wherever the shuffle puts
    // them.
    EXPECT_THAT(answers, ElementsAre(1, 3, 1));
    playFor(1500);
    EXPECT_EQ(textOf("Examine1/info/num1") + " " + textOf("Examine1/main1/info11/num1") + " " +
                  textOf("Examine1/info/num2"),
              "2 30 0");
    EXPECT_TRUE(GetMainCharacter()->CanMove());
    savePicture("exam_result");
    press("Examine1/main1/start11");
    EXPECT_THAT(textOf("NpcSellItem/money1"), testing::EndsWith("]150"));

    // A second exam has its own time, and its question page.
    server.setMute(true);
    receive(question<npc::SSendKejuXS>(1, 125'000));
    EXPECT_EQ(textOf("Examine1/info/num2"), "02:05");
    EXPECT_TRUE(shows("Examine1/main") && !shows("Examine1/main111"));
}

TEST_F(Exams, TimeRunsOnDuringABattle)
{
    enterWorld();
    receive(kestal::gsp::battle::SSendBattleStart());
    receive(question<npc::SSendKejuXS>(1, 125'000));
    // The question arrives during the battle with 125 seconds left. Five of them pass before it
    // can be seen, so the clock must begin at 120.
    playFor(5000);
    receive(kestal::gsp::battle::SSendBattleEnd());
    EXPECT_EQ(textOf("Examine1/info/num2"), "02:00");
}

TEST_F(Exams, ThePalaceFollowsTheCapitalAndLetsAQuestionRunOut)
{
    askHerald({"sit an exam", "capital"});
    ASSERT_TRUE(answerBox("Accept"));
    press("Examine2/main1/start1");
    EXPECT_EQ(textOf("Examine2/now/name"), "First paper");
    server.setMute(true);
    // Question 11 belongs to the third card; the first is already done.
    receive(question<npc::SSendKejuHS>(11));
    EXPECT_THAT(window("Examine2/left/card1").getProperty("Image").c_str(), HasSubstr("examfinish"));
    EXPECT_THAT(window("Examine2/left/card3").getProperty("Image").c_str(), HasSubstr("examchoose"));
    savePicture("exam_capital");
    // Another one begins while the first is still on show.
    npc::SSendKejuStart again;
    // A fresh start must clear the progress: the first card is disabled again, the number is 0 and
    // the paper has no name, which together read "0".
    again.examtype = 2;
    receive(again);
    EXPECT_THAT(window("Examine2/left/card1").getProperty("Image").c_str(), HasSubstr("examdisable"));
    EXPECT_EQ(textOf("Examine2/info/num") + textOf("Examine2/now/name"), "0");

    npc::SSendKejuStart start;
    // The palace exam replaces the capital's window, but the player stays in an exam throughout.
    start.examtype = 3;
    start.lefttime = 59'000;
    receive(start);
    playFor(600);
    EXPECT_FALSE(CHuiExamDlg::GetSingleton());
    EXPECT_TRUE(isInExam());
    receive(question<npc::SSendKejuDS>(1, 59'000));
    frameTime = 500;
    // No answer has gone out after 15 seconds. Within the next two the question runs out and sends
    // answer 0 by itself, so the late press must add nothing.
    playFor(15'000);
    EXPECT_TRUE(sent<npc::CSendKejuAnswer>().empty());
    savePicture("exam_palace");
    playFor(2000);
    press("Examine3/main/answer1");
    const auto answers = sent<npc::CSendKejuAnswer>();
    ASSERT_EQ(answers.size(), 1);
    EXPECT_EQ(std::pair(int{answers[0].examtype}, answers[0].answer), std::pair(3, 0));
}

TEST_F(Exams, ThePalaceNotesTheTimeOfTheRecord)
{
    askHerald({"sit an exam", "palace"});
    press("Examine3/main1/start");
    for (const char* words : {"Beneath one's feet", "Bamboo", "Overturn it"}) {
        playFor(2000);
        answer("Examine3", words);
        playFor(800);
    }
    savePicture("exam_palace_record");
    // The time just achieved is also the record. The check below rules out that both are merely
    // zero.
    EXPECT_EQ(textOf("Examine3/historymun/num2"), textOf("Examine3/historymun/num"));
    EXPECT_NE(textOf("Examine3/historymun/num2"), "0");
}

TEST_F(Exams, EveryWayOutLetsThePlayerWalk)
{
    enterWorld();
    // The close button with its question, the closing before a battle, and plain destruction. Each
    // must undo the hold on the player that the question brought.
    const std::function<void()> ways[] = {
        [&] { tapCloseButton(*CXiangExamDlg::GetSingleton()), answerBox("OK"); },
        [&] { manager().CloseDialogBeforeBattle(); },
        [&] { CXiangExamDlg::GetSingleton()->DestroyDialog(); },
    };
    for (const auto& leave : ways) {
        receive(question<npc::SSendKejuXS>(1));
        playFor(400);
        EXPECT_FALSE(GetMainCharacter()->CanMove());
        leave();
        playFor(600);
        EXPECT_TRUE(GetMainCharacter()->CanMove());
    }
    // Counted over the three rounds together: leaving may not confirm more than once.
    EXPECT_EQ(sent<npc::CConfirmKeju>().size(), 1);

    // An announced exam without a question doesn't hold the player yet.
    npc::SSendKejuStart start;
    start.examtype = 1;
    receive(start);
    EXPECT_TRUE(GetMainCharacter()->CanMove());
}

TEST_F(Exams, OneThatCantBeLeftHoldsNobody)
{
    enterWorld();
    // Must come before the question, which opens the window from this layout. Without a frame
    // there is no close button, and a player held here could not get out.
    replaceInFile("/ui/layouts/examine1.layout", "TaharezLook/FrameWindow", "DefaultWindow");
    receive(question<npc::SSendKejuXS>(1));
    playFor(400);
    EXPECT_TRUE(shows("Examine1/main/answer1"));
    EXPECT_TRUE(GetMainCharacter()->CanMove());
}

TEST_F(Exams, ClosingTheResultsOfOneLeavesTheNextAlone)
{
    enterWorld();
    auto last = question<npc::SSendKejuXS>(3);
    // Marks the last question, so this window shows results while the next exam opens over it.
    last.isend = 1;
    receive(last);
    receive(question<npc::SSendKejuHS>(1));
    playFor(400);
    gui::WindowEventArgs click(CXiangExamDlg::GetSingleton()->GetCloseBtn()); // it may lie under the other
    click.window->fireEvent(CEGUI::PushButton::EventClicked, click);
    playFor(600);
    // Closing results needs no confirmation, and the exam that began later goes on.
    EXPECT_FALSE(CXiangExamDlg::GetSingleton() || buttonWith("OK"));
    EXPECT_TRUE(isInExam());
}

TEST_F(Exams, TheYoungAreTurnedAway)
{
    enterWorld(19);
    // At level 19 the client refuses by itself: the tip names level 20 and no request leaves.
    GetKeJuManager()->ApplyKeju(2, 1);
    EXPECT_THAT(lastTip(), HasSubstr("level 20"));
    EXPECT_TRUE(sent<npc::CApplyKeju>().empty());
}

TEST_F(Exams, EachKindOfScoreReachesItsKeeper)
{
    enterWorld();
    const auto tell = [this](int8_t kind) {
        item::SExchangeSuc score;
        score.flag = kind;
        // Gives each kind its own number, so that a score sent to the wrong keeper would be
        // noticed.
        score.number = 100 + kind;
        receive(score);
    };
    for (const int8_t kind : {1, 2, 3, 4, 5})
        tell(kind);
    EXPECT_THAT(
        (std::array{GetKeJuManager()->getTotalWenCai(), GetPKManager()->getWuxun(), GetMainCharacter()->GetGongde()}),
        ElementsAre(101, 102, 103));

    // These kinds are shown by the shop, which must first be opened for the matching score. Kind 5
    // then reads 105.
    for (const auto& [kind, open] : {std::pair(5, &CNpcSellItemDlg::ExchangeAutumnDayScore),
                                     {6, &CNpcSellItemDlg::ExchangeZhanDuiSaiScore},
                                     {7, &CNpcSellItemDlg::ExchangeHuoYueDuShangChengScore}}) {
        std::invoke(open, CNpcSellItemDlg::GetSingletonDialogAndShowIt());
        tell(static_cast<int8_t>(kind));
        EXPECT_THAT(textOf("NpcSellItem/money1"), testing::EndsWith(std::to_string(100 + kind)));
    }
}

TEST_F(Exams, TheClockIsWrittenOnlyWhenItsSecondChanges)
{
    enterWorld();
    // Begins at 01:40 with 950 ms to spare. Three seconds of frames lead to 97.95 seconds, passing
    // 99, 98 and 97: three writes, however many frames there were.
    receive(question<npc::SSendKejuXS>(1, 100'950));
    int writes = 0;
    // Connected after the first text is set, which is therefore not counted. Declared after the
    // counter, it is disconnected before the counter goes out of scope.
    const CEGUI::Event::ScopedConnection counting =
        window("Examine1/info/num2").subscribeEvent(gui::Window::EventTextChanged, [&](const gui::EventArgs&) {
            return ++writes, true;
        });
    playFor(3000);
    EXPECT_EQ(writes, 3);
    EXPECT_EQ(textOf("Examine1/info/num2"), "01:37");

    // Jumps far past the end in one step; the clock must stop at 0 and not run below it.
    clock.advance(600'000);
    step();
    EXPECT_EQ(textOf("Examine1/info/num2"), "0");
}

TEST(ExamClock, ShowsOnlyTheUnitsItNeeds)
{
    // 3725 seconds are 1 hour, 2 minutes and 5 seconds. Below a minute the bare number is written,
    // and a negative one keeps its sign.
    for (const auto& [seconds, text] : {std::pair(3725, L"01:02:05"), {125, L"02:05"}, {59, L"59"}, {-2, L"-2"}})
        EXPECT_EQ(exam::timeText(seconds), text);
}

TEST(CountDowns, AWeekOfFramesEndsOnTimeAndOnce)
{
    constexpr int64_t kWeek = 7 * 24 * 3600;
    CountDown clock;
    // 604,800,000 ms in steps of 80 make 7,560,000 frames. A total kept in a 32-bit float would
    // lose part of each step at this size.
    clock.start(CountDown::millisecondsOf(kWeek));
    // Starts at 1 to count the frame that reports the end, since the loop stops before adding it.
    int64_t frames = 1, seconds = 0;
    for (CountDown::Step step; (step = clock.advance(80)) != CountDown::Step::ended; ++frames)
        seconds += step == CountDown::Step::newSecond;
    EXPECT_EQ(frames * 80, kWeek * 1000);
    EXPECT_EQ(seconds, kWeek);
    // The end is reported once; later frames report nothing.
    EXPECT_EQ(clock.advance(80), CountDown::Step::none);
}

using MoneyTree = AtHerald;

TEST_F(MoneyTree, IsShakenAndRipensAgain)
{
    enterWorld();
    // A negative time means that the server has not told it yet.
    EXPECT_LT(GetYaoQianShuManager()->getCountDown(), 0) << "nothing is known of it yet";
    askHerald({"Gifts", "money tree"});
    const int64_t before = packMoney();
    press("MoneyTree/shake");
    EXPECT_EQ(packMoney(), before + 88);
    EXPECT_TRUE(shows("Hud/moneytree/button"));
    savePicture("money_tree");
    // Entering again must bring the button back without another visit to the tree.
    leave();
    enterWorld();
    EXPECT_TRUE(shows("Hud/moneytree/button"));

    record({"YaoQianShuDlg.RefreshTime", "YaoQianShuEntrance.RefreshEffect"});
    YaoQianShuManager& tree = *GetYaoQianShuManager();
    tree.setCountDown(2.4);
    EXPECT_EQ(takeCalls(), "RefreshTime() RefreshEffect()");
    // Four seconds of frames for 2.4 seconds of waiting. The time is refreshed as 2 turns to 1 and
    // 1 to 0, then the end refreshes the effect and the time; the frames after that call nothing.
    for (int frame = 0; frame < 20; ++frame)
        tree.run(200);
    EXPECT_EQ(takeCalls(), "RefreshTime() RefreshTime() RefreshEffect() RefreshTime()");
    EXPECT_TRUE(tree.getEffectEnabel());
}

} // namespace
