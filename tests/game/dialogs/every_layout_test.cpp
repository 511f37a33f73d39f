/*
 * Loads each file of the layout folder onto an empty screen, at three sizes, and measures where
 * its windows come to lie. The root has to be within the screen, the clipped windows below it
 * within the root, and a static text that lies under a panel has to be covered whole. Two sets of
 * names hold the exceptions. Each layout is destroyed before the next one is loaded, so they can't
 * get in each other's way.
 */
#include "tests/gui_client/gui_client.h"

namespace {

struct Screen {
    int width, height;
};

/// Tabs that the client hides, a button whose parent gets its height later, and paintings larger than the screen.
const std::set<std::string> kMayBeCut = {"Lable/button3", "Lable/button4", "SceneAniBack/TopPanel/btn",
                                         "SelectRole/painting", "CreateRole/painting"};

/// Labels that are shown in place of the panels over them.
const std::set<std::string> kTakesTurns = {"PKDialog/summit", "quackdirecternew/txt"};

struct EveryLayout : test::GuiClient, testing::WithParamInterface<Screen> {
    EveryLayout() : GuiClient(GetParam().width, GetParam().height) {}

    static gui::Rectf areaOf(const gui::Window& window) { return window.getUnclippedOuterRect().get(); }

    static void expectWithin(const gui::Rectf& area, const gui::Window& window)
    {
        // Content may reach beyond a scrollable pane, so the walk ends here. The pane itself has
        // been measured by the caller.
        if (dynamic_cast<const CEGUI::ScrollablePane*>(&window))
            return;
        for (size_t index = 0; index < window.getChildCount(); ++index) {
            const gui::Window& child = *window.getChildAtIdx(index);
            // This passes over all that lies in the child too, as the recursion comes after it.
            if (!child.isClippedByParent() || kMayBeCut.contains(gui::toUtf8(child.getName())))
                continue;
            EXPECT_TRUE(isWithin(area, areaOf(child))) << child.getName() << " at " << areaOf(child);
            // The area handed down stays that of the layout's root, so windows at every depth are
            // measured against it and not against their parents.
            expectWithin(area, child);
        }
    }

    /// What a panel covers in part shows letters at its edge.
    static void expectCoveredWhole(const gui::Window& window)
    {
        constexpr float kShadow = 10; // around a panel's ground
        for (size_t index = 0; index < window.getChildCount(); ++index) {
            const gui::Window& panel = *window.getChildAtIdx(index);
            expectCoveredWhole(panel);
            // The ground is the panel less 10 on the left and right: a panel from 100 to 300 moves
            // to 110 to 310, then its width shrinks from 200 to 180, which leaves 110 to 290.
            gui::Rectf ground = areaOf(panel);
            ground.offset({kShadow, 0});
            ground.setWidth(ground.getWidth() - 2 * kShadow);
            // Children with a lower index are taken to lie beneath the panel, so only those are
            // compared with it.
            for (size_t below = 0; panel.getType() == "TaharezLook/Panel" && below < index; ++below) {
                const gui::Window& label = *window.getChildAtIdx(below);
                const gui::Rectf covered = ground.getIntersection(areaOf(label));
                if (label.getType() == "TaharezLook/StaticText" && covered.getWidth() > 0 && covered.getHeight() > 0 &&
                    !kTakesTurns.contains(gui::toUtf8(label.getName()))) {
                    EXPECT_TRUE(isWithin(ground, areaOf(label)))
                        << label.getName() << " looks out from under " << panel.getName();
                }
            }
        }
    }

    // Allows one unit for rounding on each side. A part without width or height shows nothing, so
    // it counts as within wherever it lies.
    static bool isWithin(const gui::Rectf& area, const gui::Rectf& part)
    {
        constexpr float rounding = 1;
        return part.getWidth() == 0 || part.getHeight() == 0 ||
               (part.left() >= area.left() - rounding && part.right() <= area.right() + rounding &&
                part.top() >= area.top() - rounding && part.bottom() <= area.bottom() + rounding);
    }
};

/// Also those of the scripts' dialogs.
TEST_P(EveryLayout, FitsTheScreenWithAllItsWindows)
{
    playOnEmptyScreen();
    for (const auto& file : std::filesystem::directory_iterator(storage.nativePath("/ui/layouts"))) {
        SCOPED_TRACE(file.path().filename());
        gui::Window* window = gui::system().loadWindowLayout(file.path().filename().string());
        ASSERT_TRUE(window);
        // Sizes and positions in a layout can be relative to the parent, so it is measured only
        // once it hangs in the root window.
        manager().AddWndToRootWindow(window);
        const gui::Rectf screen = areaOf(*manager().GetRootWindow()), area = areaOf(*window);
        EXPECT_EQ(area, area.getIntersection(screen));
        expectWithin(area, *window);
        expectCoveredWhole(*window);
        CEGUI::WindowManager::getSingleton().destroyWindow(window);
        step();
    }
}

INSTANTIATE_TEST_SUITE_P(Screens, EveryLayout, testing::Values(Screen{960, 640}, Screen{1680, 720}, Screen{1640, 640}));

} // namespace
