/*
 * Drives the quest dialogs of the client and checks what the player reads as well as which
 * messages leave for the server. QuestTalk stands the hero near the elder; its tests mostly change
 * a quest's table row in place, then open the talk and touch through it. Rows are changed before
 * the dialog that reads them is opened. Tests that need the server to answer, such as a logout,
 * lift its mute first. Interruption piles further windows on the same fixture, while SchoolTalk
 * sets its rows before it enters the world.
 */
#include "app/session/send.h"
#include "game/battle/battle.h"
#include "game/npc/guide/guide_manager.h"
#include "game/npc/quests/quest_rows.h"
#include "game/npc/shop/sell_dialog.h"
#include "game/npc/shop/shop_dialog.h"
#include "game/npc/talk/dream_dialog.h"
#include "game/npc/talk/npc_tips_dialog.h"
#include "game/npc/talk/speech_dialogs.h"
#include "game/npc/talk/task_offer_dialog.h"
#include "game/role/data/role_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "gui/widgets/cells/item_cell.h"
#include "protocol/battle.h"
#include "protocol/common.h"
#include "protocol/item.h"
#include "protocol/npc.h"
#include "samples/server/game/fight/fight.h"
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
        // The order matters: the elder is shown after the map change, so that he stands on the
        // village map with the hero. He is at (43, 40) and the hero at (44, 43), close enough to
        // talk; tests that leave him go to row 62 or 70.
        enterWorld();
        changeMap(kVillage, cell(44, 43));
        server.forEachPlayer([](Player& player) { showNpc(player, npcKeyOf(kElder), kElder, sample::cell(43, 40)); });
        playFor(1000);
    }

    // Refers to the client's own row, so a change takes effect for the next dialog that reads it.
    static auto& mission() { return edit(test::task::GetCMainMissionInfoTableInstance(), kSummonsQuest); }
    // Opens the dialog directly instead of tapping the NPC, and plays one step so that its windows
    // can be read afterwards.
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
    /// Of a box that is open; null without one.
    static gui::Window* yesButton()
    {
        // The box is found by its button's label, as no window name is known here. Hidden windows
        // are passed over, so a closed box that still exists does not count.
        for (auto each = CEGUI::WindowManager::getSingleton().getIterator(); !each.isAtEnd(); ++each)
            if (gui::Window* button = each.getCurrentValue();
                button->isEffectiveVisible() && gui::toWide(button->getText()) == StringText(2037))
                return button;
        return nullptr;
    }
    // A failed assertion returns from this helper but not from the test that called it, which goes
    // on to its own checks.
    void answerYes()
    {
        playFor(500);
        ASSERT_TRUE(yesButton());
        tapAt(gui::of(yesButton()).GetScreenPosOfCenter());
    }
};

TEST_F(QuestTalk, TakesATouchForEachLineAndThenCommits)
{
    // There are two lines, so the first tap brings the hero's, the second the elder's, and the
    // third ends the talk and commits. A quick tap must not skip a line.
    speak();
    for (const char* speaker : {"Autumn Reed", "Elder Wen"}) {
        tap(480, 200); // in quick succession
        EXPECT_EQ(textOf("npcsceneaniback/BottomPanel/name"), speaker);
    }
    EXPECT_THAT(sent<CCommitScenarioQuest>(), IsEmpty());
    touch();
    // The size is asserted, not just expected, because the next line indexes the list.
    ASSERT_EQ(sent<CCommitScenarioQuest>().size(), 1);
    EXPECT_EQ(sent<CCommitScenarioQuest>()[0].npckey, npcKeyOf(kElder));
    EXPECT_FALSE(CNpcTipsDialog::GetSingleton() || CNewSceneNpcSpeakDlg::GetSingleton());
}

TEST_F(QuestTalk, ABranchIsSentByItsPlace)
{
    mission().ScenarioInfoBranchNote = L"Which road will you take?";
    // An option is sent as its index from zero: the second one, along the river, goes out as
    // serviceid 1.
    mission().ScenarioInfoBranchOptionList = {L"Over the pass", L"Along the river"};
    speak();
    touch(3);
    savePicture("quests_branches");
    // With branches to choose from, a tap on the text itself must neither close the dialog nor
    // commit; a choice has to be made.
    tapOn("NpcTipsDialog/RichEditBox");
    ASSERT_TRUE(CNpcTipsDialog::GetSingleton());
    const auto& links = static_cast<gui::RichEditbox&>(window("NpcTipsDialog/RichEditBox1"));
    tapAt(links.GetLineScreenPos(1) + gui::Vector2f(300, 18));
    ASSERT_EQ(sent<CCommitScenarioQuest>().size(), 1);
    EXPECT_EQ(sent<CCommitScenarioQuest>()[0].serviceid, 1);
}

TEST_F(QuestTalk, ListsOfUnequalLengthAreSkipped)
{
    // One speaker fewer than there are lines. The scene is left out and a substitute text appears,
    // but a single tap still commits, so bad data does not block the quest.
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
    // One hit point makes the hero wounded. The exchange has to bring this to the client before
    // the talk, or there would be nothing to ask about.
    server.forEachPlayer([](Player& player) { setAttributes(player, {{AttrType::HP, 1}}); });
    exchange();
    speak();
    touch(3);
    playFor(1500);
    // The question must outlive the dialog that led to it. No battle is requested until it is
    // answered with yes.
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
    // The hero walks 19 rows down from the elder; the talk has to end somewhere on the way,
    // without a touch.
    hero().ActiveMoveTo(cell(44, 62));
    EXPECT_TRUE(playUntil([] { return !CNpcTipsDialog::GetSingleton(); }, 10'000));
}

TEST_F(QuestTalk, LastWordsBeforeAJumpAreReportedOnceAndALogoutEndsThem)
{
    mission().RewardMapJumpType = 1;
    // The finish lists hold what is said once the quest has succeeded. Here the healer speaks,
    // although the elder is the NPC on show.
    mission().ScenarioInfoFinishConversationList = {L"Farewell."};
    mission().ScenarioInfoFinishNpcID = {kHealer};
    setState(kSummonsQuest, State::SUCCESS);
    step();
    EXPECT_EQ(textOf("npcsceneaniback/BottomPanel/name"), "Healer Su");
    touch();
    EXPECT_EQ(sent<test::task::CQuestDialogEnd>().size(), 1);

    // Second half: a talk is left open while the player logs out. The mute is lifted because the
    // logout waits for the server, and the task manager being gone shows that it is complete. From
    // then on tasks() must not be used.
    speak();
    server.setMute(false);
    Send(kestal::gsp::CReturnToLogin());
    ASSERT_TRUE(playUntil([] { return !GetTaskManager(); }));
    EXPECT_FALSE(CNpcTipsDialog::GetSingleton() || CNewSceneNpcSpeakDlg::GetSingleton());
}

TEST_F(QuestTalk, LastWordsThatAreCutShortAreReportedToo)
{
    mission().RewardMapJumpType = 1;
    mission().ScenarioInfoFinishConversationList = {L"Farewell."};
    mission().ScenarioInfoFinishNpcID = {kHealer};
    setState(kSummonsQuest, State::SUCCESS);
    setState(kSummonsQuest, State::SUCCESS); // repeated, not cut short
    // The same state arriving twice leaves the last words running, so nothing is reported yet.
    EXPECT_THAT(sent<test::task::CQuestDialogEnd>(), IsEmpty());
    // Another message takes the dialog over. The words it cuts short are reported at that moment,
    // as if they had been heard out.
    CNpcTipsDialog::GetSingleton()->AddTipsMessage(npcKeyOf(kElder), L"One more thing!", kElder, 0, true);
    EXPECT_EQ(sent<test::task::CQuestDialogEnd>().size(), 1);
    EXPECT_THAT(textOf("NpcTipsDialog/RichEditBox"), testing::HasSubstr("One more thing!"));
    CNpcTipsDialog::OnExit();
    // Messages stay in the list, so a count that is still 1 after the exit means that the end was
    // not reported twice.
    EXPECT_EQ(sent<test::task::CQuestDialogEnd>().size(), 1);
}

TEST_F(QuestTalk, LastWordsWaitForTheEndOfABattle)
{
    mission().ScenarioInfoFinishConversationList = {L"Well fought."};
    mission().ScenarioInfoFinishNpcID = {kHealer};
    server.forEachPlayer(startFight);
    ASSERT_TRUE(playUntil(isInBattle));
    // The success arrives in mid-battle and must be held back: no dialog yet. It is shown once the
    // battle is over, without a second state message.
    setState(kSummonsQuest, State::SUCCESS);
    EXPECT_FALSE(CNpcTipsDialog::GetSingleton());
    // Feeds the end straight to the client, so the fight need not be played out.
    receive(kestal::gsp::battle::SSendBattleEnd());
    ASSERT_TRUE(playUntil([] { return !isInBattle(); }));
    EXPECT_EQ(textOf("npcsceneaniback/BottomPanel/name"), "Healer Su");
}

TEST_F(QuestTalk, ANoticeThatNamesOnlyTheNpcsRowStaysWhileThePlayerDoes)
{
    // The key is 0, so the name can come from nothing but the NPC's row. The notice still stands
    // after 3500, with the hero close by.
    CNpcTipsDialog::GetSingletonDialogAndShowIt()->AddTipsMessage(0, L"Mind the gate.", kElder, 0, true);
    playFor(3500);
    EXPECT_EQ(textOf("NpcTipsDialog/name"), "Elder Wen");
    // Sets the hero down 27 rows away at once, with no walk in between; the notice must notice the
    // distance by itself.
    hero().InitPosition(cell(44, 70), false);
    playFor(2000);
    EXPECT_FALSE(CNpcTipsDialog::GetSingleton());
}

// State 2 offers the exit, which asks first; state 3 offers the return, which is sent at once;
// state 1 removes the dialog.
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
    // With 0 as the speaker, the hero's name is shown in place of the one passed in.
    line.SetTalkContent(0, L"Nobody", L"The mist is lifting from the hills.");
    EXPECT_EQ(textOf("SceneMovieNpcSpeak/Name"), "Autumn Reed");
    EXPECT_FALSE(line.isCurTextEnd());
    // The end of the text and the end of the reading pause are separate. After 4000 the text is
    // complete but the pause still runs; at 5200 in all it is over.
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
    // The second argument of SetItem is the key that gets used, not the 1234 before it.
    EXPECT_EQ(sent<kestal::gsp::item::CUseItem>()[0].itemkey, 9);
}

TEST_F(QuestTalk, TheHuntersNoticeOffersAHuntThatFightsBringToItsEnd)
{
    server.setMute(false);
    constexpr int kAskForBounty = 9010;
    // Calls the hunter's service on the server directly, after moving the player to the hills,
    // instead of going through his menu.
    server.forEachPlayer([&](Player& player) {
        sendTo(player, kHills, sample::cell(11, 50));
        server.onService[kAskForBounty](player, npcKeyOf(kHunter));
    });
    exchange();
    EXPECT_THAT(tips(), testing::Contains(testing::HasSubstr("use this notice")));
    CRoleItemManager& items = *GetRoleItemManager();
    items.RightClickItem(*items.GetBagItem(items.GetItemKeyByBaseID(kBountyNotice)));
    EXPECT_EQ(textOf("npcspecialdialog/back/taskinfo/name1"), "200");
    tapOn("npcspecialdialog/back/taskinfo/ok");
    exchange();
    EXPECT_EQ(bagItemCount(kBountyNotice), 0);

    const auto win = [&] {
        // Three beasts a fight against a goal of five: the first win shows 3 of 5, the second
        // makes 6. Going past the goal must finish the hunt too, which leaves no quest.
        server.forEachPlayer([](Player& player) { noteFightWon(player, 3); });
        exchange();
    };
    win();
    EXPECT_EQ(textOf("TaskTracingDialog/entry1/aim"), "Beasts: 3 of 5");
    win();
    EXPECT_EQ(tasks().GetCurTaskNum(), 0);
}

TEST_F(QuestTalk, RewardsThatDoNotFitAreSkipped)
{
    auto& rewards = edit(test::task::GetCNpcTaskTableInstance(), 1);
    // The line's markup refers to reward row 1, the row edited here.
    mission().ScenarioInfoNpcConversationList[0] = L"<T t='Yours.'></T><R id='1'></R>";
    // The entry 7 takes up no cell, so the elixir, fourth in the list, moves up to cell 3.
    rewards.itemid = {kPotion, 7, kHerb, kElixir, kAzureSword};
    rewards.awardnum = {1, 1, 1, 1, 1};
    speak();
    EXPECT_EQ(window("NpcTipsDialog/back/taskinfo/item3").getID(), kElixir);
    auto& first = dynamic_cast<gui::ItemCell&>(window("NpcTipsDialog/back/taskinfo/item1"));
    EXPECT_EQ(gui::toUtf8(first.GetTextUnit(gui::ItemCell::BottomRight)->text), "1");
    // Five items but one count: the first is shown, and the second, having no count, is not.
    rewards.awardnum = {1};
    speak();
    EXPECT_TRUE(shows("NpcTipsDialog/back/taskinfo/item1"));
    EXPECT_FALSE(shows("NpcTipsDialog/back/taskinfo/item2"));
}

// Has a shop, its open question, a sale, a guide that locks the screen and a talk all up at once,
// to see what an interruption leaves behind.
class Interruption : public QuestTalk {
protected:
    void SetUp() override
    {
        QuestTalk::SetUp();
        GetRoleItemManager()->SetPackMoney(100'000);
        tapOn("Hud/bag/button");
        CNpcSellItemDlg::GetSingletonDialogAndShowIt()->AddNpcSellItem(2, "MainPackDlg", 0, eNpcSellRepair);
        playFor(500);
        // The question is left unanswered on purpose; expectAllGone checks that closing it does
        // not buy anything.
        tapOn("NpcSellItem/buyBtn"); // asks first
        CSellItemToNpcDlg::GetSingletonDialogAndShowIt()->SetNpcID(npcKeyOf(kElder), {});
        edit(test::task::GetCArrowEffectTableInstance(), 30101).level = 99;
        GetNewRoleGuideManager()->SetGuideState(30101, false);
        GetNewRoleGuideManager()->StartGuide(30101, L"SellItem/sell", L"SellItem/sell");
        speak();
        // Without these checks a set-up that opened nothing would pass expectAllGone. A fatal
        // failure here keeps the test body from running.
        ASSERT_TRUE(GetNewRoleGuideManager()->NeedLockScreen() && CNewSceneNpcSpeakDlg::GetSingleton());
        ASSERT_TRUE(yesButton());
        // Lifted last, so that what was opened above stays as it is until the test itself
        // interrupts it.
        server.setMute(false);
    }

    void expectAllGone()
    {
        playFor(1000);
        EXPECT_FALSE(CNpcSellItemDlg::GetSingleton() || CSellItemToNpcDlg::GetSingleton());
        EXPECT_FALSE(CNpcTipsDialog::GetSingleton() || CNewSceneNpcSpeakDlg::GetSingleton());
        EXPECT_FALSE(yesButton() || gui::findWindow("30101guidedlg") || shows("MainPackDlg"));
        // Being closed from outside must count neither as a yes to the purchase nor as hearing the
        // talk to its end.
        EXPECT_THAT(sent<kestal::gsp::npc::CBuyItemFromNpc>(), IsEmpty());
        EXPECT_THAT(sent<CCommitScenarioQuest>(), IsEmpty());
    }
};

TEST_F(Interruption, ABattleEndsShopSaleQuestionGuideAndTalk)
{
    server.forEachPlayer(startFight);
    ASSERT_TRUE(playUntil(isInBattle));
    expectAllGone();
    EXPECT_FALSE(GetNewRoleGuideManager()->NeedLockScreen());
}

TEST_F(Interruption, SoDoesALogout)
{
    Send(kestal::gsp::CReturnToLogin());
    ASSERT_TRUE(playUntil([] { return !GetTaskManager(); }));
    expectAllGone();
}

TEST_F(Interruption, BeingMovedAwayGivesTheScreenBack)
{
    // No battle and no logout, just distance. The quest must not be committed by a talk that broke
    // off.
    hero().InitPosition(cell(44, 70), false);
    EXPECT_TRUE(playUntil([] { return !CNewSceneNpcSpeakDlg::GetSingleton(); }, 2000));
    EXPECT_THAT(sent<CCommitScenarioQuest>(), IsEmpty());
}

using SchoolTalk = test::WithQuests;

TEST_F(SchoolTalk, TheMastersPraiseOffersTheNextErrandUntilTheDayIsFull)
{
    // Both rows are set before the world is entered. The first has a place for a name, the second
    // is the service offered under the praise.
    setRows("specialquest.CSchoolMessageTip", "<record id='130' msg='Well done, $parameter1$.'/>");
    setRows("npc.CNpcServerConfig", "<record id='234' severStr='Another errand'/>");
    enterWorld();
    ASSERT_EQ(mainRole().school, 11);
    test::special::SSendSchoolQuestMsg praise;
    praise.msgid = 130;
    // The name travels as UTF-16 with the low byte first. The length 4 must be given, since a
    // string_view made from the pointer alone would stop at the first zero and hold just the W.
    praise.parameters = {GNET::Octets(std::string_view("W\0u\0", 4))};
    receive(praise);
    playFor(500);
    const auto& links = static_cast<gui::RichEditbox&>(window("NpcTipsDialog/RichEditBox1"));
    tapAt(links.GetLineScreenPos(0) + gui::Vector2f(80, 18));
    EXPECT_EQ(sent<kestal::gsp::npc::CNpcService>().at(0).serviceid, 234);

    // Ten errands fill the day. The praise is still spoken, with the parameter put in its place.
    tasks().SetSchoolQuestTime(10);
    receive(praise);
    EXPECT_THAT(textOf("NpcTipsDialog/RichEditBox"), testing::HasSubstr("Well done, Wu."));
}

} // namespace
