/*
 * Starts progress bars and checks what the client has sent or called once they fill, break or lose
 * their owner. The tests share one dialog, so a second start takes over a bar that is still up. A
 * bar ends either in a request chosen by its kind or in a callback, from C++ or from a script.
 * Play is measured in milliseconds and a bar's length in seconds, so 600 falls short of a length
 * of 1 and two such plays pass it.
 */
#include "game/battle/live/battle_manager.h"
#include "game/scene/hero/main_character.h"
#include "game/ui/timed_bar/timed_bar.h"
#include "protocol/npc.h"
#include "protocol/task.h"
#include "tests/game/tooltips/belongings.h"

namespace {

using namespace kestal::gsp;
using namespace testing;
using Bar = CReadTimeProgressBarDlg;

class TimedBar : public test::WithItems {
protected:
    void SetUp() override { enterWorld(); }
    static Bar& bar() { return *Bar::GetSingletonDialogAndShowIt(); }
};

TEST_F(TimedBar, ItActsWhenFullAndThenFades)
{
    bar().Start(L"Handing over", Bar::kQuestCommit, 1, 77, 1002);
    playFor(600);
    savePicture("timed_bar");
    EXPECT_THAT(sent<task::CCommitScenarioQuest>(), IsEmpty());
    playFor(600);
    EXPECT_THAT(sent<task::CCommitScenarioQuest>(), ElementsAre(AllOf(Field(&task::CCommitScenarioQuest::questid, 1002),
                                                                      Field(&task::CCommitScenarioQuest::npckey, 77))));
    // A full bar stays for a moment: it is still there after 1200 ms and gone by 2300.
    EXPECT_TRUE(Bar::GetSingleton());
    playFor(1100);
    EXPECT_FALSE(Bar::GetSingleton());
}

TEST_F(TimedBar, EachKindSendsItsRequest)
{
    own(sample::kPotion, 101);
    for (const int kind : {Bar::kTaskItem, Bar::kNpcService, Bar::kQuestBattle}) {
        bar().Start(L"", kind, 0, 101, 1002);
        playFor(100);
    }
    bar().Start(L"Digging", Bar::kDigging, 2, 2);
    playFor(1000);
    EXPECT_THAT(sent<item::CUseItem>(), ElementsAre(Field(&item::CUseItem::itemkey, 101)));
    EXPECT_THAT(sent<npc::CNpcService>(), ElementsAre(Field(&npc::CNpcService::serviceid, 349)));
    EXPECT_THAT(sent<task::CActiveScenarioQuestAIBattle>(), SizeIs(1));
    EXPECT_THAT(sent<task::CTreasuremapEnd>(), ElementsAre(Field(&task::CTreasuremapEnd::actiontype, 3)));
}

TEST_F(TimedBar, ABrokenBarsActionIsNeverDone)
{
    base::Life owner;
    int done = 0;
    bar().StartWithEndAction(L"Swallowing", 0.3f, owner, [&](int) { ++done; });
    GetBattleManager()->EventBeginBattle.Bingo();
    EXPECT_THAT(textOf("ReadTimeProgressDlg/ReadTimeBar/Text"), EndsWith("Interrupted"));
    // Starts over the interrupted bar. The 500 ms played next also outlast that bar's 0.3 s, so an
    // action merely left pending would show in the count.
    bar().Start(L"Talking", Bar::kNpcService, 0.1f, 5);
    playFor(500);
    EXPECT_EQ(done, 0);
    EXPECT_THAT(sent<npc::CNpcService>(), SizeIs(1));

    bar().StartWithEndAction(L"Swallowing", 0.3f, owner, [&](int) { ++done; });
    owner.endLife();
    playFor(500);
    EXPECT_EQ(done, 0);
    EXPECT_FALSE(Bar::GetSingleton());
}

TEST_F(TimedBar, WalkingBreaksItUnlessItsParameterAllowsThat)
{
    const base::Life owner;
    for (const int parameter : {10, 9}) {
        bar().StartWithEndAction(
            L"Swallowing", 5, owner, [](int) {}, parameter);
        // The goals lie 16 apart, at x = 768 and then 752, so the second round has somewhere to
        // walk too.
        ASSERT_TRUE(GetMainCharacter()->ActiveMoveTo({(38 + parameter) * 16, 50 * 16}));
        EXPECT_EQ(bar().IsReading(), parameter == 10);
        Bar::OnExit();
    }
}

TEST_F(TimedBar, AScriptIsCalledOnce)
{
    test::evaluate("CReadTimeProgressBarDlg:GetSingletonDialogAndShowIt():StartWithLuaCallback('Cooking', 0, "
                   "function() cooked = (cooked or 0) + 1 end)");
    playFor(100);
    // A second bar on the same dialog would raise the count to 2 if the script's callback had
    // outlived the first.
    bar().Start(L"", Bar::kNpcService, 0, 5);
    playFor(100);
    EXPECT_EQ(test::evaluate("cooked"), "1");
}

} // namespace
