/*
 * Drives small input widgets with touches on an example dialog and reads the outcome back from the
 * labels, so that the whole way from finger to text is covered. The windows named by the constants
 * are shared: the same label is the number pad's target, the counter's display and the pager's
 * page number. Each test sets up its own widget first, since the fixture only brings up an empty
 * screen. The limits are the main subject: empty lists, zero maxima and numbers too big for an
 * int.
 */
#include "tests/ui/ui_fixture.h"
#include "ui/kit/bars.h"
#include "ui/kit/hold_counter.h"
#include "ui/kit/number_pad.h"
#include "ui/kit/pager.h"

namespace {

using testing::ElementsAre;

constexpr char kNumber[] = "Example/code", kPlus[] = "Example/choice1", kMinus[] = "Example/choice2";

class Kit : public test::Player {
protected:
    void SetUp() override { playOnEmptyScreen(); }

    /// The numbers that are shown while the button is held, by a finger that moves so far after 2.25 seconds.
    std::vector<int> hold(const std::string& button, float way = 0)
    {
        // The list begins with the number before the touch and grows only on a change, so 0, 0, 1,
        // 1 is recorded as 0, 1.
        std::vector<int> shown = {gui::toInt(window(kNumber))};
        const gui::Vector2f at = centreOf(button);
        touch(plat::TouchPhase::began, at.d_x, at.d_y);
        for (int frame = 0; frame < 70; ++frame) {
            // Frame 45 is 2.25 seconds at 50 ms a frame, and all 70 frames make 3.5 seconds. With
            // way 0 the move is still sent, but to the same spot, and must not end the counting.
            if (frame == 45)
                touch(plat::TouchPhase::moved, at.d_x, at.d_y + way);
            step();
            if (const int number = gui::toInt(window(kNumber)); number != shown.back())
                shown.push_back(number);
        }
        touch(plat::TouchPhase::ended, at.d_x, at.d_y);
        step();
        return shown;
    }
};

TEST_F(Kit, ThePadLosesNoQuickTapAndClosesOnAPressOutside)
{
    openExample();
    window(kNumber).setText("0");
    CNumInputDlg::OpenFor(window(kNumber));
    // Key 10 takes off the last digit, 553 to 55, and leaves 0 when none remains. Key 11 goes to 0
    // at once. A digit replaces a lone 0 instead of following it.
    const std::pair<int, const char*> keys[] = {{0, "0"},  {5, "5"},  {5, "55"}, {3, "553"}, {10, "55"},
                                                {11, "0"}, {10, "0"}, {7, "7"},  {10, "0"}};
    for (const auto& [key, shown] : keys) {
        tapQuickly("numberinput/btn" + std::to_string(key));
        EXPECT_EQ(textOf(kNumber), shown);
    }
    savePicture("number_pad");

    // The first digit after opening replaces the old 25; only the next one is appended.
    window(kNumber).setText("25");
    CNumInputDlg::OpenFor(window(kNumber));
    for (const char* shown : {"4", "44"}) {
        tapQuickly("numberinput/btn4");
        EXPECT_EQ(textOf(kNumber), shown);
    }

    test::ExampleDialog::OnExit();
    tapQuickly("numberinput/btn1");
    tapAt({5, 635});
    EXPECT_EQ(CNumInputDlg::GetSingleton(), nullptr);
}

TEST_F(Kit, ThePadOpensWhereThereIsRoom)
{
    gui::Window& target = ui::createWindow({"DefaultWindow"});
    manager().AddWndToRootWindow(&target);
    // The expected corners follow from the 50 by 30 target: its right edge is 100 + 50 = 150, its
    // lower edge in the second case 20 + 30 = 50.
    const std::pair<gui::Vector2f, gui::Vector2f> cases[] = {{{100, 400}, {150, 164}}, {{800, 20}, {506, 50}}};
    for (const auto& [place, corner] : cases) {
        target.setArea(gui::pixels(place), {{0, 50}, {0, 30}});
        CNumInputDlg::OpenFor(target);
        EXPECT_EQ(window("numberinput").getPixelPosition(), corner);
    }
}

TEST_F(Kit, AHeldButtonCountsFasterAndFasterUpToTheLimit)
{
    openExample();
    const auto counter = CLongpress2IncrWindow::AddLink(&window(kPlus), &window(kMinus), &window(kNumber));
    counter->SetCurNum(0);
    counter->SetMaxNum(55);
    // Clicks are not enabled yet, so a quick tap counts nothing and the list below still begins
    // with 0.
    tapQuickly(kPlus);
    EXPECT_THAT(hold(kPlus), ElementsAre(0, 1, 2, 3, 4, 9, 14, 19, 24, 29, 39, 49, 55));
    counter->SetCurNum(0);
    EXPECT_THAT(hold(kPlus, 40), ElementsAre(0, 1, 2, 3, 4));
    // At the same pace as upwards this passes 51, 26, 16 and 6; the next step of 10 is cut off at
    // the minimum.
    counter->SetCurNum(55);
    counter->SetMinNum(1);
    EXPECT_EQ(hold(kMinus).back(), 1);

    // With a maximum of 0 holding counts nothing, but single taps do: minus leaves the minimum of
    // 1, and three pluses make 4.
    counter->SetMaxNum(0);
    counter->SetEnableClick(true);
    EXPECT_THAT(hold(kPlus), ElementsAre(1));
    for (const char* button : {kMinus, kPlus, kPlus, kPlus})
        tapQuickly(button);
    EXPECT_EQ(textOf(kNumber), "4");
}

struct Catalogue : CSingletonDialog<Catalogue> {
    Catalogue() : CSingletonDialog("Example.layout") {}
    void ShowPage() { firstEntries.push_back(pager.entryAt(0).value_or(-1)); }

    // The pager is constructed before firstEntries, so it must not call ShowPage from its
    // constructor.
    ui::Pager pager{this, 10, {kMinus, kPlus, kNumber}, &Catalogue::ShowPage};
    std::vector<int> firstEntries;
};

TEST_F(Kit, APagerNeverLeavesItsList)
{
    Catalogue& catalogue = *Catalogue::GetSingletonDialog();
    const auto state = [] {
        return (window(kMinus).isDisabled() ? "" : "<") + textOf(kNumber) + (window(kPlus).isDisabled() ? "" : ">");
    };
    // 21 entries at 10 a page leave entry 20 alone on page 3. Cutting the list to 20 removes that
    // page, and the pager falls back to page 2, whose first entry is 10.
    catalogue.pager.reset(21);
    EXPECT_EQ(state(), "1/3>");
    tapOn(kPlus);
    EXPECT_EQ(state(), "<2/3>");
    tapOn(kPlus);
    EXPECT_EQ(state(), "<3/3");
    EXPECT_EQ(catalogue.pager.entryAt(1), std::nullopt);
    catalogue.pager.resize(20);
    EXPECT_EQ(state(), "<2/2");
    catalogue.pager.resize(0);
    EXPECT_EQ(state(), "1/1");
    EXPECT_THAT(catalogue.firstEntries, ElementsAre(0, 10, 20, 10, -1));
}

TEST_F(Kit, NumbersStayWithinTheirLimits)
{
    openExample();
    window(kNumber).setText("99999999999");
    EXPECT_EQ(gui::toInt(window(kNumber)), INT_MAX);

    auto& bar = static_cast<CEGUI::ProgressBar&>(ui::createStandIn(CEGUI::ProgressBar::WidgetTypeName));
    // Both values exceed 32 bits, yet their ratio must come out exactly.
    ui::setBar(bar, 3'000'000'000, 12'000'000'000);
    EXPECT_EQ(bar.getProgress(), 0.25f);
    ui::setBar(bar, 5, 0);
    EXPECT_EQ(bar.getProgress(), 0);
    EXPECT_EQ(bar.getText(), "5/0");
}

} // namespace
