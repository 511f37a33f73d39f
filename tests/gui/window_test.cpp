/*
 * Tests what the client adds to the library's windows: lookup by name, layers, placement on
 * displays of other sizes, companions, properties, changes of look and the shield. Windows from
 * create() stand alone until a test puts them on the sheet, while add() and panel() give ones that
 * are already in place. The extra behaviour is reached through of(window), and results are read
 * back as pixel places, stacking order, event counts or drawn colours. The expected numbers rest
 * on a sheet of 1024 x 768 unless a test changes the display size.
 */
#include "gui/system/window_types.h"
#include "gui/widgets/buttons.h"
#include "gui/window/property_access.h"
#include "tests/every_widget/every_widget.h"
#include "tests/gui/gui_fixture.h"

namespace test {
namespace {

using namespace gui;

class Windows : public GuiTest {
protected:
    // The window has no parent yet, which lets a test set its area and properties before it meets
    // the sheet.
    Window& create(const String& type = "Plain/Panel", const String& name = {})
    {
        return *CEGUI::WindowManager::getSingleton().createWindow(type, name);
    }

    /// The texts of the sheet's children, from the lowest up.
    std::string order() const
    {
        std::string texts(sheet->getChildCount(), ' ');
        // Each child writes the first letter of its text at its own Z index. This needs a text in
        // every child and indices that run from 0 without gaps.
        for (size_t i = 0; i < texts.size(); ++i)
            texts[sheet->getChildAtIdx(i)->getZIndex()] = static_cast<char>(sheet->getChildAtIdx(i)->getText()[0]);
        return texts;
    }

    // Unclipped, so that a place partly outside the display is reported as it is.
    static Rectf placeOf(const Window& window) { return window.getUnclippedOuterRect().get(); }
};

TEST_F(Windows, EveryTypeHasOurAdditions)
{
    int types = 0;
    for (auto factory = CEGUI::WindowFactoryManager::getSingleton().getIterator(); !factory.isAtEnd();
         ++factory, ++types) {
        const String type = factory.getCurrentKey();
        // The cast fails for a type that was registered without our additions, and the message
        // then names it.
        EXPECT_TRUE(dynamic_cast<WindowExtras*>(&create(type))) << type;
    }
    EXPECT_GE(types, 37);
    EXPECT_TRUE(canCreateWindow("DefaultGUISheet"));
    EXPECT_FALSE(canCreateWindow("TaharezLook/Nothing"));
}

TEST_F(Windows, AreFoundByTheirNamesWhileTheyLive)
{
    Window& older = create("Plain/Panel", "shop/list");
    // Two windows may share a name. The newer one is found while it lives, and the older one comes
    // to light again when it goes.
    Window& newer = create("Plain/Button", "shop/list");
    // An automatic child is found by its parent's name followed by its own, and not by its own
    // alone.
    Window* automatic = newer.createChild("Plain/Panel", "__auto_bar__");
    EXPECT_EQ(findWindow<PushButton>("shop/list"), &newer);
    EXPECT_EQ(findWindow("shop/list__auto_bar__"), automatic);
    EXPECT_EQ(findWindow("__auto_bar__"), nullptr);

    destroy(newer);
    EXPECT_EQ(findWindow("shop/list"), &older);
    older.setName("bag");
    EXPECT_EQ(findWindow("shop/list"), nullptr);
    EXPECT_EQ(findWindow("bag"), &older);
}

TEST_F(Windows, StayInTheirLayers)
{
    const auto named = [&](const char* letter, const char* kind = "Panel") -> Window& {
        Window& window = add(kind, {0, 0, 100, 100});
        window.setText(letter);
        return window;
    };
    named("m", "TaharezLook/MessageTip");
    Window& top = named("T");
    // The child's flag lifts its whole parent: "T" is never made topmost itself, yet it stands
    // above "a". The button doesn't show up in order(), which reads the sheet's direct children.
    of(add("Button", {0, 0, 9, 9}, &top)).setTopMost(true);
    Window& alsoTop = named("U");
    alsoTop.setAlwaysOnTop(true);
    // Topmost outranks always-on-top, so with both flags "U" belongs to the higher layer.
    of(alsoTop).setTopMost(true);
    Window& above = named("a");
    above.setAlwaysOnTop(true);
    Window& first = named("1");
    Window& bottom = named("b");
    of(bottom).setAlwaysOnBottom(true);
    Window& second = named("2");
    EXPECT_EQ(order(), "b12aTUm");

    // Each window moves within its layer. "T" passes "U" and "1" passes "2", but "a" stays below
    // both topmost windows and "b" stays at the bottom.
    for (Window* window : {&top, &above, &first, &bottom})
        window->moveToFront();
    EXPECT_EQ(order(), "b21aUTm");
    for (Window* window : {&top, &above, &first})
        window->moveToBack();
    EXPECT_EQ(order(), "b12aTUm");
    // "T" falls back among the ordinary windows, above "1", and then "2" is moved in front of it.
    of(top).setTopMost(false);
    second.moveToFront();
    EXPECT_EQ(order(), "b1T2aUm");
}

TEST_F(Windows, KeepTheirSizeAndTheirDistanceFromTheCentreOnOtherDisplays)
{
    struct Case {
        const char *area, *property, *value;
        Rectf onSmall, onLarge;
    };
    // Sizes and distances from the centre are taken at 1024 x 768. In the first case half of that
    // is 512 x 384, and centred on 800 x 600 it starts at 400 - 256 = 144 and 300 - 192 = 108. In
    // the second the left edge lies 502 left of the centre, which gives -102 and is pulled in to
    // 0. The larger display goes on from there: 400 left of its centre is 640 - 400 = 240.
    const Case cases[] = {
        {"{{0.25,0},{0.25,0},{0.75,0},{0.75,0}}", "Text", "", {144, 108, 656, 492}, {384, 208, 896, 592}},
        {"{{0,10},{0,700},{0,110},{0,750}}", "Text", "", {0, 550, 100, 600}, {240, 650, 340, 700}},
        {"{{0,0},{0,334},{0,100},{0,434}}",
         "HorizontalAlignment",
         "Centre",
         {350, 250, 450, 350},
         {590, 350, 690, 450}},
        {"{{0,0},{0,0},{1,0},{1,0}}", "DisplaySizeChangePosEnabled", "False", {0, 0, 800, 600}, {0, 0, 1280, 800}},
    };
    for (const Case& test : cases) {
        ui().notifyDisplaySizeChanged({800, 600});
        Window& window = create();
        window.setProperty("UnifiedAreaRect", test.area);
        window.setProperty(test.property, test.value);
        sheet->addChild(&window);
        // The adjustment must happen once. If adding the window again repeated it, the place would
        // shift a second time.
        sheet->removeChild(&window);
        sheet->addChild(&window);
        EXPECT_EQ(placeOf(window), test.onSmall);
        Rectf whenTold;
        // The place is read inside the handler because the windows must have moved before
        // subscribers hear of the change.
        on(CEGUI::System::getSingleton(), "DisplaySizeChanged", [&] { whenTold = placeOf(window); });
        ui().notifyDisplaySizeChanged({1280, 800});
        // The handler refers to variables of this pass, so it has to go before the next one.
        CEGUI::System::getSingleton().removeEvent("DisplaySizeChanged");
        EXPECT_EQ(whenTold, test.onLarge);
    }
}

TEST_F(Windows, OneLargerThanTheDisplayComesToRest)
{
    Window& window = add("Panel", {0, 0, 2000, 100});
    window.setMaxSize({{9, 0}, {9, 0}});
    // Every correction raises EventMoved and so checks again. A window too wide for both edges
    // could be sent back and forth without end. It has to settle with its right edge at 1024,
    // which puts the left one at 1024 - 2000 = -976.
    on(window, Window::EventMoved, [&] { of(window).CheckWndPos(); });
    of(window).CheckWndPos();
    EXPECT_EQ(placeOf(window), Rectf(-976, 0, 1024, 100));
}

TEST_F(Windows, ADraggedOneStaysWithinReachAndItsCompanionFollows)
{
    Window& window = add("Panel", {100, 100, 300, 200});
    Window& companion = add("Panel", {0, 0, 50, 50});
    // The child isn't moved itself. Its count shows that a move of the parent is passed down.
    const int& moves = count(add("Panel", {0, 0, 9, 9}, &window), EventScreenAreaChange);
    of(window).SetAlignWindow(&companion, WindowAlignType::Right);
    EXPECT_EQ(companion.getPixelPosition(), Vector2f(300, 100));

    // This asks for (-190, 2100). At least 30 pixels must stay in reach, so x stops at 30 - 200 =
    // -170 and y at 768 - 30 = 738. The companion stands at the right edge, -170 + 200 = 30.
    of(window).offsetPixelPosition({-290, 2000});
    EXPECT_EQ(window.getPixelPosition(), Vector2f(-170, 738));
    EXPECT_EQ(companion.getPixelPosition(), Vector2f(30, 738));
    EXPECT_GT(moves, 0);

    of(companion).cleanupAllEvent();
    destroy(companion);
    game.step();
    // Moving the window now must no longer reach for the companion that was destroyed.
    of(window).CenterInParent();
    EXPECT_EQ(of(window).GetScreenPosOfCenter(), Vector2f(512, 384));
}

TEST_F(Windows, PropertiesReadBackWhatTheyMean)
{
    struct Case {
        const char *name, *before, *set, *after;
    };
    // All cases share one button, so the order counts: a second row for a property starts from
    // what the first one left. Values that aren't known read back as the default, as "Up" gives an
    // empty text and "Huge" gives "Auto".
    const Case cases[] = {
        {"TopMost", "False", "True", "True"},        {"EnableSound", "True", "False", "False"},
        {"ModalState", "False", "True", "True"},     {"CloseSoundResource", "", "a.mp3", "a.mp3"},
        {"CreateEffectType", "", "Right", "Right"},  {"CreateEffectType", "Right", "Up", ""},
        {"CloseEffectType", "", "ZoomIn", "ZoomIn"}, {"AllowModalStateClick", "True", "False", "False"},
        {"SizeType", "Auto", "Big", "Big"},          {"SizeType", "Big", "Huge", "Auto"},
    };
    Window& button = add("Button", {0, 0, 200, 50});
    for (const Case& test : cases) {
        EXPECT_EQ(button.getProperty(test.name), test.before) << test.name;
        button.setProperty(test.name, test.set);
        EXPECT_EQ(button.getProperty(test.name), test.after) << test.name;
    }
    button.setProperty("SizeType", "Normal");
    EXPECT_EQ(button.getPixelSize(), Sizef(80, 22));
    button.setProperty("SizeType", "Image");
    EXPECT_EQ(button.getPixelSize(), Sizef(4, 4));
}

TEST_F(Windows, TakeAnotherLookAlsoWhereTheGameSetsProperties)
{
    ui().loadScheme("TaharezLook.scheme");
    // Returns the message of the exception that a change of renderer and look ends in, or an empty
    // text. A change may fail, but it must fail in the same way whether or not the game has used
    // the window.
    const auto mistake = [&](const auto& type, const auto& other, bool isUsed) {
        // Both runs use the same name, so that a message which mentions it compares equal. The
        // window is destroyed at the end to free the name.
        Window& window = create(type.d_windowType, "window");
        if (isUsed)
            standInForMissingProperties(window);
        std::string mistake;
        try {
            window.setWindowRenderer(other.d_rendererType);
            window.setLookNFeel(other.d_lookName);
        } catch (const CEGUI::Exception& failure) {
            mistake = toUtf8(failure.getMessage());
        }
        if (isUsed) {
            EXPECT_NO_THROW(window.setProperty("NormalImage", ""));
        }
        destroy(window);
        return mistake;
    };
    const auto types = CEGUI::WindowFactoryManager::getSingleton().getFalagardMappingIterator();
    for (auto type = types; !type.isAtEnd(); ++type)
        for (auto other = types; !other.isAtEnd(); ++other) {
            const auto &from = type.getCurrentValue(), &to = other.getCurrentValue();
            // A look is tried just on types that are built on the same base class.
            if (from.d_baseType == to.d_baseType) {
                EXPECT_EQ(mistake(from, to, true), mistake(from, to, false)) << from.d_windowType << to.d_windowType;
            }
        }
    takeLog();
}

TEST_F(Windows, TheShieldHidesThemForAWhile)
{
    Window& shown = panel({0, 0, 10, 10}, "FFFF0000");
    Window& hidden = panel({20, 0, 30, 10}, "FFFF0000");
    of(panel({40, 0, 50, 10}, "FFFF0000")).d_takesPartInShield = false;
    hidden.hide();
    const int& events = count(shown, Window::EventHidden);
    game.step();

    // Shielding twice must not take the windows that are already shielded for ones that were
    // hidden before, since a single ShowAll has to bring them back.
    of(sheet).ShieAll();
    of(sheet).ShieAll();
    EXPECT_EQ(areaOf(kRed), Rectf(40, 0, 50, 10));
    of(sheet).ShowAll();
    // This is the area around all red pixels, so it can't tell whether the panel between the two
    // others is drawn. That is why the hidden one is asked directly.
    EXPECT_EQ(areaOf(kRed), Rectf(0, 0, 50, 10));
    EXPECT_FALSE(hidden.isVisible());
    // Handlers of EventHidden must not take the shield for a real closing.
    EXPECT_EQ(events, 0);
}

TEST_F(Windows, CleaningUpSparesAutomaticChildren)
{
    Window& parent = add("Panel", {0, 0, 10, 10});
    add("Panel", {0, 0, 5, 5}, &parent);
    // The automatic child stands between two others, so a loop that loses its place when it
    // removes a child would be noticed.
    add("Panel", {0, 0, 5, 5}, &parent).setAutoWindow(true);
    add("Panel", {0, 0, 5, 5}, &parent);
    of(parent).cleanupNonAutoChildren();
    EXPECT_EQ(parent.getChildCount(), 1u);
    EXPECT_FALSE(of(parent).isExistNonAutoChildren());
}

TEST_F(Windows, TellOfEachThatIsPutIntoThem)
{
    ui().loadScheme("TaharezLook.scheme");
    addMenuLooks();
    for (const std::string& type : everyWindowType())
        for (const char* added : {"DefaultWindow", "Menus/MenuItem"}) { // which some keep in a part, or refuse
            Window& window = newWindow(type, sheet, {0, 0, 100, 100});
            // Counting starts after the window has been made, so the parts that it creates for
            // itself aren't included.
            const int& told = count(window, Window::EventChildAdded);
            newWindow(added, &window, {0, 0, 10, 10});
            // Exactly once: neither silence when the child goes into an inner part, nor a second
            // report from that part.
            EXPECT_EQ(told, 1) << added << " in " << type;
            destroy(window);
            takeLog();
        }
}

/// Where a row's or a column's children stand after `layout`, and how large it is.
std::vector<String> placesIn(Window& container, const std::function<void()>& layout)
{
    // A layout changes the container's size, so both runs have to start from the same one.
    container.setProperty("Size", "{{0,300},{0,200}}");
    layout();
    // The container's size comes first, so the children's places begin at index 1.
    std::vector<String> places{container.getProperty("Size")};
    for (size_t index = 0; index < container.getChildCount(); ++index)
        places.push_back(container.getChildAtIdx(index)->getProperty("Position"));
    return places;
}

TEST_F(Windows, StandInRowsAndColumnsAsTheLibraryPlacesThem)
{
    const auto compare = [this]<class Library>(Library& container) {
        for (const char* size : {"{{0,40},{0,50}}", "{{0.5,3},{0.1,7}}", "{{0,90},{0.6,0}}"}) {
            Window& child = add("Panel", {0, 0, 1, 1}, &container);
            child.setProperty("Size", size);
            // Margins that differ on every side, one of them partly relative, show a mix-up of
            // sides or a lost scale.
            child.setMargin({{0, 2}, {0.1f, 3}, {0, 5}, {0, 7}});
        }
        const auto places = placesIn(container, [&] { container.layout(); });
        // Naming the class in the call bypasses the override and runs the library's own layout on
        // the same children.
        EXPECT_EQ(places, placesIn(container, [&] { container.Library::layout(); }));
        // Guards against two layouts that agree because neither moved anything.
        EXPECT_NE(places[1], places[2]);
    };
    compare(dynamic_cast<CEGUI::HorizontalLayoutContainer&>(create("HorizontalLayoutContainer")));
    compare(dynamic_cast<CEGUI::VerticalLayoutContainer&>(create("VerticalLayoutContainer")));
}

TEST_F(Windows, TwoThatFollowEachOtherComeToRest)
{
    Window& first = add("Panel", {100, 100, 200, 200});
    Window& second = add("Panel", {0, 0, 50, 50});
    of(first).SetAlignWindow(&second, WindowAlignType::Right);
    // Now each window's move asks the other to move. The chain has to end, and with the second
    // still at the right of the first, which is 100 wide.
    of(second).SetAlignWindow(&first, WindowAlignType::Below);
    EXPECT_EQ(second.getPixelPosition(), first.getPixelPosition() + Vector2f(100, 0));
}

} // namespace
} // namespace test
