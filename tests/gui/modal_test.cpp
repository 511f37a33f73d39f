#include "tests/gui/gui_fixture.h"

namespace test {
namespace {

using namespace gui;

using Modal = GuiTest;

TEST_F(Modal, OthersVanishTakeNoTouchesAndComeBackAsTheyWere)
{
    Window& other = panel({0, 0, 100, 100}, "FFFF0000");
    Window& allowed = panel({200, 0, 300, 100}, "FF00FF00");
    Window& topMost = panel({400, 0, 500, 100}, "FF0000FF");
    Window& box = add("Panel", {0, 200, 100, 300});
    other.setAlpha(0.5f);
    allowed.setProperty("AllowModalStateClick", "True");
    of(topMost).setTopMost(true);
    const int& starts = count(ui(), System::EventStartModalState);
    const int& otherClicks = count(other, Window::EventMouseClick);
    const int& allowedClicks = count(add("Panel", {0, 0, 10, 10}, &allowed), Window::EventMouseClick);

    of(box).setModal(true);
    tap(50, 50);
    tap(205, 5);
    EXPECT_EQ(starts, 1);
    EXPECT_EQ(otherClicks, 0);
    EXPECT_EQ(allowedClicks, 1);
    EXPECT_EQ(game.pixel(50, 50), kBlack);
    EXPECT_EQ(game.pixel(250, 50), kGreen);
    EXPECT_EQ(game.pixel(450, 50), kBlue);

    box.hide();
    tap(50, 50);
    EXPECT_EQ(other.getAlpha(), 0.5f);
    EXPECT_EQ(otherClicks, 1);
}

TEST_F(Modal, ClosingOneBringsBackTheLastThatStillShows)
{
    Window* boxes[4];
    for (Window*& box : boxes) {
        box = &add("Panel", {0, 0, 100, 100});
        of(box).setModal(true);
    }
    boxes[2]->hide();
    destroy(*boxes[1]);
    destroy(*boxes[3]);
    EXPECT_EQ(ui().getModalTarget(), boxes[0]);
    EXPECT_EQ(boxes[0]->getAlpha(), 1);
    of(boxes[0]).setModal(false);
    EXPECT_EQ(ui().getModalTarget(), nullptr);
}

TEST_F(Modal, AWindowThatOpensBehindABoxShowsOnlyAfterIt)
{
    Window& opening = add("Panel", {0, 0, 100, 100});
    of(opening).BeginCreateEffect();
    Window& box = add("Panel", {0, 0, 100, 100});
    of(box).setModal(true);
    game.advance(1000);
    EXPECT_EQ(opening.getAlpha(), 0);
    destroy(box);
    EXPECT_EQ(opening.getAlpha(), 1);
}

TEST_F(Modal, EachSheetKeepsItsOwn)
{
    Window& other = add("Panel", {0, 0, 100, 100});
    Window& box = add("Panel", {0, 0, 100, 100});
    of(box).setModal(true);
    const int& changes = count(ui(), System::EventGUISheetChanged);

    EXPECT_EQ(ui().setGUISheet(CEGUI::WindowManager::getSingleton().createWindow("DefaultWindow")), sheet);
    EXPECT_FALSE(sheet->isVisible());
    EXPECT_EQ(ui().getModalTarget(), nullptr);
    for (int again = 0; again < 2; ++again) {
        ui().setGUISheet(sheet);
        EXPECT_EQ(ui().getModalTarget(), &box);
    }
    EXPECT_EQ(changes, 3);
    box.hide();
    EXPECT_EQ(other.getAlpha(), 1);

    Window& stage = *CEGUI::WindowManager::getSingleton().createWindow("DefaultWindow");
    Window& actor = *CEGUI::WindowManager::getSingleton().createWindow("DefaultWindow");
    stage.addChild(&actor);
    ui().setGUISheet(&stage);
    of(other).setModal(true);
    EXPECT_EQ(ui().getModalTarget(), nullptr);
    EXPECT_EQ(actor.getAlpha(), 1);
    ui().setGUISheet(sheet);
    EXPECT_EQ(ui().getModalTarget(), &other);
}

TEST_F(Modal, TheBackdropCoversTheDisplay)
{
    game.storage.write("/ui/imagesets/back.png", plainPng(4, 4, kBlue));
    CEGUI::ImageManager::getSingleton().loadImagesetFromString(
        R"(<Imageset Name="LoginBack2" Imagefile="back.png"><Image Name="CommonBack" Width="4" Height="4"/></Imageset>)");
    Window& box = panel({100, 100, 200, 200}, "FFFF0000");
    for (const bool cached : {false, true}) {
        box.setUsingAutoRenderingSurface(cached);
        of(box).setModal(true);
        EXPECT_EQ(areaOf(kRed), Rectf(100, 100, 200, 200));
        ui().context().markAsDirty();
        EXPECT_EQ(areaOf(kBlue), Rectf(0, 0, 1024, 768));
        of(box).setModal(false);
        EXPECT_EQ(areaOf(kBlue), Rectf(0, 0, 0, 0));
    }
}

TEST_F(Modal, APadThatOpensOverTheBoxTakesItsTouches)
{
    Window& box = add("Panel", {0, 0, 300, 300});
    of(box).setModal(true);
    const int& boxClicks = count(box, Window::EventMouseClick);
    const int& padClicks = count(add("Panel", {0, 0, 100, 100}), Window::EventMouseClick);
    tap(50, 50);
    EXPECT_EQ(padClicks, 1);
    EXPECT_EQ(boxClicks, 0);
}

TEST_F(Modal, AWindowTakenOffTheSheetIsNoLongerDimmed)
{
    Window& moved = add("Panel", {0, 0, 100, 100});
    Window& box = add("Panel", {0, 0, 300, 300});
    of(box).setModal(true);
    box.addChild(&moved);
    EXPECT_EQ(moved.getAlpha(), 1);
}

TEST_F(Modal, OneThatDoesNotShowLetsTheOthersBeUsedUntilItDoes)
{
    Window& other = add("Panel", {0, 0, 100, 100});
    Window& parent = add("Panel", {200, 0, 400, 200});
    Window& box = add("Panel", {0, 0, 100, 100}, &parent);
    Window& loose = *CEGUI::WindowManager::getSingleton().createWindow("DefaultWindow");
    const int& clicks = count(other, Window::EventMouseClick);
    const struct {
        const char* how;
        std::function<void()> vanish, comeBack;
    } cases[] = {
        {"its parent is hidden", [&] { parent.hide(); }, [&] { parent.show(); }},
        {"the interface is shielded", [&] { of(sheet).ShieAll(), of(other).OnShowUI(); }, [&] { of(sheet).ShowAll(); }},
        {"it has been taken off", [&] { parent.removeChild(&box); }, [&] { parent.addChild(&box); }},
        {"it has been moved elsewhere", [&] { loose.addChild(&box); }, [&] { parent.addChild(&box); }},
    };
    for (const auto& [how, vanish, comeBack] : cases) {
        SCOPED_TRACE(how);
        of(box).setModal(true);
        const int before = clicks;
        tap(50, 50);
        vanish();
        EXPECT_EQ(ui().getModalTarget(), nullptr);
        tap(50, 50);
        EXPECT_EQ(clicks, before + 1);
        comeBack();
        EXPECT_EQ(ui().getModalTarget(), &box);
        vanish();
        of(box).setModal(false);
        comeBack();
        EXPECT_EQ(ui().getModalTarget(), nullptr);
        vanish();
        of(box).setModal(true);
        EXPECT_EQ(ui().getModalTarget(), nullptr);
        comeBack();
        EXPECT_EQ(ui().getModalTarget(), &box);
    }
    destroy(loose);
}

TEST_F(Modal, OneThatIsDestroyedWhileItWaitsIsForgotten)
{
    Window& first = add("Panel", {0, 0, 100, 100});
    Window& parent = add("Panel", {200, 0, 400, 200});
    Window& box = add("Panel", {0, 0, 100, 100}, &parent);
    of(first).setModal(true);
    of(box).setModal(true);
    const CEGUI::Event::ScopedConnection handler = first.subscribeEvent(Window::EventActivated, [&] { destroy(box); });
    parent.hide();
    EXPECT_EQ(ui().getModalTarget(), &first);
    game.advance(100); // now it is freed
    parent.show();
    EXPECT_EQ(ui().getModalTarget(), &first);
}

TEST_F(Modal, AWindowThatAHandlerHasJustDestroyedBecomesNoTarget)
{
    Window& box = add("Editbox", {0, 0, 100, 30});
    destroy(box);
    of(box).setModal(true);
    ui().setDefaultKeyboardTarget(&box);
    ui().SetKeyBordTagetWnd(&box);
    EXPECT_EQ(ui().getModalTarget(), nullptr);
    EXPECT_EQ(ui().getDefaultKeyboardTarget(), nullptr);
    ASSERT_EQ(ui().getKeyboardTargetWindow(), nullptr);
}

} // namespace
} // namespace test
