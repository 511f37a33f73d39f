/*
 * Checks the item table, its cells and the skill box by real taps, window positions and drawn
 * pixels. The cells sit on a grid of 76 pixels, numbered row by row, so a test can work out where
 * to tap from an index. Events are collected in lists or by count(), whose reference goes on
 * counting after the call.
 */
#include "gui/widgets/cells/item_table.h"
#include "gui/widgets/cells/skill_box.h"
#include "tests/ui/widget_fixture.h"

namespace {

using namespace gui;
using testing::ElementsAre;

class Cells : public test::Widgets {
protected:
    ItemTable& addTable(unsigned rows, unsigned columns)
    {
        auto& table = add<ItemTable>("ItemTable", {0, 0, 800, 640}, "Bag");
        table.SetRowCount(rows);
        table.SetColCount(columns);
        return table;
    }
};

TEST_F(Cells, ATableKeepsItsCellsByIndex)
{
    // Five rows of no columns hold no cell, so index 0 is refused. With five columns there are 25,
    // and index 7 is row 1, column 2: x is 2 * 76 = 152, y is 76.
    ItemTable& table = addTable(5, 0);
    EXPECT_FALSE(table.AddCell(0));
    table.setProperty("ColCount", "5");
    ItemCell* seventh = table.GetCell(7);
    EXPECT_EQ(seventh, &window("Bag_ItemCell_7"));
    EXPECT_EQ(seventh->getPixelPosition(), Vector2f(152, 76));

    // Setting the same count again must not rebuild the cells, as callers may hold pointers to
    // them.
    table.SetColCount(5);
    EXPECT_EQ(table.GetCell(7), seventh);
    // The cells that remain keep their index and name instead of moving up.
    for (unsigned index = 0; index < 5; ++index)
        table.DestroyCell(index);
    EXPECT_FALSE(table.GetCell(4));
    EXPECT_EQ(table.GetCell(24), &window("Bag_ItemCell_24"));
    // Cell 7 exists, so adding it makes no second one: 25 less the 5 destroyed leaves 20.
    seventh = table.AddCell(7);
    EXPECT_EQ(seventh, &window("Bag_ItemCell_7"));
    EXPECT_EQ(table.cells().size(), 20u);
}

TEST_F(Cells, ATapSelectsAFilledCellAndIsToldByTheTable)
{
    ItemTable& table = addTable(1, 3);
    for (ItemCell* cell : table.cells()) {
        cell->SetHaveSelectedState(true);
        // The third cell gets no user data and so counts as empty: a tap on it is told, yet
        // selects nothing and clears the selection.
        cell->setUserData(cell->GetIndex() < 2 ? cell : nullptr);
    }
    std::vector<int> tapped;
    table.subscribeEvent(ItemTable::EventTableClick, [&](const EventArgs& e) {
        // The event is the table's, but its window is the tapped cell. The cast throws if it is
        // anything else.
        tapped.push_back(dynamic_cast<ItemCell&>(*static_cast<const MouseEventArgs&>(e).window).GetIndex());
        return true;
    });
    const auto selectedAfterTapOn = [&](int index) {
        tapAt({38.f + 76 * index, 38});
        std::string selected;
        for (const ItemCell* cell : table.cells())
            selected += cell->isSelected() ? 'x' : '-';
        return selected;
    };
    EXPECT_EQ(selectedAfterTapOn(0), "x--");
    EXPECT_EQ(selectedAfterTapOn(1), "-x-");
    EXPECT_EQ(selectedAfterTapOn(2), "---");
    table.SetMultiSelectMode(true);
    selectedAfterTapOn(1);
    EXPECT_EQ(selectedAfterTapOn(0), "xx-");
    EXPECT_THAT(tapped, ElementsAre(0, 1, 2, 1, 0));

    const int& doubleClicks = count(table, ItemTable::EventTableDoubleClick);
    tap(190, 38);
    tap(190, 38);
    EXPECT_EQ(doubleClicks, 1);

    // The handler rebuilds the table in the middle of the click. Two rows of three give six new
    // cells, none of them selected.
    table.subscribeEvent(ItemTable::EventTableClick, [&](const EventArgs&) { return table.SetRowCount(2), true; });
    EXPECT_EQ(selectedAfterTapOn(0), "------");
}

TEST_F(Cells, ALongPressCarriesACellUnlessItIsLocked)
{
    ItemCell& cell = *addTable(1, 1).GetCell(0);
    cell.EnableLongPress(true);
    std::vector<std::string> told;
    for (const char* event : {"LongPressBegan", "LongPressMove", "LongPressEnd", "LockCellClick"})
        cell.subscribeEvent(event, [&told, event](const EventArgs&) { return told.emplace_back(event), true; });
    const auto hold = [&] {
        // Both holds write to the same list, so the first one's events have to go.
        told.clear();
        touch(plat::TouchPhase::began, 30, 30);
        advance(2200);
        moveFinger({50, 50});
        lift();
        return told;
    };
    EXPECT_THAT(hold(), ElementsAre("LongPressBegan", "LongPressMove", "LongPressEnd"));
    cell.SetLockState(true);
    EXPECT_THAT(hold(),
                testing::AllOf(testing::Contains("LockCellClick"), testing::Not(testing::Contains("LongPressBegan"))));
}

TEST_F(Cells, ASkillBoxForgivesAnUnknownPictureAndACellDoesNot)
{
    auto& box = add<SkillBox>("SkillBox", {0, 0, 10, 10});
    box.SetImage("skillicon0", "1");
    allowError("set:skillicon0image:nonenot found");
    box.SetImage("skillicon0", "none");
    EXPECT_EQ(box.GetImage(), findImage("skillicon0", "1"));

    const int& clicks = count(box, "SKillBoxClick");
    // This lies outside the 10 by 10 area asked for, yet it hits the box. The click is told even
    // while the box cannot be selected.
    tapAt({90, 90});
    EXPECT_FALSE(box.isSelected());
    box.SetHaveSelectedState(true);
    tapAt({90, 90});
    EXPECT_TRUE(box.isSelected());
    EXPECT_EQ(clicks, 2);

    allowError("There is no image");
    EXPECT_THROW(add<ItemCell>("ItemCell", {}).SetImage("itemicon0", "none"), CEGUI::UnknownObjectException);
}

TEST_F(Cells, OnlyAChangeRedrawsACell)
{
    ItemCell& cell = *addTable(1, 1).GetCell(0);
    const auto fill = [&] {
        cell.SetImage("itemicon0", "1000");
        cell.SetTextUnit("12", ItemCell::BottomRight, Colour(kOpaqueWhite));
        step(2);
    };
    fill();
    const uint32_t coloured = pixel(38, 44);
    // Counting starts after the first fill, so the second one, with equal values, must add
    // nothing.
    const int& redraws = count(cell, Window::EventRenderingStarted);
    fill();
    EXPECT_EQ(redraws, 0);
    cell.SetAshy(true);
    step(2);
    EXPECT_EQ(redraws, 1);
    EXPECT_LT(pixel(38, 44), coloured);
}

} // namespace
