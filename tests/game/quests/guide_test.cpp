#include "config/task.h"
#include "game/npc/guide/guide_manager.h"
#include "protocol/common.h"
#include "tests/game/quests/with_quests.h"

using kestal::gsp::CBeginnerTipShowed;

namespace {

constexpr int kModal = 30101, kSpark = 30102;
constexpr char kEntry[] = "TaskTracingDialog/entry1";

class Guide : public test::WithQuests {
protected:
    void SetUp() override { enterWorld(2); }

    static CNewRoleGuideManager& guides() { return *GetNewRoleGuideManager(); }
    static auto& row(int id) { return edit(test::task::GetCArrowEffectTableInstance(), id); }
    static bool sparkles() { return guides().GetGuidePaticleEffectByWnd(&window("Hud/bag/button")); }
};

TEST_F(Guide, SwallowsTouchesElsewhereAndItsTargetStartsTheNext)
{
    row(kModal).step = kSpark;
    guides().StartGuide(kModal);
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

TEST_F(Guide, LetsGoWhileItsTargetIsAwayAndAfterTenSeconds)
{
    guides().StartGuide(kModal);
    window(kEntry).hide();
    playFor(300);
    EXPECT_FALSE(guides().NeedLockScreen() || guides().isGuideFinish(kModal));
    window(kEntry).show();
    playFor(9000);
    EXPECT_TRUE(guides().NeedLockScreen());
    playFor(1500);
    EXPECT_FALSE(guides().NeedLockScreen() || gui::of(window(kEntry)).HasGuide());
}

TEST_F(Guide, OneWithoutWordsOrOutgrownNeverLocks)
{
    row(kModal).text.clear();
    row(kModal).step = kSpark;
    row(kSpark).level = 1;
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
    button.setSize({{0, 100}, {0, 20}});
    Lorivane::IEffect* spark = guides().AddParticalToWnd(&button, true);
    ASSERT_TRUE(spark);
    const test::CPOINT corner(button.getPixelPosition().d_x, button.getPixelPosition().d_y);
    for (const auto& [seconds, offset] :
         {std::pair{0.75f, test::CPOINT(60, 0)}, {0.625f, {100, 10}}, {0.25f, {90, 20}}, {1.25f, {0, 10}}}) {
        guides().Run(seconds);
        guides().UpdateGuidePaticleEffect(spark, &button);
        EXPECT_EQ(spark->GetLocation(), corner + offset);
    }
}

} // namespace
