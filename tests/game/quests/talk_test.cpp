#include "app/session/send.h"
#include "game/npc/quests/quest_rows.h"
#include "game/npc/talk/dream_dialog.h"
#include "game/npc/talk/npc_tips_dialog.h"
#include "game/npc/talk/speech_dialogs.h"
#include "game/npc/talk/task_offer_dialog.h"
#include "game/role/data/role_data.h"
#include "protocol/common.h"
#include "protocol/item.h"
#include "samples/server/game/role/role.h"
#include "tests/game/quests/with_quests.h"
#include "ui/tips/tips.h"

using namespace sample;
using test::task::CActiveScenarioQuestAIBattle;
using test::task::CCommitScenarioQuest;
using testing::IsEmpty;

namespace {

class QuestTalk : public test::WithQuests {
protected:
    void SetUp() override
    {
        enterWorld();
        changeMap(kVillage, cell(44, 43));
        server.forEachPlayer([](Player& player) { showNpc(player, npcKeyOf(kElder), kElder, sample::cell(43, 40)); });
        playFor(1000);
    }

    static auto& mission() { return edit(test::task::GetCMainMissionInfoTableInstance(), kSummonsQuest); }
    void speak(enumQuestServerIconState state = eQuestReady)
    {
        CNpcTipsDialog::GetSingletonDialogAndShowIt()->ParseCommitScenarioQuest(npcKeyOf(kElder), kSummonsQuest, state);
        step();
    }
    void touch(int times = 1)
    {
        while (times-- > 0)
            tapAt({480, 200});
    }
    void answerYes();
};

void QuestTalk::answerYes()
{
    const std::function<gui::Window*(gui::Window&)> find = [&](gui::Window& window) -> gui::Window* {
        if (window.isEffectiveVisible() && gui::toWide(window.getText()) == StringText(2037))
            return &window;
        for (size_t index = 0; index < window.getChildCount(); ++index)
            if (gui::Window* found = find(*window.getChildAtIdx(index)))
                return found;
        return nullptr;
    };
    playFor(500);
    gui::Window* yes = find(*manager().GetRootWindow());
    ASSERT_TRUE(yes);
    tapAt(gui::of(yes).GetScreenPosOfCenter());
}

TEST_F(QuestTalk, TakesATouchForEachLineAndThenCommits)
{
    speak();
    touch();
    EXPECT_EQ(textOf("npcsceneaniback/BottomPanel/name"), "Autumn Reed");
    touch();
    EXPECT_EQ(textOf("npcsceneaniback/BottomPanel/name"), "Elder Wen");
    EXPECT_THAT(sent<CCommitScenarioQuest>(), IsEmpty());
    touch();
    ASSERT_EQ(sent<CCommitScenarioQuest>().size(), 1);
    EXPECT_EQ(sent<CCommitScenarioQuest>()[0].npckey, npcKeyOf(kElder));
    EXPECT_FALSE(CNpcTipsDialog::GetSingleton() || CNewSceneNpcSpeakDlg::GetSingleton());
}

TEST_F(QuestTalk, ABranchIsSentByItsPlace)
{
    mission().ScenarioInfoBranchNote = L"Which road will you take?";
    mission().ScenarioInfoBranchOptionList = {L"Over the pass", L"Along the river"};
    speak();
    touch(3);
    savePicture("quests_branches");
    tapOn("NpcTipsDialog/RichEditBox");
    ASSERT_TRUE(CNpcTipsDialog::GetSingleton());
    const auto& links = static_cast<gui::RichEditbox&>(window("NpcTipsDialog/RichEditBox1"));
    tapAt(links.GetLineScreenPos(1) + gui::Vector2f(300, 18));
    ASSERT_EQ(sent<CCommitScenarioQuest>().size(), 1);
    EXPECT_EQ(sent<CCommitScenarioQuest>()[0].serviceid, 1);
}

TEST_F(QuestTalk, ListsOfUnequalLengthAreSkipped)
{
    mission().ScenarioInfoNpcID.pop_back();
    speak();
    EXPECT_THAT(textOf("NpcTipsDialog/RichEditBox"), testing::HasSubstr("lost the thread"));
    tapOn("NpcTipsDialog/RichEditBox");
    EXPECT_EQ(sent<CCommitScenarioQuest>().size(), 1);
}

TEST_F(QuestTalk, TheWoundedAreAskedBeforeAFightEvenThoughTheDialogIsGone)
{
    mission().MissionType = 40;
    mission().ProcessBarTime = 1;
    server.forEachPlayer([](Player& player) { setAttributes(player, {{AttrType::HP, 1}}); });
    exchange();
    speak();
    touch(3);
    playFor(1500);
    EXPECT_FALSE(CNpcTipsDialog::GetSingleton());
    EXPECT_THAT(sent<CActiveScenarioQuestAIBattle>(), IsEmpty());
    answerYes();
    playFor(1500);
    ASSERT_EQ(sent<CActiveScenarioQuestAIBattle>().size(), 1);
    EXPECT_EQ(sent<CActiveScenarioQuestAIBattle>()[0].questid, kSummonsQuest);
}

TEST_F(QuestTalk, AnUnfinishedQuestNamesItsItemAndWalkingAwayEndsTheTalk)
{
    mission().MissionType = 12;
    mission().ActiveInfoTargetID = kPotion;
    speak(eQuestRunning);
    EXPECT_THAT(textOf("NpcTipsDialog/RichEditBox"), testing::HasSubstr("Red Potion"));
    hero().ActiveMoveTo(cell(44, 62));
    EXPECT_TRUE(playUntil([] { return !CNpcTipsDialog::GetSingleton(); }, 10'000));
}

TEST_F(QuestTalk, LastWordsBeforeAJumpAreReportedOnceAndALogoutEndsThem)
{
    mission().RewardMapJumpType = 1;
    mission().ScenarioInfoFinishConversationList = {L"Farewell."};
    mission().ScenarioInfoFinishNpcID = {kHealer};
    setState(kSummonsQuest, State::SUCCESS);
    step();
    EXPECT_EQ(textOf("npcsceneaniback/BottomPanel/name"), "Healer Su");
    touch();
    EXPECT_EQ(sent<test::task::CQuestDialogEnd>().size(), 1);

    speak();
    server.setMute(false);
    Send(kestal::gsp::CReturnToLogin());
    ASSERT_TRUE(playUntil([] { return !GetTaskManager(); }));
    EXPECT_FALSE(CNpcTipsDialog::GetSingleton() || CNewSceneNpcSpeakDlg::GetSingleton());
}

TEST_F(QuestTalk, TheDreamHasOneButtonForEachState)
{
    scene().SetDreamStatus(2);
    EXPECT_FALSE(shows("DreamSceneDlg/RetrunDream"));
    tapOn("DreamSceneDlg/ExitDream");
    EXPECT_THAT(sent<test::task::CAbsentDreamland>(), IsEmpty());
    answerYes();
    EXPECT_EQ(sent<test::task::CAbsentDreamland>().size(), 1);
    scene().SetDreamStatus(3);
    tapOn("DreamSceneDlg/RetrunDream");
    EXPECT_EQ(sent<test::task::CReturnDreamland>().size(), 1);
    scene().SetDreamStatus(1);
    EXPECT_FALSE(CDreamSceneDlgDlg::GetSingleton());
}

TEST_F(QuestTalk, ACutScenesLineWaitsToBeReadAndAnOfferUsesItsItem)
{
    CMovieNpcSpeakDlg& line = *CMovieNpcSpeakDlg::GetSingletonDialogAndShowIt();
    line.SetTalkContent(0, L"Nobody", L"The mist is lifting from the hills.");
    EXPECT_EQ(textOf("SceneMovieNpcSpeak/Name"), "Autumn Reed");
    EXPECT_FALSE(line.isCurTextEnd());
    line.ShowAllText();
    playFor(4000);
    EXPECT_TRUE(line.isCurTextEnd() && !line.isTextWaitEnd());
    playFor(1200);
    EXPECT_TRUE(line.isTextWaitEnd());

    CFenghuolingDlg::GetSingletonDialogAndShowIt()->SetItem(1234, 9);
    CDreamSceneDlgDlg::GetSingletonDialogAndShowIt()->RefreshBtnState(2);
    playFor(500);
    EXPECT_EQ(textOf("npcspecialdialog/back/taskinfo/name1"), "0");
    savePicture("quests_small");
    tapOn("npcspecialdialog/back/taskinfo/ok");
    ASSERT_EQ(sent<kestal::gsp::item::CUseItem>().size(), 1);
    EXPECT_EQ(sent<kestal::gsp::item::CUseItem>()[0].itemkey, 9);
}

} // namespace
