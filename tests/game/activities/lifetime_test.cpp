/*
 * Opens the activity dialogs together and checks that they close, reopen and go away with the
 * world, and that a dialog reopened too early does not repeat its request. A list of types stands
 * for the dialogs, so opening, closing and counting run over the same set. openEverything() adds
 * messages, questions and effects on top, since a close is a harder test while something is still
 * under way. The last test works from a table instead, with a button, the request it sends and the
 * ways to open and close.
 */
#include "game/activities/antiques/antique_dialog.h"
#include "game/activities/antiques/antique_tip.h"
#include "game/activities/arena/rank_list_dialog.h"
#include "game/activities/celebrations/celebrations.h"
#include "game/activities/companions/battle_order.h"
#include "game/activities/companions/companion_lists.h"
#include "game/activities/companions/study_dialog.h"
#include "game/activities/exam/exam_dialogs.h"
#include "game/activities/jigsaw/jigsaw_dialog.h"
#include "game/activities/race/race_dialog.h"
#include "game/activities/race/race_panels.h"
#include "game/activities/reward_card/reward_card.h"
#include "game/activities/tavern/tavern_dialog.h"
#include "game/activities/welfare/online_gift_dialog.h"
#include "game/activities/zone/zone_record.h"
#include "game/activities/zone/zone_strip.h"
#include "protocol/common.h"
#include "protocol/instancezone.h"
#include "protocol/xiake.h"
#include "tests/game/activities/at_herald.h"

namespace test {
namespace {

// Each function is a fold over the types, so a dialog added to the list is opened, closed and
// counted without further changes. The comma folds run from left to right, which makes the order
// of the list the order of opening and of closing.
template <class... Dialogs>
struct DialogList {
    static void open() { (Dialogs::GetSingletonDialogAndShowIt(), ...); }
    static void close() { (Dialogs::OnExit(), ...); }
    // Each comparison adds 0 or 1, and the leading 0 gives the sum a value for an empty list too.
    static int existing() { return (0 + ... + (Dialogs::GetSingleton() != nullptr)); }
    static constexpr int kCount = sizeof...(Dialogs);
};

using AllDialogs =
    DialogList<CDaXiaLuMainframe, CDaXiaLuDlg, CDaxiaBattleOrderDlg, CMyRiverLakeDlg, CDaxiaStudyDlg, CXiaKeJiuGuanDlg,
               CXiangExamDlg, CHuiExamDlg, CDianExamDlg, CPartnerRecordDlg, CPartnerQuickDlg, CEnChouRewardDlg,
               CPartnerMiniDlg, CPartnerInfoDlg, COnLineWelfareDlg, CPvpentrance, CPvpservice, CPvpmember,
               CPkranklistDlg, CAntiqueDlg, CCbgantiquetips, CJigsawPuzzleForQuestDlg, CCardEffectDlg>;

struct Activities : AtHerald {
    /// For a button that other dialogs cover.
    static void click(gui::Window& button)
    {
        // The event is fired at the button itself, so no position is tested and a window on top
        // can't take the click.
        gui::WindowEventArgs args(&button);
        button.fireEvent(CEGUI::PushButton::EventClicked, args);
    }

    /// With a question of each dialog that has one, and whatever moves under way.
    void openEverything()
    {
        AllDialogs::open();
        receive(kestal::gsp::instancezone::enchou::SEnChouInfo());
        CEnChouRewardDlg::GetSingletonDialog()->InitReward(1, 1);
        CPartnerQuickDlg::GetSingleton()->SetData(1, 0, 0, 1);
        receive(npc::SSendKejuDS());
        // The exam opened by the message before it is asked to close, which brings up its
        // question.
        click(*CDianExamDlg::GetSingleton()->GetCloseBtn());
        click(window("PartnerRecord/gobtn"));
        click(window("quackdirecternew/hundred"));
        CXiaKeJiuGuanDlg::GetSingleton()->setXiaKeId(601);
        CAntiqueDlg::GetSingleton()->AddDigAntiqueResult(3, 1, 36201, 0);
        GetPlayRoseEffecstManager()->PlayRoseEffect(5207);
        celebrateFinishedQuest(true);
        playFor(600);
        // If one dialog were missing, the later counts would prove little. A failed ASSERT returns
        // from this helper, not from the test that called it.
        ASSERT_EQ(AllDialogs::existing(), AllDialogs::kCount);
    }

    // An OK button on screen stands for an open question.
    static bool isAsked() { return buttonWith("OK"); }
};

TEST_F(Activities, AllDialogsCloseWithTheirQuestionsReopenAndEndWithTheWorld)
{
    enterWorld(30);
    openEverything();
    EXPECT_TRUE(isAsked() && isInExam());
    AllDialogs::close();
    playFor(1000);
    EXPECT_EQ(AllDialogs::existing(), 1); // the race's only hides
    EXPECT_FALSE(isAsked() || isInExam());

    openEverything();
    // Going back to the login is a request, and the world ends with the server's answer to it.
    server.setMute(false);
    Send(kestal::gsp::CReturnToLogin());
    ASSERT_TRUE(playUntil([] { return !GetKeJuManager(); }, 3000));
    playFor(1200);
    // Now the race's dialog is gone as well, which merely hid when it was closed.
    EXPECT_EQ(AllDialogs::existing(), 0);
    EXPECT_FALSE(isInExam());
    // The tier is read without an object, so it outlives the dialog and has to be reset when the
    // world ends.
    EXPECT_EQ(CPartnerQuickDlg::GetInstzoneid(), CPartnerQuickDlg::kNoTier);
}

TEST_F(Activities, ADialogThatReopensBeforeTheAnswerPaysNothingAgain)
{
    // One opener captures this and therefore needs std::function; the closers capture nothing and
    // fit a plain function pointer.
    const struct {
        const char* button;
        uint32_t request;
        std::function<void()> open;
        void (*close)();
    } cases[] = {
        {"CBGDialog/quick", npc::CDigAntique::PROTOCOL_TYPE, [] { CAntiqueDlg::GetSingletonDialogAndShowIt(); },
         CAntiqueDlg::OnExit},
        {"quackdirecternew/hundred", kestal::gsp::xiake::CClickXiakeJiuguan::PROTOCOL_TYPE,
         [] { CXiaKeJiuGuanDlg::GetSingletonDialogAndShowIt()->setIsUseMoney(false, 1); }, CXiaKeJiuGuanDlg::OnExit},
        {"PartnerRecord/gobtn", kestal::gsp::instancezone::enchou::CEnterEnChouZone::PROTOCOL_TYPE,
         [this] {
             kestal::gsp::instancezone::enchou::SEnChouInfo record;
             record.entertimes = 2;
             if (!CPartnerRecordDlg::GetSingleton()) // the record is an answer, too
                 receive(record);
         },
         [] {}},
    };
    // The whole table is run for two logins, and the same count is expected in both.
    for (const char* role : {"the first", "after another login"}) {
        SCOPED_TRACE(role);
        enterWorld(30);
        give(sample::kSpade, 20);
        for (const auto& [button, request, open, close] : cases) {
            // The button is pressed twice, with the dialog opened anew in between where it can be
            // closed, yet a single request may go out.
            for (int time = 0; time < 2; ++time) {
                open();
                playFor(300);
                press(button);
                close();
                playFor(100);
            }
            EXPECT_EQ(server.received(request).size(), 1) << button;
        }
        game().ExitGame(eExitToLoginTypeLogout);
        step(2);
    }
}

} // namespace
} // namespace test
