/*
 * Checks the parts of the main screen that follow the role: the portraits with their bars, the
 * experience bar, and what a battle hides and brings back. Tests change the role's data through
 * attributes, messages or the data manager, then read fills, texts and effects from the windows.
 * Bars that glide are moved on by update(), which passes time to one dialog only, so their
 * position after a number of updates can be worked out. Tests of whole frames use step() instead.
 */
#include "game/battle/live/battle_manager.h"
#include "game/panels/character/experience_bar.h"
#include "game/panels/character/portraits.h"
#include "game/role/data/role_data.h"
#include "gui/system/system.h"
#include "protocol/battle.h"
#include "protocol/item.h"
#include "protocol/pet.h"
#include "protocol/team.h"
#include "tests/game/character/with_panels.h"
#include "ui/boxes/box.h"
#include "ui/effects/overlay.h"

namespace {

using Portraits = test::WithPanels;
using ExperienceBar = test::WithPanels;
using MainScreen = test::WithPanels;

const std::string kHpBar = "UserPeticon/redBar", kLevelUp = "UserPeticon/levelup", kExpBar = "MainRoleExpBar/Back/Bar";

/// One update of the window, without the cost of a frame.
void update(CDialog* dialog, int times = 1)
{
    // Each pass is worth 0.03 seconds, so 40 updates are 1.2 seconds.
    while (times-- > 0)
        dialog->GetWindow()->update(0.03f);
}

size_t effectsOver(gui::Window& window)
{
    return ui::Overlay::itemsOver<ui::Overlay::Item>(window).size();
}

TEST_F(Portraits, ShowTheRoleAndItsPet)
{
    enterWorld();
    EXPECT_EQ(textOf("UserPeticon/UserBack/Level"), "24");
    EXPECT_EQ(textOf("UserPeticon/PetBack/Level"), "24");
    EXPECT_NEAR(fillOf(kHpBar), 2.f / 3, 0.01);
    EXPECT_EQ(fillOf("UserPeticon/PredBar"), 1);
    EXPECT_TRUE(shows("UserPeticon/userpoint"));
    savePicture("portraits");

    // Copies the text, since the window's own property changes with the shape and `before` must
    // not.
    const auto head = [] { return std::string(window("UserPeticon/userHead").getProperty("Image").c_str()); };
    const std::string before = head();
    test::evaluate("GetMainCharacter():SetShapeID(1010106)");
    EXPECT_NE(head(), before);

    receive(kestal::gsp::pet::SSetFightPetRest());
    EXPECT_EQ(textOf("UserPeticon/PetBack/Level"), "");
    EXPECT_EQ(fillOf("UserPeticon/PredBar"), 0);
    EXPECT_FALSE(glows("UserPeticon/PredBar"));
    // The empty place still shows some head, not a blank image.
    EXPECT_THAT(window("UserPeticon/PetHead").getProperty("Image").c_str(), testing::HasSubstr("Head"));
}

TEST_F(Portraits, FollowAFighterThatComesOrGoesWithoutAWord)
{
    enterWorld();
    const int fighter = mainRole().fightpet;
    kestal::gsp::pet::SRemovePetFromCol gone;
    kestal::gsp::pet::SAddPetToColumn back;
    // The key is that of the fighting pet. No message about fighting follows, so the portrait has
    // to notice from the column alone that its pet has gone or come.
    gone.columnid = back.columnid = kCarriedPets;
    gone.petkey = back.pet.key = fighter;
    back.pet.id = sample::kFoxPet;
    back.pet.level = 7;
    receive(gone);
    EXPECT_EQ(textOf("UserPeticon/PetBack/Level"), "");
    EXPECT_EQ(fillOf("UserPeticon/PredBar"), 0);
    receive(back);
    EXPECT_EQ(textOf("UserPeticon/PetBack/Level"), "7");
    kestal::gsp::pet::SRefreshPetData grown;
    grown.pet = back.pet;
    grown.pet.level = 8;
    receive(grown);
    EXPECT_EQ(textOf("UserPeticon/PetBack/Level"), "8");
}

TEST_F(Portraits, WarnAtOnceOfARoleThatComesWithNothingLeft)
{
    enterWorld();
    setAttributes({{AttrType::HP, 0}, {AttrType::MP, 0}});
    // The panel is built anew with the values already at zero. The warning thus has to come from
    // its opening and not from a change.
    CPetAndUserIcon::OnExit();
    CPetAndUserIcon::GetSingletonDialogAndShowIt();
    for (const std::string& bar : {kHpBar, std::string("UserPeticon/blueBar")})
        EXPECT_EQ(effectsOver(window(bar)), 1) << bar;
}

TEST_F(Portraits, HealthGlidesAndWarnsWhenLow)
{
    enterWorld();
    // With a maximum of 100 the HP is also the fill in percent. 40 updates give the bar time to
    // arrive, so each check starts from rest.
    const auto settleAt = [&](float hp) {
        setAttributes({{AttrType::HP, hp}, {AttrType::MAX_HP, 100}, {AttrType::UP_LIMITED_HP, 100}});
        update(CPetAndUserIcon::GetSingleton(), 40);
    };
    settleAt(50);
    GetMainRoleDataManager()->RefreshHp(60);
    // The bar moves by 3 points for each update, from 50 to 53 and 56. The third goes straight to
    // the goal of 60 and doesn't stop at 59.
    for (const float expected : {0.53f, 0.56f, 0.6f}) {
        update(CPetAndUserIcon::GetSingleton());
        EXPECT_NEAR(fillOf(kHpBar), expected, 0.001);
        EXPECT_TRUE(glows(kHpBar));
    }
    // The warning includes 30 itself and also holds at 0. `warns` is compared as a number, so
    // there must be exactly one effect or none.
    for (const auto& [hp, warns] : {std::pair(60, false), {29, true}, {30, true}, {31, false}, {0, true}}) {
        settleAt(hp);
        EXPECT_EQ(effectsOver(window(kHpBar)), warns) << hp;
    }
}

TEST_F(Portraits, TheExperienceFillsAnewAfterALevelUp)
{
    enterWorld(40); // 80,000 for the next level
    const auto afterUpdate = [this](int64_t experience) {
        setExperience(experience);
        update(CPetAndUserIcon::GetSingleton());
        return fillOf("UserPeticon/RoleExpBar");
    };
    EXPECT_NEAR(afterUpdate(72'000), 0.9, 0.001);
    // Less experience than before means a new level: the bar starts from empty and has come to
    // 0.03 after one update, on its way to 8,000 / 80,000 = 0.1. The rise to 0.9 was shown within
    // a single update.
    EXPECT_NEAR(afterUpdate(8'000), 0.03, 0.001);
    update(CPetAndUserIcon::GetSingleton(), 3);
    EXPECT_NEAR(fillOf("UserPeticon/RoleExpBar"), 0.1, 0.001);
}

TEST_F(Portraits, ThePetsGlowEndsWithATap)
{
    enterWorld();
    CPetAndUserIcon::GetSingleton()->AddPetIconEffect(200001);
    EXPECT_TRUE(glows("UserPeticon/PetIcon"));
    tapOn("UserPeticon/PetIcon");
    EXPECT_FALSE(glows("UserPeticon/PetIcon"));
}

TEST_F(Portraits, ARankIsBoughtBehindItsButton)
{
    enterWorld();
    server.setMute(false);
    tapOn("UserPeticon/userback/VIP");
    EXPECT_EQ(textOf("Vip/rank"), "Guest");
    tapOn("Vip/buy");
    const gui::Window& root = *manager().GetRootWindow();
    // The question is found as the last child of the root, so nothing else may be opened between
    // the tap and this line.
    const gui::Window& question = *root.getChildAtIdx(root.getChildCount() - 1);
    tapAt(gui::of(*ui::layoutChild(question, 0)).GetScreenPosOfCenter());
    exchange();
    EXPECT_EQ(textOf("Vip/rank"), "Patron");
    EXPECT_THAT(window("UserPeticon/userback/VIP").getProperty("NormalImage").c_str(), testing::HasSubstr("vip1"));
    EXPECT_EQ(GetMainRoleDataManager()->GetYuanBaoNumber(), 150);
}

TEST_F(Portraits, MaximaOfZeroEmptyTheBars)
{
    enterWorld();
    // A fill is a share of the maximum, so zero needs its own answer: an empty bar and no
    // division.
    setAttributes({{AttrType::MAX_HP, 0}, {AttrType::MAX_MP, 0}, {AttrType::MAX_SP, 0}});
    update(CPetAndUserIcon::GetSingleton(), 40);
    for (const char* bar : {"UserPeticon/redBar", "UserPeticon/blueBar", "UserPeticon/complaintBar"})
        EXPECT_EQ(fillOf(bar), 0) << bar;
}

TEST_F(Portraits, RemindOfANewLevelFrom10To30)
{
    enterWorld(9);
    setExperience(1'000'000);
    // 10 and 30 both belong to the range. The second 30 comes after 31 has removed the reminder,
    // which then doesn't return; the window itself is gone.
    for (const auto& [level, reminds] : {std::pair(9, false), {10, true}, {30, true}, {31, false}, {30, false}}) {
        setAttributes({{AttrType::LEVEL, level}});
        // Set again after each level, so there is enough for the next one whatever the change of
        // level did.
        setExperience(1'000'000);
        EXPECT_EQ(shows(kLevelUp), reminds) << level;
    }
    EXPECT_FALSE(gui::findWindow(kLevelUp));
}

TEST_F(Portraits, GiveWayToABattle)
{
    enterWorld();
    allowError("BattleAuto");
    GetBattleManager()->BeginBattleScene(10, 0, 1);
    EXPECT_FALSE(shows(kHpBar));
    GetBattleManager()->EndBattleScene();
    EXPECT_TRUE(shows(kLevelUp));
    EXPECT_TRUE(shows("UserPeticon/userpoint"));
}

TEST_F(MainScreen, WhatOpensDuringABattleWaitsForItsEnd)
{
    enterWorld();
    receive(kestal::gsp::battle::SSendBattleStart());
    kestal::gsp::item::SOpenOnlineGift gift;
    gift.field1 = 1;
    receive(gift);
    kestal::gsp::team::SAddTeamMember team;
    team.members.emplace_back().roleid = kRoleId;
    receive(team);
    // The first two windows are called up by the messages above, the last two belong to the screen
    // itself. The battle has to hold back both kinds.
    const auto shown = [] {
        return std::tuple(shows("OnlineGiftBtn/open"), shows("TeamList/member1"), shows("Hud/bag/button"),
                          shows("Place/travel"));
    };
    EXPECT_EQ(shown(), std::tuple(false, false, false, false));
    receive(kestal::gsp::battle::SSendBattleEnd());
    EXPECT_EQ(shown(), std::tuple(true, true, true, true));

    // The world is left without the battle's end. On return its hold must be forgotten, so the
    // screen shows; the gift and the team stay away because no message has called them up again.
    receive(kestal::gsp::battle::SSendBattleStart());
    leave();
    enterWorld();
    EXPECT_EQ(shown(), std::tuple(false, false, true, true));
}

TEST_F(Portraits, AndTheExperienceBarAreNotRedrawnAtRest)
{
    enterWorld();
    // Lets the drawing that follows the entry settle, so only redraws at rest are counted.
    step(3);
    int redraws = 0;
    std::vector<CEGUI::Event::Connection> watches;
    // A lambda can't name itself, so it is handed itself as an argument to walk down through the
    // children.
    const auto watch = [&](const auto& watch, gui::Window& part) -> void {
        watches.push_back(part.subscribeEvent(gui::Window::EventRenderingStarted, [&] { ++redraws; }));
        for (size_t index = 0; index < part.getChildCount(); ++index)
            watch(watch, *part.getChildAtIdx(index));
    };
    watch(watch, window("UserPeticon"));
    watch(watch, window("MainRoleExpBar"));
    step(100);
    EXPECT_EQ(redraws, 0);
    // The counter check: a real change has to be counted, or the zero above would prove nothing.
    GetMainRoleDataManager()->RefreshHp(1);
    step(2);
    EXPECT_GT(redraws, 0);
    // The handlers refer to `redraws`, which ends with this test while the windows may draw again,
    // so they are taken off first.
    for (CEGUI::Event::Connection& connection : watches)
        connection->disconnect();
}

TEST_F(ExperienceBar, ClimbsAndRunsThroughFullToGetLower)
{
    enterWorld(40); // 80,000 for the next level, and two fifths of it there
    CDialog* bar = CMainRoleExpDlg::GetSingleton();
    const auto effects = [] { return effectsOver(window(kExpBar)) - 1; }; // besides the light
    // The goal is 56,000 / 80,000 = 0.7, from 0.4. Half the way in 50 updates makes 0.003 for
    // each, which is also the tolerance used below.
    setExperience(56'000);
    update(bar, 50);
    EXPECT_NEAR(fillOf(kExpBar), 0.55, 0.001);
    EXPECT_EQ(effects(), 2);
    update(bar, 52);
    EXPECT_NEAR(fillOf(kExpBar), 0.7, 0.003);
    EXPECT_EQ(effects(), 0);

    setExperience(8'000);
    // From 0.7 the bar needs 100 updates to be full, so after 90 it stands near 0.97. Of the next
    // 50, ten fill it and the rest suffice to climb from empty to 0.1.
    update(bar, 90);
    EXPECT_GT(fillOf(kExpBar), 0.95);
    update(bar, 50);
    EXPECT_NEAR(fillOf(kExpBar), 0.1, 0.003);

    setExperience(80'000);
    // 0.9 at 0.003 for each update takes 300, so 400 leave the bar at rest. One effect stays on
    // the full bar, unlike at 0.7.
    update(bar, 400);
    EXPECT_NEAR(fillOf(kExpBar), 1, 0.003);
    EXPECT_EQ(effects(), 1);
}

} // namespace
