// What may end the panels from outside, at the worst moment.

#include "game/battle/battle.h"
#include "game/panels/character/acupoint_panel.h"
#include "game/panels/character/character_label.h"
#include "game/panels/pet/catalogue.h"
#include "game/panels/pet/guide.h"
#include "game/panels/pet/information.h"
#include "game/panels/pet/property/property_dialog.h"
#include "game/panels/pet/release_code.h"
#include "game/panels/pet/skills/skill_dialog.h"
#include "game/panels/pet_services/blood_line.h"
#include "game/panels/pet_services/egg_box.h"
#include "game/panels/pet_services/island_entrance.h"
#include "game/panels/pet_services/rebirth.h"
#include "game/panels/pet_services/transfer.h"
#include "game/ui/timed_bar/timed_bar.h"
#include "samples/server/game/fight/fight.h"
#include "tests/game/pet_services/at_healer.h"

namespace test {
namespace {

// The parameter is a way of leaving the game and is there for the TEST_P alone. The TEST_F tests
// share the helpers but must not call `GetParam`, which has no value in them.
class BusyPanels : public AtHealer, public testing::WithParamInterface<int> {
protected:
    /// Whatever lies over it.
    static void fire(const std::string& name, const gui::String& event = CEGUI::PushButton::EventClicked)
    {
        gui::MouseEventArgs click(&window(name));
        click.button = CEGUI::LeftButton;
        click.window->fireEvent(event, click);
    }

    void enterWithCub()
    {
        enter();
        // The name looks like mark-up on purpose. The question about the release must show it
        // letter by letter.
        cub = addCub([](Pet& own) { own.name = L"[font='x']A[b]"; });
        give(sample::kRebirthPill, 3);
    }

    /// The three pages are there, a release is asked about and a rebirth's bar runs.
    void getBusy()
    {
        for (const int tab : {CPetLabelDlg::kPropertyTab, CPetLabelDlg::kBloodLineTab, CPetLabelDlg::kRebirthTab})
            CPetLabelDlg::GetSingletonDialog()->Show(tab);
        // Rows count from zero, so this picks the second pet, the cub, in both lists. The question
        // checked below names it.
        for (const char* list : {"PetPropertyDlg/petlist", "PetReturn/petlist"})
            dynamic_cast<CEGUI::Listbox&>(window(list)).setItemSelectState(size_t{1}, true);
        // The release only asks, while the rebirth starts its bar, so a question and a running bar
        // are open together.
        fire("PetPropertyDlg/free");
        fire("PetReturn/back/return");
        playFor(300);
        // A failed ASSERT leaves only this helper, not the test that called it.
        ASSERT_EQ(question(), "Let [font='x']A[b] go?");
        ASSERT_TRUE(CReadTimeProgressBarDlg::GetSingleton());
    }

    void expectAllGone()
    {
        // The wait comes before the checks, so that anything a page has left running gets the time
        // to show itself.
        playFor(3500);
        EXPECT_FALSE(CPetLabelDlg::GetSingleton() || CPetPropertyDlg::GetSingleton() || CPetReturnDlg::GetSingleton());
        EXPECT_FALSE(CReadTimeProgressBarDlg::GetSingleton());
        EXPECT_EQ(question(), "");
    }

    int cub = 0;
};

TEST_F(BusyPanels, EachPageClosesTheStripWithItsBarAndQuestion)
{
    enterWithCub();
    // Whichever page is closed, the other two, the bar and the question must go with it. Each
    // round opens them anew, which also shows that nothing of the last round is in the way.
    for (const auto close : {CPetPropertyDlg::OnExit, CPetXuemaiDlg::OnExit, CPetReturnDlg::OnExit}) {
        getBusy();
        close();
        expectAllGone();
    }
    EXPECT_THAT(sent<item::CUseItem>(), IsEmpty());

    getBusy();
    // Now the bar runs to its end, so the pill is used. The dialog still exists while it fades,
    // and closing the page at that moment must neither break it nor send the use again.
    ASSERT_TRUE(playUntil([] { return !CReadTimeProgressBarDlg::GetSingleton()->IsReading(); }));
    CPetReturnDlg::OnExit(); // while the bar fades
    expectAllGone();
    EXPECT_THAT(sent<item::CUseItem>(), SizeIs(1));
}

TEST_F(BusyPanels, AFightEndsThem)
{
    enterWithCub();
    getBusy();
    // The fight comes from the server, while the question and the bar are open. Neither may count
    // as an answer: no pill is used and no pet released.
    server.forEachPlayer(sample::startFight);
    ASSERT_TRUE(playUntil(isInBattle));
    expectAllGone();
    EXPECT_THAT(sent<item::CUseItem>(), IsEmpty());
    EXPECT_THAT(sent<pet::CFreePet>(), IsEmpty());
}

TEST_P(BusyPanels, TheWorldIsLeftWithEveryPanelOpen)
{
    enterWithCub();
    getBusy();
    for (const int tab : {CCharacterLabelDlg::kProperties, CCharacterLabelDlg::kInformation})
        CCharacterLabelDlg::GetSingletonDialog()->Show(tab);
    CAcupointLevelupDlg::GetSingletonDialog();
    CPetInfoDialog::GetSingletonDialog()->SetCurrentPet(cub, kCarriedPets);
    CPetIllustration::Toggle(0);
    CPetGuideDlg::GetSingletonDialog();
    CPetSkillDlg::GetSingletonDialog();
    CDouZhuanXingYiDlg::GetSingletonDialog()->SetNpcID(1);
    // A plain window and not a button, so it gets the mouse event of windows instead of the click
    // of buttons.
    fire("PetPassing/petback/Pet2", gui::Window::EventMouseClick);
    CPetIslandEntranceDlg::GetSingletonDialog()->Init(1);
    CZaDanDlg::GetSingletonDialog()->OpenDlg(1, {}, 45);
    fire("PetBoxDlg/Back/Box5", gui::Window::EventMouseClick);
    // Comes on top of the panels opened above, so the exit meets dialogs that hold the cub's key,
    // an NPC's key or a chosen egg.
    CFreePetWiteCodeDlg::GetSingletonDialog()->SetFreePetKey(cub, L"");

    // Each way out gets a test of its own, since what remains afterwards depends on it.
    GetGameApplication()->ExitGame(static_cast<enumExitType>(GetParam()));
    playFor(3500);
    // The other ways out leave the dialogs open, without the role.
    ASSERT_EQ(CPetPropertyDlg::GetSingleton() == nullptr, GetParam() == eExitToLoginTypeLogout);
    if (CPetPropertyDlg* open = CPetPropertyDlg::GetSingleton()) {
        for (const char* button :
             {"CharacterPropertyDlg/LevelUpBtn", "charecterinfo/left/ok0", "SkillStudyDlg/yes", "PetPropertyDlg/relax",
              "PetPropertyDlg/free", "PetPropertyDlg/Points/recommend", "PetReturn/back/return", "PetPassing/Start",
              "PetSkill/back/skillback/study", "PetEntrance/Left/Ok", "PetBoxDlg/Back/OK"})
            fire(button);
        // Updating without a role must leave the level blank and not read data that are gone.
        open->UpdateData();
        EXPECT_EQ(textOf("PetPropertyDlg/level"), "");
    }
    EXPECT_THAT(server.received<item::CUseItem>(), IsEmpty());
    EXPECT_THAT(server.received<pet::CFreePet>(), IsEmpty());
}

// The upper end is excluded, so the parameters run from 0 to `eExitToLoginMax` - 1.
INSTANTIATE_TEST_SUITE_P(EachWayOut, BusyPanels, testing::Range<int>(0, eExitToLoginMax));

} // namespace
} // namespace test
