// What fingers do on a phone's glass, tried on every widget in something that scrolls: they tremble, they scroll, and
// the phone takes them away.

#include "gui/system/system.h"
#include "gui/widgets/scrolling/scrollable_pane.h"
#include "tests/every_widget/every_widget.h"
#include "tests/gui/gui_fixture.h"

#include <set>

namespace {

using namespace gui;
using test::newWindow;

/// Notes the names of all events, whoever fires them, but for those that every move and every frame brings.
class Listener : public CEGUI::GlobalEventSet {
public:
    // Kept in the order in which they are fired, since the tests compare whole sequences.
    void fireEvent(const String& name, EventArgs&, const String&) override
    {
        static const std::set<String> kPassing = {"MouseEnter",      "MouseLeave",          "Updated",
                                                  "Invalidated",     "MouseMove",           "MouseEntersArea",
                                                  "MouseLeavesArea", "MouseEntersSurface",  "MouseLeavesSurface",
                                                  "SelectRowChange", "TextSelectionChanged"};
        if (!kPassing.contains(name))
            names.push_back(toUtf8(name));
    }

    std::vector<std::string> names;
};

class Hands : public test::GuiTest {
protected:
    Hands() : GuiTest(320, 240)
    {
        ui().loadScheme("TaharezLook.scheme");
        test::addMenuLooks();
        // The library allows one global event set at a time, so its own must go before the
        // Listener is constructed and takes its place.
        delete CEGUI::GlobalEventSet::getSingletonPtr();
        m_listener = new Listener;
    }

    static constexpr char kEditbox[] = "__auto_editbox__";
    enum class End { lifted, takenAway };

    /// The events of a finger that goes down there and then takes these ways.
    std::vector<std::string> eventsOf(const std::string& type, Vector2f place, const std::vector<Vector2f>& ways,
                                      End end)
    {
        // The pane is as large as the screen, and the narrow window of 1000 pixels' height gives
        // it something to scroll. The widget between them is 200 by 120 pixels.
        auto& pane =
            static_cast<ScrollablePane&>(newWindow("TaharezLook/ScrollablePane", ui().getGUISheet(), {0, 0, 320, 240}));
        Window& widget = newWindow(type, &pane, {10, 60, 210, 180});
        newWindow("DefaultWindow", &pane, {0, 0, 5, 1000});
        survive([&] { test::fill(widget); });
        // Where there is no such child, the widget itself comes twice, which does no harm.
        for (Window* edited : {&widget, widget.isChild(kEditbox) ? widget.getChild(kEditbox) : &widget})
            if (edited->isPropertyPresent("ReadOnly")) // or a finger would edit it
                edited->setProperty("ReadOnly", "True");
        for (const char* dragged : {"ColumnsMovable", "Dragable"})
            if (widget.isPropertyPresent(dragged))
                widget.setProperty(dragged, "False");
        pane.EnableAllChildDrag(&pane);
        letPass(2);

        // What the set-up fired is forgotten here, so that the result holds the events of the
        // touch alone.
        m_listener->names.clear();
        // The place is a fraction of the widget: (0.1, 0.5) becomes (10 + 20, 60 + 60), the point
        // (30, 120).
        const Vector2f at = Vector2f(10, 60) + place * Vector2f(200, 120);
        press(at.d_x, at.d_y);
        // Each way follows a frame of 50 ms, so four ways make a touch of 200 ms, even if they are
        // all zero.
        for (const Vector2f& way : ways) {
            letPass(1);
            moveBy(way.d_x, way.d_y);
        }
        end == End::lifted ? static_cast<void>(release()) : ui().cancelTouch();
        // Half a second for whatever the touch has set off late, such as a glide or a delayed
        // click.
        letPass(10);
        // Once the touch is over, a window may hold the input capture only if it is one that keeps
        // it by its own rule. Any other would swallow the next touch.
        const Window* capture = ui().context().getInputCaptureWindow();
        EXPECT_TRUE(!capture || of(const_cast<Window&>(*capture)).keepsCapture());
        // Taken before the pane is destroyed, as that fires events as well.
        std::vector<std::string> names = std::exchange(m_listener->names, {});
        destroy(pane);
        // The corner lies outside the widget's area, so the next widget doesn't appear under a
        // resting pointer.
        ui().injectMousePosition(319, 239);
        letPass(2);
        return names;
    }

    // Moves the clock and the GUI by the same time without a step of the game. With no frames it
    // does nothing, which callers use for a release in the same frame.
    void letPass(int frames, int milliseconds = 50)
    {
        for (; frames > 0; --frames) {
            game.clock.advance(milliseconds);
            ui().injectTimePulse(milliseconds / 1000.f);
        }
    }

private:
    Listener* m_listener; ///< the library's
};

/// They are dragged or typed into, or go by themselves.
bool isDragged(const std::string& type)
{
    // The kinds are looked for anywhere in the name, and "RichEditbox" contains "Editbox", so it
    // has to be let through first.
    const char* const kinds[] = {"Thumb", "Titlebar", "DragContainer", "Editbox", "FrameWindow", "Tip"};
    return !type.ends_with("RichEditbox") &&
           std::ranges::any_of(kinds, [&](const char* kind) { return type.find(kind) != type.npos; });
}

TEST_F(Hands, ThatTrembleTapAndThoseThatScrollOrAreTakenAwayDoNothingElse)
{
    // The trembling finger passes (7, -5), (9, 4), (-6, 8) and (8, 3): never more than 10 pixels
    // from where it went down, though one step is over 15 long. It has as many ways as the still
    // one, so both touches last equally long. The scrolling one goes up 90 pixels.
    const std::vector<Vector2f> still(4, Vector2f(0, 0)), trembling = {{7, -5}, {2, 9}, {-15, 4}, {14, -5}},
                                                          scrolling(6, Vector2f(0, -15));
    const std::set<std::string> ofAnyTouch = {"Activated",          "Deactivated",      "MouseButtonDown",
                                              "InputCaptureGained", "InputCaptureLost", "CaretMoved"},
                                ofScrolls = {"GestureRecognized", "MouseButtonUp", "Moved", "ScrollPositionChanged",
                                             "ContentPaneScrolled"};
    std::set<std::string> ofTaps;
    eventsOf("DefaultWindow", {0, 0}, still, End::lifted); // the first touch also activates the sheet
    for (const std::string& type : test::everyWindowType()) {
        if (isDragged(type))
            continue;
        for (const Vector2f& place :
             {Vector2f(0.1f, 0.1f), Vector2f(0.1f, 0.5f), Vector2f(0.5f, 0.5f), Vector2f(0.5f, 0.9f)}) {
            SCOPED_TRACE(type + " at " + testing::PrintToString(place.d_x) + ", " + testing::PrintToString(place.d_y));
            const std::vector<std::string> tapped = eventsOf(type, place, still, End::lifted);
            // The same events in the same order, not just the same set.
            EXPECT_EQ(tapped, eventsOf(type, place, trembling, End::lifted));
            // Two empty sequences would be equal too. The check at the end of the test uses this
            // set to prove that the taps did work the widgets.
            ofTaps.insert(tapped.begin(), tapped.end());
            if (std::ranges::count(tapped, "ThumbTrackStarted")) // that is dragged
                continue;

            // MouseButtonUp is missing from the allowed events: a finger that was taken away must
            // not look like one that was lifted.
            for (const std::string& event : eventsOf(type, place, trembling, End::takenAway))
                EXPECT_TRUE(ofAnyTouch.contains(event)) << event << " though the phone has taken the finger away";
            for (const std::string& event : eventsOf(type, place, scrolling, End::lifted))
                EXPECT_TRUE(ofAnyTouch.contains(event) || ofScrolls.contains(event)) << event << " by a scroll";
        }
        takeLog(); // some complain that they have no look
    }
    EXPECT_THAT(ofTaps, testing::IsSupersetOf({"Clicked", "MouseClick", "SelectionChanged", "SegmentClicked",
                                               "TableClick", "SKillBoxClick", "LinkTextClicked", "BranchOpened",
                                               "DropListDisplayed", "ValueChanged", "PopupOpened"}));
}

TEST_F(Hands, MayTapATitleBarTwiceWhateverItLiesIn)
{
    for (const std::string& type : test::everyWindowType()) {
        SCOPED_TRACE(type);
        Window& parent = newWindow(type, ui().getGUISheet(), {0, 0, 200, 200});
        newWindow("TaharezLook/Titlebar", &parent, {0, 0, 200, 200});
        letPass(2);
        // No time passes between the two taps, so they are as close together as taps can be.
        // Nothing is expected of the result but that the program comes through it.
        for (int taps = 0; taps < 2; ++taps) {
            press(100, 100);
            release();
        }
        destroy(parent);
        letPass(2);
        takeLog();
    }
}

TEST_F(Hands, ThatHoldACountingButtonCountUntilTheyMoveOn)
{
    Window& pane = newWindow("TaharezLook/ScrollablePane", ui().getGUISheet(), {0, 0, 320, 120});
    newWindow("DefaultWindow", &pane, {0, 0, 5, 1000});
    // The sheet doesn't scroll and the pane does, so the button is tried both where a press can
    // act at once and where it might be the start of a scroll.
    for (Window* parent : {ui().getGUISheet(), &pane})
        for (const int framesHeld : {1, 20})
            for (const float way : {12.f, 60.f}) {
                SCOPED_TRACE(testing::Message() << framesHeld << " frames, then " << way << " pixels");
                Window& button = newWindow("TaharezLook/Button", parent, {10, 10, 110, 110});
                button.setMouseAutoRepeatEnabled(true);
                const int& counted = count(button, Window::EventMouseButtonDown);
                letPass(2);
                press(60, 30);
                letPass(framesHeld);
                const int whileHeld = counted;
                // One frame is 50 ms, too short for repeats; twenty are a second, and must have
                // brought more than five.
                EXPECT_EQ(whileHeld > 5, framesHeld > 10);
                // From y = 30 the finger gets to 42 or 90, and the button reaches down to 110. So
                // it is the length of the way that ends the counting, not leaving the button.
                moveBy(0, way);
                letPass(way > 30 ? 20 : 0);
                release();
                // After the long way a further second adds nothing. After the short one the
                // release may still deliver a press that was held back: a count of 0 becomes 1,
                // while a count above 0 stays.
                EXPECT_EQ(counted, whileHeld > 0 || way > 30 ? whileHeld : 1);
                destroy(button);
                letPass(2);
            }
}

TEST_F(Hands, ThatTouchWhatStillGlidesChooseWhatTheyTouch)
{
    using Pan = Gesture::CEGUIPanGestureRecognizer;

    std::set<std::string> gliding;
    for (const std::string& type : test::everyWindowType()) {
        SCOPED_TRACE(type);
        Window& widget = newWindow(type, ui().getGUISheet(), {10, 60, 210, 180});
        survive([&] { test::fill(widget); });
        for (Window* part : of(widget).children()) {
            auto* bar = dynamic_cast<Scrollbar*>(part);
            if (!bar)
                continue;
            // Long enough to leave room for a glide, whatever the widget was filled with.
            bar->setDocumentSize(1000);
            // Down is past the start, from where it springs back.
            for (const auto& [direction, framesHeld] :
                 {std::pair(Pan::Up, 5), {Pan::Up, 0}, {Pan::Down, 5}, {Pan::Down, 0}}) {
                SCOPED_TRACE(framesHeld);
                widget.show(); // drop lists are hidden at first, and after a tap
                bar->setScrollPosition(0);
                // The pan is handed straight to the bar, without a finger. Its direction travels
                // in clickCount.
                MouseEventArgs fling(bar);
                fling.clickCount = direction;
                bar->onMouseSlide(fling);
                letPass(2);
                const float touched = bar->getScrollPosition();
                press(100, 120);
                letPass(framesHeld); // on a slow phone a tap comes between two of them
                // The touch must stop the glide at once, whether frames pass under the finger or
                // not.
                EXPECT_EQ(bar->getScrollPosition(), touched);
                release();
                letPass(20);
                // A bar caught at 40 stays there; one caught at -30, past the start, springs back
                // to 0.
                EXPECT_EQ(bar->getScrollPosition(), std::max(touched, 0.f));
                // Only a fling that really moved the bar counts, so the list at the end shows that
                // these widgets did glide.
                if (touched > 0)
                    gliding.insert(type);
            }
        }
        destroy(widget);
        letPass(2);
        takeLog();
    }
    EXPECT_THAT(gliding, testing::IsSupersetOf({"TaharezLook/Listbox", "TaharezLook/ComboDropList", "TaharezLook/Tree",
                                                "TaharezLook/MultiColumnList", "TaharezLook/GroupBtnTree",
                                                "TaharezLook/Panelbox"}));
}

TEST_F(Hands, ThatTapAGlidingPaneBetweenTwoFramesStopIt)
{
    auto& pane =
        static_cast<ScrollablePane&>(newWindow("TaharezLook/ScrollablePane", ui().getGUISheet(), {0, 0, 320, 240}));
    newWindow("DefaultWindow", &pane, {0, 0, 320, 5000});
    MouseEventArgs fling(&pane);
    fling.clickCount = Gesture::CEGUIPanGestureRecognizer::Up;
    pane.onMouseSlide(fling);
    letPass(2);
    const float touched = pane.drivingScrollbar().getScrollPosition();
    EXPECT_GT(touched, 0);
    // Press and release come with no frame between them, so the pane has to stop on the touch
    // itself and not on the next pulse.
    press(100, 120);
    release();
    letPass(10);
    EXPECT_EQ(pane.drivingScrollbar().getScrollPosition(), touched);
}

TEST_F(Hands, FlingAListAsFarOnASlowPhone)
{
    const auto glide = [&](int millisecondsOfAFrame) {
        auto& list =
            static_cast<CEGUI::Listbox&>(newWindow("TaharezLook/Listbox", ui().getGUISheet(), {0, 0, 320, 240}));
        Scrollbar& bar = inertial(list.getVertScrollbar());
        bar.setDocumentSize(5000);
        press(100, 230);
        // The finger makes a move of 10 pixels every 10 ms, but the moves arrive in bundles, as
        // many as fit into a frame. With 20 ms these are ten pairs; with 125 ms they are 13 moves
        // and then 7. It is 200 pixels either way, from y = 230 up to 30.
        for (int moves = 0, time = 0; moves < 20; letPass(1, millisecondsOfAFrame))
            for (time += millisecondsOfAFrame; moves < 20 && moves * 10 < time; ++moves)
                moveBy(0, -10);
        release();
        const float letGo = bar.getScrollPosition();
        // Four seconds of gliding at either rate: 200 frames of 20 ms or 32 of 125 ms.
        letPass(4000 / millisecondsOfAFrame, millisecondsOfAFrame);
        const float way = bar.getScrollPosition() - letGo;
        destroy(list);
        letPass(2);
        return way;
    };
    // Makes sure that there is a long glide at all, or the comparison below would hold for two
    // lists that stand still.
    EXPECT_GT(glide(20), 1000);
    EXPECT_NEAR(glide(125), glide(20), 200);
}

} // namespace
