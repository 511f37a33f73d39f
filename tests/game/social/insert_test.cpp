/*
 * Checks what can be put into the chat input besides typed text: saved phrases, earlier lines,
 * item and pet links, and paid emotions. The tests open the chat, open the insert panel with
 * EmoteBtn, pick a tab and tap a cell, then compare the input box and the tips. Cells are numbered
 * from 0 in the window names.
 */
#include "game/social/chat/emotions/emotion_manager.h"
#include "game/social/chat/emotions/emotion_picker.h"
#include "platform/input/keyboard.h"
#include "protocol/msg.h"
#include "tests/game/social/in_company.h"

namespace {

using namespace testing;
using Insert = test::InCompany;

TEST_F(Insert, APhraseIsRewrittenKeptAndInserted)
{
    openChat();
    press("EmoteBtn");
    tapOn("insetdialog/GroupButton4");
    tapOn("3insetchatcell/picbutton");
    EXPECT_TRUE(window("0insetchatcell/picbutton").isDisabled());
    savePicture("chat_phrases");
    // These are 17 characters. The phrase is cut to 15, up to the "e", and the tip tells of it
    // when EmoteBtn puts the panel away.
    typeInto("3insetchatcell/box", "0123456789abcdefg");
    press("EmoteBtn");
    EXPECT_THAT(takeTips(), Contains(text(1449)));

    press("EmoteBtn");
    tapOn("insetdialog/GroupButton4");
    tapOn("3insetchatcell/picbutton");
    // Saving an emptied box must not wipe the phrase: the tap on the cell still inserts the
    // earlier text.
    box("3insetchatcell/box").Clear();
    tapOn("3insetchatcell/picbutton");
    tapOn("3insetchatcell");
    EXPECT_EQ(textOf(kInput), "0123456789abcde");
}

TEST_F(Insert, APhraseKeepsWhatWasTypedWhenTheChatCloses)
{
    openChat();
    press("EmoteBtn");
    tapOn("insetdialog/GroupButton4");
    tapOn("3insetchatcell/picbutton");
    tapOn("3insetchatcell/box");
    // Typed but not confirmed, so closing the chat itself has to take the line over and close the
    // keyboard.
    plat::keyboard().set_line("mine");
    CChatOutputDialog::OnExit();
    EXPECT_FALSE(shows("insetdialog") || plat::keyboard().is_open());
    EXPECT_EQ(textOf("3insetchatcell/main"), "mine");
}

TEST_F(Insert, TheLastOfManyPhrasesIsReached)
{
    std::string rows;
    for (const char* number : {"1", "2", "3", "4", "5", "6", "7", "8", "9", "10", "11", "12"})
        rows += std::string("<r id='") + number + "' tips='phrase " + number + "'/>";
    setRows("chat.Cquickchat", rows);
    openChat();
    press("EmoteBtn");
    tapOn("insetdialog/GroupButton4");
    // The cell with id 12 has index 11 and lies further down, so the list is dragged up by 120 and
    // given time to come to rest.
    const gui::Vector2f from = centreOf("7insetchatcell");
    drag({from.d_x, from.d_y}, {from.d_x, from.d_y - 120});
    playFor(1500);
    savePicture("chat_many_phrases");
    tapOn("11insetchatcell");
    EXPECT_EQ(textOf(kInput), "phrase 12");
}

TEST_F(Insert, APhraseThatCantBeSavedIsTold)
{
    allowError("InitExpression.ini can't be read");
    // A directory in the place of the file makes both reading and writing it fail. The failed read
    // is reported as an error, which has to be allowed beforehand.
    std::filesystem::create_directory(storage.path() / "InitExpression.ini");
    openChat();
    press("EmoteBtn");
    tapOn("insetdialog/GroupButton4");
    tapOn("3insetchatcell/picbutton");
    typeInto("3insetchatcell/box", "mine");
    tapOn("3insetchatcell/picbutton");
    savePicture("chat_phrase_not_saved");
    EXPECT_THAT(takeTips(), ElementsAre("The phrase can't be saved."));
}

TEST_F(Insert, AnEarlierLineGoesInWhileItFits)
{
    openChat();
    CChatManager::AddToChatHistory(said(std::wstring(40, L'a')));
    CChatManager::AddToChatHistory(said(std::wstring(30, L'b')));
    press("EmoteBtn");
    tapOn("insetdialog/GroupButton3");
    savePicture("chat_history");
    // The newest line has index 0, so the b's go in first. 30 + 40 = 70 characters fit; another 30
    // would make 100 and are refused with a tip, leaving the input as it was.
    tapOn("0InsertHistoryButton");
    tapOn("1InsertHistoryButton");
    EXPECT_THAT(takeTips(), IsEmpty());
    tapOn("0InsertHistoryButton");
    EXPECT_THAT(takeTips(), ElementsAre(text(1449)));
    EXPECT_EQ(textOf(kInput), std::string(30, 'b') + std::string(40, 'a'));

    press("SendBtn");
    tapOn("chatoutsimple");
    EXPECT_FALSE(shows("insetdialog"));
    tapOn("chatoutsimple");
    press("EmoteBtn");
    EXPECT_TRUE(shows("2InsertHistoryButton")) << "it keeps its tab, and shows what is new";
}

TEST_F(Insert, LinksOfOneNameAreNumberedAndFiveAreEnough)
{
    openChat();
    // Keys 1 to 4 give swords, of which the second to fourth are numbered 1 to 3. Key 5 gives the
    // pet, and key 6 is one link too many and brings the tip.
    for (int key = 1; key <= 6; ++key)
        ChatLinks::AddObjectTipsLinkToCurInputBox(key < 5 ? L"Sword" : L"Fox", kRoleId, 1, key, 40001, 0, 1, key < 5, 0,
                                                  0, {});
    EXPECT_EQ(textOf(kInput), "[Sword][Sword1][Sword2][Sword3][Pet:Fox]");
    EXPECT_THAT(takeTips(), ElementsAre(text(1528)));
}

TEST_F(Insert, APaidPackServesUntilItRunsOut)
{
    openChat();
    const CEmotionManager& emotions = *GetEmotionManager();
    EXPECT_EQ(emotions.GetFrameByElapseTime(0, 0.9f + 0.5f), 3);
    EXPECT_EQ(emotions.GetFrameByElapseTime(77, 1), 0);
    EXPECT_NE(emotions.GetImageByElapseTime(11, 0), emotions.GetImageByElapseTime(11, 0.5f));

    // The dialog must close after the tap whether the face is inserted or refused.
    const auto pickPaidFace = [&] {
        CEmotionsDlg::GetSingletonDialogAndShowIt()->SetToggleBtn(&window("ChatInputDlgBackGround/EmoteBtn"));
        tapOn("EmotionDlg/GroupButton2");
        savePicture("chat_packs");
        tapAt(placeOf("EmotionDlg/Box", gui::ComponentKind::Emotion));
        EXPECT_FALSE(shows("EmotionDlg"));
    };
    kestal::gsp::msg::SSendBiaoqing bought;
    bought.packs = {{1, -1}, {2, 3000}};
    receive(bought);
    pickPaidFace();
    // Uses up the 3000 of the second pack. The next pick then adds nothing, so the input still
    // holds a single #11.
    advance(3000);
    pickPaidFace();
    EXPECT_EQ(textOf(kInput), "#11");
    EXPECT_THAT(takeTips(), ElementsAre(tip(144348)));
}

} // namespace
