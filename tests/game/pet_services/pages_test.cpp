/*
 * Plays the healer's rebirth and feeding pages by presses and row choices, and checks the
 * requests, tips and bag that follow. Each test gives pets and items, asks for the page, picks a
 * row and presses its button. A rebirth request leaves only after a timed bar has run, so those
 * tests advance the clock with playFor and change the pet, the choice or the page meanwhile.
 */
#include "game/panels/pet_services/blood_line.h"
#include "game/ui/timed_bar/timed_bar.h"
#include "tests/game/pet_services/at_healer.h"

namespace test {
namespace {

class PetPages : public AtHealer {
protected:
    static constexpr char kRebirth[] = "PetReturn/back/return";

    // The cast to a reference throws std::bad_cast if the window is no listbox, so a wrong page
    // name can't pass unnoticed.
    static gui::Listbox& listOf(const std::string& page)
    {
        return dynamic_cast<gui::Listbox&>(window(page + "/petlist"));
    }
    static void chooseRow(const std::string& page, size_t row) { listOf(page).setItemSelectState(row, true); }

    /// On a new cub, with two pills.
    int openRebirth(const std::function<void(Pet&)>& change = {})
    {
        // Row 0 is the pet the player already has, so the new cub stands in row 1.
        enter();
        const int key = addCub(change);
        give(sample::kRebirthPill, 2);
        askFor({"Help me", "reborn"});
        chooseRow("PetReturn", 1);
        return key;
    }
};

TEST_F(PetPages, ThePillGoesToThePetThatWasChosenWhenTheBarBegan)
{
    const int cub = openRebirth([](Pet& own) { own.name = L"[font='x']A[b]"; });
    EXPECT_THAT(textOf("PetReturn/back/Current"), EndsWith("\\[font='x']A\\[b]"));
    EXPECT_EQ(textOf("PetReturn/level"), "9 Lv");
    addCub();
    EXPECT_EQ(listOf("PetReturn").getItemCount(), 3);
    press(kRebirth);
    savePicture("pet_rebirth");
    // The choice moves while the bar runs; the request must still name the cub.
    chooseRow("PetReturn", 0);
    EXPECT_THAT(sent<item::CUseItem>(), IsEmpty());
    playFor(3500);
    ASSERT_THAT(sent<item::CUseItem>(), SizeIs(1));
    EXPECT_EQ(sent<item::CUseItem>()[0].id, cub);
    EXPECT_EQ(carriedPet(cub)->GetLevel(), 1);
    EXPECT_EQ(bagItemCount(sample::kRebirthPill), 1);

    press(kRebirth);
    EXPECT_EQ(lastTip(), "Let the pet rest first.");
}

TEST_F(PetPages, NoPillIsSpentWhenThePetOrThePageIsGoneOrThePetWalks)
{
    const int cub = openRebirth();
    press(kRebirth);
    // The cub starts to walk only after the press, so a check at the press alone would miss it.
    GetMainRoleDataManager()->UpdateShowPet(cub);
    playFor(2200);
    EXPECT_EQ(lastTip(), "Call the pet back first.");
    GetMainRoleDataManager()->UpdateShowPet(0);

    press(kRebirth);
    CPetLabelDlg::OnExit();
    playFor(3500);
    EXPECT_FALSE(CReadTimeProgressBarDlg::GetSingleton());

    askFor({"Help me", "reborn"});
    chooseRow("PetReturn", 1);
    press(kRebirth);
    takeAway(cub);
    playFor(3500);
    // Requests add up over a test, so this covers all three presses.
    EXPECT_THAT(sent<item::CUseItem>(), IsEmpty());
    EXPECT_EQ(textOf("PetReturn/level"), "");
    EXPECT_EQ(listOf("PetReturn").getItemCount(), 1);
    EXPECT_TRUE(window(kRebirth).isDisabled());
}

TEST_F(PetPages, AMightyKindNeedsTheHighPill)
{
    // The use levels 94 and 95 lie on either side of the limit: row 1 asks for the high pill, row
    // 0 for the common one.
    setRows("pet.CPetAttr", R"(<record id="201" modelid="201" uselevel="94"/>
                                          <record id="500002" modelid="301" uselevel="95"/>)");
    openRebirth();
    EXPECT_EQ(textOf("PetReturn/name"), "High Rebirth Pill");
    EXPECT_TRUE(window(kRebirth).isDisabled());
    give(31087);
    EXPECT_FALSE(window(kRebirth).isDisabled());
    chooseRow("PetReturn", 0);
    EXPECT_EQ(textOf("PetReturn/name"), "Rebirth Pill");
}

TEST_F(PetPages, FeedingUsesAnEssenceOrOffersOne)
{
    enter();
    const int cub = addCub([](Pet& own) { own.flag = Pet::FLAG_BIND; });
    give(sample::kBloodEssence);
    askFor({"Help me", "Refine"});
    EXPECT_FALSE(shows("petblood/icon/type"));
    chooseRow("petblood", 1);
    EXPECT_TRUE(shows("petblood/icon/type"));
    // Ten pixels above the lower edge there is no row, and a tap there must keep the choice.
    const gui::Rectf list = listOf("petblood").getUnclippedOuterRect().get();
    tapAt({list.left() + 20, list.bottom() - 10});
    EXPECT_TRUE(listOf("petblood").isItemSelected(1)) << "the tap was beside the pets";
    press("petblood/back/return");
    EXPECT_EQ(carriedPet(cub)->colour, 2);
    EXPECT_EQ(textOf("petblood/right/attack/Image/Text"), "1465");
    savePicture("pet_blood_line");

    // The only essence went with the first press, so this one offers another and sends nothing.
    press("petblood/back/return");
    EXPECT_EQ(textOf("Greenchannel/name"), "Blood Essence");
    EXPECT_THAT(sent<item::CUseItem>(), SizeIs(1));
}

} // namespace
} // namespace test
