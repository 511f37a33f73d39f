/*
 * Plays the trip to the pet island from its entrance to the last egg: choosing an island, paying,
 * breaking eggs, taking the pets and leaving. Some tests run against the answering server, while
 * others enter without its answers and send boards themselves, to choose the moment at which
 * something arrives or to let it never arrive. What counts is which messages the client sends, and
 * that questions and waiting eggs do not outlive the board they belong to.
 */
#include "game/npc/talk/npc_tips_dialog.h"
#include "game/panels/pet_services/egg_box.h"
#include "game/panels/pet_services/island_entrance.h"
#include "tests/game/pet_services/at_healer.h"

namespace test {
namespace {

namespace egg = pet::PetEgg;

class PetIsland : public AtHealer {
protected:
    static constexpr char kSail[] = "PetEntrance/Left/Ok";

    // The extra time lets the egg finish cracking, since the break is not sent at the moment of
    // the tap.
    void tapEgg(int number)
    {
        press("PetBoxDlg/Back/Box" + std::to_string(number));
        playFor(900);
    }

    void tapClose()
    {
        awaitNoTips();
        // The button is found through the dialog, so the tap goes to its centre on the screen.
        tapAt(gui::of(CZaDanDlg::GetSingleton()->GetCloseBtn()).GetScreenPosOfCenter());
        playFor(500);
    }

    static int shownSkill() { return dynamic_cast<gui::SkillBox&>(window("PetBoxDlg/petinfo/skill")).GetSkillID(); }

    /// With wolves in the first `hatched` eggs.
    void openBoard(int16_t eggsLeft, int hatched, bool drawn = false)
    {
        egg::SOpenPetEggDlg board;
        board.islandid = 45;
        board.lefttimes = eggsLeft;
        // Eggs are numbered from 1, like the boxes on the board.
        for (int number = 1; number <= hatched; ++number) {
            board.eggs[number].tips.baseid = kWolf;
            board.eggs[number].tips.skills = {200001};
            board.eggs[number].drawn = drawn;
        }
        receive(board);
    }
};

TEST_F(PetIsland, AVisitFromTheHealerToTheNewPet)
{
    enter(50);
    askFor({"islands"});
    EXPECT_EQ(textOf("PetEntrance/Left/Page171/level"), "45");
    EXPECT_TRUE(window("PetEntrance/Left/Item3").isDisabled());
    savePicture("pet_islands");
    press("PetEntrance/Left/Item1");
    EXPECT_EQ(textOf("PetEntrance/Left/Pet2"), "2.Toadstool (5 Lv)");
    EXPECT_FALSE(shows("PetEntrance/Left/Pet3"));
    press(kSail);
    EXPECT_EQ(question(), "Pay 20 ingots to sail?");
    agree();
    playFor(500);
    EXPECT_FALSE(CPetIslandEntranceDlg::GetSingleton());

    tapClose();
    // With eggs left, closing gives a tip and asks nothing; the board stays open.
    EXPECT_EQ(lastTip(), "You may still break an egg.");
    // Two taps on box 2 and one on box 7 must send two messages: the second tap falls into the
    // cracking and does not count.
    press("PetBoxDlg/Back/Box2");
    tapEgg(2); // while it cracks
    tapEgg(7);
    EXPECT_THAT(sent<egg::CBreakOpenPetEgg>(), SizeIs(2));
    EXPECT_NE(window("PetBoxDlg/Back/Box2/cell").getID(), window("PetBoxDlg/Back/Box7/cell").getID()) << "two kinds";
    press("PetBoxDlg/Back/OK");
    // The fox and the pet just taken make two.
    EXPECT_EQ(GetMainRoleDataManager()->GetPetNum(), 2);
    tapEgg(12);
    const int skill = shownSkill();
    press("PetBoxDlg/get");
    EXPECT_NE(shownSkill(), skill);
    savePicture("pet_eggs");
    // Boxes 2, 7 and 12 have used up the three eggs of this passage, so a fourth tap breaks
    // nothing.
    tapEgg(1);
    EXPECT_THAT(lastTip(), HasSubstr("no more eggs"));

    // With no egg left, the same button now asks, and leaving takes a yes.
    tapClose();
    agree();
    playFor(500);
    EXPECT_THAT(sent<egg::CQuitPetegg>(), SizeIs(1));
    EXPECT_FALSE(CZaDanDlg::GetSingleton());
}

TEST_F(PetIsland, TheEntranceAsksAboutRoomAndFollowsThePurse)
{
    enter(35);
    addCub();
    askFor({"islands"});
    // One less than the passage costs. The price must turn red while the entrance is open, without
    // a new visit.
    GetMainRoleDataManager()->SetYuanBaoNumber(19);
    EXPECT_EQ(textOf("PetEntrance/Left/Money"), "[colour='FFFF0000']20");
    press(kSail);
    EXPECT_THAT(question(), HasSubstr("pets: 1."));
    agree();
    EXPECT_EQ(lastTip(), "The passage costs 20 ingots.");
    // Exactly the price is enough. The question about room comes first again, and agreeing leads
    // on to the one about paying.
    GetMainRoleDataManager()->SetYuanBaoNumber(20);
    press(kSail);
    agree();
    EXPECT_THAT(question(), HasSubstr("Pay 20"));
    // Closing the entrance must take the open question along, without sending anything.
    CPetIslandEntranceDlg::OnExit();
    playFor(500);
    EXPECT_EQ(question(), "");
    EXPECT_THAT(sent<pet::CEnterPetIsland>(), IsEmpty());
}

TEST_F(PetIsland, AnOpenIslandIsEnteredAtOnceAndNoneBelowItsLevel)
{
    enterWorld(24);
    // The answer names no island at first. At level 24 there is none to choose, so sailing asks
    // nothing.
    egg::SRequestPetislandHasOpen answer;
    answer.npckey = sample::npcKeyOf(sample::kHealer);
    receive(answer);
    press(kSail);
    EXPECT_EQ(question(), "");
    // Once an island is named, the client goes there by itself: one message, without a press or a
    // question.
    answer.islandid = 45;
    receive(answer);
    ASSERT_THAT(sent<pet::CEnterPetIsland>(), SizeIs(1));
    EXPECT_EQ(sent<pet::CEnterPetIsland>()[0].islandid, 45);
}

TEST_F(PetIsland, APetThatNeverComesIsOfferedAgain)
{
    enterWorld();
    pet::SRefreshPetColumnCapacity lastPlace;
    lastPlace.columnid = kCarriedPets;
    // Leaves exactly one free place. A second press during the wait must not be met with a tip
    // about it.
    lastPlace.capacity = GetMainRoleDataManager()->GetPetNum() + 1;
    receive(lastPlace);
    openBoard(1, 2);
    tapEgg(1);
    for (int time = 0; time < 2; ++time) {
        press("PetBoxDlg/Back/OK");
        playFor(100);
        EXPECT_TRUE(shows("PetBoxDlg/Back/Box1/pic"));
        EXPECT_EQ(lastTip(), "");
    }
    // No pet arrives, as the server does not answer. After this time the mark on the box must go,
    // so that the egg can be taken again.
    playFor(6000);
    EXPECT_FALSE(shows("PetBoxDlg/Back/Box1/pic"));
}

TEST_F(PetIsland, ANewBoardForgetsTheOldOne)
{
    enterWorld();
    openBoard(1, 2, true);
    pet::SRefreshPetEggSkill refreshed;
    // The new skill is for egg 2 but arrives while egg 1 is shown. The panel must keep the skill
    // of egg 1 and show the new one when egg 2 is tapped.
    refreshed.eggskills.emplace_back().index = 2;
    refreshed.eggskills.back().skills = {200003};
    tapEgg(1);
    receive(refreshed);
    EXPECT_EQ(shownSkill(), 200001);
    tapEgg(2);
    EXPECT_EQ(shownSkill(), 200003);

    press("PetBoxDlg/again");
    agree();
    EXPECT_EQ(sent<pet::CEnterPetIsland>().at(0).flag, 1);
    awaitNoTips();
    const gui::Vector2f egg = centreOf("PetBoxDlg/Back/Box5");
    // The new board has to come while the old egg still cracks. The break must then be dropped, or
    // it would use up an egg of the new board.
    tap(egg.d_x, egg.d_y); // it breaks within the time that `press` takes
    openBoard(3, 1);
    playFor(900);
    EXPECT_THAT(sent<egg::CBreakOpenPetEgg>(), IsEmpty());
    EXPECT_FALSE(shows("PetBoxDlg/Back/Box1/pic"));
    EXPECT_EQ(textOf("PetBoxDlg/Back/Box2/Name"), "Egg");
    EXPECT_TRUE(window("PetBoxDlg/Back/OK").isDisabled());
}

TEST_F(PetIsland, NobodyLeavesNewEggsThatHeHasPaidFor)
{
    enterWorld();
    openBoard(0, 1);
    press("PetBoxDlg/again");
    agree();
    // No egg is left on the old board, but new ones have been asked for, so closing is refused as
    // if there were some.
    tapClose();
    EXPECT_EQ(lastTip(), "You may still break an egg.");
    playFor(6000);
    tapClose();
    EXPECT_NE(question(), "") << "they may never come";
    // The board arrives while the question is open. Agreeing now must not quit, because the
    // question was about a board without eggs and this one has three.
    openBoard(3, 1);
    agree();
    EXPECT_THAT(sent<egg::CQuitPetegg>(), IsEmpty());
    openBoard(0, 1);
    tapClose();
    agree();
    EXPECT_THAT(sent<egg::CQuitPetegg>(), SizeIs(1));
}

TEST_F(PetIsland, TheEggsWaitOutABattle)
{
    enterWorld();
    openBoard(0, 1);
    tapClose();
    ASSERT_NE(question(), "");
    // The battle hides the board and takes the question back unanswered. Afterwards the board
    // returns, and no quit may have been sent in between.
    GetBattleManager()->EventBeginBattle.Bingo();
    playFor(500);
    EXPECT_FALSE(shows("PetBoxDlg"));
    EXPECT_EQ(question(), "");
    GetBattleManager()->EventEndBattle.Bingo();
    EXPECT_TRUE(shows("PetBoxDlg"));
    EXPECT_THAT(sent<egg::CQuitPetegg>(), IsEmpty());
}

TEST_F(PetIsland, NobodySailsWithAFullBag)
{
    enter(35);
    // 99 pills for every place of the bag, so that none is left free.
    give(sample::kRebirthPill, 99 * GetRoleItemManager()->GetBagCapacity(item::BagTypes::BAG));
    playFor(5000);
    askFor({"islands"});
    press(kSail);
    EXPECT_EQ(question(), "");
    // The refusal comes as a dialog of tips, in place of the question about paying.
    EXPECT_TRUE(CNpcTipsDialog::GetSingleton());
}

} // namespace
} // namespace test
