/*
 * Drives the character's pages by taps on named windows, then checks the texts and tips they show
 * and the requests that reached the server. Data reaches the client in two ways: from the sample
 * server, which a case unmutes before it taps for an answer, or as a protocol message handed in by
 * receive(). Where a request must not go out, the count of sent messages is compared before and
 * after the tap. Singletons tell at the end whether the dialogs are really gone.
 */
#include "game/activities/exam/exam_manager.h"
#include "game/panels/character/acupoint_panel.h"
#include "game/panels/character/information_page.h"
#include "game/panels/character/property_page.h"
#include "game/role/data/role_data.h"
#include "game/scene/hero/main_character.h"
#include "game/ui/reminders/warnings.h"
#include "protocol/item.h"
#include "tests/game/character/with_panels.h"

using namespace kestal::gsp;
using testing::HasSubstr;

namespace {

struct CharacterPages : test::WithPanels {
    void open()
    {
        enterWorld();
        tapOn("UserPeticon/userIcon");
    }

    void openInformation()
    {
        open();
        // Unmuted before the tap, so that whatever the tab asks for can be answered within the
        // exchange() below.
        server.setMute(false);
        tapOn("2Lable/button1");
        exchange();
    }

    static std::string markup(const std::string& name)
    {
        // The tags for colours stay in the text, and the cases compare them literally.
        return window("CharacterPropertyDlg/" + name).getText().c_str();
    }
};

const std::string kLevelButton = "CharacterPropertyDlg/LevelUpBtn";

TEST_F(CharacterPages, ThePortraitOpensThemAndTheServerRaisesTheLevel)
{
    open();
    server.setMute(false);
    EXPECT_EQ(markup("name"), "Autumn Reed");
    EXPECT_EQ(markup("school"), "White Crane");
    EXPECT_EQ(markup("exp"), "40320/28800");
    savePicture("character_properties");
    // The 40320 points cover the 28800 that this level costs, so the server raises it and 40320 -
    // 28800 = 11520 remain towards the next 31250.
    tapOn(kLevelButton);
    exchange();
    EXPECT_EQ(markup("level"), "25");
    EXPECT_EQ(markup("exp"), "11520/31250");
    EXPECT_EQ(markup("damage"), "140");
    // Now 11520 is short of 31250. The client refuses by itself with a tip, and the one
    // CPreLevelUp counted below is that of the first tap.
    tapOn(kLevelButton);
    EXPECT_THAT(lastTip(), HasSubstr("more experience"));
    EXPECT_EQ(sent<CPreLevelUp>().size(), 1);
}

TEST_F(CharacterPages, ComeBackToTheFrontWithAnotherTap)
{
    const auto isBehindThePets = [] { return window("PetPropertyDlg").isInFront(window("CharacterPropertyDlg")); };
    open();
    tapOn("Hud/pets/button");
    EXPECT_TRUE(isBehindThePets());
    // The pages are open already, so this tap has to raise them rather than make or close them.
    tapOn("UserPeticon/userIcon");
    EXPECT_FALSE(isBehindThePets());
}

TEST_F(CharacterPages, HideTheTabsOfThePanelBelow)
{
    enterWorld();
    tapOn("Hud/bag/button");
    tapOn("UserPeticon/userIcon");
    savePicture("character_over_bag");
    // A tap for a tab of the covered panel must have no effect: the character's page stays, and no
    // Treasures window is made.
    tapOn("1Lable/button2");
    EXPECT_TRUE(shows("CharacterPropertyDlg"));
    EXPECT_FALSE(gui::findWindow("Treasures"));
}

TEST_F(CharacterPages, ALevelIsAskedForAtMostEveryTwoSeconds)
{
    open();
    // Exactly the experience that is needed, so that only the time between the taps can stand in
    // the way.
    setExperience(mainRole().nexp);
    tapOn(kLevelButton);
    tapOn(kLevelButton);
    EXPECT_EQ(sent<CPreLevelUp>().size(), 1);
    EXPECT_THAT(lastTip(), HasSubstr("breath"));
    // Three frames of 700 ms make 2100 ms, just over the two seconds.
    frameTime = 700;
    step(3);
    tapOn(kLevelButton);
    EXPECT_EQ(sent<CPreLevelUp>().size(), 2);

    // The three frames after this let the interval run out again, so it cannot be the reason why
    // no third request goes out at level 155.
    setAttributes({{AttrType::LEVEL, 155}});
    step(3);
    tapOn(kLevelButton);
    EXPECT_EQ(sent<CPreLevelUp>().size(), 2);
}

TEST_F(CharacterPages, ShowWoundsCapsAndWhatABattleChanged)
{
    // The caps differ so that both outcomes are seen: 0.6 is cut to its cap of 0.35 and reads 35%,
    // while 0.4 lies below its cap of 0.5 and reads 40%.
    setRows("effect.CEffectConfig", R"(<record id="1560" ablLimit="0.35"/><record id="220" ablLimit="0.5"/>)");
    open();
    // The text must name the lowered limit of 80, not the full 100, and give it a colour of its
    // own.
    setAttributes({{AttrType::HP, 50},
                   {AttrType::UP_LIMITED_HP, 80},
                   {AttrType::MAX_HP, 100},
                   {AttrType::ATTACK, 150},
                   {AttrType::HEAL_CRIT_PCT, 0.6f},
                   {AttrType::PHY_CRIT_PCT, 0.4f}});
    EXPECT_EQ(markup("Hp"), "50/[colrect='tl:ffffff00 tr:ffffff00 bl:ffffff00 br:ffffff00']80");
    EXPECT_EQ(markup("liaobaodegreetext"), "35%");
    EXPECT_EQ(markup("waibaodegreetext"), "40%");
    // The attack is 150 now. The text starts from the value before the battle and adds the
    // difference: green +30 from 120, red -20 from 170, and nothing when both are equal.
    for (const auto& [before, text] :
         {std::pair(120, "120[colour='ff00ff00'] +30"), {170, "170[colour='ffff0000'] -20"}, {150, "150"}}) {
        GetMainRoleDataManager()->SetMainBattlerTempAttribute({{AttrType::ATTACK, before}});
        EXPECT_EQ(markup("damage"), text);
    }
    // Each opening bracket gets a backslash, so that a name is shown as it is written and cannot
    // act as a tag.
    CCharacterPropertyDlg::GetSingleton()->SetFamilyName(L"[font='x']A[b]");
    step();
    EXPECT_EQ(markup("family"), "\\[font='x']A\\[b]");
}

TEST_F(CharacterPages, FreePointsAreSpreadWithAPreviewAndSent)
{
    open();
    server.setMute(false);
    dynamic_cast<CEGUI::TabControl&>(window("CharacterPropertyDlg/pages")).setSelectedTabAtIndex(1);
    const std::string points = "CharacterPropertyDlg/Points/";
    // The two taps on the last attribute cancel each other, so three points stay spread as 1, 0,
    // 2, 0, 0.
    for (const char* button : {"more2", "more2", "more0", "more4", "less4"})
        tapQuickly(points + button);
    EXPECT_EQ(textOf(points + "free"), "2");
    // The preview shows the present value and the gain apart. After the answer their sums must
    // stand there: 136 + 8 = 144 and 560 + 20 = 580.
    EXPECT_EQ(markup("damage"), "136[colour='ff00ff00'] +8");
    EXPECT_THAT(markup("Hp"), testing::EndsWith("560[colour='ff00ff00'] +20"));
    savePicture("character_points");
    const gui::Window& value = window(points + "value0");
    EXPECT_LE(value.getFont()->getTextExtent("140+101"), value.getPixelSize().d_width);

    tapOn(points + "confirm");
    const auto requests = sent<CAddPointToAttr>();
    ASSERT_EQ(requests.size(), 1);
    // The buttons count from 0 and the fields from 1, so more0 fills points1 and more2 fills
    // points3.
    EXPECT_EQ(std::tie(requests[0].points1, requests[0].points2, requests[0].points3, requests[0].points4,
                       requests[0].points5),
              std::tuple(1, 0, 2, 0, 0));
    EXPECT_EQ(markup("damage"), "144");
    EXPECT_THAT(markup("Hp"), testing::EndsWith("/580"));
    EXPECT_EQ(textOf(points + "free"), "2");
    EXPECT_TRUE(window(points + "confirm").isDisabled());

    // A point is laid out but not confirmed when the server says that none is free. It must then
    // be impossible to confirm it or to add another.
    tapOn(points + "more1");
    setAttributes({{AttrType::POINT, 0}});
    EXPECT_TRUE(window(points + "confirm").isDisabled() && window(points + "more1").isDisabled());
}

TEST_F(CharacterPages, TheSecondShowsReservesAndScoresAndRefills)
{
    openInformation();
    EXPECT_FALSE(shows(kLevelButton));
    EXPECT_EQ(textOf("charecterinfo/left/info0"), "12000/20000");
    EXPECT_EQ(textOf("charecterinfo/right/xuemai/num3"), "300");
    savePicture("character_information");
    EXPECT_EQ(GetKeJuManager()->getTotalWenCai(), 120);
    // The page is open meanwhile and has to follow the manager's new value without being opened
    // again.
    GetKeJuManager()->OnWencaiChange(90);
    EXPECT_EQ(textOf("charecterinfo/right/wencai/num1"), "90");

    // Without a jar in the bag the tap sends nothing. Once the server has given one, the same tap
    // uses it and the reserve rises from 12000 to 20000.
    tapOn("charecterinfo/left/ok0");
    EXPECT_TRUE(sent<item::CUseItem>().empty());
    server.forEachPlayer([](sample::Player& player) { sample::giveItem(player, sample::kFirstJar); });
    exchange();
    tapOn("charecterinfo/left/ok0");
    EXPECT_EQ(sent<item::CUseItem>().size(), 1);
    EXPECT_EQ(textOf("charecterinfo/left/info0"), "20000/20000");

    // Only the honour is set: the reserve left out reads 0 instead of keeping its former figure,
    // and the honour of 2^32 + 7 reads 7, its lower 32 bits.
    SRspRoleInfo sparse;
    sparse.honour = (1LL << 32) + 7;
    receive(sparse);
    EXPECT_EQ(textOf("charecterinfo/left/info2"), "0/20000");
    EXPECT_EQ(textOf("charecterinfo/right/xuemai/num4"), "7");

    // This button leads away from the pages, so the frame with the tabs and both pages must be
    // gone afterwards.
    tapOn("charecterinfo/right/wencaigo2");
    EXPECT_EQ(sent<item::CReqScore>().size(), 1);
    EXPECT_FALSE(CCharacterLabelDlg::GetSingleton() || CCharecterinfoDlg::GetSingleton() ||
                 CCharacterPropertyDlg::GetSingleton());
}

TEST_F(CharacterPages, ATitleIsChosenWornAndTakenOff)
{
    const std::string worn = "charecterinfo/right/shitu/num5";
    openInformation();
    tapOn("charecterinfo/right/chengweioff");
    EXPECT_THAT(lastTip(), HasSubstr("wear no title"));
    tapOn("charecterinfo/right/chengwei");
    tapOn("ChengWei/title2");
    savePicture("titles");
    tapOn("ChengWei/wear");
    exchange();
    EXPECT_EQ(textOf(worn), "Champion");
    playFor(5000);
    tapOn("charecterinfo/right/chengweioff");
    exchange();
    EXPECT_EQ(textOf(worn), "");

    // Taken from the client's own data without any message, so that the list has nothing to offer.
    for (const int title : GetMainRoleDataManager()->GetAllTitleID())
        GetMainRoleDataManager()->RemoveTitle(title);
    tapOn("charecterinfo/right/chengwei");
    EXPECT_THAT(lastTip(), HasSubstr("no title yet"));
    server.forEachPlayer([](const sample::Player& player) { sample::raiseLevel(player); });
    exchange();
    tapOn("charecterinfo/right/chengwei");
    EXPECT_TRUE(shows("ChengWei/title2")) << "a new level has earned them";
}

TEST_F(CharacterPages, ARewardPopsUpWholeThoughItPaysForNewLevels)
{
    enterWorld(1);
    // The 300 points raise the role from level 1 to 3. The popup must still say 300, not what is
    // left after the levels are paid.
    server.forEachPlayer([](const sample::Player& player) { sample::giveExperience(player, 300); });
    playFor(100);
    EXPECT_EQ(mainRoleLevel(), 3);
    ASSERT_FALSE(GetMainCharacter()->popups().shown().empty());
    EXPECT_EQ(GetMainCharacter()->popups().shown()[0].value, 300);
}

TEST_F(CharacterPages, ALowReserveLightsTheReminderThatOpensThem)
{
    enterWorld();
    server.forEachPlayer([](sample::Player& player) { sample::giveItem(player, sample::kFirstJar); });
    // A message with nothing filled in reports empty reserves, which is low enough for the
    // reminder.
    receive(SRspRoleInfo());
    EXPECT_TRUE(GetWarningManager()->IsLit(eHpReserveWarning));
    GetWarningManager()->Click(eHpReserveWarning);
    EXPECT_TRUE(shows("charecterinfo/left/info0"));
}

TEST_F(CharacterPages, EndWithTheWorld)
{
    openInformation();
    // Made only so that a third dialog exists when the world ends.
    CAcupointLevelupDlg::GetSingletonDialog();
    receive(SReturnLogin());
    step(3);
    EXPECT_FALSE(CCharacterLabelDlg::GetSingleton() || CCharecterinfoDlg::GetSingleton() ||
                 CAcupointLevelupDlg::GetSingleton());
}

} // namespace
