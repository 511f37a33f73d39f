/*
 * Drives the less common widgets through taps, drags, timed updates and scripts, and checks what
 * they report and where they end up. Each test puts its widget at fixed pixels on an empty screen,
 * so where a tap has to go follows from row heights and from the state that earlier taps left.
 * Counters and recorders are attached before the taps they are to count. The script tests keep
 * their objects in Lua globals, because later evaluations have to find them again.
 */
#include "gui/widgets/columns/group_button_tree.h"
#include "gui/widgets/columns/panelbox.h"
#include "gui/widgets/columns/special_tree.h"
#include "gui/widgets/special/animation_button.h"
#include "gui/widgets/special/irregular.h"
#include "gui/widgets/special/moving_texts.h"
#include "gui/widgets/special/switch.h"
#include "tests/ui/widget_fixture.h"

namespace {

using namespace gui;
using testing::ElementsAre;
using RareWidgets = test::Widgets;

TEST_F(RareWidgets, AGroupOpensOnItsFirstChildAndStandsForItWhenClosed)
{
    auto& tree = add<GroupBtnTree>("GroupBtnTree", {0, 0, 260, 600});
    GroupBtnItem* quests = tree.addItem("Quests", 1);
    quests->addItem("Herbs", 11);
    quests->addItem("Wolves", 12);
    tree.addItem("Deeds", 2)->addItem("Bridge", 21);
    tree.addItem("Help", 3);
    std::vector<std::string> told;
    // One vector takes all three events, so it also records their order. The event name is
    // captured by value, since the loop variable is gone by the time a handler runs.
    for (const char* event : {"ItemSelectionChanged", "BranchOpened", "BranchClosed"})
        tree.subscribeEvent(event, [&told, event](const EventArgs& args) {
            told.push_back(event + (" " + std::to_string(treeItemOf(args)->getID())));
            return true;
        });
    const auto press = [&](int row) {
        told.clear();
        // Rows are 46 high, so row 2 is tapped at 30 + 92 = 122. The children of an open group
        // count as rows: row 3 is Deeds while Quests is open, and Help once Deeds is the open one.
        tapAt({130, 30.f + 46 * row});
        return told;
    };

    EXPECT_THAT(press(0), ElementsAre("ItemSelectionChanged 11", "BranchOpened 1"));
    EXPECT_THAT(press(2), ElementsAre("ItemSelectionChanged 12"));
    EXPECT_THAT(press(2), ElementsAre());
    EXPECT_THAT(press(0), ElementsAre("BranchClosed 1"));
    // The closed group counts as selected because its child 12 still is, so opening it again
    // reports no change of selection.
    EXPECT_TRUE(quests->isSelected());
    EXPECT_THAT(press(0), ElementsAre("BranchOpened 1"));
    // Opening Deeds folds Quests, yet no BranchClosed is told for a group that closes this way.
    EXPECT_THAT(press(3), ElementsAre("ItemSelectionChanged 21", "BranchOpened 2"));
    EXPECT_FALSE(quests->getIsOpen() || quests->isSelected());
    EXPECT_THAT(press(3), ElementsAre("ItemSelectionChanged 3"));
    EXPECT_FALSE(tree.findFirstItemWithID(2)->getIsOpen());

    // Deeds is closed by now, so its child 21 cannot be seen, and selecting it throws. The error
    // that goes with it has to be allowed first.
    allowError("not visible");
    EXPECT_THROW(tree.setItemSelectState(tree.findFirstItemWithID(21)), CEGUI::InvalidRequestException);
}

TEST_F(RareWidgets, AButtonInAGroupHasTheGuisFont)
{
    auto& tree = add<GroupBtnTree>("GroupBtnTree", {0, 0, 260, 600});
    tree.setFont("simhei-10");
    GroupBtnItem* group = tree.addItem("Quests");
    GroupBtnItem* child = group->addItem("Herbs");
    EXPECT_EQ(group->getFont(), tree.getFont());
    // A child of a group takes the default font of the GUI, not that of the tree. The same item
    // moved to the top level gets the tree's font, so the font follows the place.
    EXPECT_EQ(child->getFont(), gui::system().context().getDefaultFont());
    EXPECT_NE(child->getFont(), group->getFont());
    tree.addItem(child);
    EXPECT_EQ(child->getFont(), tree.getFont());
}

TEST_F(RareWidgets, AScriptCannotLeaveAGroupTreeWithAButtonThatIsGone)
{
    add<GroupBtnTree>("GroupBtnTree", {0, 0, 260, 600}, "tree");
    // The script tries to make group and child contain each other, then deletes the child while it
    // is the last selected item. The result is 1 only if the tree has dropped that selection and
    // the group holds just the item added afterwards; a selection still set would give false.
    EXPECT_EQ(test::evaluate(R"((function()
        tree = CEGUI.toGroupBtnTree(CEGUI.WindowManager:getSingleton():getWindow("tree"))
        local group, child = CEGUI.GroupBtnItem:new("Group", 1), CEGUI.GroupBtnItem:new("Child", 2)
        tree:addItem(group) group:addItem(child) child:addItem(group)
        tree:SetLastSelectItem(child)
        child:delete()
        kept = tree:addItem("Other", 3, 0xFF000000)
        tree:subscribeEvent("ItemSelectionChanged", function() tree:resetList() end)
        group:addItem("Again", 4)
        return tree:getSelectedItem() == nil and group:getItemCount() end)())"),
              "1");
    // The tap selects the group's child, and the script's handler empties the tree in the middle
    // of that. The handle `kept` has to notice that its item went too.
    tapAt({130, 30});
    EXPECT_THAT(test::evaluate("kept:getID()"), testing::HasSubstr("is gone"));
}

TEST_F(RareWidgets, TheSpecialTreeKeepsTheNewestFirstAndPassesOnPresses)
{
    auto& tree = add<SpecialTree>("SpecialTree", {0, 0, 400, 300});
    // The unknown element in entry 2 is logged and leaves no component, so index 1 of that entry
    // is empty.
    allowError("Unknown element encountered: <E>");
    // The third argument orders the entries, highest first, and equal ones stay as they came: 2
    // and 3 with 9, then 1 with 5. Entry 4 has no markup and is not added, although its 99 would
    // put it on top.
    tree.addItem("Caption", 1, 5, "<G t='Old' m='1'/>");
    tree.addItem("Caption", 2, 9, "<G t='The elder' m='2'/><E e='1'/>");
    tree.addItem("Caption", 3, 9, "<G t='Later' m='3'/>");
    tree.addItem("Caption", 4, 99, "");
    EXPECT_FALSE(tree.findItemWithIDFromList(4));
    EXPECT_FALSE(tree.findItemWithIDFromList(2)->getCompentFromIndex(1));
    EXPECT_EQ(tree.getFirstGoToCompent()->target.mapId, 2);

    const int& linkPresses = count(*tree.getFirstGoToCompent(), RichEditboxComponent::EventGuideEnd);
    tree.getFirstGoToCompent()->SetGuideState(true);
    const Rectf area = tree.getListRenderArea();
    // The top entry is open and its text lies below the height that getPixelSize gives, so 10
    // pixels further down hits its link.
    tapAt(area.getPosition() + Vector2f(30, tree.findItemWithIDFromList(2)->getPixelSize().d_height + 10));
    EXPECT_EQ(linkPresses, 1);

    const int& infos = count(tree, SpecialTree::EventOpenInfo);
    tapAt({area.right() - 8, area.top() + 8});
    EXPECT_EQ(infos, 1);
    // A tap at the left edge folds the top entry. The search for the first link passes over folded
    // entries and comes to entry 3.
    tapAt(area.getPosition() + Vector2f(7, 8));
    EXPECT_EQ(tree.getFirstGoToCompent()->target.mapId, 3);
}

TEST_F(RareWidgets, APanelBoxOpensOneEntryWhichCarriesTheBar)
{
    auto& box = add<Panelbox>("Panelbox", {0, 0, 400, 400});
    // The order of adding is not the order shown: 9 comes last and lies on top, with 3 next below
    // it.
    for (const auto& [id, finished] : {std::pair(5u, 0), {3u, 0}, {8u, 100}, {9u, 200}})
        box.addItem(std::make_shared<PanelChengJiuItem>(PanelItem::Texts{"Name", "Intro"}, true, 0, finished, id));
    const auto press = [&](float y) {
        tapAt({20, y});
        // 0 stands for no open entry, so no entry here may have that ID.
        return box.getOpenedItem() ? box.getOpenedItem()->getID() : 0;
    };
    EXPECT_EQ(press(30), 9u);
    EXPECT_FALSE(box.progressBar()->isVisible());
    // A closed entry is 54 high and an open one 100 more. With 9 open from 0 to 154, a tap at 184
    // lands on 3, which starts at 154.
    EXPECT_EQ(press(30 + 100 + 54), 3u);
    EXPECT_EQ(box.getTotalItemsHeight(), 3 * 54 + 100);
    EXPECT_TRUE(box.progressBar()->isVisible());
    // Entry 3 is now open from 54 to 208, so a tap at 138 hits the open entry itself and closes
    // it.
    EXPECT_EQ(press(30 + 2 * 54), 0u);
    EXPECT_FALSE(box.progressBar()->isVisible());
}

TEST_F(RareWidgets, AScriptFillsAPanelBoxAndASpecialTree)
{
    add("Panelbox", {0, 0, 400, 400}, "deeds");
    add("SpecialTree", {400, 0, 800, 400}, "quests");
    test::evaluate(R"((function()
        deeds = CEGUI.toPanelbox(CEGUI.WindowManager:getSingleton():getWindow("deeds"))
        quests = CEGUI.toSpecialTree(CEGUI.WindowManager:getSingleton():getWindow("quests"))
        deeds:addAchievement("Name", "Intro", "", 4)
        entry = quests:addItem("Herbs", 5, 0, "<T t='Three'/>")
        quests:subscribeEvent("BranchClosed", function(args) folded = CEGUI.specialTreeItemOf(args):getID() end)
        end)())");
    tapAt({20, 30});
    tapAt({415, 14});
    // The first tap opened the deed with ID 4. The second folded entry 5, whose ID the script's
    // handler kept in `folded`.
    EXPECT_EQ(test::evaluate("deeds:getOpenedItem():getID(), folded, quests:addItem('Empty', 6, 0, '')"), "4, 5, nil");
    EXPECT_THAT(test::evaluate("quests:resetList(), entry:getID()"), testing::HasSubstr("is gone"));
}

TEST_F(RareWidgets, ASwitchIsFlippedByATapAndSetByASlide)
{
    auto& lever = add<Switch>("Switch", {100, 100, 300, 150});
    const int& changes = count(lever, Switch::EventStatusChanged);
    // A tap flips what the lever shows, and as it starts ON, the first tap gives OFF.
    tapAt({200, 125});
    EXPECT_EQ(lever.getProperty("Status"), "OFF");
    lever.setProperty("Status", "on");
    // A slide sets the side it ends on instead of flipping, so the second slide to 120 finds the
    // lever ON and leaves it ON.
    for (const auto& [to, status] : {std::pair(280.f, "OFF"), {120.f, "ON"}, {120.f, "ON"}, {280.f, "OFF"}}) {
        drag({200, 125}, {to, 125});
        advance(400);
        EXPECT_EQ(lever.getProperty("Status"), status) << to;
    }
    EXPECT_EQ(changes, 3);
}

TEST_F(RareWidgets, TextsAreTypedAndSlideIn)
{
    auto& typed = add<AnimateText>("AnimateText", {0, 0, 800, 40});
    typed.setText(String(40, 'x'));
    typed.update(1);
    // Setting the same text again does not restart the typing: 16 letters stand after one second.
    typed.setText(String(40, 'x'));
    EXPECT_EQ(typed.GetDrawText().size(), 16u);
    // At 16 letters a second the 40 letters take 2.5 seconds, which this step completes. The end
    // time then counts only the 0.25 that follow.
    typed.update(1.5f);
    typed.update(0.25f);
    EXPECT_EQ(typed.GetTextEndTime(), 0.25f);
    typed.setText("Other");
    EXPECT_EQ(typed.GetDrawText(), "");

    auto& marquee = add<AutoScrollStaticText>("AutoScrollStaticText", {0, 50, 200, 90});
    marquee.setText("News");
    marquee.update(1);
    // The text enters at the right edge, 200, and moves 32 a second. Seven seconds would carry it
    // 224 to the left, but it stops at 0.
    EXPECT_EQ(marquee.getLeftOffset(), 200 - 32);
    marquee.update(6);
    EXPECT_EQ(marquee.getLeftOffset(), 0);
    marquee.SetStopAtEdge(false);
    marquee.setScrollFromLeft();
    marquee.Reset();
    marquee.update(60);
    // From the left and without a stop, 60 seconds would make 1920, yet the offset ends at 200,
    // the width of the widget.
    EXPECT_FLOAT_EQ(marquee.getLeftOffset(), 200);
}

TEST_F(RareWidgets, AnAnimationButtonLoopsItsFrames)
{
    auto& button = add<AnimationButton>("AnimationButton", {0, 0, 50, 50});
    std::vector<int> frames;
    for (const float seconds : {0.05f, 0.05f, 0.07f}) {
        button.update(seconds);
        frames.push_back(button.GetCurFrame());
    }
    // The third step is long enough to pass the last frame and begin again, which is why 1 follows
    // 2.
    EXPECT_THAT(frames, ElementsAre(1, 2, 1));
    button.setProperty("AnimationSpeed", "0");
    EXPECT_EQ(button.GetCurFrame(), 1);
    button.setProperty("ImageName", "missing");
    EXPECT_EQ(button.getProperty("ImageName"), "");
    const int& clicks = count(button, AnimationButton::ClickEventName);
    tapAt({20, 20});
    EXPECT_EQ(clicks, 1);
}

TEST_F(RareWidgets, IrregularAreasAreHitOnTheirGrid)
{
    const std::map<int, int> cells = {{0, 1}, {1, 2}, {2, 3}};
    auto& button = add<IrregularButton>("IrregularButton", {100, 100, 150, 150});
    button.SetAreaInf(2, 2, cells);
    // Offset 4 is still in cell 0 and offset 5 in cell 1. Offset 11 is past the second column and
    // hits nothing, because cell 2 belongs to the next row.
    for (const auto& [x, area] : {std::pair(104.f, 1), {105.f, 2}, {111.f, 0}})
        EXPECT_EQ(button.GetAreaIDByScreenPos({x, 100}), area) << x;
    std::string told;
    button.subscribeAreaClickEvent(2, CEGUI::Event::Subscriber([&](const EventArgs&) {
                                       // Subscribing again replaces the area's handler, here while
                                       // the old one is still running. The old one has to live
                                       // until it returns, since it goes on to use its captures.
                                       button.subscribeAreaClickEvent(2,
                                                                      CEGUI::Event::Subscriber([&](const EventArgs&) {
                                                                          told += "second ";
                                                                          return true;
                                                                      }));
                                       told += "first ";
                                       return true;
                                   }));
    tapAt({107, 102});
    tapAt({107, 102});
    button.SetAreaEnableState(2, false);
    tapAt({107, 102});
    EXPECT_EQ(told, "first second ");

    auto& wheel = add<IrregularFigure>("IrregularFigure", {200, 100, 250, 150});
    wheel.SetAreaInf(2, 2, cells);
    EXPECT_FALSE(wheel.SetRotationTarget(0));
    tapAt({207, 102});
    // The tap in area 2 has started a turn, and no other target is taken while it lasts.
    EXPECT_FALSE(wheel.SetRotationTarget(3));
    advance(700);
    EXPECT_NEAR(wheel.GetAngle(), 102.86, 0.01);
}

} // namespace
