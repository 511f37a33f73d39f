/*
 * Offers cubs for merging and checks the chance shown, the question, the request and the outcome.
 * A tap on a numbered pet puts it on offer or brings a tip; Start then asks before anything is
 * sent. The pets are numbered from 1, and number 1 is the one the player had before any cub was
 * added.
 */
#include "tests/game/pet_services/at_healer.h"

namespace test {
namespace {

class PetTransfer : public AtHealer {
protected:
    void tapUnit(int number) { press("PetPassing/petback/Pet" + std::to_string(number)); }
};

TEST_F(PetTransfer, TheBreedersCubsBecomeAFinerOne)
{
    enter(24);
    askFor({"Help me", "breeder"});
    askFor({"Merge"});
    // Four taps on three cubs must still leave just two on offer.
    for (const int unit : {2, 3, 4, 3})
        tapUnit(unit);
    EXPECT_EQ(textOf("PetPassing/num"), "50%");
    EXPECT_THAT(textOf("PetPassing/num1"), EndsWith("Green"));
    savePicture("pet_transfer_offer");
    // The icons carry the pet keys as their IDs; a set is compared because the order of the two
    // doesn't matter.
    const std::set<int> offered{static_cast<int>(window("PetPassing/Icon0").getID()),
                                static_cast<int>(window("PetPassing/Icon2").getID())};
    press("PetPassing/Start");
    EXPECT_THAT(question(), HasSubstr("two cubs"));
    agree();
    ASSERT_THAT(sent<pet::CDouZhuanXingYi>(), SizeIs(1));
    EXPECT_EQ(sent<pet::CDouZhuanXingYi>()[0].petkeys, offered);
    EXPECT_EQ(lastTip(), "A finer cub is born!");
    EXPECT_THAT(textOf("PetPassing/Name3"), EndsWith("Toadstool"));
    playFor(700);
    savePicture("pet_transfer_result");

    // The second merging fails, and the name left by the first result must go.
    tapUnit(2);
    press("PetPassing/Start");
    agree();
    EXPECT_EQ(lastTip(), "The merging has failed.");
    EXPECT_EQ(textOf("PetPassing/Rightback/Image/NewName"), "");
    EXPECT_TRUE(window("PetPassing/Start").isDisabled());
}

TEST_F(PetTransfer, RefusalsTellWhy)
{
    enter();
    GetMainRoleDataManager()->UpdateShowPet(addCub());
    addCub([](Pet& own) { own.flag = Pet::FLAG_LOCK; });
    addCub([](Pet& own) { own.kind = 1; });
    addCub([](Pet& own) { own.colour = own.starid = 6; });
    addCub();
    askFor({"Merge"});
    // Pets 1 to 4 are refused at the tap itself.
    for (int unit = 0; const char* why : {"that fights", "Call the pet back", "locked or bound", "Only cubs"}) {
        tapUnit(++unit);
        EXPECT_THAT(lastTip(), HasSubstr(why));
    }
    // Pets 5 and 6 can be tapped, but the chance stays 0 and Start refuses: first for colour 6
    // alone, then for two unlike colours.
    for (int unit = 4; const char* why : {"No blood is finer", "of one blood"}) {
        tapUnit(++unit);
        EXPECT_EQ(textOf("PetPassing/num"), "0");
        press("PetPassing/Start");
        EXPECT_THAT(lastTip(), HasSubstr(why));
    }
    EXPECT_EQ(question(), "");
}

TEST_F(PetTransfer, APetThatLeavesTakesTheQuestionAlong)
{
    enter();
    const int first = addCub();
    addCub();
    askFor({"Merge"});
    tapUnit(2);
    tapUnit(3);
    press("PetPassing/Start");
    // The cub leaves while the question is open. The other moves up to place 2, stays selected and
    // counts 25% alone.
    takeAway(first);
    playFor(500);
    EXPECT_EQ(question(), "");
    EXPECT_EQ(textOf("PetPassing/num"), "25%");
    EXPECT_THAT(imageOf("PetPassing/petback/Pet2"), HasSubstr("Select"));

    // The event is built by hand to set the mouse button: a left click leaves Start enabled, a
    // right click disables it.
    gui::MouseEventArgs click(&window("PetPassing/Icon1"));
    for (const auto button : {CEGUI::LeftButton, CEGUI::RightButton}) {
        click.button = button;
        click.window->fireEvent(gui::Window::EventMouseClick, click);
        step();
        EXPECT_EQ(window("PetPassing/Start").isDisabled(), button == CEGUI::RightButton);
    }
}

} // namespace
} // namespace test
