/*
 * Drives the confirm boxes and timed requests of the message manager through their real windows. A
 * test opens a question with ask() or request(), taps a button or lets time run with pass(), then
 * looks at the answers, the windows and the modal target. The handlers come from note() and append
 * to one shared list, so its order is the order in which they ran.
 */
#include "gui/richtext/rich_editbox.h"
#include "tests/ui/ui_fixture.h"
#include "ui/boxes/ask.h"
#include "ui/boxes/confirm_message.h"
#include "ui/boxes/message_button_list.h"
#include "ui/boxes/message_manager.h"
#include "ui/effects/ui_effects.h"
#include "ui/framework/hooks.h"

namespace {

using test::evaluate;
using testing::ElementsAre;
using testing::IsEmpty;

class Boxes : public test::Player {
protected:
    void SetUp() override
    {
        playOnEmptyScreen();
        manager().InitGameUIPostInit();
    }

    static CMessageManager& boxes() { return *GetMessageManager(); }
    /// The manager's own frames only come in the world.
    static void pass(int milliseconds) { boxes().Run(0, milliseconds); }

    // The handler keeps its own copy of the word and the fixture's address, so it may run long
    // after note() returned, but not after the fixture is gone.
    ui::Answer note(std::string word)
    {
        return [this, word] { answers.push_back(word); };
    }

    // The name comes back in the answers: "exit" yields "exit yes" or "exit no". The id tells
    // questions of one type apart.
    ui::Question ask(eConfirmType type, const std::string& name, int id = 0)
    {
        return Ask(&owner, type, L"Sure?", note(name + " yes"), {.id = id, .onNo = note(name + " no")});
    }

    // The title is the name widened char by char, which suits plain ASCII. Life is in
    // milliseconds. Quotes, ampersand and angle brackets are in the text because markup would
    // treat them as its own.
    ui::Question request(const std::string& name, int life = 30000, eMessageType type = eMessageTeam)
    {
        return AskInTime(&owner, {type, {name.begin(), name.end()}, L"\"Tom\" & <Jerry> ask you to join them.", life},
                         note(name + " yes"), note(name + " no"));
    }

    static std::string slot(int number, const std::string& part = {})
    {
        return "MessageButtonListDlg/Message" + std::to_string(number) + part;
    }

    base::Life owner;
    std::vector<std::string> answers;
};

TEST_F(Boxes, ATapAnswersAQuestionAndClosesIt)
{
    const ui::Question first = ask(eConfirmExitGame, "exit");
    EXPECT_EQ(textOf(inBox("OK")) + textOf(inBox("Cancel")), "OKCancel");
    EXPECT_NE(gui::system().getModalTarget(), nullptr);
    savePicture("confirm_box");
    tapOn(inBox("OK"));
    EXPECT_FALSE(first.isOpen());
    EXPECT_EQ(gui::system().getModalTarget(), nullptr);

    // The returned handle is dropped and the box still stays open, so a handle does not hold its
    // box.
    ask(eConfirmNormal, "plain");
    EXPECT_EQ(gui::system().getModalTarget(), nullptr);
    // This question is answered already, so withdrawing it must neither add an answer nor touch
    // the plain box.
    first.withdraw();
    tapOn(inBox("Cancel"));
    EXPECT_THAT(answers, ElementsAre("exit yes", "plain no"));
    EXPECT_EQ(inBox("OK"), "");
}

TEST_F(Boxes, ALongQuestionShowsItsBeginning)
{
    Ask(&owner, eConfirmNormal, std::wstring(600, L'x'), note("yes"));
    const auto& text = dynamic_cast<gui::RichEditbox&>(window(inBox("text")));
    // Without this overflow the scroll position below would prove nothing.
    EXPECT_GT(text.GetExtendSize().d_height, text.getPixelSize().d_height);
    EXPECT_EQ(text.getVertScrollbar()->getScrollPosition(), 0);
}

TEST_F(Boxes, EachTypeHasItsRuleForASecondBox)
{
    // The first box has id 1. Exit refuses a second one even with id 2, dropping an item refuses
    // the same id but takes another, and freeing a pet lets the newcomer push the first box out.
    const struct {
        eConfirmType type;
        int secondId;
        bool firstStays, secondOpens;
    } cases[] = {{eConfirmExitGame, 2, true, false},
                 {eConfirmDropItem, 1, true, false},
                 {eConfirmDropItem, 2, true, true},
                 {eConfirmFreePet, 1, false, true}};
    for (const auto& [type, secondId, firstStays, secondOpens] : cases) {
        answers.clear();
        const ui::Question first = ask(type, "first", 1), second = ask(type, "second", secondId);
        EXPECT_EQ(first.isOpen(), firstStays) << type;
        EXPECT_EQ(second.isOpen(), secondOpens) << type;
        // A box that is pushed out tells one answer, a refused newcomer none.
        EXPECT_EQ(answers.size(), firstStays ? 0 : 1) << type;
        // Two neighbouring rows use eConfirmDropItem, so a box left open would change the next
        // outcome.
        boxes().CloseConfirmBox(type, false);
    }
}

TEST_F(Boxes, AQuestionEndsWithTheDialogThatAskedIt)
{
    Ask(&openExample(), eConfirmFreePet, L"Sure?", note("yes"), {.onNo = note("no")});
    // Taken while the box exists, since the tap below goes to the bare spot where OK was.
    const gui::Vector2f ok = centreOf(inBox("OK"));
    test::ExampleDialog::OnExit();
    EXPECT_FALSE(boxes().HaveConfirmBox(eConfirmFreePet));
    tapAt(ok);
    EXPECT_THAT(answers, IsEmpty());
    EXPECT_EQ(inBox("OK"), "");
    EXPECT_EQ(gui::system().getModalTarget(), nullptr);

    Ask(&openExample(), eConfirmFreePet, L"Sure?", &CDialog::OnClose);
    tapOn(inBox("OK"));
    EXPECT_FALSE(shows("Example"));
}

TEST_F(Boxes, AQuestionOfAModalDialogCanBeAnswered)
{
    gui::of(openExample().GetWindow()).setModal(true);
    // The box must take the input from the modal dialog beneath it and hand it back once answered.
    ask(eConfirmNormal, "plain");
    tapOn(inBox("OK"));
    EXPECT_THAT(answers, ElementsAre("plain yes"));
    EXPECT_EQ(gui::system().getModalTarget(), &window("Example"));
}

TEST_F(Boxes, AServersMessageHasOnlyAnOkButtonInTheMiddle)
{
    CConfirmMessage::NewInstance()->AddMessageByMsgID(5, L"The market is closed.", 0);
    EXPECT_FALSE(shows(inBox("Cancel")));
    EXPECT_NEAR(centreOf(inBox("OK")).d_x, 480, 1);
    tapOn(inBox("OK"));
    EXPECT_FALSE(boxes().HaveConfirmBox(eConfirmOK));
}

TEST_F(Boxes, RequestsCountDownAndWaitInTheStrip)
{
    request("Team");
    EXPECT_EQ(CMessageButtonListDlg::GetSingleton(), nullptr);
    request("Trade", 20000, eMessageTrade);
    request("Duel", 5000, eMessagePK);
    // One second off 30, 20 and 5 leaves 29, 19 and 4. Trade and Duel wait in slots 1 and 2, so
    // slot 3 stays hidden.
    pass(1000);
    EXPECT_EQ(textOf(inBox("OK")), "Accept(29)");
    EXPECT_EQ(textOf(slot(1, "/LifeCount")) + textOf(slot(1, "/Time")), "Trade19");
    EXPECT_FALSE(shows(slot(3)));
    savePicture("message_boxes");

    // The tap swaps the two: Trade moves into the box and Team takes its slot, with its countdown
    // kept.
    tapOn(slot(1, "/MessageButton"));
    EXPECT_EQ(textOf(inBox("Title")), "Trade");
    EXPECT_EQ(textOf(slot(1, "/LifeCount")) + textOf(slot(1, "/Time")), "Team29");
    tapOn(inBox("OK"));
    // With the first 1000 ms this uses up Duel's 5000, which counts as a no. Team still waits in
    // the strip and has to be tapped.
    pass(4000);
    EXPECT_THAT(answers, ElementsAre("Trade yes", "Duel no"));

    tapOn(slot(1, "/MessageButton"));
    tapOn(inBox("Cancel"));
    // The lowest int cannot be reduced further, so such a life must count as over instead of
    // wrapping into a long one.
    request("Late", INT_MIN);
    pass(1);
    EXPECT_THAT(answers, ElementsAre("Trade yes", "Duel no", "Team no", "Late no"));
    EXPECT_FALSE(shows("MessageButtonListDlg"));
}

TEST_F(Boxes, TheStripShowsTheNewestSeven)
{
    // Request 0 takes the box and 1 to 9 wait. The newest seven are 3 to 9, hence "3" in slot 1
    // and "9" in slot 7.
    for (int number = 0; number < 10; ++number)
        request(std::to_string(number));
    EXPECT_EQ(textOf(slot(1, "/LifeCount")) + textOf(slot(7, "/LifeCount")), "39");
}

TEST_F(Boxes, ACountdownIsOnlyWrittenWhenItChanges)
{
    request("Team");
    request("Trade");
    // Leaves 29900 ms, shown as 29, before the counting starts. Ten more passes end at 28900,
    // shown as 28: one change in each of the two windows.
    pass(100);
    const auto changes = std::make_shared<int>(); // the windows change once more when they go
    for (const std::string& name : {inBox("OK"), slot(1, "/Time")})
        window(name).subscribeEvent(gui::Window::EventTextChanged,
                                    [=](const gui::EventArgs&) { return ++*changes > 0; });
    for (int frame = 0; frame < 10; ++frame)
        pass(100);
    EXPECT_EQ(*changes, 2);
}

TEST_F(Boxes, AHandlerMayChangeTheQueueWhileItsTimeRunsOut)
{
    // Runs inside pass(), while the manager handles the requests whose time is up. Second is due
    // in the same pass but is closed here without an answer, so it must not be told afterwards.
    const auto closeEverything = [&](const gui::EventArgs& args) {
        EXPECT_FALSE(ui::isRealClick(args));
        EXPECT_EQ(boxes().GetAutoCloseMessageUserID(), 7);
        boxes().CloseCurrentShowMessageBox();
        boxes().CloseMessageBoxByType(eMessageTeam, false);
        request("New");
        return true;
    };
    boxes().AddMessageBox(L"First", L"", {}, closeEverything, eMessageTeam, 100, 7);
    request("Second", 100);
    pass(100);
    EXPECT_THAT(answers, IsEmpty());
    EXPECT_EQ(textOf(inBox("Title")), "New");
    EXPECT_EQ(boxes().GetAutoCloseMessageUserID(), -1);
}

TEST_F(Boxes, ABattlePutsRequestsAsideAndAnExamKeepsThemThere)
{
    request("Team");
    request("Trade", 30000, eMessageTrade);
    ask(eConfirmResetPoint, "points");
    // The open confirm question is answered with no, while the requests tell nothing and return to
    // the strip when the battle ends.
    boxes().OnBattleBegin();
    EXPECT_THAT(answers, ElementsAre("points no"));
    EXPECT_FALSE(boxes().HaveMessageBox(eMessageTrade) || shows(slot(1)));
    boxes().OnBattleEnd();

    // Static, so the hook reads a live variable even after this body has ended. It is assigned
    // separately because an initialiser would run once per process, also when the test is
    // repeated.
    static bool isInExam;
    isInExam = true;
    ui::hooks().isInExam.replace([] { return isInExam; });
    tapOn(slot(1, "/MessageButton"));
    EXPECT_EQ(inBox("OK"), "");
    isInExam = false;
    tapOn(slot(1, "/MessageButton"));
    EXPECT_EQ(textOf(inBox("Title")), "Team");
}

TEST_F(Boxes, AGroupsChatFlashesUntilItIsTapped)
{
    boxes().AddMessageBox(L"Group", L"", {}, {}, eMessageGroupChat, 30000, 9);
    EXPECT_FALSE(boxes().SetFriendChatFlash(9));
    EXPECT_TRUE(boxes().SetGroupChatFlash(9));
    EXPECT_TRUE(manager().IsWindowHaveEffect(&window(slot(1, "/MessageButton"))));
    EXPECT_THAT(window(slot(1)).getProperty("Image").c_str(), testing::EndsWith("ControlLight"));
    tapOn(slot(1, "/MessageButton"));
    EXPECT_FALSE(boxes().HaveMessageBox(eMessageGroupChat));
}

TEST_F(Boxes, AResetLeavesNoneAndTheManagersEndRefusesTheRest)
{
    request("Lost");
    ask(eConfirmExitGame, "lost");
    // The reset drops both questions silently, or their "no" would be in the list below. That
    // another exit box opens proves the old one gone, since this type refuses a second.
    manager().OnExitGameToSelectRole();
    request("Team");
    EXPECT_EQ(textOf(inBox("Title")), "Team");
    EXPECT_TRUE(ask(eConfirmExitGame, "exit").isOpen());
    ask(eConfirmSelectNetType, "net");
    CMessageManager::RemoveInstance();
    EXPECT_THAT(answers, ElementsAre("Team no", "exit no"));
}

TEST_F(Boxes, ScriptsAskToo)
{
    ASSERT_EQ(evaluate(R"((function()
        asker = {}
        function asker:yes() self.said = "yes"; GetMessageManager():RemoveConfirmBox(self.box) end
        function asker:late(args) self.said = GetMessageManager():GetAutoCloseMessageUserID() end
        asker.box = GetMessageManager():AddConfirmBox(eConfirmNormal, "Sure?", asker.yes, asker,
            CMessageManager.HandleDefaultCancelEvent, CMessageManager)
        GetMessageManager():AddConfirmBox(eConfirmCharge, "Sure?", nil, nil,
            CMessageManager.HandleDefaultCancelEvent, CMessageManager, 0, 0, nil, "Pay", "Later")
        return true
    end)())"),
              "true");
    EXPECT_EQ(textOf(inBox("Cancel")), "Later");
    // The charge box was added last and is the one inBox() finds first. The next tap reaches the
    // older box, which asker.yes removes itself.
    tapOn(inBox("Cancel"));
    tapOn(inBox("OK"));
    EXPECT_EQ(evaluate("asker.said"), "yes");
    EXPECT_EQ(inBox("OK"), "");

    // A name does too, and a button without a handler closes its box.
    evaluate("(function() function asker.leave() asker.said = 'leaves' end end)()");
    evaluate("GetMessageManager():AddConfirmBox(eConfirmExitGame, 'Sure?', 'asker.leave', nil, nil, nil)");
    EXPECT_NE(gui::system().getModalTarget(), nullptr);
    // The handler runs but does not remove its box, so the box is still there for Cancel, which
    // has no handler and closes it.
    tapOn(inBox("OK"));
    EXPECT_EQ(evaluate("asker.said"), "leaves");
    tapOn(inBox("Cancel"));
    EXPECT_EQ(gui::system().getModalTarget(), nullptr);
    evaluate("GetMessageManager():AddMessageBox('Title', 'Text', nil, nil, nil, nil)");
    tapOn(inBox("OK"));
    EXPECT_EQ(inBox("OK"), "");

    // The user id 42 can be read while the handler of the expired message runs.
    evaluate("GetMessageManager():AddMessageBox('Title', 'Text', nil, nil, asker.late, asker, eMessageGame, 10, 42)");
    pass(10);
    EXPECT_EQ(evaluate("asker.said"), "42");

    // One that fails may be the only way out.
    allowError("no such thing");
    evaluate("GetMessageManager():AddConfirmBox(eConfirmExitGame, 'Sure?', function() error('no such thing') end)");
    // An exit box is modal and would block the screen if it stayed. So a handler that raises an
    // error loses its box, unlike asker.leave, which returned normally.
    tapOn(inBox("OK"));
    EXPECT_EQ(gui::system().getModalTarget(), nullptr);
}

} // namespace
