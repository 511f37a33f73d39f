// The skin and the layouts that come with the GUI library: files that nobody here wrote.

#include "base/wide_string.h"
#include "gui/widgets/standard.h"
#include "tests/gui/gui_fixture.h"

#include <random>
#include <regex>

namespace test {
namespace {

using namespace gui;

const std::filesystem::path kLibraryData = GUI_LIBRARY_DATA;

// Adds the library's own skin to the fixture's flat one. The files have to be in the storage
// before the schemes that name them are loaded, so the constructor writes first and loads last.
class LibrarySkin : public GuiTest {
protected:
    LibrarySkin() : GuiTest(1280, 720)
    {
        // Stored under lower-case names, as "/ui/schemes/taharezlook.scheme"; tests that change a
        // file must use that form.
        for (const std::string file : {"schemes/TaharezLook.scheme", "imagesets/TaharezLook.imageset",
                                       "imagesets/TaharezLook.png", "looknfeel/TaharezLook.looknfeel",
                                       "schemes/Generic.scheme", "looknfeel/Generic.looknfeel", "fonts/DejaVuSans.ttf"})
            game.storage.write("/ui/" + base::lowerAscii(file), readFile(kLibraryData / file));
        game.storage.write(
            "/ui/fonts/dejavusans-12.font",
            R"(<Font version="3" name="DejaVuSans-12" filename="DejaVuSans.ttf" type="FreeType" size="8"/>)");
        loadSkin();
    }

    // Needed again after each startGui, since a new system knows only the flat skin.
    void loadSkin()
    {
        ui().loadScheme("TaharezLook.scheme");
        ui().loadScheme("Generic.scheme");
        ui().context().setDefaultFont("DejaVuSans-12");
    }

    // Makes the layout the root in place of the fixture's sheet, so windows added to `sheet`
    // afterwards would not be seen. The step draws the new root before the picture is taken.
    plat::Image draw(const std::string& layout)
    {
        ui().setGUISheet(ui().loadWindowLayout(layout));
        game.step();
        return game.picture();
    }
};

struct LibraryLayout : LibrarySkin, testing::WithParamInterface<std::string> {};

// Draws one layout here and with the gui_reference tool, which runs on a virtual screen of the
// same 1280 by 720 pixels, and compares the two pictures byte by byte.
TEST_P(LibraryLayout, LooksAsWithTheLibrarysOwnRenderer)
{
    // By itself the library can't make a spinner: Debian builds it without regular expressions.
    const std::regex spinner(R"(<Window type="TaharezLook/Spinner"[^]*?</Window>)");
    // And our panes hide their bars on purpose.
    const std::regex pane(R"(<Window type="TaharezLook/ScrollablePane"[^>]*>)");
    const std::string layout =
        std::regex_replace(readFile(kLibraryData / "layouts" / (GetParam() + ".layout")), spinner, "");
    // $& stands for the matched opening tag, so the property becomes the first thing inside the
    // window. The tool reads this same stored file, so both sides get the same changes.
    game.storage.write("/ui/layouts/sample.layout",
                       std::regex_replace(layout, pane, R"($&<Property name="Visible" value="false"/>)"));
    const plat::Image ours = draw("sample.layout");

    const TemporaryFolder folder;
    const ToolResult run =
        runTool("xvfb-run -a -s '-screen 0 1280x720x24' " + shellWord(buildFolder() / "bin/gui_reference") + " " +
                    shellWord(kLibraryData) + " " + shellWord(game.storage.nativePath("/ui/layouts/sample.layout")) +
                    " picture",
                folder.path());
    ASSERT_EQ(run.status, 0) << run.output;
    const std::string theirs = readFile(folder / "picture");
    // The loop below uses one index for both pictures, so it must not run with different sizes.
    ASSERT_EQ(theirs.size(), ours.pixels().size());

    // Sixteen levels spread over 0 to 255 lie 255 / 15 = 17 apart, so a rounded value is allowed
    // to be off by up to one level.
    constexpr int kGlyphAlphaStep = 17; // ours have four bits of it
    size_t lit = 0, different = 0;
    for (size_t i = 0; i < theirs.size(); ++i) {
        lit += theirs[i] != 0;
        // The tool's bytes come as char, which may be signed: without the cast 200 would count as
        // -56.
        different += std::abs(static_cast<uint8_t>(theirs[i]) - ours.pixels()[i]) > kGlyphAlphaStep;
    }
    // Two black pictures would match perfectly, so enough bytes must be lit. The tolerance grows
    // with them: of 50,000 lit bytes fewer than 50 may differ.
    EXPECT_GT(lit, 10'000u);
    EXPECT_LT(different, lit / 1000);
}

TEST_P(LibraryLayout, LooksTheSameInTheOldFileForm)
{
    // The old form names our renderers, so both are drawn with those.
    const std::string scheme = "/ui/schemes/taharezlook.scheme";
    game.storage.write(scheme, std::regex_replace(game.storage.read(scheme), std::regex("Core/"), "Falagard/"));
    // The constructor has already loaded the scheme as it was, so the changed one needs a new
    // system.
    startGui();
    loadSkin();
    game.storage.write("/ui/layouts/sample.layout", readFile(kLibraryData / "layouts" / (GetParam() + ".layout")));
    const plat::Image current = draw("sample.layout");

    // The script works on the stored files in place. The picture of the current form must
    // therefore be taken before it runs.
    const ToolResult run = runTool("python3 " + shellWord(sourceFolder() / "tests/gui/write_old_form.py") + " " +
                                   shellWord(game.storage.nativePath("/ui")));
    ASSERT_EQ(run.status, 0) << run.output;
    // Proves that the files were rewritten; otherwise the test would compare the current form with
    // itself.
    ASSERT_THAT(game.storage.read("/ui/looknfeel/taharezlook.looknfeel"), testing::HasSubstr("DimOperator"));
    startGui();
    loadSkin();
    // Both pictures come from the same renderers, so there is no tolerance here.
    EXPECT_TRUE(draw("sample.layout") == current);
}

// Each value is the name of a layout file without its ending and also the name of the test, for
// which GoogleTest takes only letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Gui, LibraryLayout,
                         testing::Values("TaharezLookOverview", "Demo8", "TextDemo", "TabControlDemo",
                                         "TreeDemoTaharez"),
                         [](const auto& info) { return info.param; });

TEST_F(LibrarySkin, EachTypeOfEachSkinHasItsLook)
{
    for (const std::string folder : {"schemes", "imagesets", "looknfeel", "fonts"})
        for (const auto& file : std::filesystem::directory_iterator(kLibraryData / folder))
            if (file.exists()) // one font is a link that leads nowhere on Debian 13; no skin uses it
                game.storage.write("/ui/" + folder + "/" + base::lowerAscii(file.path().filename().string()),
                                   readFile(file.path()));
    // The remaining one needs classes that the library has in a module of their own.
    for (const char* skin :
         {"AlfiskoSkin", "GameMenu", "HUDDemo", "OgreTray", "SampleBrowser", "VanillaSkin", "WindowsLook"})
        ASSERT_TRUE(ui().loadScheme(skin + std::string(".scheme")));
    std::vector<std::string> types;
    for (auto type = CEGUI::WindowFactoryManager::getSingleton().getFalagardMappingIterator(); !type.isAtEnd(); ++type)
        types.push_back(toUtf8(type.getCurrentKey()));
    // The loop below would pass with no types at all, so a low count has to fail.
    EXPECT_GT(types.size(), 150);
    for (const std::string& type : types) {
        SCOPED_TRACE(type);
        Window& window = add(type, {0, 0, 300, 200});
        EXPECT_EQ(window.getType(), type);
        ui().renderGUI();
        // Touches ten pixels inside the top left, top right and bottom right corners of the
        // window.
        for (const Vector2f& point : {Vector2f(10, 10), Vector2f(290, 10), Vector2f(290, 190)})
            press(point.d_x, point.d_y), release();
        // Lets what the touches began go on for a while before the window is destroyed.
        ui().injectTimePulse(0.3f);
        destroy(window);
    }
}

TEST_F(LibrarySkin, OldWordsForCentredTextAreUnderstood)
{
    const std::tuple<std::string, std::string, const char*> cases[] = {
        {"HorzFormatting", "HorzCentred", "CentreAligned"},
        {"HorzFormatting", "HorzJustified", "Justified"},
        {"HorzFormatting", "WordWrapCentred", "WordWrapCentreAligned"},
        {"VertFormatting", "VertCentred", "CentreAligned"},
    };
    // Each old word goes in through a layout file and is read back as the current word, so both
    // the parsing and the value the window reports are covered.
    for (const auto& [property, old, current] : cases) {
        game.storage.write("/ui/layouts/label.layout",
                           "<GUILayout><Window Type='TaharezLook/StaticText'><Property Name='" + property +
                               "' Value='" + old + "'/></Window></GUILayout>");
        EXPECT_EQ(ui().loadWindowLayout("label.layout")->getProperty(property), current);
    }
}

// For the sanitizers, mostly: touches, text and time meet windows that come, go, hide and turn modal.
TEST_F(LibrarySkin, RandomUseLeavesNothingStuck)
{
    game.storage.write("/ui/layouts/sample.layout", readFile(kLibraryData / "layouts/TaharezLookOverview.layout"));
    ui().context().setDefaultTooltipType("TaharezLook/Tooltip");
    // The fixed seed lets a failing run be repeated.
    std::mt19937 random(1);
    // Stays left of 830 and above 620, so that no random point falls on the button that is checked
    // after each round.
    const auto point = [&] { return Vector2f(random() % 830, random() % 620); };
    // Climbs from a widget's inner parts to the widget itself. If that is the root, a new edit box
    // is given instead, so the moves below never hide, disable or destroy the sheet.
    const auto anyWindow = [&] {
        Window* window = ui().getTargetWndAtPosition(point(), true);
        while (window->isAutoWindow())
            window = window->getParent();
        return window->getParent() ? window : &add("TaharezLook/Editbox", {point(), Sizef(90, 30)});
    };
    const std::function<void()> moves[] = {
        [&] { press(point().d_x, point().d_y); },
        [&] { press(point().d_x, point().d_y), release(); },
        [&] { release(); },
        [&] { moveBy(random() % 80 - 40.f, random() % 80 - 40.f); },
        [&] { ui().injectMouseDrag(1 + random() % 3, point().d_x, point().d_y, 0); },
        [&] { ui().injectString("12"), ui().injectKeyDown(CEGUI::Key::Backspace); },
        [&] { ui().injectTimePulse(0.3f); },
        [&] { of(anyWindow()).EnableDrag(true); },
        [&] { of(anyWindow()).setModal(random() % 4 == 0); },
        [&] { anyWindow()->setVisible(random() % 4); },
        [&] { anyWindow()->setEnabled(random() % 4); },
        [&] { of(anyWindow()).d_destroyAfterLifeTime = true; },
    };
    // The windows of a round are new, but pointer, capture and modal state carry over from one
    // round to the next.
    for (int round = 0; round < 5; ++round) {
        Window* overview = ui().loadWindowLayout("sample.layout");
        of(overview).SetDisplaySizeChangePosEnable(false);
        sheet->addChild(overview);
        for (int move = 1; move <= 300; ++move) {
            moves[random() % std::size(moves)]();
            if (move % 50 == 0)
                game.step();
        }
        // Clears away what is left of the round, hidden and modal windows included. A fresh button
        // must then click exactly once, which it wouldn't if something still held the capture or
        // blocked the input.
        of(sheet).cleanupNonAutoChildren();

        const int& clicks = count(add("Button", {900, 650, 1000, 700}), CEGUI::PushButton::EventClicked);
        tap(950, 670);
        EXPECT_EQ(clicks, 1) << round;
    }
}

TEST_F(LibrarySkin, AFrameFollowsItsTitleBarButStaysWithinReach)
{
    Window& frame = add("TaharezLook/FrameWindow", {100, 100, 400, 300});
    press(120, 110);
    moveBy(50, 20);
    EXPECT_EQ(frame.getPixelPosition(), Vector2f(150, 120));
    // Far beyond the right edge: the frame stops at 1280 - 30 = 1250, so 30 pixels of it can still
    // be reached. The height doesn't change.
    moveBy(2000, 0);
    release();
    EXPECT_EQ(frame.getPixelPosition(), Vector2f(1250, 120));
}

TEST_F(LibrarySkin, ATapOnAFixedTitleBarLeavesThePointerFree)
{
    add("TaharezLook/FrameWindow", {100, 100, 400, 300}).setProperty("DragMovingEnabled", "False");
    tap(120, 110);
    // If the tap had begun a drag that confines the pointer, it could not get to this point.
    ui().injectMousePosition(700, 500);
    EXPECT_EQ(ui().pointerPosition(), Vector2f(700, 500));
}

TEST_F(LibrarySkin, ADropListStaysOpenForTheNextTap)
{
    auto& box = static_cast<CEGUI::Combobox&>(add("TaharezLook/Combobox", {100, 100, 300, 300}));
    // The list takes over the item and deletes it.
    box.addItem(new CEGUI::ListboxTextItem("north"));
    const Vector2f button = of(box.getPushButton()).GetScreenPosOfCenter();
    // An open list closes by a second tap on its button as well as by one elsewhere. Each round
    // leaves it closed for the next.
    for (const Vector2f& beside : {button, Vector2f(600, 500)}) {
        tap(button.d_x, button.d_y);
        EXPECT_TRUE(box.isDropDownListVisible());
        tap(beside.d_x, beside.d_y);
        EXPECT_FALSE(box.isDropDownListVisible());
    }
    tap(button.d_x, button.d_y);
    ASSERT_TRUE(box.isDropDownListVisible());

    const Vector2f list = box.getDropList()->getPixelPosition();
    // Just inside the top left corner of the list, where its only item lies.
    tap(list.d_x + 20, list.d_y + 14);
    EXPECT_EQ(box.getText(), "north");
    EXPECT_FALSE(box.isDropDownListVisible());
}

TEST_F(LibrarySkin, ASpinnerWritesShortNumbers)
{
    auto& spinner = static_cast<Spinner&>(add("TaharezLook/Spinner", {0, 0, 100, 30}));
    spinner.setTextInputMode(Spinner::FloatingPoint);
    spinner.setMaximumValue(1e12);
    // No trailing zeros and no point for whole numbers, and at most nine decimals for a third.
    const std::pair<double, const char*> cases[] = {{1.5, "1.5"}, {20, "20"}, {-1. / 3, "-0.333333333"}};
    for (const auto& [value, text] : cases) {
        spinner.setCurrentValue(value);
        EXPECT_EQ(spinner.getChild(Spinner::EditboxName)->getText(), text);
    }
}

TEST_F(LibrarySkin, ATooltipStandsAboveTheFingerWhereThereIsRoom)
{
    ui().context().setDefaultTooltipType("TaharezLook/Tooltip");
    add("Panel", {0, 0, 50, 50}).setProperty("Tooltip", "near the corner");
    add("Panel", {400, 400, 500, 500}).setProperty("Tooltip", "in the open");
    const Window& tip = *ui().context().getDefaultTooltipObject();

    ui().injectMousePosition(450, 460);
    game.advance(500);
    EXPECT_TRUE(tip.isVisible());
    // With room around the finger, the tip's bottom right corner is at the finger, so the tip lies
    // above and to the left of it.
    EXPECT_EQ(tip.getUnclippedOuterRect().get().d_max, Vector2f(450, 460));
    ui().injectMousePosition(5, 6);
    // There is no room above (5, 6), so the tip's top left corner goes to the finger instead. It
    // follows the move at once, with no time passing.
    EXPECT_EQ(tip.getPixelPosition(), Vector2f(5, 6));
}

TEST_F(LibrarySkin, AMultiLineBoxTakesTheKeyboardsLine)
{
    Window& box = add("TaharezLook/MultiLineEditbox", {100, 100, 400, 300});
    // No tap comes first: the new box has to take the text without one, line break included.
    ui().injectString("one\ntwo");
    ui().injectChar(U'三');
    EXPECT_EQ(toUtf8(of(box).editedText()), "one\ntwo三");
}

TEST_F(LibrarySkin, EveryKindOfWindowTakesOurAdditions)
{
    Window& other = add("Panel", {0, 0, 1280, 720});
    // It covers the whole screen and is already on top, so a window gets in front of it only if
    // TopMost really works.
    other.setAlwaysOnTop(true);
    int kinds = 0;
    for (auto mapping = CEGUI::WindowFactoryManager::getSingleton().getFalagardMappingIterator(); !mapping.isAtEnd();
         ++mapping, ++kinds) {
        SCOPED_TRACE(mapping.getCurrentKey());
        Window& window = add(mapping.getCurrentKey().c_str(), {0, 0, 200, 100});
        window.show();
        window.setProperty("TopMost", "True");
        EXPECT_TRUE(window.isInFront(other));

        of(window).setModal(true);
        // While another window is modal, this one is made fully transparent; it must come back
        // once that window has gone.
        EXPECT_EQ(other.getAlpha(), 0);

        window.setProperty("CreateEffectType", "Drop");
        of(window).BeginCreateEffect();
        of(window).d_destroyAfterLifeTime = true;
        // Six pulses make 1.2 s. By then the window, whose centre was at (100, 50), must stand in
        // the middle of the screen, at (640, 360).
        for (int frame = 0; frame < 6; ++frame)
            ui().injectTimePulse(0.2f);
        EXPECT_NEAR(of(window).GetScreenPosOfCenter().d_x, 640, 1);
        EXPECT_NEAR(of(window).GetScreenPosOfCenter().d_y, 360, 1);

        // Long enough for the window to reach the end of its life and destroy itself, so `window`
        // must not be used after this. Only the panel is left for the next kind.
        ui().injectTimePulse(3);
        EXPECT_EQ(sheet->getChildCount(), 1u);
        EXPECT_EQ(other.getAlpha(), 1);
    }
    EXPECT_GT(kinds, 40);
}

} // namespace
} // namespace test
