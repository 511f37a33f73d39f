/*
 * Drives form widgets in a running GUI and checks what a player or a script notices of them: the
 * text that is kept, the events that are counted, the pixels that are drawn. A test adds its
 * widgets, acts on them by calls, properties, taps or a piece of Lua, and compares the outcome.
 * The counters that count returns are references that keep rising, so the place where a test asks
 * for one decides which events it sees. The tests on tab controls share a control with two pages,
 * which their fixture builds anew before each test body.
 */
#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/editbox.h"
#include "gui/widgets/group_button.h"
#include "gui/widgets/lists/listbox.h"
#include "gui/widgets/lists/tree.h"
#include "gui/widgets/progress_bars.h"
#include "tests/support/colours.h"
#include "tests/ui/widget_fixture.h"

namespace {

using namespace gui;
using FormWidgets = test::Widgets;

TEST_F(FormWidgets, ANumberBoxKeepsWithinItsLimit)
{
    // A number above the limit becomes the limit, even one of 23 digits that no int64_t could
    // hold. Leading zeros go, so "007" becomes "7", unless keepsForm is set. A limit of -1 means
    // none, and the digits then survive at a length that no integer type here could carry.
    const struct {
        int64_t limit;
        bool keepsForm;
        const char *typed, *shown;
    } cases[] = {
        {99, false, "150", "99"}, {99, false, "007", "7"},
        {99, true, "007", "007"}, {99, false, "99999999999999999999999", "99"},
        {99, false, "1x", ""},    {-1, false, "0099999999999999999999999", "99999999999999999999999"},
    };
    auto& box = add<Editbox>("Editbox", {0, 0, 300, 48});
    const int& refusals = count(box, "InvalidEntryAttempted");
    for (const auto& [limit, keepsForm, typed, shown] : cases) {
        // Emptied first, so that the digits of the case before are not joined to the new ones.
        box.setText("");
        box.SetOnlyNumberMode(true, limit, keepsForm);
        box.InsertStringInCarat(typed);
        EXPECT_EQ(box.getText(), shown) << typed;
    }
    // Only "1x" counts as refused. Cutting 150 down to 99 changes an entry but does not refuse it.
    EXPECT_EQ(refusals, 1);
}

TEST_F(FormWidgets, TypedTextLosesItsTags)
{
    auto& line = add<Editbox>("Editbox", {0, 0, 300, 48});
    auto& lines = add<MultiLineEditbox>("MultiLineEditbox", {0, 50, 300, 200});
    // A known tag is dropped and an escaped bracket loses its backslash. What only looks like a
    // tag, such as b='c' in brackets or a lone bracket at the end, stays as text.
    for (const auto& [typed, kept] :
         {std::pair("[colour='FFFF0000']red", "red"), {"[border='FF000000']\\[a] [b='c'] [", "[a] [b='c'] ["}}) {
        for (Window* box : std::initializer_list<Window*>{&line, &lines}) {
            box->setText(typed);
            EXPECT_EQ(of(*box).editedText(), kept);
        }
    }
}

TEST_F(FormWidgets, TheClipboardGetsNoSecret)
{
    String clipboard;
    // A local string serves as the clipboard, so the test neither reads nor changes that of the
    // machine.
    gui::system().hooks.copyToClipboard = [&](const String& text) { clipboard = text; };
    gui::system().hooks.textFromClipboard = [&](String& text) { text = clipboard; };
    auto& box = add<Editbox>("Editbox", {0, 0, 300, 48});
    box.setText("abcd");
    box.setSelection(1, 3);
    box.HandleCopyToClipBoard();
    box.setTextMasked(true);
    box.SelectAll();
    box.HandleCopyToClipBoard();
    box.HandlePasteFromClipBoard();
    // The paste brings "bc", characters 1 and 2 of "abcd", copied before the masking. Had the
    // masked copy put the whole text on the clipboard, the result would differ.
    EXPECT_EQ(box.getText(), "bc");
}

// The first two buttons keep the default group, which the end of the test shows to be 0, while the
// third starts selected in group 2.
TEST_F(FormWidgets, OneButtonOfAGroupIsSelectedAndOnlyThatIsTold)
{
    auto& first = add<GroupButton>("GroupButton", {0, 0, 100, 50});
    auto& second = add<GroupButton>("GroupButton", {100, 0, 200, 50});
    auto& stranger = add<GroupButton>("GroupButton", {200, 0, 300, 50});
    stranger.setProperty("GroupID", "2");
    stranger.setProperty("Selected", "True");
    const int& changes = count(first, "SelectStateChanged");
    // The first tap selects the first button, which is told. The second finds it selected already.
    // The third moves the selection to the second button, and the first loses it without an event,
    // hence one change in all.
    for (const float x : {50, 50, 150})
        tapAt({x, 25});
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(first.getSelectedButtonInGroup(), &second);
    EXPECT_TRUE(stranger.isSelected());
    // A button that is selected when it joins a group becomes the selected one there, in place of
    // the second button.
    stranger.setGroupID(0);
    EXPECT_EQ(first.getSelectedButtonInGroup(), &stranger);
}

TEST_F(FormWidgets, ABarShowsOneValueFromEachSide)
{
    auto& bar = add<ProgressBarTwoValue>("ProgressBarTwoValue", {0, 0, 100, 20});
    // Without a frame the whole width of 100 pixels belongs to the values, so 0.4 ends at pixel
    // 40.
    bar.SetFrameEnable(false);
    bar.setProgress(0.7f);
    bar.setReverseProgress(0.5f);
    // The value from the right gets only what the left one leaves: 1 - 0.7 = 0.3, although 0.5 was
    // asked for.
    EXPECT_FLOAT_EQ(bar.getReverseProgress(), 0.3f);
    bar.setProgress(0.4f);
    bar.setReverseProgress(0.2f);
    step();
    std::vector<int> edges;
    // Looks along row 10 for neighbours whose second-lowest colour byte differs by more than 20,
    // so that soft shading does not count. The left value ends at 40 and the right one, 0.2 wide,
    // begins at 100 - 20 = 80.
    for (int x = 1; x < 100; ++x)
        if (std::abs(int(pixel(x, 10) >> 8 & 0xFF) - int(pixel(x - 1, 10) >> 8 & 0xFF)) > 20)
            edges.push_back(x);
    EXPECT_THAT(edges, testing::ElementsAre(40, 80));
}

TEST_F(FormWidgets, TheValueThatAWindowHasCostsNoRedraw)
{
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"StaticText", "Text", "Same"},
        {"StaticText", "TextColours", "FF102030"},
        {"Button", "Text", "Same"},
        {"ProgressBar", "Text", "5/10"},
        {"ProgressBar", "CurrentProgress", "0.5"},
        {"ProgressBarTwoValue", "CurrentProgress", "0.5"},
    };
    for (const auto& [look, property, value] : cases) {
        Window& widget = add(look, {0, 0, 200, 40});
        // Asked for before the first frame, so the one redraw expected below is the first drawing.
        // The two later frames set the same value again and must add none.
        const int& redraws = count(widget, Window::EventRenderingStarted);
        for (int frame = 0; frame < 3; ++frame) {
            widget.setProperty(property, value);
            step();
        }
        EXPECT_EQ(redraws, 1) << look << ' ' << property;
    }
}

TEST_F(FormWidgets, ALabelHasATitleStyleAndAnImageItsOwnSize)
{
    Window& label = add("StaticText", {0, 0, 200, 40});
    label.setProperty("HorzFormatting", "HorzCentred");
    // The property takes the name HorzCentred but gives the value back as CentreAligned.
    EXPECT_EQ(label.getProperty("HorzFormatting"), "CentreAligned");
    label.setProperty("Title", "True");
    label.setText("H");
    step();
    EXPECT_TRUE(test::sameColour(pixel(100, 19), 0xFF422813, 16)) << "the bar of the H, halfway down";
    EXPECT_EQ(label.getFont()->getName(), "hkhb-14");

    Window& image = add("StaticImage", {0, 50, 200, 250});
    image.setProperty("Image", "set:BaseControl image:ItemLock");
    image.setProperty("FrameEnabled", "True");
    image.setProperty("ImageSizeEnable", "False");
    // With ImageSizeEnable off the window gives up the 200 by 200 it was added with and becomes 88
    // by 85.
    EXPECT_EQ(image.getPixelSize(), Sizef(72 + 16, 72 + 13));
}

// Gives each test a tab control with two pages, of which the first one's tab lies at the left end
// or, with tabs at the left, on top.
class TabControls : public FormWidgets {
protected:
    void SetUp() override
    {
        // Comes first, because add needs the GUI that the base fixture sets up.
        FormWidgets::SetUp();
        tabs = &add<CEGUI::TabControl>("TabControl", {0, 0, 400, 300});
        for (const char* name : {"Near", "Far away"}) {
            Window& page = add("StaticText", {0, 0, 100, 100});
            page.setText(name);
            tabs->addTab(&page);
        }
    }

    // Filled by SetUp, so the test bodies use it without a check for null.
    CEGUI::TabControl* tabs = nullptr;
};

TEST_F(TabControls, AlsoStandAtTheLeft)
{
    tabs->setProperty("TabPanePosition", "Left");
    // At the left the tabs stand below each other, 52 high each, so the middle of the second is at
    // 52 + 26 = 78.
    tapAt({30, 52 + 26});
    EXPECT_EQ(tabs->getSelectedTabIndex(), 1u);
    // The page has to begin to the right of the column of tabs. Back at the top, it begins at 0
    // again.
    EXPECT_GT(tabs->getTabContentsAtIndex(1)->getUnclippedOuterRect().get().left(), 60);
    tabs->setProperty("TabPanePosition", "Top");
    tapAt({30, 26});
    EXPECT_EQ(tabs->getSelectedTabIndex(), 0u);
    EXPECT_EQ(tabs->getTabContentsAtIndex(0)->getUnclippedOuterRect().get().left(), 0);
}

TEST_F(TabControls, LoseATabWithItsPage)
{
    // The ways in which a page can leave. The renamed one shows that the control must not depend
    // on the name under which the page was added.
    const std::pair<const char*, std::function<void(Window&)>> ends[] = {
        {"is destroyed", [](Window& page) { ui::destroyWindow(&page); }},
        {"is destroyed under another name", [](Window& page) { page.setName("other"), ui::destroyWindow(&page); }},
        {"is taken out", [&](Window& page) { tabs->removeTab(page.getName()); }},
        {"moves elsewhere",
         [&](Window& page) {
             add("StaticText", {0, 0, 100, 100}).addChild(&page);
         }},
    };
    for (const auto& [how, end] : ends) {
        SCOPED_TRACE(how);
        Window& page = add("StaticText", {0, 0, 100, 100});
        tabs->addTab(&page);
        // The page is selected before it ends, which is the harder case: the control loses the
        // very page it shows.
        tabs->setSelectedTab(page.getName());
        end(page);
        // The button of the third tab has to go with its page. The tap after it shows that the
        // remaining tabs still work.
        EXPECT_EQ(tabs->getChild("__auto_TabPane__Buttons")->getChildCount(), 2u);
        tapAt({30, 26});
        EXPECT_TRUE(tabs->getTabContentsAtIndex(0)->isEffectiveVisible());
    }
}

TEST_F(TabControls, SurviveTheEndOfAPageThatNobodyTellsThemOf)
{
    // Takes away the subscriptions through which the control would hear of the end of the page.
    gui::of(tabs).cleanupAllEvent();
    Window& page = add("StaticText", {0, 0, 100, 100});
    tabs->addTab(&page);
    ui::destroyWindow(&page);
    step();
    // The button of the destroyed page is still there, as the third child. A click on it must not
    // reach for the page, and afterwards the control counts two tabs.
    gui::WindowEventArgs click(tabs->getChild("__auto_TabPane__Buttons")->getChildAtIdx(2));
    click.window->fireEvent(CEGUI::TabButton::EventClicked, click);
    EXPECT_EQ(tabs->getTabCount(), 2u);
}

TEST_F(TabControls, StandAtTheirPlaceAfterAnyTurnOfAWheel)
{
    Window& tab = *tabs->getChild("__auto_TabPane__Buttons")->getChildAtIdx(0);
    // A turn that is not a number, infinite or huge must not get into the position, where later
    // sums would keep it. An ordinary turn of 3 leaves the first tab at 0 as well.
    for (const float turn : {NAN, INFINITY, 1e30f, 3.0f}) {
        CEGUI::MouseEventArgs wheel(&tab);
        wheel.wheelChange = turn;
        tab.fireEvent(CEGUI::TabButton::EventScrolled, wheel);
        EXPECT_EQ(tab.getXPosition().d_offset, 0) << turn;
    }
}

TEST_F(FormWidgets, EventsComeUnderTheirOlderNames)
{
    const std::tuple<const char*, const char*, const char*, const char*> cases[] = {
        {"Editbox", "ReadOnlyChanged", "ReadOnly", "True"},
        {"RichEditbox", "ReadOnlyChanged", "ReadOnly", "True"},
        {"MultiLineEditbox", "CaratMoved", "CaretIndex", "1"},
        {"Editbox", "TextCaratMoved", "CaretIndex", "1"},
        {"Checkbox", "CheckStateChanged", "Selected", "True"},
        {"Listbox", "VertScrollModeChanged", "ForceVertScrollbar", "True"},
        {"RichEditbox", "VertScrollbarModeChanged", "ForceVertScrollbar", "True"},
    };
    for (const auto& [look, event, property, value] : cases) {
        Window& widget = add(look, {0, 0, 200, 100});
        widget.setText("text");
        // Asked for after setText, so that events of the text itself do not count. The text is
        // needed, since a caret can move to index 1 only if there is a character to pass.
        const int& told = count(widget, event);
        widget.setProperty(property, value);
        EXPECT_EQ(told, 1) << look << ' ' << event;
    }
}

TEST_F(FormWidgets, AScriptFillsListsWithOurItemsAndCannotUseOneThatIsGone)
{
    auto& list = add<Listbox>("Listbox", {0, 0, 200, 300}, "list");
    auto& tree = add<Tree>("Tree", {200, 0, 400, 300}, "tree");
    // row, branch and leaf are Lua globals on purpose: the later calls of evaluate use them again.
    // Several results come back as one string, joined by a comma.
    EXPECT_EQ(test::evaluate(R"((function()
        local windows = CEGUI.WindowManager:getSingleton()
        row, branch, leaf = CEGUI.createListboxTextItem("Row", 7), CEGUI.createTreeItem("Branch"), CEGUI.createTreeItem("Leaf")
        row:SetTextHorFormat(1) row:setConnectID(2^40)
        CEGUI.toListbox(windows:getWindow("list")):addItem(row)
        CEGUI.toTree(windows:getWindow("tree")):addItem(branch)
        branch:addItem(leaf) leaf:setUserID(5)
        return row:getID(), windows:getWindow("tree"):findFirstItemWithUserID(5) == leaf end)())"),
              "7, true");
    // 2^40 does not fit into 32 bits, so this fails if the number is narrowed anywhere between Lua
    // and the item.
    EXPECT_EQ(dynamic_cast<ListboxTextItem&>(*list.getListboxItemFromIndex(0)).getConnectID(), int64_t{1} << 40);
    // setID returns nothing, so "or" goes on to getID. An ID of -1 comes back as the largest
    // unsigned 32-bit number.
    for (const char* item : {"row", "leaf"})
        EXPECT_EQ(test::evaluate((std::string(item) + ":setID(-1) or " + item + ":getID()").c_str()), "4294967295");
    list.resetList();
    tree.resetList();
    // The items went with their lists, the leaf through its branch. The script still holds both
    // names and has to get an error instead of a dead object.
    for (const char* use : {"row:getText()", "leaf:getText()"})
        EXPECT_THAT(test::evaluate(use), testing::HasSubstr("is gone"));
}

TEST_F(FormWidgets, TheScriptThatFetchesAVoiceGetsItsButton)
{
    // Puts a VoiceCenter into the script that only keeps the button it is handed, in the global
    // voice.
    test::evaluate("(function() VoiceCenter = {AddUrlToDownload = function(url, button) voice = button end} end)()");
    auto& box = add<RichEditbox>("RichEditbox", {0, 0, 300, 100});
    box.AppendParseText("<VB url='u' seconds='3' channel='2' sendid='9001'/>");
    EXPECT_EQ(test::evaluate("voice:getChannel(), voice:getSendId()"), "2, 9001");
    // Clearing the box ends the button too, and the script's hold on it does not keep it alive.
    box.Clear();
    EXPECT_THAT(test::evaluate("voice:startAni()"), testing::HasSubstr("is gone"));
}

TEST_F(FormWidgets, AScriptColoursTheTextThatItSets)
{
    Window& label = add("StaticText", {0, 0, 300, 100}, "label");
    // A second argument puts a colour tag in front of the text. With 0 and true as the further
    // arguments the text stays bare.
    for (const auto& [arguments, text] :
         {std::pair("'Mei'", "Mei"), {"'Mei', 0xFFFF0000", "[colour='FFFF0000']Mei"}, {"'Mei', 0, true", "Mei"}}) {
        test::evaluate("CEGUI.WindowManager:getSingleton():getWindow('label'):setText(" + std::string(arguments) + ")");
        EXPECT_EQ(label.getText(), text);
    }
}

TEST_F(FormWidgets, AScriptHearsOfItsLink)
{
    add("RichEditbox", {0, 0, 300, 100}, "box").setProperty("ReadOnly", "True");
    // The handler notes the click in the global heard, which the last line reads. The result 1
    // only shows that the script ran to its end.
    EXPECT_EQ(test::evaluate(R"((function()
        local box = CEGUI.toRichEditbox(CEGUI.WindowManager:getSingleton():getWindow("box"))
        box:AppendLinkText("Press here", CEGUI.ColourRect()):subscribeEvent("LeftButtonClick", function() heard = true end)
        box:Refresh() return 1 end)())"),
              "1");
    tapAt({30, 15});
    EXPECT_EQ(test::evaluate("heard"), "true");
}

TEST_F(FormWidgets, AScriptLinksAnItemAndReadsWhatALinkPointsAt)
{
    auto& box = add<RichEditbox>("RichEditbox", {0, 0, 300, 100}, "box");
    // The sum proves both targets at once: 5000000000, which needs more than 32 bits, from the
    // item link and 7 from the goto link.
    EXPECT_EQ(test::evaluate(R"((function()
        local box = CEGUI.toRichEditbox(CEGUI.WindowManager:getSingleton():getWindow("box"))
        box.d_maxLineCount = 2
        local sword = box:InsertTipsLinkInCarat("[Sword]", "", 5000000000, 1, 2, 3, 0, 0, 1, 0, CEGUI.Colour(1, 1, 1, 1))
        box:InsertGoToTextInCarat("the hills", CEGUI.ColourRect()).target.mapId = 7
        return sword.target.roleId + box:GetFirstGotoLinkCpn().target.mapId end)())"),
              "5000000007");
    // The map was set after the link had been inserted, so the script must have changed the target
    // of the link itself and not a copy.
    EXPECT_THAT(toUtf8(box.GenerateParseText()), testing::HasSubstr("m=\"7\""));
}

} // namespace
