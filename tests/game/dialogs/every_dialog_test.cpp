/*
 * Opens the listed dialogs on three screens and checks that their windows lie within the screen,
 * that visible rich texts fit their boxes, and that a few dialogs leave the tabs uncovered. A
 * second test cuts each layout file down to its root window and opens the dialog again, so its
 * code has to cope with missing children. Both tests go through forEveryDialog and pass over types
 * that aren't derived from CDialog.
 */
#include "every_dialog.h"
#include "gui/richtext/rich_editbox.h"
#include "tests/game/fixture/in_world.h"

namespace {

struct Screen {
    int width, height;
    // The expected size of the root window for these pixels. 1680 across is shown as 1280, so 720
    // down becomes 720 * 1280 / 1680 = 548.6, expected as 549.
    gui::Sizef logical;
};

/// They open from panels with tabs, or while one is open. The tabs stay on top.
const std::set<std::string> kOpenBesideTabs = {"CAcupointLevelupDlg", "CDaXiaLuDlg",      "CNpcSellItemDlg",
                                               "CPetGuideDlg",        "CPetIllustration", "CPetInfoDialog",
                                               "CPetSkillDlg",        "CSellItemToNpcDlg"};

struct EveryDialog : test::InWorld, testing::WithParamInterface<Screen> {
    EveryDialog() : InWorld(GetParam().width, GetParam().height) {}

    void check(CDialog* dialog, const std::string& name)
    {
        SCOPED_TRACE(name);
        ASSERT_TRUE(dialog && dialog->GetWindow());
        const auto held = dialog->hold();
        dialog->GetWindow()->show();
        frameTime = 250; // past the opening effect in few frames
        step(2);
        savePicture("dialog_" + name + "_" + std::to_string(GetParam().width));
        // A dialog may close itself during the two frames. Then there is nothing to measure or
        // destroy.
        if (!dialog->GetWindow())
            return;
        const gui::Rectf area = dialog->GetWindow()->getUnclippedOuterRect().get();
        const gui::Rectf screen = manager().GetRootWindow()->getUnclippedOuterRect().get();
        // The two are equal only if the area lies wholly inside: a window from 900 to 1000 on a
        // screen 960 wide is cut to 900 to 960, and differs.
        EXPECT_EQ(area, area.getIntersection(screen));
        expectAllRead(*dialog->GetWindow());
        if (kOpenBesideTabs.contains(name)) {
            EXPECT_EQ(area.getIntersection(tabs).getWidth(), 0);
        }
        dialog->DestroyDialog();
    }

    // A hidden window ends the walk, so texts below it aren't measured, even if they are marked
    // visible themselves.
    static void expectAllRead(const gui::Window& window)
    {
        if (!window.isVisible())
            return;
        if (const auto* box = dynamic_cast<const gui::RichEditbox*>(&window)) {
            EXPECT_LE(box->GetExtendSize().d_height, box->getTextRenderArea().getHeight()) << box->getName();
        }
        for (size_t index = 0; index < window.getChildCount(); ++index)
            expectAllRead(*window.getChildAtIdx(index));
    }

    gui::Rectf tabs;
};

TEST_P(EveryDialog, OpensWithAllItsWindowsAndFitsTheScreen)
{
    enterWorld();
    ASSERT_EQ(manager().GetRootWindow()->getPixelSize(), GetParam().logical);
    CMainPackLabelDlg::GetSingletonDialog()->Show(0);
    // Measured before the loop, since check compares each dialog with this stored rectangle.
    tabs = CMainPackLabelDlg::GetSingleton()->GetWindow()->getUnclippedOuterRect().get();
    forEveryDialog([&]<class Dialog>(const char* name) {
        if constexpr (std::derived_from<Dialog, CDialog>)
            check(Dialog::GetSingletonDialog().get(), name);
    });
}

/// Takes all windows out of a layout but its root. Empty when there are no others.
std::string withoutChildren(const std::string& layout)
{
    // The inner search finds the root, the outer one starts a character later and finds its first
    // child. Without any window the inner result npos plus one wraps to 0, the outer search fails
    // too, and the result is empty.
    const size_t child = layout.find("<Window", layout.find("<Window") + 1);
    return child == layout.npos ? "" : layout.substr(0, child) + "</Window></GUILayout>";
}

struct EmptiedDialog : test::InWorld {};

TEST_F(EmptiedDialog, IsSetUpToItsEnd)
{
    allowError("lacks the window");
    allowError("bag/init.lua"); // it looks for windows of the bag
    enterWorld();
    forEveryDialog([&]<class Dialog>(const char* name) {
        if constexpr (std::derived_from<Dialog, CDialog>) {
            SCOPED_TRACE(name);
            std::string file = gui::toUtf8(Dialog::GetSingletonDialog()->GetLayoutFileName());
            // The dialog was opened only to learn its layout's name. It has to go before the file
            // changes, or the call below would find it still there and not build it from the
            // emptied layout.
            Dialog::GetSingleton()->DestroyDialog();
            std::ranges::transform(file, file.begin(), [](unsigned char letter) { return std::tolower(letter); });
            if (const std::string emptied = withoutChildren(storage.read("/ui/layouts/" + file)); !emptied.empty()) {
                storage.write("/ui/layouts/" + file, emptied);
                ASSERT_TRUE(Dialog::GetSingletonDialog());
                step();
                if (CDialog* dialog = Dialog::GetSingleton()) // one has nothing to show, and closes
                    dialog->DestroyDialog();
            }
        }
    });
}

// The narrowest logical screen, a long phone's, and the lowest: a foldable's outer one.
INSTANTIATE_TEST_SUITE_P(Screens, EveryDialog,
                         testing::Values(Screen{960, 640, {960, 640}}, Screen{1680, 720, {1280, 549}},
                                         Screen{1640, 640, {1280, 500}}));

} // namespace
