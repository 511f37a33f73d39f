/*
 * Checks that panes, lists, trees, texts and tables scroll with a finger, and that a drag is not
 * taken for a click. The fixture builds a pane with more rows than fit and offers a drag that ends
 * at rest, so that a test can tell following the finger from sliding on after it. Each test puts
 * the finger down, moves it and reads the scrollbar or a row's position before or after lifting
 * it.
 */
#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/lists/listbox.h"
#include "gui/widgets/lists/multi_column_list.h"
#include "gui/widgets/lists/tree.h"
#include "gui/widgets/scrolling/scrollable_pane.h"
#include "tests/ui/widget_fixture.h"

namespace {

using namespace gui;

class Scrolling : public test::Widgets {
protected:
    /// A view of 300 pixels onto ten buttons of 100.
    ScrollablePane& addPane()
    {
        auto& pane = add<ScrollablePane>("ScrollablePane", {0, 0, 300, 300});
        // Ten rows make 1000 pixels, so the scroll position runs from 0 to 1000 - 300 = 700.
        for (float top = 0; top < 1000; top += 100)
            pane.addChild(rows.emplace_back(&add("Button", {0, top, 300, top + 100})));
        pane.EnableAllChildDrag(&pane);
        return pane;
    }

    /// Moves a finger by `way`, and lets it come to rest there.
    void pull(Vector2f from, Vector2f way)
    {
        touch(plat::TouchPhase::began, from.d_x, from.d_y);
        step();
        moveFinger(from + way);
        // The rest takes the speed out of the drag, so that lifting starts no slide. The finger
        // trembles by 0.01 meanwhile and ends that far off to the side. It is still down on
        // return, and the caller lifts it.
        for (int rest = 0; rest < 4; ++rest) {
            advance(50);
            moveFinger(from + way + Vector2f(rest % 2 * 0.01f, 0));
        }
    }

    std::vector<Window*> rows;
};

TEST_F(Scrolling, APaneFollowsTheFingerOneToOneAndClicksNothing)
{
    ScrollablePane& pane = addPane();
    const int& clicks = count(*rows[2], CEGUI::PushButton::EventClicked);
    // The finger goes down on row 2, which spans 200 to 300, so a drag mistaken for a click would
    // be counted there.
    pull({150, 250}, {0, -100});
    EXPECT_EQ(rows[2]->getPixelPosition().d_y, 100);
    lift();
    advance(500);
    EXPECT_EQ(pane.drivingScrollbar().getScrollPosition(), 100);
    EXPECT_EQ(clicks, 0);
    EXPECT_FALSE(pane.getVertScrollbar()->isVisible());
    // After scrolling by 100 the point 150 shows content 250, which is row 2 again.
    tapAt({150, 150});
    EXPECT_EQ(clicks, 1);

    rows.back()->hide();
    // A hidden row at the end no longer takes up room: 900 - 300 = 600.
    EXPECT_EQ(pane.drivingScrollbar().getMaxScrollPosition(), 600);
}

TEST_F(Scrolling, AFlingSlidesOnUntilAPressStopsIt)
{
    Scrollbar& bar = addPane().drivingScrollbar();
    touch(plat::TouchPhase::began, 150, 280);
    // Six moves of 20 without a rest leave the finger with speed when it is lifted.
    for (float y = 260; y >= 160; y -= 20) {
        advance(40);
        moveFinger({150, y});
    }
    lift();
    const float released = bar.getScrollPosition();
    advance(200);
    EXPECT_GT(bar.getScrollPosition(), released + 30);

    touch(plat::TouchPhase::began, 150, 150);
    step();
    // The press has to end the slide at once, so the position is taken one step after it and must
    // not change from there.
    const float caught = bar.getScrollPosition();
    advance(200);
    EXPECT_EQ(bar.getScrollPosition(), caught);
}

TEST_F(Scrolling, AFingerThatRestsBeforeItIsLiftedLeavesTheTextWhereItIs)
{
    Scrollbar& bar = addPane().drivingScrollbar();
    frameTime = 16;
    // The drags cover 60 to 180 pixels from position 200, which keeps them clear of both ends,
    // where the pane would spring back.
    for (int moves = 4; moves <= 12; ++moves) {
        for (const float tremble : {0.f, 1.f}) {
            SCOPED_TRACE(std::to_string(moves) + " moves, then " + std::to_string(tremble));
            bar.setScrollPosition(200);
            touch(plat::TouchPhase::began, 150, 280);
            for (int move = 1; move <= moves; ++move)
                moveFinger({150, 280 - 15.f * move});
            advance(200);
            // The last move comes after the rest, either on the spot or one pixel back. Neither
            // may revive the speed of the drag.
            moveFinger({150, 280 - 15.f * moves + tremble});
            const float rested = bar.getScrollPosition();
            EXPECT_GT(rested, 200);
            lift();
            advance(1000);
            EXPECT_EQ(bar.getScrollPosition(), rested);
        }
    }
}

TEST_F(Scrolling, APullPastAnEndAsksForAPageAndSpringsBack)
{
    ScrollablePane& pane = addPane();
    Scrollbar& bar = pane.drivingScrollbar();
    EXPECT_NEAR(bar.getWeakenRatio(-30), 2.197, 0.001);
    const int& before = count(pane, "PrePage");
    const int& next = count(pane, "NextPage");
    for (const auto& [end, way] : {std::pair(0.f, 40.f), {700.f, -40.f}}) {
        bar.setScrollPosition(end);
        pull({150, 150}, {0, way});
        // The rows follow one to one even past an end: row 0 stands at 40 - 0 = 40 at the top and
        // at -40 - 700 = -740 at the bottom.
        EXPECT_EQ(rows[0]->getPixelPosition().d_y, way - end);
        lift();
        advance(400);
        EXPECT_EQ(bar.getScrollPosition(), end);
        EXPECT_EQ(before, 1);
        // The comparison gives 0 in the first round and 1 in the second, so a pull at the top must
        // not ask for the next page.
        EXPECT_EQ(next, end > 0);
    }
}

TEST_F(Scrolling, PagesComeToRestOnAWholeChild)
{
    ScrollablePane& pane = addPane();
    pane.setProperty("PageScrollMode", "True");
    // The first pull goes from 0 to 60 and settles forward on 100. The second goes from 100 to 140
    // and settles back on 100.
    for (const float way : {-60.f, -40.f}) {
        pull({150, 250}, {0, way});
        lift();
        advance(300);
        EXPECT_EQ(pane.drivingScrollbar().getScrollPosition(), 100) << way;
    }
}

TEST_F(Scrolling, ASidewaysPaneReadsTheOtherDirection)
{
    auto& pane = add<ScrollablePane>("ScrollablePane", {0, 0, 300, 100});
    pane.EnableHorzScrollBar(true);
    Window& wide = add("Panel", {0, 0, 900, 100});
    pane.addChild(&wide);
    pull({250, 50}, {-100, 0});
    // The tremble of the resting finger runs along this pane's own direction, hence the tolerance.
    EXPECT_NEAR(wide.getPixelPosition().d_x, -100, 0.1);
}

TEST_F(Scrolling, ListsTreesAndTextsFollowTheFinger)
{
    auto& list = add<Listbox>("Listbox", {0, 0, 200, 300});
    auto& tree = add<Tree>("Tree", {200, 0, 400, 300});
    auto& text = add<RichEditbox>("RichEditbox", {400, 0, 600, 300});
    text.setReadOnly(true);
    for (int row = 0; row < 40; ++row) {
        list.addItem(new ListboxTextItem("Row"));
        tree.addItem(new TreeItem("Branch"));
        text.AppendParseText("<T t='Line'/><B/>");
    }
    text.Refresh();
    // The text has to start from its top, because the expected 100 is counted from there.
    text.HandleTop();
    step();
    for (CEGUI::Scrollbar* bar : {list.getVertScrollbar(), tree.getVertScrollbar(), text.getVertScrollbar()}) {
        pull(bar->getParent()->getPixelPosition() + Vector2f(100, 250), {0, -100});
        EXPECT_EQ(bar->getScrollPosition(), 100) << bar->getParent()->getType();
        lift();
    }
}

TEST_F(Scrolling, ATableSelectsOnATapButNotOnADrag)
{
    auto& table = add<MultiColumnList>("MultiColumnList", {0, 0, 300, 300});
    for (const unsigned column : {0, 1})
        table.addColumn("Title", column, {0.45f, 0});
    for (unsigned row = 0; row < 20; ++row)
        table.setItem(new ListboxTextItem("Name", row), 0, table.addRow(new ListboxTextItem("Score", row), 1));
    const int& pages = count(table, MultiColumnList::EventPrePage);
    pull({50, 100}, {0, 40});
    lift();
    advance(400);
    EXPECT_EQ(pages, 1);
    EXPECT_EQ(table.getSelectedCount(), 0u);

    // One and a half row heights below the top is the middle of row 1.
    tapAt({50, table.getListRenderArea().top() + 1.5f * table.getHighestRowItemHeight(0)});
    // A tap selects the whole row, one item for each of the two columns. The next line needs a
    // selected item, so the test stops here if there is none.
    ASSERT_EQ(table.getSelectedCount(), 2u);
    EXPECT_EQ(table.getFirstSelectedItem()->getID(), 1u);
}

} // namespace
