#include "tests/gui/gui_fixture.h"

namespace test {
namespace {

using namespace gui;

class Effects : public GuiTest {
protected:
    Vector2f centre() const { return of(window).GetScreenPosOfCenter(); }
    void pass(float seconds) { ui().injectTimePulse(seconds); }

    Window& window = panel({0, 0, 200, 100}, "FFFF0000");
    const Vector2f middle{512, 384};
};

TEST_F(Effects, AWindowSlidesInBouncesAndEndsCentred)
{
    struct Case {
        const char* effect;
        Vector2f start, halfwayIn, bounce;
    };
    const Case cases[] = {{"Drop", {512, -50}, {512, 66}, {512, 434}},
                          {"Left", {-100, 384}, {61, 384}, {562, 384}},
                          {"Right", {1124, 384}, {964, 384}, {462, 384}}};
    const int& ends = count(window, EventCreateWndEffectEnd);
    for (const Case& test : cases) {
        SCOPED_TRACE(test.effect);
        window.setProperty("CreateEffectType", test.effect);
        of(window).CenterInParent();
        of(window).BeginCreateEffect();
        pass(1);
        pass(1);
        EXPECT_EQ(window.getAlpha(), 0);
        for (const auto& [seconds, expected] :
             {std::pair{0.f, test.start}, {0.15f, test.halfwayIn}, {0.3f, test.bounce}}) {
            pass(seconds);
            EXPECT_NEAR(centre().d_x, expected.d_x, 1);
            EXPECT_NEAR(centre().d_y, expected.d_y, 1);
        }
        EXPECT_EQ(window.getAlpha(), 1);
        pass(0.16f);
        EXPECT_EQ(centre(), middle);
    }
    EXPECT_EQ(ends, 3);
}

TEST_F(Effects, AWindowSlidesOutUntilAnEdgeIsLeft)
{
    const std::pair<const char*, Vector2f> cases[] = {
        {"Up", {512, -20}}, {"Down", {512, 788}}, {"Left", {-70, 384}}, {"Right", {1094, 384}}};
    int endsWhileClosing = 0;
    on(window, EventCloseWndEffectEnd, [&] { endsWhileClosing += of(window).isClosing(); });
    for (const auto& [effect, end] : cases) {
        window.setProperty("CloseEffectType", effect);
        of(window).CenterInParent();
        of(window).BeginCloseEffect();
        pass(0.3f);
        EXPECT_EQ(centre(), end) << effect;
        pass(0.01f);
        EXPECT_FALSE(of(window).isClosing());
    }
    EXPECT_EQ(endsWhileClosing, 4);
}

TEST_F(Effects, ZoomsShowInThePictureAndLeaveTheFullSize)
{
    game.frameTime = 0;
    of(window).d_createEffectType = CreateEffect::ZoomOut;
    of(window).d_closeEffectType = CloseEffect::ZoomIn;
    of(window).BeginCreateEffect();
    for (int frame = 0; frame < 3; ++frame)
        pass(0);
    EXPECT_EQ(areaOf(kRed), Rectf(502, 379, 522, 389));
    pass(0.41f);
    EXPECT_EQ(areaOf(kRed), Rectf(412, 334, 612, 434));

    of(window).BeginCloseEffect();
    pass(0.1f);
    EXPECT_EQ(areaOf(kRed).getSize(), Sizef(110, 55));
    pass(0.21f);
    EXPECT_FALSE(of(window).isScaled());
}

TEST_F(Effects, AFlightGoesStraightAndArrivesOnce)
{
    const int& arrivals = count(window, EventFlyToTargetPosition);
    of(window).FlyFromPointToWndCenter({100, 100}, &add("Panel", {480, 280, 520, 320}), 2);
    pass(0.5f);
    EXPECT_EQ(centre(), Vector2f(200, 150));
    pass(2);
    pass(2);
    EXPECT_EQ(centre(), Vector2f(500, 300));
    EXPECT_EQ(arrivals, 1);

    of(window).FlyToScreenPoint({700, 600}, 0);
    pass(0);
    EXPECT_EQ(centre(), Vector2f(700, 600));
}

TEST_F(Effects, FlashingFadesWithTheCosine)
{
    of(window).StartFlash(2);
    pass(1.f / 6);
    EXPECT_NEAR(window.getAlpha(), 0.5f, 0.001f);
    of(window).StopFlash();
    pass(0.1f);
    EXPECT_EQ(window.getAlpha(), 1);
}

TEST_F(Effects, TimeRunsOutInHiddenWindowsToo)
{
    window.hide();
    of(window).setDieTime(3);
    of(window).setDieingState(true);
    of(window).d_destroyAfterLifeTime = true;
    const int& ticks = count(window, EventDieTimeTick);
    const int& updates = count(window, "WindowUpdate");
    for (int i = 0; i < 7; ++i)
        pass(0.5f);
    EXPECT_EQ(ticks, 6);
    EXPECT_EQ(sheet->getChildCount(), 1u);
    pass(0.5f);
    EXPECT_EQ(sheet->getChildCount(), 0u);
    EXPECT_EQ(updates, 7);
}

TEST_F(Effects, AnAlignedWindowGoesTheSameWay)
{
    window.setHorizontalAlignment(CEGUI::HA_RIGHT);
    window.setVerticalAlignment(CEGUI::VA_CENTRE);
    for (const char* effect : {"Drop", "Left", "ZoomOut"}) {
        window.setProperty("CreateEffectType", effect);
        of(window).BeginCreateEffect();
        game.advance(800);
        EXPECT_EQ(centre(), middle) << effect;
    }
    of(window).FlyToScreenPoint({700, 600}, 0);
    pass(0);
    EXPECT_EQ(centre(), Vector2f(700, 600));
}

TEST_F(Effects, AWindowReopenedWhileItShrinksGetsItsFullSizeBack)
{
    window.setProperty("CreateEffectType", "Drop");
    window.setProperty("CloseEffectType", "ZoomIn");
    of(window).BeginCloseEffect();
    pass(0.2f);
    of(window).BeginCreateEffect();
    game.advance(800);
    EXPECT_EQ(areaOf(kRed), Rectf(412, 334, 612, 434));
}

} // namespace
} // namespace test
