#include "tests/gui_client/gui_client.h"

namespace {

struct Screen {
    int width, height;
};

/// Tabs that the client hides, a button whose parent gets its height later, and paintings larger than the screen.
const std::set<std::string> kMayBeCut = {"Lable/button3", "Lable/button4", "SceneAniBack/TopPanel/btn",
                                         "SelectRole/painting", "CreateRole/painting"};

struct EveryLayout : test::GuiClient, testing::WithParamInterface<Screen> {
    EveryLayout() : GuiClient(GetParam().width, GetParam().height) {}

    static gui::Rectf areaOf(const gui::Window& window) { return window.getUnclippedOuterRect().get(); }

    static void expectWithin(const gui::Rectf& area, const gui::Window& window)
    {
        if (dynamic_cast<const CEGUI::ScrollablePane*>(&window))
            return;
        for (size_t index = 0; index < window.getChildCount(); ++index) {
            const gui::Window& child = *window.getChildAtIdx(index);
            if (!child.isClippedByParent() || kMayBeCut.contains(gui::toUtf8(child.getName())))
                continue;
            EXPECT_TRUE(isWithin(area, areaOf(child))) << child.getName() << " at " << areaOf(child);
            expectWithin(area, child);
        }
    }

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
        manager().AddWndToRootWindow(window);
        const gui::Rectf screen = areaOf(*manager().GetRootWindow()), area = areaOf(*window);
        EXPECT_EQ(area, area.getIntersection(screen));
        expectWithin(area, *window);
        CEGUI::WindowManager::getSingleton().destroyWindow(window);
        step();
    }
}

INSTANTIATE_TEST_SUITE_P(Screens, EveryLayout, testing::Values(Screen{960, 640}, Screen{1680, 720}, Screen{1640, 640}));

} // namespace
