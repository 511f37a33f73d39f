// Every widget in the sample's skin. A look that lacks a part fails here; the pictures are for the eye.

#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/cells/item_table.h"
#include "gui/widgets/columns/group_button_tree.h"
#include "gui/widgets/columns/panelbox.h"
#include "gui/widgets/columns/special_tree.h"
#include "gui/widgets/lists/listbox.h"
#include "gui/widgets/lists/multi_column_list.h"
#include "gui/widgets/lists/tree.h"
#include "gui/widgets/progress_bars.h"
#include "gui/widgets/special/irregular.h"
#include "gui/widgets/tips/component_tip.h"
#include "gui/widgets/tips/message_tip.h"
#include "tests/ui/widget_fixture.h"

namespace {

using namespace gui;

// Lays out widgets on a screen of 1280 by 800, group by group, and then photographs them. Each put
// function has fixed places of its own, so a widget that is added or enlarged must keep clear of
// its neighbours. The two picture tests combine the groups and end with show.
class Gallery : public test::Widgets {
protected:
    Gallery() : Widgets(1280, 800) {}

    // Adds a widget at a corner with a size, where add itself takes an area, and sets the
    // properties in the order written. The look is named without the prefix of the skin. Widget is
    // the type in which the caller wants it back, for calls that have no property.
    template <class Widget = Window>
    Widget& put(const char* look, Vector2f corner, Sizef size,
                std::initializer_list<std::pair<String, String>> properties = {})
    {
        Widget& widget = add<Widget>(look, {corner, size});
        for (const auto& [name, value] : properties)
            widget.setProperty(name, value);
        return widget;
    }

    void putControls()
    {
        put("StaticText", {30, 20}, {150, 36}, {{"Text", "Willow Ford"}, {"Title", "True"}});
        put("LinkText", {200, 26}, {170, 30}, {{"Text", "Village rules"}});
        put("Button", {30, 62}, {110, 48}, {{"Text", "Accept"}});
        put("GroupButton", {150, 62}, {105, 48}, {{"Text", "Arms"}, {"Selected", "True"}});
        put("GroupButton", {260, 62}, {105, 48}, {{"Text", "Herbs"}});
        put("Checkbox", {30, 120}, {110, 36}, {{"Text", "Music"}, {"Selected", "True"}});
        put("Switch", {150, 118}, {100, 42});
        put("Switch", {262, 118}, {100, 42}, {{"Status", "OFF"}});
        put("Editbox", {30, 168}, {160, 48}, {{"Text", "Lin Feng"}});
        put("Spinner", {200, 168}, {165, 48}, {{"CurrentValue", "12"}});
        put("Slider", {30, 224}, {160, 48}, {{"CurrentValue", "0.6"}});
        put("Combobox", {200, 224}, {165, 200}, {{"Text", "Sword"}});
        put("ProgressBar", {30, 284}, {335, 22}, {{"CurrentProgress", "0.6"}, {"Text", "600/1000"}});
        // 0.4 from the left and 0.2 from the right add up to less than 1, so neither is cut and a
        // gap of 0.4 stays visible between them.
        put<ProgressBarTwoValue>("ProgressBarTwoValue", {30, 314}, {335, 22},
                                 {{"CurrentProgress", "0.4"}, {"Text", "Health"}})
            .setReverseProgress(0.2f);
        put("MultiLineEditbox", {30, 346}, {335, 80}, {{"Text", "Gone to the hills for herbs. Back before dark."}});
        // Nine seconds pass for this text at once, so that the picture shows it well under way and
        // not at its start. The scrolling text below gets 20 in the same way.
        put("AnimateText", {30, 432}, {335, 30}, {{"Text", "The elder clears his throat."}}).update(9);
        put("AutoScrollStaticText", {30, 462}, {335, 30}, {{"Text", "The fair opens at dusk!"}}).update(20);
        auto& tabs = put<CEGUI::TabControl>("TabControl", {30, 500}, {335, 130});
        for (const char* page : {"Bag", "Pets", "Skills"})
            tabs.addTab(&put("StaticText", {0, 0}, {335, 78}, {{"Text", page}, {"HorzFormatting", "HorzCentred"}}));
        auto& pane = put("ScrollablePane", {30, 640}, {335, 130});
        // The rows begin at 0, 52 and 104 and are 48 high, so the last ends at 152, beyond the 130
        // of the pane, which therefore has something to scroll.
        for (const auto& [row, words] : {std::pair(0.f, "The village"), {1.f, "The hills"}, {2.f, "The ford"}})
            pane.addChild(&put("RadioButton", {0, 52 * row}, {335, 48}, {{"Text", words}}));
    }

    // Fills a chat, a list of options and a box for input. The hook replaced at the start gives an
    // emotion the same image whatever its second argument, for example "10300" for the id 3, so
    // the picture does not depend on the moment.
    void putRichText()
    {
        // The game animates them only in the world.
        gui::system().hooks.emotionFrameChange.replace(
            [](int id, float) { return findImage("emotionicon0", std::to_string(10000 + 100 * id)); });
        auto& chat = put<RichEditbox>("RichEditbox", {385, 24}, {420, 192}, {{"ReadOnly", "True"}});
        // One component of each kind in a few lines, with emotions inside a text. The T without
        // attributes between the last breaks brings in a text that is empty.
        chat.AppendParseText(
            "<N roleid='1' RoleName='Mei'/><T t=' Who comes to '/><G t='the hills'/><T t='? #1#3'/><B/>"
            "<F name='Red Cranes'/><T t=' sell '/><P t='[Sword]' c='FF5AB4F0'/><T t=' on '/>"
            "<Http t='the board'/><B/><VB seconds='4' text='On my way.'/><B/><T/><B/>");
        chat.AppendText("Your reward:   ", Colour(0xFFE3C07B), true);
        chat.AppendImage(findImage("itemicon0", "1000"), 33001, 5);
        // Follows the last append, as for the options below: the contents are complete before the
        // box is refreshed.
        chat.Refresh();
        auto& options =
            put<RichEditbox>("RichEditbox", {385, 222}, {420, 96}, {{"ReadOnly", "True"}, {"LineSpace", "16"}});
        options.EnableClickSelectLine(true);
        options.AppendParseText("<L t='Show me your wares'/><B/><L t='Farewell'/>");
        options.Refresh();
        put<RichEditbox>("RichEditbox", {385, 326}, {420, 40}, {{"WordWrap", "False"}}).InsertText("Well met #9 ");
    }

    void putCells()
    {
        auto& table = put<ItemTable>("ItemTable", {385, 376}, {420, 80}, {{"RowCount", "1"}, {"ColCount", "5"}});
        // Three of the five cells get the pictures 1000, 1002 and 1004. The fourth stays empty and
        // the fifth is only locked, so each state can be seen by itself: with a count, selected,
        // ashy, empty, locked.
        for (unsigned index = 0; index < 3; ++index)
            table.GetCell(index)->SetImage("itemicon0", std::to_string(1000 + 2 * index));
        table.GetCell(0)->SetTextUnitText("12", ItemCell::BottomRight);
        table.GetCell(1)->SetSelected(true);
        table.GetCell(2)->SetAshy(true);
        table.GetCell(4)->SetLockState(true);
        auto& skill = put<IconBox>("SkillBox", {385, 462}, {96, 96});
        skill.SetImage("skillicon0", "1");
        skill.SetTextUnit("Lv 3", 2, Colour());
        put<IconBox>("ItemCellGeneral", {490, 472}, {77, 77}).SetImage("itemicon0", "1005");
        put<IconBox>("GameBox", {577, 486}, {48, 48}).SetImage("skillicon0", "4");
        // show expects no redraw of this button, so its animation gets a speed of 0.
        put("AnimationButton", {756, 494}, {32, 32},
            {{"ImageSetName", "emotionicon0"}, {"ImageName", "1010"}, {"AnimationSpeed", "0"}});
        put("StaticImage", {640, 462}, {96, 96}, {{"Image", "set:roleandmonster0 image:9001"}});
    }

    void putLists()
    {
        auto& table = put<MultiColumnList>("MultiColumnList", {385, 568}, {420, 204});
        // The widths are shares of the list, and 0.6 and 0.4 fill it exactly.
        table.addColumn("Name", 0, {0.6f, 0});
        table.addColumn("Level", 1, {0.4f, 0});
        auto& list = put<Listbox>("Listbox", {825, 24}, {180, 150});
        // One loop fills both lists, but every place gets an item of its own, since an item
        // belongs to the list that holds it.
        for (const char* name : {"Mei", "Lin Feng", "Old Gao", "Swift Sparrow", "Bao"}) {
            list.addItem(new ListboxTextItem(name));
            const unsigned row = table.addRow();
            for (const unsigned column : {0, 1}) {
                // The levels fall by 3 with each row: 40, 37, 34, 31, 28. From row 14 on the
                // unsigned difference would wrap.
                auto* item = new ListboxTextItem(column == 0 ? name : std::to_string(40 - 3 * row));
                item->SetTextHorFormat(ListboxTextItem::Centred);
                table.setItem(item, column, row);
            }
        }
        list.setItemSelectState(size_t{1}, true);
        // The grid reference takes the row first, whereas setItem above takes the column first.
        // This selects the name in the second row, the same one as in the list box.
        table.setItemSelectState(CEGUI::MCLGridRef(1, 0), true);

        auto& tree = put<Tree>("Tree", {825, 182}, {180, 132});
        auto* branch = new TreeItem("Weapons");
        tree.addItem(branch);
        for (const char* name : {"Swords", "Spears"})
            branch->addItem(new TreeItem(name));
        // Opened, so that the children are drawn and the selected one among them can be seen.
        branch->toggleIsOpen();
        branch->getTreeItemFromIndex(0)->setSelected(true);
    }

    void putColumns()
    {
        auto& groups = put<GroupBtnTree>("GroupBtnTree", {1012, 24}, {240, 290});
        GroupBtnItem* quests = groups.addItem("Main quests");
        quests->addItem("Healing herbs");
        quests->addItem("The grey wolf");
        groups.addItem("Daily rounds");
        groups.SetLastOpenItem(quests, 0);

        const auto entry = std::make_shared<SpecialTreeItem>("Healing herbs", 1, 1);
        // The entry is shared with the tree and gets its contents before it is added.
        entry->ParseChildrenCompentText("<T t='Bring three to '/><G t='the healer'/>");
        put<SpecialTree>("SpecialTree", {825, 324}, {427, 100}).addItem(entry);

        auto& deeds = put<Panelbox>("Panelbox", {825, 434}, {427, 338});
        using Texts = PanelItem::Texts;
        deeds.addItem(std::make_shared<PanelChengJiuItem>(Texts{"First blood", "Win a fight"}, false, 0, 1, 1));
        deeds.addItem(std::make_shared<PanelChengJiuItem>(Texts{"Herbalist", "Gather 50 herbs", "Reward: an elixir"},
                                                          true, 0, 0, 2));
        deeds.addItem(std::make_shared<PanelChengWeiItem>(Texts{"Wolf's bane", "A title for hunters"}, 3));
        deeds.progressBar()->setProperty("CurrentProgress", "0.3");
        // Lands in the panel box, 75 to the right of its corner and 86 below, and so needs the
        // items to be there already. The picture then shows the box after a tap.
        tapAt({900, 520});
    }

    void putTabsAtTheLeft()
    {
        // With the tabs at the left the pages give up width, 300 of 420, and keep the full height
        // of 170. In putControls they keep the width and give up height.
        auto& tabs = put<CEGUI::TabControl>("TabControl", {30, 30}, {420, 170}, {{"TabPanePosition", "Left"}});
        for (const char* page : {"Near", "Team", "Friends"})
            tabs.addTab(&put("StaticText", {0, 0}, {300, 170}, {{"Text", page}, {"HorzFormatting", "HorzCentred"}}));
    }

    void putAdventures()
    {
        auto& box = put<Panelbox>("Panelbox", {30, 220}, {420, 310});
        // Chosen before button() is used on the next line, which relies on there being one.
        box.setHelper(Panelbox::WithButton);
        box.button()->setText("Go");
        box.addAdventure("The lost bell", "It rings in the fog", "", "Who goes?", 1, 0);
        box.addAdventure("The mill race", "Won in spring", "First of twelve", "", 2, 1);
        box.addTitle("Bell ringer", "For who finds the bell", "", "", 3);
        // A tap 30 to the right of the box's corner and 20 below it, on the uppermost entry.
        tapAt({60, 240});
    }

    void putShapes()
    {
        std::map<int, int> petals; // as in the picture
        // Numbers the cells row by row, so cell / 18 is the row and cell % 18 the column. The
        // quarters are 1 to 4 clockwise from the upper right. Cell 170, for example, is row 9,
        // column 8, and belongs to 3, the lower left, which is disabled below.
        for (int cell = 0; cell < 18 * 18; ++cell)
            petals[cell] = cell / 18 < 9 ? (cell % 18 < 9 ? 4 : 1) : (cell % 18 < 9 ? 3 : 2);
        auto& rose = put<IrregularButton>("IrregularButton", {480, 30}, {90, 90}, {{"ImageName", "rose"}});
        rose.SetAreaInf(18, 18, petals);
        rose.SetAreaEnableState(3, false);
        put<IrregularFigure>("IrregularFigure", {600, 30}, {90, 90}).SetBackImage(findImage("CartoonBtn", "wheel"));
    }

    void putTips()
    {
        auto& message = put<MessageTip>("MessageTip", {480, 0}, {0, 0});
        message.SetTipsType(TipType::Message);
        message.setText("<T t='You gain 3 x '/><T t='Healing herb' c='FF7FD46B'/>");
        // Far longer than the wait in show, so the message is still there when the picture is
        // taken.
        message.lifeSeconds = 1000;
        message.riseLimit = 0.36f;

        // Static, because the tip is given its address and is still drawn after this function has
        // returned.
        static const RichEditboxBreakLineComponent target;
        auto& tip = put<CompnentTip>("CompnentTip", {0, 0}, {0, 0});
        tip.SetTipsText("The hills, to the north");
        tip.SetTargetCompnent(&target);
        tip.setPosition(pixels({480, 150}));
    }

    /// Saves the picture, and waits for a redraw of what ought to rest.
    void show(const std::string& picture)
    {
        // Lets half a second pass before the picture, so that whatever the set-up started has time
        // to settle.
        advance(500);
        savePicture(picture);
        const Window& sheet = *gui::system().getGUISheet();
        // Holds the addresses of the counters, which have to stay where they are while further
        // ones are added.
        std::vector<std::pair<Window*, const int*>> redraws;
        // Watches the direct children of the sheet. Rich edit boxes and the widget with the input
        // focus are left out, so they may go on redrawing. The counters begin here, after the
        // picture, and the drawing up to then does not count.
        for (size_t index = 0; index < sheet.getChildCount(); ++index)
            if (Window* widget = sheet.getChildAtIdx(index);
                !dynamic_cast<RichEditbox*>(widget) && !of(*widget).isInputFocus())
                redraws.emplace_back(widget, &count(*widget, Window::EventRenderingStarted));
        // Three frames without any input: a widget that redraws in one of them does so without a
        // cause.
        step(3);
        for (const auto& [widget, times] : redraws)
            EXPECT_EQ(*times, 0) << widget->getType();
    }
};

TEST_F(Gallery, AllWidgetsAreDrawnOnceAndThenRest)
{
    // Added first, so that it lies behind everything else.
    put("Panel", {0, 0}, {1280, 800});
    putControls();
    putRichText();
    putCells();
    putLists();
    putColumns();
    show("widget_gallery");
}

TEST_F(Gallery, SoDoTheRareOnes)
{
    put("Panel", {0, 0}, {830, 560});
    putTabsAtTheLeft();
    putAdventures();
    putShapes();
    putTips();
    // The finger goes down on the rose and is not lifted, so the picture shows a pressed petal: 70
    // across and 20 down in a button of 90 is column 14, row 4, in the upper right.
    touch(plat::TouchPhase::began, 550, 50);
    show("rare_widgets");
}

// Names of all window types that are mapped to a look, prefix included. The tests below take their
// list from here, so a type added to the skin is covered without a change to them.
std::vector<std::string> typesOfTheSkin()
{
    std::vector<std::string> types;
    for (auto mapping = CEGUI::WindowFactoryManager::getSingleton().getFalagardMappingIterator(); !mapping.isAtEnd();
         ++mapping)
        types.emplace_back(mapping.getCurrentKey().c_str());
    return types;
}

// A script or a layout may show a name that another player chose.
TEST_F(Gallery, NoTagInATextUpsetsAnyWidget)
{
    // Tags that are well formed but absurd, or broken off: a window inside a text, an empty name,
    // sizes and paddings that are negative, huge, infinite or not a number, a colour that is none,
    // a backslash with nothing after it. There is no expectation in the loop; each round has to
    // get through its frame.
    constexpr const char* texts[] = {"[window='root_wnd']7",
                                     "[window='']7[window",
                                     "[image-size='w:-5 h:99999999'][image='component/Cross']7",
                                     "[padding='l:1e38 t:-1e38 r:nan b:inf']7",
                                     "[vert-alignment='stretched'][image='component/Cross']7",
                                     "[colour='zz']7\\"};
    for (const char* text : texts) {
        for (const std::string& type : typesOfTheSkin())
            put(type.c_str() + std::strlen("TaharezLook/"), {0, 0}, {200, 100}).setText(text);
        // The texts of items take a way of their own, which setText on the list does not reach.
        put<Listbox>("Listbox", {0, 0}, {200, 100}).addItem(new ListboxTextItem(text));
        put<Tree>("Tree", {0, 0}, {200, 100}).addItem(new TreeItem(text));
        step();
        // Clears the sheet, so that the next text starts without the widgets of this one.
        of(gui::system().getGUISheet()).cleanupNonAutoChildren();
    }
}

TEST_F(Gallery, EveryTypeComesFromALayoutOfTheOlderForm)
{
    const std::vector<std::string> types = typesOfTheSkin();
    std::string layout = "<GUILayout><Window Type='DefaultWindow' Name='All'>";
    // Each window is named after its type, which lets the script below find it. The area is
    // written as pairs of scale and offset, here 200 by 100 in plain pixels.
    for (const std::string& type : types)
        layout += "<Window Type='" + type + "' Name='All/" + type +
                  "'><Property Name='UnifiedAreaRect' Value='{{0,0},{0,0},{0,200},{0,100}}'/></Window>";
    storage.write("/ui/layouts/example.layout", layout + "</Window></GUILayout>");
    gui::system().getGUISheet()->addChild(gui::system().loadWindowLayout("example.layout", ""));
    step();
    // Without this an empty list of types would pass, as the loop below would have nothing to
    // check.
    ASSERT_GT(types.size(), 40u);
    for (const std::string& type : types)
        EXPECT_EQ(test::evaluate("CEGUI.WindowManager:getSingleton():getWindow('All/" + type + "'):getType()"), type);
}

} // namespace
