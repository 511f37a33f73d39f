/*
 * Works the pet panel as a player would and compares what it shows with the requests that reach
 * the server. Most tests start with openOnCub, which selects the cub beside the fighting fox, then
 * alter the cub, press a button and look for a tip, a question or a request. Changes made on the
 * server side show in the panel only after exchange has carried them over. The last tests need no
 * window: they check the sums of points not yet sent and the combat values foreseen from them.
 */
#include "game/panels/pet/release_code.h"
#include "game/panels/pet/skills/skill_dialog.h"
#include "game/role/data/role_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/ui/sprites/window_sprites.h"
#include "gui/widgets/cells/item_cell.h"
#include "protocol/battle.h"
#include "protocol/common.h"
#include "protocol/item.h"
#include "tests/game/pets/with_pets.h"

namespace test {
namespace {

using testing::EndsWith;
using testing::HasSubstr;
using Points = PendingPetPoints;

class PetProperty : public WithPets {
protected:
    // The code window must be open already. As the text goes behind what is in the field, a second
    // try can succeed only if the refused code was cleared away.
    void enterCode(const std::string& code)
    {
        // Older tips must be gone, or lastTip could return one from before this entry.
        awaitNoTips();
        tapOn("FreePet/codeedit");
        plat::keyboard().type(code); // behind what stands there
        plat::keyboard().enter();
        press("FreePet/OK");
    }
};

TEST_F(PetProperty, ThePetsAreListedAndTheFighterTakesTheSelection)
{
    openOnCub();
    EXPECT_EQ(list().getItemCount(), 4); // two pets, a free place, and the offer of more
    EXPECT_EQ(panel().GetSelectedPetKey(), cub.key);
    EXPECT_EQ(textOf("PetPropertyDlg/level"), "3 Lv");
    EXPECT_EQ(textOf("PetPropertyDlg/relax"), "Fight");
    EXPECT_EQ(GetWindowSprite(&window("PetPropertyDlg/icon"))->GetModelID(), 201);
    // Row 3 is the offer of more places, not a pet, so the tap leaves the cub selected.
    tapRow(3);
    EXPECT_EQ(list().getFirstSelectedItem()->getID(), cub.key);

    pet::SRefreshPetColumnCapacity more;
    more.columnid = kCarriedPets;
    // The rows are the capacity and the offer: 4 places give 5 rows, 7 give 8.
    for (const int capacity : {4, 7}) {
        more.capacity = capacity;
        receive(more);
        EXPECT_EQ(list().getItemCount(), capacity + 1);
    }

    // One more pet rebuilds the list, and the selection goes from the cub to the fox.
    server.forEachPlayer([](sample::Player& player) { sample::givePet(player); });
    exchange();
    EXPECT_EQ(panel().GetSelectedPetKey(), fox.key);
    savePicture("pets_state");
    turnTo(1);
    savePicture("pets_aptitude");
    turnTo(2);
    press("PetAppitudeDlg/Skill1");
    EXPECT_EQ(textOf("PetSkillTips/name"), "Foxfire");
    savePicture("pets_skills");

    server.forEachPlayer([](sample::Player& player) {
        // Each takePet shortens the list, so the front is read anew until none is left. The open
        // panel must then blank its fields, disable its button and drop the sprite and stars.
        while (!sample::recordOf(player).pets.empty())
            sample::takePet(player, sample::recordOf(player).pets.front().key);
    });
    exchange();
    EXPECT_EQ(textOf("PetPropertyDlg/hp"), "");
    EXPECT_TRUE(window("PetPropertyDlg/relax").isDisabled());
    EXPECT_FALSE(GetWindowSprite(&window("PetPropertyDlg/icon")));
    EXPECT_FALSE(window("PetPropertyDlg/StarBack/Star1").isVisible());
    server.forEachPlayer([](sample::Player& player) { sample::givePet(player); });
    exchange();
    EXPECT_TRUE(window("PetPropertyDlg/StarBack/Star1").isVisible());
}

TEST_F(PetProperty, APetIsShownSentToFightAndRenamed)
{
    openOnCub();
    press("PetPropertyDlg/follow");
    press("PetPropertyDlg/relax");
    EXPECT_EQ(mainRole().showpet, cub.key);
    EXPECT_EQ(mainRole().fightpet, cub.key);
    EXPECT_EQ(textOf("PetPropertyDlg/follow"), "Call back");
    EXPECT_EQ(textOf("PetPropertyDlg/relax"), "Rest");

    press("PetPropertyDlg/changename");
    // The panel hides while the name is typed and returns after OK.
    EXPECT_FALSE(CPetLabelDlg::GetSingleton()->IsVisible());
    typeInto("InPutDialog/edit", "EmberOfTheHills");
    press("InPutDialog/OK");
    EXPECT_TRUE(CPetLabelDlg::GetSingleton()->IsVisible());
    // The name typed has 15 letters, and the first 12 are kept.
    EXPECT_EQ(list().getListboxItemFromIndex(1)->getText(), "EmberOfTheHi");

    press("PetPropertyDlg/follow");
    press("PetPropertyDlg/relax");
    // A key of 0 stands for no pet, so the sum is 0 once the cub neither follows nor fights.
    EXPECT_EQ(mainRole().showpet + mainRole().fightpet, 0);
}

TEST_F(PetProperty, ARefusalIsATipAndNoRequest)
{
    // Level 35 and life 49 are each one step past the limit; the end of the test shows that 34 and
    // 50 pass.
    const struct {
        void (*change)(Pet&);
        const char* button;
        const char* tip;
    } cases[] = {{[](Pet& it) { it.level = 35; }, "relax", "won't obey"},
                 {[](Pet& it) { it.life = 49; }, "relax", "too old"},
                 {[](Pet& it) { it.id = 500005; }, "relax", "too low"},
                 {[](Pet& it) { it.flag = Pet::FLAG_LOCK; }, "free", "locked"}};
    openOnCub();
    for (const auto& each : cases) {
        changeCub(each.change);
        press(std::string("PetPropertyDlg/") + each.button);
        EXPECT_THAT(lastTip(), HasSubstr(each.tip));
    }
    // Row 0 is the fighting pet, which has to rest before it can be released.
    tapRow(0);
    press("PetPropertyDlg/free");
    EXPECT_THAT(lastTip(), HasSubstr("rest"));
    // Checked after all the refusals: none of them may have sent a request or left a question
    // open.
    EXPECT_TRUE(sent<pet::CSetFightPet>().empty());
    EXPECT_EQ(confirmButton(), "");

    changeCub([](Pet& it) { it.level = 34, it.life = 50; });
    press("PetPropertyDlg/relax");
    EXPECT_EQ(sent<pet::CSetFightPet>().size(), 1);
}

TEST_F(PetProperty, ACommonPetIsReleasedAfterAQuestionThatGoesWithThePanel)
{
    openOnCub();
    press("PetPropertyDlg/free");
    ASSERT_NE(confirmButton(), "");
    // The question must not outlive the panel, or it could be answered with no panel behind it.
    CPetLabelDlg::OnExit();
    playFor(500);
    EXPECT_EQ(confirmButton(), "");

    press("Hud/pets/button");
    tapRow(1);
    press("PetPropertyDlg/free");
    press(confirmButton());
    EXPECT_FALSE(carriedPet(cub.key));
    EXPECT_EQ(list().getItemCount(), 1);
}

TEST_F(PetProperty, ARarePetNeedsTheCode)
{
    openOnCub();
    // Kind 2 with star 4 makes the release ask for a typed code instead of a plain confirmation.
    changeCub([](Pet& it) { it.kind = 2, it.starid = 4; });
    press("PetPropertyDlg/free");
    EXPECT_THAT(textOf("FreePet/text"), HasSubstr("gives 80 blood"));
    savePicture("pets_release_code");
    const std::string code = textOf("FreePet/code");
    enterCode("12");
    EXPECT_EQ(lastTip(), "That is not the code.");
    EXPECT_TRUE(sent<pet::CFreePet>().empty());
    // The code read before the wrong try is still good: for a pet, a mistake doesn't draw a new
    // one.
    enterCode(code);
    EXPECT_EQ(sent<pet::CFreePet>().size(), 1);
    EXPECT_FALSE(CFreePetWiteCodeDlg::GetSingleton());
}

TEST_F(PetProperty, APetThatLeftWhileItsCodeWasAskedForIsNotReleased)
{
    openOnCub();
    changeCub([](Pet& it) { it.kind = 2, it.starid = 4; });
    press("PetPropertyDlg/free");
    // The pet leaves while the code window is open. Even the right code must then send nothing and
    // just close the window.
    server.forEachPlayer([&](sample::Player& player) { sample::takePet(player, cub.key); });
    exchange();
    enterCode(textOf("FreePet/code"));
    EXPECT_TRUE(sent<pet::CFreePet>().empty());
    EXPECT_FALSE(CFreePetWiteCodeDlg::GetSingleton());
}

TEST_F(PetProperty, AResetNeedsLevel30AndMoreThan20PointsAboveIt)
{
    constexpr int kStrengthReset = 31220;
    // The row has to be in place before the item is given, since the item is looked up by this ID.
    setRows("item.CItemAttr", R"(<record id="31220" name="Draught" itemtypeid="113" maxNum="9" icon="1012"/>)");
    openOnCub();
    server.forEachPlayer([](sample::Player& player) { sample::giveItem(player, kStrengthReset); });
    playFor(3000);
    // A cell outside the panel is enough, because the click handler is called directly with an
    // event that names the cell.
    auto& cell = static_cast<gui::ItemCell&>(ui::createWindow({"TaharezLook/ItemCell"}));
    GetRoleItemManager()->GetItemByBaseID(kStrengthReset)->AttachTo(cell);
    gui::MouseEventArgs click(&cell);
    click.button = CEGUI::RightButton;
    // Sets the cub's level and strength, right-clicks the item and returns the tip, which is empty
    // when the use goes on to a question.
    const auto useAt = [&](int level, int strength) {
        changeCub([=](Pet& it) { it.level = level, it.bfp.str = strength; });
        panel().HandleTableClick(click);
        return lastTip();
    };
    // Level 29 fails despite ample strength. At level 40, strength 60 is just 20 above and
    // refused; 61 is 21 above and accepted.
    EXPECT_THAT(useAt(29, 99), HasSubstr("needs level 30"));
    EXPECT_THAT(useAt(40, 60), HasSubstr("too little strength"));
    EXPECT_EQ(useAt(40, 61), "");
    press(confirmButton());
    EXPECT_EQ(sent<kestal::gsp::item::CUseItem>().size(), 1);
}

TEST_F(PetProperty, AWrongCodeForARoleIsDrawnAnew)
{
    enterWorld();
    // The same window guards the deletion of a role; 77 must come back in the request.
    CFreePetWiteCodeDlg::GetSingletonDialog()->SetDeleteRoleKey(77);
    const std::string first = textOf("FreePet/code");
    enterCode("12");
    EXPECT_NE(textOf("FreePet/code"), first);
    // The code is read from the window again because the wrong entry has replaced it.
    enterCode(textOf("FreePet/code"));
    EXPECT_EQ(sent<kestal::gsp::CDeleteRole>().at(0).roleid, 77);
}

TEST_F(PetProperty, ABattleClosesThePanelWithItsCodeAndThenRefusesAll)
{
    openOnCub();
    changeCub([](Pet& it) { it.kind = 2, it.starid = 4; });
    press("PetPropertyDlg/free");
    // The battle starts with the code window open, and both it and the panel must close.
    receive(kestal::gsp::battle::SSendBattleStart());
    playFor(500);
    EXPECT_FALSE(CPetPropertyDlg::GetSingleton() || CFreePetWiteCodeDlg::GetSingleton());

    // Opened again during the battle, the panel shows itself but its buttons must send nothing.
    CPetLabelDlg::GetSingletonDialog()->Show(0);
    press("PetPropertyDlg/free");
    EXPECT_EQ(lastTip(), "Not during a fight.");
    press("PetPropertyDlg/relax");
    EXPECT_TRUE(sent<pet::CSetFightPetRest>().empty());
}

TEST_F(PetProperty, PointsAreSpreadAndSent)
{
    openOnCub();
    press("PetPropertyDlg/Points/recommend");
    // Four points of strength add 8.64 to 29; the 37.64 is cut to 37, not rounded up.
    EXPECT_THAT(textOf("PetPropertyDlg/damage"), EndsWith("']37")); // 29 + 2 * 4 * 1.08
    press("PetPropertyDlg/Points/less0");
    savePicture("pets_points");
    // A long value with its pending points must fit into the field at the font in use.
    const gui::Window& value = window("PetPropertyDlg/Points/value0");
    EXPECT_LE(value.getFont()->getTextExtent("140+101"), value.getPixelSize().d_width);
    press("PetPropertyDlg/Points/confirm");
    const pet::CAddPetPoint request = sent<pet::CAddPetPoint>().at(0);
    // Seven points are sent, 1 + 4 + 2, and 3 stay free, so ten were there to spread.
    EXPECT_EQ(std::tie(request.cons, request.iq, request.str, request.endu, request.agi), std::tuple(1, 0, 4, 0, 2));
    EXPECT_EQ(textOf("PetPropertyDlg/Points/free"), "3");
    // Points are still free, but none is pending, so there is nothing to confirm.
    EXPECT_TRUE(window("PetPropertyDlg/Points/confirm").isDisabled());
}

TEST_F(PetProperty, AnItemGoesToTheSelectedPet)
{
    openOnCub();
    turnTo(3);
    // Walks the cells until one holds the item. An empty cell ends the search too, as the null
    // test comes before GetBaseID; the name returned is then that of the empty cell.
    const auto cellOf = [](int baseId) {
        int index = 0;
        const auto shownIn = [](int place) {
            return itemIn(window("PetPropertyDlg/Items/cell" + std::to_string(place)));
        };
        while (shownIn(index) && shownIn(index)->GetBaseID() != baseId)
            ++index;
        return "PetPropertyDlg/Items/cell" + std::to_string(index);
    };
    const std::string cell = cellOf(sample::kFodder);
    // A double press uses the item, yet a pet at full health gets a tip and the fodder is kept.
    pressTwice(cell);
    EXPECT_EQ(lastTip(), "The pet is unhurt.");
    changeCub([](Pet& it) { it.hp = 1; });
    // A single press only shows the item's tips; no request may follow.
    press(cell);
    EXPECT_THAT(textOf("ItemTips/name"), EndsWith("Pet Fodder"));
    EXPECT_TRUE(sent<kestal::gsp::item::CUseItem>().empty());
    pressTwice(cell);
    const auto uses = sent<kestal::gsp::item::CUseItem>();
    ASSERT_EQ(uses.size(), 1);
    // The request names the target by type 1 and the pet's key.
    EXPECT_EQ(std::pair(uses[0].idtype, uses[0].id), std::pair(1, int64_t{cub.key}));

    EXPECT_EQ(carriedPet(cub.key)->GetValue(AttrType::HP), cub.maxhp);

    server.forEachPlayer([](sample::Player& player) {
        for (const int item : {sample::kSkillBook, sample::kRebirthPill})
            sample::giveItem(player, item);
    });
    exchange();
    savePicture("pets_items");
    // The cell is looked up after the new items have come, as their places aren't known
    // beforehand.
    pressTwice(cellOf(sample::kSkillBook));
    EXPECT_TRUE(dynamic_cast<gui::ItemCell&>(window("PetSkill/skill0")).isSelected()) << "the book is open";
    CPetSkillDlg::OnExit();
    pressTwice(cellOf(sample::kRebirthPill));
    EXPECT_TRUE(shows(cell));
    EXPECT_TRUE(sent<kestal::gsp::item::CUseItem>().size() == 1) << "that of the fodder";
}

TEST(PendingPoints, StayWithinTheFreeOnes)
{
    Points points;
    // Steps of four against 10 free points: 4, 8, then only 2 more to reach 10, and after that
    // nothing.
    for (const int expected : {4, 8, 10, 10}) {
        points.add(Points::kStr, Points::Step::four, 10);
        EXPECT_EQ(points.sum(), expected);
    }
    // Strength falls to 9, and intellect at 0 can't go lower. Adding all gives intellect the one
    // point left; clearing strength leaves a sum of 1.
    points.remove(Points::kStr, Points::Step::one);
    points.remove(Points::kIq, Points::Step::four);
    points.add(Points::kIq, Points::Step::all, 10);
    points.remove(Points::kStr, Points::Step::all);
    EXPECT_EQ(std::pair(points[Points::kIq], points.sum()), std::pair(1, 1));
}

TEST(PendingPoints, PreviewTheCombatValues)
{
    using A = AttrType;
    stMainPetData pet;
    pet.growrate = 1.25f;
    pet.attributes = {{A::LEVEL, 10}, {A::CONS, 20}, {A::IQ, 21}, {A::STR, 22}, {A::ENDU, 23}, {A::AGI, 24}};
    pet.attributes.insert(
        {{A::PET_ATTACK_APT, 1150}, {A::PET_PHYFORCE_APT, 2600}, {A::PET_MAGIC_APT, 1900}, {A::PET_SPEED_APT, 1380}});
    Points points;
    // Four points for each of five attributes use up the 20 allowed, so no step is cut short.
    for (const auto type : {Points::kCons, Points::kIq, Points::kStr, Points::kEndu, Points::kAgi})
        points.add(type, Points::Step::four, 20);
    // Attack has no stored value here, so its 10 is the gain alone: 2 * 4 * 1.25. HP stays 0,
    // since new points raise the maximum and not the present health.
    const std::pair<int, int> cases[] = {{A::ATTACK, 10},  {A::DEFEND, 13},     {A::SPEED, 38}, {A::MAX_HP, 533},
                                         {A::MAX_MP, 339}, {A::MAGIC_DEF, 111}, {A::HP, 0}};
    for (const auto& [attribute, expected] : cases)
        EXPECT_EQ(points.preview(pet, attribute), expected) << attribute;
}

} // namespace
} // namespace test
