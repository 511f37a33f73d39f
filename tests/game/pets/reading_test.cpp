/*
 * Covers the windows that show pets and skills: a stranger's pet, the guide, the catalogue and the
 * study of skill books. The tests feed them from config tables, from server messages or from the
 * bag, then read back texts, boxes and button states. Several go on to change the data or leaf to
 * another page while a window is open, to see which choices last. The first test needs no window
 * and holds the sample pets to the ranges in the config table.
 */
#include "config/pet.h"
#include "game/panels/pet/catalogue.h"
#include "game/panels/pet/information.h"
#include "game/panels/pet/skills/skill_dialog.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "tests/game/pets/with_pets.h"

namespace test {
namespace {

using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;
using PetPages = WithPets;

TEST_F(PetPages, EachKindIsBornAsTheCatalogueSays)
{
    enterWorld();
    std::vector<int> kinds;
    kestal::gsp::pet::GetCPetAttrTableInstance().getAllID(kinds);
    for (const int id : kinds) {
        const auto& kind = kestal::gsp::pet::GetCPetAttrTableInstance().getRecorder(id);
        const Pet cub = sample::makePet({}, 1, id, 1);
        EXPECT_EQ(cub.name, kind.name);
        // Compares the pet's skills with the table's IDs in order and in number; the projection
        // takes the ID out of each skill.
        EXPECT_TRUE(std::ranges::equal(cub.skills, kind.skillid, {}, &kestal::gsp::Petskill::skillid)) << id;
        for (const auto& [value, least, most] : {std::tuple(cub.attackapt, kind.attackaptmin, kind.attackaptmax),
                                                 {cub.defendapt, kind.defendaptmin, kind.defendaptmax},
                                                 {cub.phyforceapt, kind.phyforceaptmin, kind.phyforceaptmax},
                                                 {cub.magicapt, kind.magicaptmin, kind.magicaptmax},
                                                 {cub.speedapt, kind.speedaptmin, kind.speedaptmax}})
            EXPECT_THAT(value, testing::AllOf(testing::Ge(least), testing::Le(most))) << id;
    }
}

TEST_F(PetPages, AStrangersPetIsShownAsItCame)
{
    enter();
    pet::SShowPetInfo info;
    info.isxunbao = 1;
    info.pet = fox;
    // Square brackets begin markup in the window's text, so a name holding them must come out
    // escaped and not change the font.
    info.pet.name = info.pet.ownername = L"[font='x']A[b]";
    info.pet.growrate = 1.2345f;
    // A maximum of 0 leaves its bar nothing to divide by.
    info.pet.maxmp = 0;
    // One skill has already run out and the other is still running; the due date of the latter
    // must reach its box.
    info.pet.skillexpires = {{200001, GetServerTime() - 1000}, {200002, GetServerTime() + 9'000'000}};
    receive(info);
    savePicture("pets_information");
    EXPECT_THAT(textOf("PetInfoDialog/name"), EndsWith("\\[font='x']A\\[b]"));
    EXPECT_EQ(textOf("PetInfoDialog/Ranking"), "None");
    // The growth rate is shown in thousandths and cut off: 1.2345 becomes 1234.
    EXPECT_THAT(textOf("PetInfoDialog/xuemaidir"), StartsWith("1234["));
    // The value lies 250 into a range of 400, which is 0.625; 90 pixels are that share of 144.
    EXPECT_EQ(window("PetInfoDialog/attackApi/Image").getPixelSize().d_width, 90); // 1150 of 900 to 1300
    EXPECT_TRUE(shows("PetInfoDialog/Back/Exp"));
    EXPECT_EQ(box("PetInfoDialog/skillbox1").GetSkillID(), 200534);
    EXPECT_EQ(box("PetInfoDialog/skillbox2").GetSkillDueDate(), info.pet.skillexpires[200002]);
    EXPECT_FALSE(box("PetInfoDialog/skillbox4").GetImage());
    EXPECT_TRUE(box("PetInfoDialog/skillbox5").GetImage()); // the lock

    info.isxunbao = 0;
    // No kind has this ID, so the level stays blank instead of showing the earlier pet's.
    info.pet.id = 999;
    receive(info);
    EXPECT_FALSE(shows("PetInfoDialog/Back/Exp"));
    EXPECT_EQ(textOf("PetInfoDialog/level"), "");
}

TEST_F(PetPages, TheRecordIsAskedForOnceAndTheCatalogueTakesThePanelsPlace)
{
    openOnCub();
    turnTo(1);
    // The second opening must make do with the record fetched by the first, so just one request is
    // counted.
    for (int time = 0; time < 2; ++time) {
        press("PetAppitudeDlg/Back2/Book1");
        EXPECT_EQ(textOf("PetInfoDialog/level"), "3 Lv");
        CPetInfoDialog::OnExit();
    }
    EXPECT_EQ(sent<pet::CRequestPetIdol>().size(), 1);

    press("PetAppitudeDlg/Back2/Guide");
    savePicture("pets_guide");
    press("PetGuide/Back/DownPage");
    EXPECT_TRUE(shows("PetGuide/Back/Page2") && !shows("PetGuide/Back/Page1"));
    EXPECT_THAT(textOf("PetGuide/Back/Page2/Star/Text"), HasSubstr("never returns"));
    press("PetGuide/Back/Close");

    press("PetAppitudeDlg/Back2/Field");
    // The catalogue replaces the panel, so both the page and its frame must be gone.
    EXPECT_FALSE(CPetPropertyDlg::GetSingleton() || CPetLabelDlg::GetSingleton());
    press("PetFieldGuide/Left/Item2");
    // A press on a place without a pet must leave the toadstool shown.
    press("PetFieldGuide/Left/Item9"); // empty
    EXPECT_EQ(textOf("PetFieldGuide/Left/Page8"), "Toadstool");
    EXPECT_EQ(textOf("PetFieldGuide/Left/waigongmin"), "540");
    EXPECT_EQ(textOf("PetFieldGuide/Left/sudumin1"), "5760");
    EXPECT_EQ(textOf("PetFieldGuide/Left/sudumax1"), "7040");
    savePicture("pets_catalogue");
}

TEST_F(PetPages, TheCatalogueOpensOnThePageOfItsKind)
{
    std::string rows;
    // Of 31 kinds the last is hidden. The names are the last two digits of the ID, so the expected
    // texts can be read off the numbers.
    for (int id = 500001; id <= 500031; ++id)
        rows += "<record id='" + std::to_string(id) + "' name='" + std::to_string(id % 100) +
                "' modelid='201' whethershow='" + (id == 500031 ? "0" : "1") + "'/>";
    setRows("pet.CPetAttr", rows);
    enterWorld();
    // The 30 shown kinds fill two pages of 15. Kind 500020 opens on page 2 as itself, 0 on the
    // first kind, and the hidden 500031 on the first of page 2, which is 16.
    const std::tuple<int, const char*, const char*> cases[] = {
        {500020, "2/2", "20"}, {0, "1/2", "1"}, {500031, "2/2", "16"}};
    for (const auto& [kind, page, name] : cases) {
        CPetIllustration::GetSingletonDialog()->OpenDialog(kind);
        EXPECT_EQ(textOf("PetFieldGuide/Left/Page"), page);
        EXPECT_EQ(textOf("PetFieldGuide/Left/Page8"), name);
    }
}

TEST_F(PetPages, AStudyNeedsAMarkedSkillForEachTalisman)
{
    enter();
    server.forEachPlayer([](sample::Player& player) {
        for (const int item : {sample::kSkillBook, sample::kLesserTalisman, sample::kGreaterTalisman})
            sample::giveItem(player, item);
    });
    playFor(5000);
    const std::string study = "PetSkill/back/skillback/study";
    CPetSkillDlg& dialog = *CPetSkillDlg::GetSingletonDialog();
    EXPECT_TRUE(window(study).isDisabled());
    press("PetSkill/skill0");
    // The progress comes as a map from pet key to points and is shown out of 100.
    dialog.RefreshPetProgerss({{fox.key, 40}});
    EXPECT_EQ(textOf("PetSkill/back/Pro"), "40/100");

    // The greater talisman can't be used alone; the lesser has to be put in first.
    press("PetSkill/guard2");
    press(study);
    EXPECT_THAT(lastTip(), HasSubstr("lesser talisman first"));
    // Each press switches the talisman, so an odd number of presses leaves it in.
    for (int time = 0; time < 3; ++time) // in, out, and in again
        press("PetSkill/guard1");
    // Two talismans need two marked skills, so one mark is still refused. Skill 1 is tapped second
    // and thus fills the second mark.
    press("PetSkill/back/skill2");
    press(study);
    EXPECT_THAT(lastTip(), HasSubstr("Tap a skill"));
    press("PetSkill/back/skill1");
    EXPECT_EQ(window("PetSkill/SkillBack/Select2").getID(), 200001);
    savePicture("pets_study");
    press(study);
    press(confirmButton());
    // The new skill lands in the third box, and only there may the effect play, not on a kept
    // skill.
    EXPECT_EQ(box("PetSkill/back/skill3").GetSkillID(), 200003);
    EXPECT_TRUE(ui::UIEffects::IsWindowHaveEffect(&box("PetSkill/back/skill3")));
    EXPECT_FALSE(ui::UIEffects::IsWindowHaveEffect(&box("PetSkill/back/skill1")));
    EXPECT_TRUE(window(study).isDisabled());

    // While the dialog holds the talisman, the item in the bag is marked ashy; closing must lift
    // that mark, or it would stay so.
    CRoleItem& talisman = *GetRoleItemManager()->GetItemByBaseID(sample::kLesserTalisman);
    EXPECT_TRUE(talisman.IsAshy());
    CPetSkillDlg::OnExit();
    EXPECT_FALSE(talisman.IsAshy());
}

TEST_F(PetPages, TheBooksAreLeafedThrough)
{
    enter();
    // The 397 books make four full stacks of 99 and a fifth with one book. With four to a page,
    // the fifth stands alone on page 2.
    server.forEachPlayer([](sample::Player& player) { sample::giveItem(player, sample::kSkillBook, 4 * 99 + 1); });
    playFor(5000);
    CPetSkillDlg::GetSingletonDialog()->OpenDialogByBook(GetRoleItemManager()->GetItemKeyByBaseID(sample::kSkillBook));
    EXPECT_EQ(textOf("PetSkill/books/page"), "1/2");
    EXPECT_FALSE(window("PetSkill/back/skillback/study").isDisabled());
    // Taking another item changes the bag, which must not lose the chosen book.
    server.forEachPlayer([](sample::Player& player) { sample::takeItem(player, sample::kElixir); });
    exchange();
    EXPECT_FALSE(window("PetSkill/back/skillback/study").isDisabled()) << "the chosen book is still there";
    // Leafing on drops the choice, so the study button is disabled until a book is picked again.
    press("PetSkill/books/next");
    EXPECT_TRUE(window("PetSkill/back/skillback/study").isDisabled());
    EXPECT_THAT(textOf("PetSkill/name0"), EndsWith("Thick Hide"));
    EXPECT_EQ(textOf("PetSkill/name1"), "");
}

TEST_F(PetPages, TheStudyShowsANameAsItWasTyped)
{
    enter();
    // The name is set before the dialog is created, so that the box is filled with it from the
    // start.
    fightingPet()->name = L"[font='x']A[b]";
    CPetSkillDlg::GetSingletonDialog();
    step();
    std::wstring line =
        gui::toWide(dynamic_cast<CEGUI::Combobox&>(window("PetSkill/back/Choose")).getEditbox()->getText());
    // Zero-width spaces can't be seen on screen, so they are taken out before comparing what the
    // player reads.
    std::erase(line, L'\u200B');
    EXPECT_EQ(line, L"[font='x']A[b]");
}

} // namespace
} // namespace test
