/*
 * Checks what becomes of the other windows while one is modal: they lose their alpha and their
 * touches, windows opened later stay usable, and the modal window asked for last among those that
 * can be seen is the target. The tests up to ModalModel play single cases by hand and read alpha,
 * pixels and event counters. The test on ModalModel changes the real interface at random: act
 * makes each change both there and in a small record of it, and check then compares the two.
 */
#include "tests/gui/gui_fixture.h"

#include <random>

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
    // The counters are references that go on growing with later events, so they have to be taken
    // before the event they are to count.
    const int& starts = count(ui(), System::EventStartModalState);
    const int& otherClicks = count(other, Window::EventMouseClick);
    // The clicked window is a child of the allowed one and has no property of its own. It covers
    // 200 to 210 across on the display, so the tap at 205, 5 lands on it and shows that the
    // permission reaches down to children.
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

    // Hiding the box is enough to end its modal state. The alpha has to return to the 0.5 set
    // above, not to 1, so the old value must have been kept.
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
    // Box 3 is the target here. Box 2 is out of view and box 1 is destroyed before box 3 goes, so
    // the target has to skip both and fall back to box 0.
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
    // The opening effect is begun before the box becomes modal, so it is under way when the window
    // is dimmed. Its progress must not bring the alpha back while the box is there, and afterwards
    // the window has to stand at its full alpha.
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

    // setGUISheet hands back the sheet that was shown before. The modal box stays with that sheet,
    // so the new one starts without a target.
    EXPECT_EQ(ui().setGUISheet(CEGUI::WindowManager::getSingleton().createWindow("DefaultWindow")), sheet);
    EXPECT_FALSE(sheet->isVisible());
    EXPECT_EQ(ui().getModalTarget(), nullptr);
    // The second round sets the sheet that is already shown. It must neither lose the target nor
    // skip the event, which is why the count below is 3: one change away and two calls that set
    // this sheet.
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
    // This window belongs to the sheet that is not shown now. The request waits there: it takes no
    // target on the stage and dims none of its children, and it takes effect when its own sheet
    // returns.
    of(other).setModal(true);
    EXPECT_EQ(ui().getModalTarget(), nullptr);
    EXPECT_EQ(actor.getAlpha(), 1);
    ui().setGUISheet(sheet);
    EXPECT_EQ(ui().getModalTarget(), &other);
}

TEST_F(Modal, TheBackdropCoversTheDisplay)
{
    // The picture is 4 by 4 pixels, so it can fill the display of 1024 by 768 only if it is
    // stretched.
    game.storage.write("/ui/imagesets/back.png", plainPng(4, 4, kBlue));
    CEGUI::ImageManager::getSingleton().loadImagesetFromString(
        R"(<Imageset Name="LoginBack2" Imagefile="back.png"><Image Name="CommonBack" Width="4" Height="4"/></Imageset>)");
    Window& box = panel({100, 100, 200, 200}, "FFFF0000");
    // Both ways of drawing the box are tried, straight to the display and through a surface of its
    // own, because the backdrop lies behind the box in either case.
    for (const bool cached : {false, true}) {
        box.setUsingAutoRenderingSurface(cached);
        of(box).setModal(true);
        EXPECT_EQ(areaOf(kRed), Rectf(100, 100, 200, 200));
        // The whole context is marked for redrawing between the two checks, so the backdrop has to
        // be there in a fresh drawing too.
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
    // The pad is created after setModal and lies within the box's area. Windows opened later than
    // the box are neither dimmed nor barred, so the pad gets the tap instead of the box.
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
    // The window was dimmed as a neighbour of the box. As a child of the box it is no longer one
    // of the sheet's own windows, so its alpha has to be given back at the move and not when the
    // box closes.
    box.addChild(&moved);
    EXPECT_EQ(moved.getAlpha(), 1);
}

TEST_F(Modal, OneThatDoesNotShowLetsTheOthersBeUsedUntilItDoes)
{
    Window& other = add("Panel", {0, 0, 100, 100});
    Window& parent = add("Panel", {200, 0, 400, 200});
    Window& box = add("Panel", {0, 0, 100, 100}, &parent);
    // This window is never put on a sheet, so whatever is moved into it counts as not showing.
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
        // The first tap falls while the box is modal and must not count. The second comes after
        // the box has vanished, so the two together add one click.
        tap(50, 50);
        vanish();
        EXPECT_EQ(ui().getModalTarget(), nullptr);
        tap(50, 50);
        EXPECT_EQ(clicks, before + 1);
        // Coming back makes the box the target again without another setModal.
        comeBack();
        EXPECT_EQ(ui().getModalTarget(), &box);
        // From here the state is changed while the box is out of view. A release then must hold
        // when it returns, and a request then must wait until it does.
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
    // The loose window has no parent that would destroy it. The last case has moved the box back
    // to its own parent by now.
    destroy(loose);
}

TEST_F(Modal, OneThatIsDestroyedWhileItWaitsIsForgotten)
{
    Window& first = add("Panel", {0, 0, 100, 100});
    Window& parent = add("Panel", {200, 0, 400, 200});
    Window& box = add("Panel", {0, 0, 100, 100}, &parent);
    of(first).setModal(true);
    of(box).setModal(true);
    // When the parent is hidden the target passes to the first window and activates it, so the
    // handler destroys the waiting box in the middle of that change. The connection is scoped
    // because the handler refers to locals of this test.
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
    // A destroyed window is freed later and not in this call, so the reference can still be used
    // below. The three setters have to notice that the window is on its way out and refuse it.
    destroy(box);
    of(box).setModal(true);
    ui().setDefaultKeyboardTarget(&box);
    ui().SetKeyBordTagetWnd(&box);
    EXPECT_EQ(ui().getModalTarget(), nullptr);
    EXPECT_EQ(ui().getDefaultKeyboardTarget(), nullptr);
    ASSERT_EQ(ui().getKeyboardTargetWindow(), nullptr);
}

/// What is modal and what can be touched, told in a few lines.
class ModalModel : public GuiTest {
protected:
    // One window of the record. openedAt and modalSince come from the same counter, so comparing
    // them tells whether a window was opened before or after another became modal.
    struct Entry {
        Window* window;
        bool isTopLevel;
        int openedAt, modalSince; ///< 0 for one that isn't modal
    };

    // Gives each of two sheets three windows side by side and then a child in the first of the
    // three. The entries are thus 0 to 2 with child 3, and 4 to 6 with child 7. The second sheet
    // is left showing.
    ModalModel()
    {
        for (Window*& root : m_sheets) {
            root = CEGUI::WindowManager::getSingleton().createWindow("DefaultWindow");
            ui().setGUISheet(root);
            for (int place = 0; place < 3; ++place)
                open(*root);
            add(*m_windows[m_windows.size() - 3].window, false);
        }
    }

    Entry& add(Window& parent, bool isTopLevel)
    {
        // Places follow from the number of entries so far, so windows of one sheet don't overlap.
        // A child is only 40 high, which leaves the point 80, 80 inside its parent uncovered for
        // check.
        const float x = isTopLevel ? 100 * m_windows.size() : 0;
        Window& window = GuiTest::add("Panel", {x, 0, x + 90, isTopLevel ? 90.f : 40.f}, &parent);
        return m_windows.emplace_back(&window, isTopLevel, ++m_time, 0);
    }
    void open(Window& root) { add(root, true); }

    bool canBeSeen(const Entry& entry) const
    {
        return ui().getGUISheet() && entry.window->isEffectiveVisible() &&
               entry.window->getRootWindow() == ui().getGUISheet();
    }

    // Picks the highest modalSince among the windows that can be seen. With 4 and 9 it is the one
    // with 9, or the one with 4 while the other is hidden. Entries at 0 are never picked because
    // the search starts from 0.
    const Entry* expectedTarget() const
    {
        const Entry* latest = nullptr;
        for (const Entry& entry : m_windows)
            if (entry.modalSince > (latest ? latest->modalSince : 0) && canBeSeen(entry))
                latest = &entry;
        return latest;
    }

    // Unlike expectedTarget this ignores whether a window can be seen, so it also finds a latest
    // request that is still waiting.
    bool isLatest(const Entry& entry) const
    {
        return std::ranges::all_of(m_windows, [&](auto& other) { return other.modalSince <= entry.modalSince; });
    }

    // Does one action to the window and notes its expected effect in the entry. The returned words
    // become a line of the story that is shown on failure.
    std::string act(int what, int which)
    {
        Entry& entry = m_windows[which % m_windows.size()];
        const std::string name = std::to_string(&entry - m_windows.data());
        switch (what) {
        case 0:
        case 1:
            of(entry.window).setModal(true);
            // Asking again for the present target keeps its old time. Otherwise a window opened
            // since then would wrongly be expected to go dim.
            if (!canBeSeen(entry) || &entry != expectedTarget())
                entry.modalSince = ++m_time;
            return "modal " + name;
        case 2:
            of(entry.window).setModal(false);
            entry.modalSince = 0;
            return "released " + name;
        case 3:
            // Has to be judged before hide, which changes the answers. Hiding ends the modal state
            // of the present target or of the latest request; an older one keeps its place and
            // waits to be shown again.
            if (entry.window->isVisible() && (&entry == expectedTarget() || isLatest(entry)))
                entry.modalSince = 0;
            entry.window->hide();
            return "hidden " + name;
        case 4:
        case 5: entry.window->show(); return "shown " + name;
        case 6:
            if (Window* root = ui().getGUISheet())
                root->setVisible(!root->isVisible());
            return "the sheet hidden or shown";
        // One value in five takes the sheet away altogether, and then no window can be seen and no
        // target is expected.
        case 7: ui().setGUISheet(which % 5 ? m_sheets[which % 2] : nullptr); return "another sheet";
        default:
            // Children and windows that hold one are left alone, since destroying a parent would
            // take the child's entry with it.
            if (!entry.isTopLevel || entry.window->getChildCount() > 0)
                return "nothing";
            // The parent and the area are read while the window is still in place. The new window
            // takes over the same slot in the vector, so the number of entries and the names in
            // the story stay the same.
            Window& root = *entry.window->getParent();
            const auto area = entry.window->getArea();
            destroy(*entry.window);
            entry = {&GuiTest::add("Panel", {0, 0, 90, 90}, &root), true, ++m_time, 0};
            entry.window->setArea(area);
            return "opened anew " + name;
        }
    }

    void check()
    {
        const Entry* target = expectedTarget();
        ASSERT_EQ(ui().getModalTarget(), target ? target->window : nullptr);
        for (const Entry& entry : m_windows) {
            if (!entry.isTopLevel || !canBeSeen(entry))
                continue;
            // A window is usable if there is no target, if it was opened after the target became
            // modal, if it is the target, or if the target lies inside it.
            const bool isOpen = !target || entry.openedAt > target->modalSince || entry.window == target->window ||
                                target->window->isAncestor(entry.window);
            const Vector2f inside = of(entry.window).GetScreenPos() + Vector2f(80, 80);
            // The alpha is compared with a bool, so it has to be exactly 1 for a usable window and
            // exactly 0 for a dimmed one.
            EXPECT_EQ(entry.window->getAlpha(), isOpen) << &entry - m_windows.data();
            EXPECT_EQ(ui().getTargetWndAtPosition(inside) == entry.window, isOpen) << &entry - m_windows.data();
        }
    }

    Window* m_sheets[2];
    std::vector<Entry> m_windows;
    int m_time = 0;
};

TEST_F(ModalModel, HoldsInWhateverOrderWindowsComeAndGo)
{
    // The fixed seed gives the same numbers in each run, so a failure can be met again.
    std::mt19937 random(7);
    std::string story;
    // Stops at the first failure, so the story ends with the action that caused it.
    for (int step = 0; step < 3000 && !HasFailure(); ++step) {
        story += "\n" + act(random() % 9, random() % 1000);
        // Only the last 400 characters are shown. The min is needed while the story is shorter, as
        // the subtraction would wrap around below zero.
        SCOPED_TRACE(story.substr(story.size() - std::min<size_t>(story.size(), 400)));
        check();
        // A frame passes only at steps 0, 50, 100 and so on, so the target and the alphas have to
        // be right straight after an action and not just after the next frame.
        if (step % 50 == 0)
            game.step();
    }
}

} // namespace
} // namespace test
