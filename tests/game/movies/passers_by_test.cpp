/*
 * Checks the figures that the client itself puts on the map near the player: when they exist, when
 * they speak, how far they stray and when they kneel or stay unseen. The tests move the hero and
 * let the manager notice it in time, or call UpdateSceneNpc with a position of their choice to
 * test an exact distance. Their lines are counted by greetings() among the windows.
 */
#include "base/random.h"
#include "game/scene/extras/scene_npc.h"
#include "game/scene/extras/scene_npc_manager.h"
#include "game/scene/map/coordinates.h"
#include "gui/richtext/rich_editbox.h"
#include "tests/game/scene/on_map.h"

namespace test {
namespace {

constexpr int kVillager = 1, kFox = 2;
// From the place between, one home is 368 and 32 away and the other 432 and 320, so both lie
// within the 576 at which figures exist.
constexpr CPOINT kVillagersHome{1368, 776}, kFoxsHome{568, 1128}, kBetweenThem{1000, 808};

class PassersBy : public OnMap {
protected:
    static CSceneNpcManager& npcs() { return *GetSceneNpcManager(); }
    static int greetings(const char* start = "Keep ")
    {
        int count = 0;
        const gui::Window& root = *manager().GetRootWindow();
        for (size_t i = 0; i < root.getChildCount(); ++i) {
            // Speech bubbles hang directly under the root window. Children of other types give
            // null here and add nothing.
            const auto* bubble = dynamic_cast<const gui::RichEditbox*>(root.getChildAtIdx(i));
            count += bubble && gui::toUtf8(bubble->GenerateAllPureText()).starts_with(start);
        }
        return count;
    }
};

TEST_F(PassersBy, ExistWhileThePlayerIsNear)
{
    enterWorld();
    hero().SetLogicLocation(kBetweenThem);
    playFor(2100);
    ASSERT_TRUE(npcs().FindSceneNpcByID(kVillager));
    EXPECT_EQ(npcs().FindSceneNpcByID(kVillager)->GetLogicLocation(), kVillagersHome);
    // The limit of 576 holds for each axis and includes the value itself: 577 on one axis removes
    // the figure, while 576 on both, some 814 as the crow flies, brings it back.
    npcs().UpdateSceneNpc(kVillagersHome + CPOINT(0, 577));
    EXPECT_FALSE(npcs().FindSceneNpcByID(kVillager));

    scene().OnEnterMovieScene();
    npcs().UpdateSceneNpc(kVillagersHome + CPOINT(-576, 576));
    ASSERT_TRUE(npcs().FindSceneNpcByID(kVillager));
    // A figure made during a cut-scene exists, but must not be seen.
    EXPECT_FALSE(npcs().FindSceneNpcByID(kVillager)->IsVisiable());

    changeMap(sample::kHills, cell(60, 56));
    playFor(2100);
    EXPECT_TRUE(scene().GetSceneObjects(eSceneClientNpc).empty());
}

TEST_F(PassersBy, OneGreetsOnceForEachComing)
{
    enterWorld();
    changeMap(sample::kVillage, kVillagersHome + CPOINT(-96, 0));
    ASSERT_TRUE(playUntil([] { return greetings() == 1; }, 5500));
    showFigures();
    savePicture("passer_by");
    ASSERT_TRUE(playUntil([] { return greetings() == 0; }));
    EXPECT_FALSE(playUntil([] { return greetings() > 0; }, 6500));

    // At 160 the player counts as gone and at 144 as come again, so the greeting distance lies
    // between them. Staying near gave no second greeting.
    hero().SetLogicLocation(kVillagersHome + CPOINT(-160, 0));
    playFor(3100);
    hero().SetLogicLocation(kVillagersHome + CPOINT(-144, 0));
    EXPECT_TRUE(playUntil([] { return greetings() == 1; }, 3100));
}

TEST_F(PassersBy, OneTalksToACrowdAndAnotherByTheClock)
{
    // A value of -1 switches a way of talking off. The first figure speaks only when two
    // characters are near, the second only by its interval.
    setRows("npc.CSceneNPCConfig",
            "<record id='1' baseid='1' mapid='1001' posx='1368' posy='776' talkinterval='-1' talkdistance='-1' "
            "talkcharnum='2' talkcharnumsays='190501'/>"
            "<record id='2' baseid='2' mapid='1001' posx='1368' posy='776' talkinterval='500' "
            "talkintervalsays='190503' talkdistance='-1' talkcharnum='-1'/>");
    enterWorld();
    changeMap(sample::kVillage, kVillagersHome + CPOINT(-96, 0));
    ASSERT_TRUE(playUntil([] { return greetings("Yip!") > 0; }, 10'000));
    playFor(3000);
    EXPECT_EQ(greetings(), 0);
    // The player alone was not enough for three seconds; the stranger makes two.
    meet(stranger(300), kVillagersHome);
    EXPECT_TRUE(playUntil([] { return greetings() == 1; }, 3100));
}

TEST_F(PassersBy, OnePacesAroundItsHome)
{
    // Seeded before the world is entered, so that the fox takes the same walk in each run.
    base::seedRandom(1);
    enterWorld();
    changeMap(sample::kVillage, kFoxsHome + CPOINT(0, -64));
    playFor(2100);
    const CSceneNpc& fox = *npcs().FindSceneNpcByID(kFox);
    // Waits for a rest away from home, which may be long in coming; it has to lie within 72, or
    // four and a half cells, on either axis.
    ASSERT_TRUE(playUntil([&] { return fox.GetLogicLocation() != kFoxsHome && !fox.IsMoving(); }, 200'000));
    EXPECT_LE(game::axisDistance(fox.GetLogicLocation(), kFoxsHome), 72);
}

TEST_F(PassersBy, TheDefeatedKneelAndThoseOutOfDateStayUnseen)
{
    setRows("npc.CSceneNPCBase", "<record id='1' shapeid='105' type='51'/>"
                                 "<record id='2' shapeid='201' npcappear='2999-1-1 0:00:00'/>");
    enterWorld();
    hero().SetLogicLocation(kBetweenThem);
    playFor(2100);
    // A figure whose time hasn't come exists all the same, but with an alpha of 0.
    EXPECT_EQ(npcs().FindSceneNpcByID(kFox)->GetAlpha(), 0);
    const CSceneNpc& villager = *npcs().FindSceneNpcByID(kVillager);
    // From 368 away the villager takes no notice; the same call from 200 makes it kneel.
    npcs().SetUnDeadSceneNpcKneel({{1, 1}});
    EXPECT_EQ(villager.GetCurAction(), eActionStand);
    hero().SetLogicLocation(kVillagersHome + CPOINT(-200, 0));
    npcs().SetUnDeadSceneNpcKneel({{1, 1}});
    playFor(5000);
    EXPECT_EQ(villager.GetCurAction(), eActionKneel);
}

} // namespace
} // namespace test
