/*
 * Checks the guides that point a beginner at the next thing to tap: when they lock the screen,
 * when they let go and which one follows. A test changes rows of the arrow table, starts a guide
 * by its id and then taps, slides or waits. NeedLockScreen() tells whether a guide holds the
 * screen, and isGuideFinish() whether it has been done, which is not the same: a guide may let go
 * unfinished. The battle tests set their rows before they enter the world, so they don't use the
 * fixture that enters it in SetUp().
 */
#include "config/task.h"
#include "game/npc/guide/guide_manager.h"
#include "game/role/items/item_manager.h"
#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/cells/item_cell.h"
#include "protocol/battle.h"
#include "protocol/common.h"
#include "protocol/npc.h"
#include "samples/server/game/fight/fight.h"
#include "samples/server/game/role/goods.h"
#include "tests/game/quests/with_quests.h"

using kestal::gsp::CBeginnerTipShowed;
namespace npc = kestal::gsp::npc;

namespace {

constexpr int kModal = 30101, kSpark = 30102;
constexpr char kEntry[] = "TaskTracingDialog/entry1";

class Guide : public test::WithQuests {
protected:
    void SetUp() override { enterWorld(2); }

    static CNewRoleGuideManager& guides() { return *GetNewRoleGuideManager(); }
    // Gives the row itself and not a copy, so a test can change single columns before it starts
    // the guide.
    static auto& row(int id) { return edit(test::task::GetCArrowEffectTableInstance(), id); }
    static bool sparkles() { return guides().GetGuidePaticleEffectByWnd(&window("Hud/bag/button")); }
};

TEST_F(Guide, SwallowsTouchesElsewhereAndItsTargetStartsTheNext)
{
    // step names the guide that follows. Once the target of kModal is tapped, kSpark starts and
    // the bag button glows until it is tapped in turn.
    row(kModal).step = kSpark;
    guides().StartGuide(kModal);
    // A tap on the open ground would send the hero walking. Here it must do nothing, and the guide
    // stays.
    tapAt({300, 400});
    EXPECT_FALSE(hero().hasPath());
    EXPECT_TRUE(shows("30101guidedlg"));
    EXPECT_EQ(sent<CBeginnerTipShowed>().back().guideid, kModal);

    tapOn(kEntry);
    step();
    EXPECT_TRUE(hero().hasPath());
    EXPECT_FALSE(guides().NeedLockScreen() || shows("30101guidedlg"));
    EXPECT_TRUE(sparkles());
    tapOn("Hud/bag/button");
    EXPECT_FALSE(sparkles());
}

TEST_F(Guide, ItsTargetSpringsBackUnderAFingerThatSlidesOff)
{
    row(kModal).button = row(kModal).usebutton = L"Hud/bag/button";
    guides().StartGuide(kModal);
    const gui::Vector2f button = centreOf("Hud/bag/button");
    // The finger goes down on the button and up elsewhere, which is no click. The button must
    // return to its full size, the bag stays shut and the guide still waits for a real tap.
    drag({button.d_x, button.d_y}, {300, 300});
    advance(500);
    EXPECT_FALSE(dynamic_cast<CEGUI::ButtonBase&>(window("Hud/bag/button")).isPushed());
    EXPECT_EQ(gui::of(window("Hud/bag/button")).GetClickAniScale(), 1);
    EXPECT_TRUE(guides().NeedLockScreen());
    EXPECT_FALSE(shows("MainPackDlg"));
}

TEST_F(Guide, LetsGoWhileItsTargetIsAwayAndAfterTenSeconds)
{
    guides().StartGuide(kModal);
    // With its target hidden the guide must free the screen, or the player would be locked in with
    // nothing to tap. It isn't finished by that and takes hold again when the target is back.
    window(kEntry).hide();
    playFor(300);
    EXPECT_FALSE(guides().NeedLockScreen() || guides().isGuideFinish(kModal));
    window(kEntry).show();
    playFor(8000);
    // One frame of a minute stands for the time away. Counted in full, it would make 68 seconds
    // with the 8 before and the guide would be over; it must still hold the screen here and let go
    // within 1500 ms of further play.
    const int usual = std::exchange(frameTime, 60'000); // the app rests
    step();
    frameTime = usual;
    EXPECT_TRUE(guides().NeedLockScreen());
    playFor(1500);
    EXPECT_FALSE(guides().NeedLockScreen() || gui::of(window(kEntry)).HasGuide());
}

TEST_F(Guide, OneWithoutWordsOrOutgrownNeverLocks)
{
    row(kModal).text.clear();
    row(kModal).step = kSpark;
    // The hero is past level 1, so this guide is outgrown. It is reported to the server right
    // after the first one, but no glow appears.
    row(kSpark).level = 1;
    // Drops what login has sent, since the list at the end must match exactly: each guide once, in
    // this order.
    server.forgetRequests();
    guides().StartGuide(kModal);
    EXPECT_FALSE(guides().NeedLockScreen());
    playFor(300);
    EXPECT_FALSE(sparkles());
    EXPECT_THAT(sent<CBeginnerTipShowed>(), testing::ElementsAre(testing::Field(&CBeginnerTipShowed::guideid, kModal),
                                                                 testing::Field(&CBeginnerTipShowed::guideid, kSpark)));
}

TEST_F(Guide, TheSparkRunsClockwiseAlongTheBorder)
{
    gui::Window& button = window("Hud/bag/button");
    // The border is 2 * (100 + 20) = 240 long.
    button.setSize({{0, 100}, {0, 20}});
    Lorivane::IEffect* spark = guides().AddParticalToWnd(&button, true);
    ASSERT_TRUE(spark);
    const test::CPOINT corner(button.getPixelPosition().d_x, button.getPixelPosition().d_y);
    for (const auto& [seconds, offset] :
         {std::pair{0.75f, test::CPOINT(60, 0)}, {0.625f, {100, 10}}, {0.25f, {90, 20}}, {1.25f, {0, 10}}}) {
        // The seconds are steps and add up. At 80 a second the spark has gone 60, 110, 130 and 230
        // along the border: 60 is on the top edge, 110 is 10 down the right side, 130 is 10 back
        // along the bottom, and 230 is 10 up the left side.
        guides().Run(seconds);
        guides().UpdateGuidePaticleEffect(spark, &button);
        EXPECT_EQ(spark->GetLocation(), corner + offset);
    }
}

TEST_F(Guide, WaitsForTheCellOfItsItem)
{
    // No window is named here, so the guide is tied to the bag cell that holds the potion. It
    // can't lock the screen until the bag is open and shows that cell.
    row(kModal).button = row(kModal).usebutton = L"0";
    row(kModal).item = sample::kPotion;
    guides().StartGuide(kModal);
    playFor(300);
    EXPECT_FALSE(guides().NeedLockScreen());
    tapOn("Hud/bag/button");
    playFor(1000);
    ASSERT_TRUE(guides().NeedLockScreen());
    savePicture("quests_guide_item");
    tapAt(gui::of(*GetRoleItemManager()->GetItemCellAtBag(sample::kPotion)).GetScreenPosOfCenter());
    EXPECT_FALSE(guides().NeedLockScreen());
    EXPECT_TRUE(guides().isGuideFinish(kModal));
}

TEST_F(Guide, InARichBoxItMeansTheFirstLink)
{
    npc::SVisitNpc visit;
    visit.npckey = sample::npcKeyOf(sample::kElder);
    // Two services make two lines in the menu: the first is the guide's target, the second serves
    // as the wrong place to tap.
    visit.services = {9001, 10004};
    hero().InitPosition(sceneNpc(visit.npckey)->GetLogicLocation(), false);
    receive(visit);
    playFor(500);
    guides().StartGuide(kModal, L"NpcDialog/RichEditBox1", L"NpcDialog/RichEditBox1");
    const auto& menu = static_cast<gui::RichEditbox&>(window("NpcDialog/RichEditBox1"));
    // This line lies in the same box, yet the tap is swallowed, as the target is the first link
    // and not the whole box.
    tapAt(menu.GetLineScreenPos(1) + gui::Vector2f(80, 18));
    ASSERT_TRUE(guides().NeedLockScreen());
    tapAt(menu.GetLineScreenPos(0) + gui::Vector2f(80, 18));
    EXPECT_FALSE(guides().NeedLockScreen());
    EXPECT_TRUE(guides().isGuideFinish(kModal));
    EXPECT_THAT(textOf("NpcDialog/RichEditBox"), testing::HasSubstr("What would you like"));
}

using BattleGuide = test::WithQuests;

TEST_F(BattleGuide, PointsAtTheFirstFoe)
{
    setRows("task.CArrowEffect", "<record id='30004' level='3' screen='1' textposition='3' text='Strike the wolf'/>");
    enterWorld(2);
    server.setMute(false);
    server.forEachPlayer(sample::startFight);
    ASSERT_TRUE(playUntil([] { return shows("CharacterOperateDlg"); }));
    CNewRoleGuideManager& guides = *GetNewRoleGuideManager();
    guides.StartGuide(30004);
    tapOn("CharacterOperateDlg/back/skill2");
    ASSERT_TRUE(guides.NeedLockScreen());
    savePicture("quests_guide_battle");
    // The row names no button, so the place to tap is asked of the guide, which gives the area of
    // the foe.
    const gui::Rectf foe = guides.GetClickRect(30004);
    tapAt((foe.d_min + foe.d_max) * 0.5f);
    EXPECT_FALSE(guides.NeedLockScreen());
}

TEST_F(BattleGuide, TeachesABeginnerInTheFirstTwoRoundsOfOneBattle)
{
    const auto guide = [](int id, const std::string& button) {
        return "<record id='" + std::to_string(id) + "' level='10' screen='1' text='Tap here' button='" + button +
               "' usebutton='" + button + "'/>";
    };
    setRows("task.CArrowEffect",
            guide(30006, "CharacterOperateDlg/back/skill1") + guide(30009, "CharacterOperateDlg/back/skill2"));
    enterWorld(2);
    server.forEachPlayer(sample::startFight);
    exchange();
    kestal::gsp::battle::SSendBattleStart lesson;
    lesson.battleconfigid = 8027;
    receive(lesson);
    // The ids are in the order of the rounds. The messages set no round number, so the second
    // guide has to come from this being the second round since the battle's start.
    for (const int id : {30006, 30009}) {
        SCOPED_TRACE(id);
        kestal::gsp::battle::SSendRoundStart round;
        round.operatetime = 30;
        receive(round);
        ASSERT_TRUE(playUntil([] { return GetNewRoleGuideManager()->NeedLockScreen(); }, 5000));
        EXPECT_EQ(GetNewRoleGuideManager()->getCurGuideId(), id);
        // The script means that the choosing is over, so the guide must let go although nobody has
        // tapped its button.
        receive(kestal::gsp::battle::SSendRoundScript());
        EXPECT_FALSE(GetNewRoleGuideManager()->NeedLockScreen());
    }
}

} // namespace
