/*
 * Tests what the screen shows when the player gains something: cards that offer better gear or a
 * usable item, icons that fly to the bag button, and banners. With give() the sample server hands
 * out an item and its messages are exchanged at once; other gains are put straight into the
 * client. The tests then look windows up by name or by the end of a name. The waits inside a test
 * add up, so moving one shifts the later checks.
 */
#include "game/battle/battle.h"
#include "game/battle/live/battle_manager.h"
#include "game/role/cards/replace_card.h"
#include "game/role/flights/item_flights.h"
#include "game/role/skills/skill_manager.h"
#include "protocol/skill.h"
#include "samples/server/game/fight/fight.h"
#include "tests/game/bag/with_bag.h"

namespace {

using namespace testing;
using namespace test;

struct Gains : WithBag {
    Gains()
    {
        // The counter is static and outlasts a test. Without the reset, "1equipchangecard" would
        // depend on the tests that ran before.
        CEquipReplaceDialog::s_iCount = 0; // its cards have their numbers in their windows' names
        enterWorld();
        server.setMute(false);
    }
};

TEST_F(Gains, ABetterSwordIsOfferedOnceAndWornFromItsCard)
{
    // The role already wears an Iron Sword, so a second one is no gain and brings no card.
    give(sample::kIronSword);
    EXPECT_FALSE(shownEnding("equipchangecard"));
    give(sample::kAzureSword);
    items().CheckBagAppropriateEquip(); // also finds the boots, for a bare slot
    items().CheckBagAppropriateEquip();
    exchange();
    EXPECT_THAT(textOf("1equipchangecard/name"), EndsWith("Azure Sword"));
    EXPECT_THAT(textOf("2equipchangecard/name"), EndsWith("Cloud Boots"));
    EXPECT_FALSE(shows("3equipchangecard"));

    // Closing the boots' card has to be confirmed. After that a new check must not offer them
    // again, neither as card 2 nor as a new card 3.
    tapAt(centre(*dynamic_cast<CEGUI::FrameWindow&>(window("2equipchangecard")).getCloseButton()));
    tapEnding("MessageBox/OK");
    items().CheckBagAppropriateEquip();
    EXPECT_FALSE(shows("2equipchangecard") || shows("3equipchangecard"));

    savePicture("bag_better_sword");
    tapOn("1equipchangecard/ok");
    EXPECT_EQ(sent<item::CEquipement>().size(), 1);
    EXPECT_EQ(shown(0, BagTypes::EQUIP), "40002");
    EXPECT_TRUE(shows("1equipchangecard/info"));
    playFor(1200);
    EXPECT_FALSE(shownEnding("equipchangecard"));
}

TEST_F(Gains, AReminderFollowsTheCountAndGoesWithTheLastItem)
{
    give(sample::kRedPacket, 2);
    // The same cell is read again after the first use, so the card has to stay and change its
    // text. A count of one is shown as no text at all.
    auto& icon = dynamic_cast<gui::ItemCell&>(*shownEnding("UseToRemindcard/item"));
    EXPECT_EQ(icon.GetTextUnit(gui::ItemCell::BottomRight)->text, "2");
    savePicture("bag_reminder");
    tapEnding("UseToRemindcard/ok");
    EXPECT_EQ(icon.GetTextUnit(gui::ItemCell::BottomRight)->text, "");
    tapEnding("UseToRemindcard/ok");
    EXPECT_EQ(packMoney(), 13'000);
    EXPECT_FALSE(shownEnding("UseToRemindcard"));

    give(sample::kRedPacket);
    EXPECT_TRUE(shownEnding("UseToRemindcard"));
    // The whole bag arrives anew and empty, so the card has to go although no single removal was
    // announced.
    receive(item::SGetBagInfo(BagTypes::BAG, kestal::gsp::Bag(0, 30, {})));
    EXPECT_FALSE(shownEnding("UseToRemindcard"));
}

TEST_F(Gains, CardsWaitUntilTheBattleIsOver)
{
    give(sample::kRedPacket);
    server.forEachPlayer([](sample::Player& player) { sample::startFight(player); });
    ASSERT_TRUE(playUntil(isBattleRunning));
    give(sample::kAzureSword);
    EXPECT_FALSE(shownEnding("UseToRemindcard") || shownEnding("equipchangecard"));
    // The event is raised by hand, so the cards held back appear without the fight being played to
    // its end.
    GetBattleManager()->EventEndBattle.Bingo();
    EXPECT_TRUE(shownEnding("UseToRemindcard") && shownEnding("equipchangecard"));
}

TEST_F(Gains, FlyToTheBagOneAfterTheOther)
{
    const auto distanceToBag = [](const std::string& name) {
        const gui::Vector2f way = window(name).getPixelPosition() - window("Hud/bag/button").getPixelPosition();
        return std::hypot(way.d_x, way.d_y);
    };
    give(sample::kHerb, 3);
    give(sample::kPelt, 25'000);
    AddNewFossickEffect(100, 100, sample::kHerb);
    const gui::Window& root = *manager().GetRootWindow();
    // The name of this icon is not known beforehand. It is the root's last child just now, so
    // nothing may add a window between the effect and this line.
    const std::string gathered = gui::toUtf8(root.getChildAtIdx(root.getChildCount() - 1)->getName());
    playFor(400);
    EXPECT_EQ(window("AddItem_ItemCell_").getPixelPosition(), gui::Vector2f(457, 440));
    playFor(1000);
    EXPECT_LT(distanceToBag("AddItem_ItemCell_"), 60);
    EXPECT_LT(distanceToBag(gathered), 110);

    // Now 1.7 s have passed. Herbs and pelts fly under the same window name, and the text tells
    // that the pelts' turn has come: 25,000 are shown as "20k".
    playFor(300);
    EXPECT_FALSE(shows(gathered));
    EXPECT_EQ(dynamic_cast<gui::ItemCell&>(window("AddItem_ItemCell_")).GetTextUnit(gui::ItemCell::BottomRight)->text,
              "20k");
    playFor(1700);
    EXPECT_FALSE(shows("AddItem_ItemCell_") || CAddNewItemsEffect::GetInstance());

    // An icon that starts level with its target arrives all the same.
    gui::Window& target = window("Hud/bag/button");
    GetRoleSkillManager()->AddSkillFlyEffect(111101, 0, target.getPixelPosition().d_y, &target);
    // The flying icon is in this count, so one window less means that it arrived and was removed.
    const size_t windows = manager().GetRootWindow()->getChildCount();
    playFor(2200);
    EXPECT_EQ(manager().GetRootWindow()->getChildCount(), windows - 1);
}

TEST_F(Gains, BannersTakeTheirTurns)
{
    manager().AddNewItemAndSkillEffect(sample::kHerb, 3, 1002, L"Spirit Herb", 0);
    kestal::gsp::skill::SUpdateAcupoint learned;
    learned.acupointid = 1211;
    learned.level = 1;
    receive(learned);
    // Both banners were asked for at once and share one window. At 0.6 s the herb stands at 480,
    // the middle of a screen 960 wide; at 2.1 s the skill has followed; at 5.1 s the window is
    // gone.
    playFor(600);
    EXPECT_EQ(textOf("ItemBack/Name"), "Spirit Herb*3");
    EXPECT_EQ(centreOf("ItemBack").d_x, 480);
    playFor(1500);
    EXPECT_EQ(textOf("ItemBack/Name"), "Tiger's Claw");
    savePicture("bag_banner");
    playFor(3000);
    EXPECT_FALSE(shows("ItemBack"));
}

} // namespace
