/*
 * Drives the bag by touch, with taps, double taps, drags and swipes, and compares the cells with
 * the requests that went out. Cells are addressed by position and bag type, 25 to a page, with the
 * quest items on the tab after the last page. The sample server answers the moves, uses and
 * splits, while some tests send their own messages to change the items under an open tooltip, drag
 * or question. Tests that count requests rely on the earlier steps of the same test, so adding a
 * step can shift their numbers.
 */
#include "game/role/bag/temporary_pack.h"
#include "game/ui/cells/float_item_dialog.h"
#include "protocol/attr.h"
#include "protocol/common.h"
#include "protocol/game.h"
#include "tests/game/bag/with_bag.h"

namespace {

using namespace testing;
using namespace test;
using Bag = WithBag;

TEST_F(Bag, ShowsItsItemsAndAPotionIsDrunkFromItsTooltipOrByADoubleTap)
{
    openBag();
    // A cell reads as the item's id, with the number after a star if there are more than one.
    EXPECT_EQ(shown(0), "33041*5");
    EXPECT_EQ(shown(2), "33043");
    EXPECT_EQ(shown(0, BagTypes::EQUIP), "40001");
    EXPECT_THAT(textOf("MainPackDlg/money"), EndsWith("12000"));
    EXPECT_EQ(textOf("EquipDialog/point"), "Gear 190");
    savePicture("bag");

    const int hp = mainRoleAttribute(sample::AttrType::HP);
    tapCell(0);
    savePicture("bag_tooltip");
    tapOn("ItemTips/use");
    // The server's answer must arrive before the count and the health are compared.
    exchange();
    EXPECT_EQ(shown(0), "33041*4");
    EXPECT_EQ(mainRoleAttribute(sample::AttrType::HP), hp + 150);

    doubleTap(cell(0));
    EXPECT_EQ(shown(0), "33041*3");
    doubleTap(cell(0));
    // The tooltip and the first double tap sent one each. The third try is refused by the client,
    // as the health is full again.
    EXPECT_EQ(sent<item::CUseItem>().size(), 2);
    EXPECT_THAT(tips(), Contains("You are in full health."));
}

TEST_F(Bag, ItemsAreDraggedToCellsAndSlots)
{
    openBag();
    // Kept to show at the end that dragging items has not dragged the window along.
    const gui::Vector2f place = centre(*bag().GetWindow());
    pickUp(cell(0));
    carryTo(centre(cell(13)));
    EXPECT_TRUE(cell(0).IsAshy());
    savePicture("bag_dragging");
    lift();
    EXPECT_EQ(shown(0), "");
    EXPECT_EQ(shown(13), "33041*5");
    EXPECT_TRUE(cell(0).isEffectiveVisible()) << "it was no swipe";

    dragItem(cell(4), cell(5, BagTypes::EQUIP));
    // The item from cell 4 does not belong in this slot, so nothing is sent and the cell must lose
    // its grey look again.
    EXPECT_THAT(sent<item::CEquipement>(), IsEmpty());
    EXPECT_FALSE(cell(4).IsAshy());
    dragItem(cell(5), cell(5, BagTypes::EQUIP));
    EXPECT_THAT(sent<item::CEquipement>(), ElementsAre(Field(&item::CEquipement::pos, 5)));
    EXPECT_EQ(shown(5, BagTypes::EQUIP), "40201");
    dragItem(cell(0, BagTypes::EQUIP), cell(22));
    EXPECT_EQ(shown(22), "40001");
    doubleTap(cell(3, BagTypes::EQUIP));
    // What is taken off goes to the first free cell, which is 0 since the potions were moved from
    // there.
    EXPECT_EQ(shown(0), "40101");
    EXPECT_EQ(centre(*bag().GetWindow()), place);
}

TEST_F(Bag, AnItemIsDroppedOnATabForAnotherPage)
{
    openBag();
    const auto& tabs = dynamic_cast<CEGUI::TabControl&>(window("MainPackDlg/tabpanle"));
    const auto tab = [&](size_t page) -> gui::Window& {
        // The tab buttons are children of this pane in the order of the pages, and the last
        // belongs to the quest items.
        return *tabs.getChild("__auto_TabPane__Buttons")->getChildAtIdx(page);
    };
    dragItem(cell(0), tab(1));
    EXPECT_EQ(shown(0), "");
    EXPECT_EQ(shown(25), "33041*5");
    dragItem(cell(1), tab(2));
    // The request counts pages from 1, so the drop on tab 1 sent page 2. The drop on the quest tab
    // sent nothing, which is why a single request is listed.
    EXPECT_THAT(sent<item::CMoveItem>(), ElementsAre(Field(&item::CMoveItem::page, 2)));
    EXPECT_FALSE(cell(1).IsAshy() || shownEnding("MessageBox/OK")) << "nothing goes to the quest items";
}

TEST_F(Bag, AwakeCellsOpenWithTheLevel)
{
    openBag();
    EXPECT_TRUE(shows("EquipDialog/juexing0/suolian0"));
    kestal::gsp::attr::SRefreshRoleData level;
    level.datas = {{sample::AttrType::LEVEL, 96}};
    receive(level);
    // Closed and opened again, so that the locks are drawn for the new level: 96 opens the first
    // two and leaves the third.
    tapOn("Hud/bag/button");
    tapOn("Hud/bag/button");
    EXPECT_FALSE(shows("EquipDialog/juexing0/suolian0") || shows("EquipDialog/juexing0/suolian1"));
    EXPECT_TRUE(shows("EquipDialog/juexing0/suolian2"));
    // One bit for each slot, the lowest first: 0b10 leaves slot 0 grey and lights slot 1.
    bag().OnAwakeStateUpdate(0b10);
    EXPECT_TRUE(dynamic_cast<gui::ItemCell&>(window("EquipDialog/juexing0")).IsAshy());
    EXPECT_FALSE(dynamic_cast<gui::ItemCell&>(window("EquipDialog/juexing1")).IsAshy());
}

TEST_F(Bag, OnlyTheItemThatWasAskedAboutIsDestroyed)
{
    openBag();
    pickUp(cell(4));
    // A point outside the bag, where letting go asks whether to destroy the item.
    carryTo({40, 300});
    lift();
    // The end of the long press is reported after the finger has been lifted, and the question
    // must survive it.
    manager().OnWindowsMessage({app::Touch::Kind::longPress, app::Touch::Phase::ended, {40, 300}});
    tapEnding("MessageBox/OK");
    EXPECT_EQ(shown(4), "");

    const int key = itemIn(cell(1))->GetKey();
    tapCell(1);
    tapOn("ItemTips/delete");
    receive(item::SRemoveItem(BagTypes::BAG, key));
    // The key in question now belongs to two other items, one among the quest items and one in the
    // bag itself. Agreeing must destroy neither, so the one request is still that of the first
    // item.
    receive(item::SAddItem(BagTypes::QUEST, {stack(sample::kLetter, key, 0)}));
    receive(item::SAddItem(BagTypes::BAG, {stack(sample::kElixir, key, 1)}));
    tapEnding("MessageBox/OK");
    EXPECT_THAT(sent<item::CDropItem>(), ElementsAre(Field(&item::CDropItem::field3, 0)));
}

TEST_F(Bag, AStackIsSplitAndTheBagTidied)
{
    openBag();
    const auto areaOf = [](const char* name) { return window(name).getUnclippedOuterRect().get(); };
    // The tooltip may not cover the split button for any of these cells. Position 3 comes last on
    // purpose: it stays chosen, and it is the stack split next.
    for (const int position : {0, 1, 2, 4, 6, 7, 3}) {
        tapCell(position);
        EXPECT_EQ(areaOf("ItemTips").getIntersection(areaOf("MainPackDlg/split")).getWidth(), 0) << position;
    }
    tapOn("MainPackDlg/split");
    // The number starts at 1, so two taps make it 3, and the stack of 7 becomes 4 and 3.
    for (int count = 1; count < 3; ++count)
        tapOn("SplitItemDlg/numEdit__auto_incbtn__");
    savePicture("bag_split");
    tapOn("SplitItemDlg/OK");
    // After OK the split still waits for a cell to put the new stack in.
    tapCell(20);
    EXPECT_EQ(shown(3), "35001*4");
    EXPECT_EQ(shown(20), "35001*3");

    tapOn("MainPackDlg/tidy");
    tapOn("MainPackDlg/tidy");
    // The second tap came too soon and is answered with a tip instead of a request.
    EXPECT_EQ(sent<item::CArrangeBag>().size(), 1);
    EXPECT_EQ(shown(20), "");
    EXPECT_EQ(shown(4), "35001*7");
    EXPECT_THAT(tips(), Contains("You have only just tidied it."));

    tapCell(4);
    tapOn("MainPackDlg/split");
    tapOn("SplitItemDlg/OK");
    // No cell is chosen this time; pressing another button ends the split, and that button still
    // does its work.
    tapOn("MainPackDlg/tidy1");
    EXPECT_THAT(tips(), Contains("The stack stays whole."));
    EXPECT_TRUE(shows("SellItem"));
}

TEST_F(Bag, PagesAndLocksFollowFromTheCapacityAlone)
{
    openBag();
    auto& tabs = dynamic_cast<CEGUI::TabControl&>(window("MainPackDlg/tabpanle"));
    // Both items arrive before there are cells for their positions. 110 has to appear once the
    // capacity reaches it, and 5000 must do no harm.
    receive(item::SAddItem(BagTypes::BAG, {stack(sample::kPelt, 900, 110), stack(sample::kPelt, 901, 5000)}));
    // The pages are capacity / 25 + 1, at most 5: 49 gives 2, while 50 fills two pages and gives a
    // third, wholly locked. 50 comes twice to show that repeating it adds nothing.
    const std::pair<int, size_t> pagesByCapacity[] = {{49, 2}, {50, 3}, {50, 3}, {115, 5}, {125, 5}, {9999, 5}};
    for (const auto& [capacity, pages] : pagesByCapacity) {
        SCOPED_TRACE(capacity);
        receive(item::SRefreshBagCapacity(BagTypes::BAG, capacity));
        ASSERT_EQ(tabs.getTabCount(), pages + 1);
        // New pages go in before the quest items, whose tab has to stay the last.
        EXPECT_EQ(tabs.getTabContentsAtIndex(pages), cell(0, BagTypes::QUEST).getParent());
        for (int position = 0; position < static_cast<int>(pages) * 25; ++position)
            EXPECT_EQ(cell(position).IsLock(), position >= capacity) << position;
        if (capacity == 115) {
            EXPECT_TRUE(cell(110).isEffectiveVisible());
            savePicture("bag_grown");
        }
    }
    EXPECT_EQ(shown(110), "36500");
}

TEST_F(Bag, WhatFillsABareSlotIsMarkedAndOnlyEquipmentCanBeChosenForRepair)
{
    openBag();
    gui::ItemCell &potions = cell(0), &boots = cell(5);
    bag().AddEquipEffect();
    EXPECT_TRUE(manager().IsWindowHaveEffect(&boots));
    // Boots fit the bare slot and are marked; potions go in no slot.
    EXPECT_FALSE(manager().IsWindowHaveEffect(&potions));

    bag().SetDialogType(CMainPackDlg::eChoosingRepair);
    EXPECT_TRUE(potions.isDisabled());
    // Choosing for repair disables what is no equipment, and going back to normal has to enable it
    // again.
    EXPECT_FALSE(boots.isDisabled());
    bag().SetDialogType(CMainPackDlg::eNormal);
    EXPECT_FALSE(potions.isDisabled());

    doubleTap(boots);
    EXPECT_EQ(shown(5, BagTypes::EQUIP), "40201");
    EXPECT_FALSE(bag().IsEquipEffectLeft());
}

TEST_F(Bag, ASwipeTurnsThePageAndEndsTheHint)
{
    enterWorld();
    // Sent before the bag is first opened, because the hint is decided by what the server lists as
    // finished, and here that is nothing.
    receive(kestal::gsp::game::STipFinishInfo());
    tapOn("Hud/bag/button");
    gui::Window* hint = &window("MainPackDlg/effcetshouzhi");
    EXPECT_TRUE(manager().IsWindowHaveEffect(hint));

    const gui::Vector2f right = centre(cell(14)), left = centre(cell(10));
    // Two swipes reach the quest items, and the third finds no further page. Each runs from the
    // right end of the third row to its left end, with half a second for the page to settle.
    for (int swipes = 0; swipes < 3; ++swipes, advance(500))
        drag({right.d_x, right.d_y}, {left.d_x, left.d_y}, 4);
    EXPECT_TRUE(cell(0, BagTypes::QUEST).isEffectiveVisible());
    drag({left.d_x, left.d_y}, {right.d_x, right.d_y}, 4);
    EXPECT_TRUE(cell(25).isEffectiveVisible());
    EXPECT_FALSE(manager().IsWindowHaveEffect(hint));
    // Several swipes were made, but the end of the hint is told once.
    EXPECT_EQ(sent<kestal::gsp::game::CTipFinish>().size(), 1);
}

TEST_F(Bag, GemsAreCombinedOnTheSecondTab)
{
    openBag();
    tapOn("1Lable/button1");
    EXPECT_FALSE(bag().IsVisible());
    tapOn("Equipquick/Back/hecheng1");
    EXPECT_THAT(tips(), Contains("Choose a stack first."));

    tapEnding("itemcommoncell/back");
    // The price is red while the money falls short and green when it suffices; the text has to
    // follow the money without the tab being opened again.
    for (const auto& [money, colour] : {std::pair(99, "FFFF0000"), {12'000, "FF00FF00"}}) {
        items().SetPackMoney(money);
        EXPECT_THAT(textOf("Equipquick/Back/txt1/num1"), HasSubstr(colour));
    }
    tapOn("Equipquick/Back/hecheng2");
    exchange();
    EXPECT_EQ(bagItemCount(sample::kRoughRuby), 1);
    EXPECT_EQ(bagItemCount(sample::kCutRuby), 2);
    tapOn("Equipquick/Back/hecheng1");
    EXPECT_THAT(tips(), Contains("You have too few of them."));

    // What can be combined moves to the top, and the stack that is used up leaves the list.
    give(sample::kCutRuby);
    playFor(5000);
    tapAt(window("quickcombin/rightback/main").getPixelPosition() + gui::Vector2f(150, 40));
    savePicture("bag_combine");
    tapOn("Equipquick/Back/hecheng1");
    exchange();
    EXPECT_EQ(bagItemCount(sample::kStarRuby), 1);
    tapOn("Equipquick/Back/hecheng1");
    // Two combinations went out. The three presses that were refused, for want of a choice or of
    // gems, sent nothing.
    EXPECT_EQ(sent<item::CCombineItem>().size(), 2);

    CMainPackLabelDlg::GetSingleton()->Show(0);
    EXPECT_TRUE(bag().IsVisible() && !shownEnding("quickcombin"));
    tapOn("Hud/bag/button");
    CMainPackLabelDlg::OnExit();
    EXPECT_FALSE(shownEnding("quickcombin"));
}

TEST_F(Bag, TheScriptsPageGoesWithItsTabs)
{
    openBag();
    tapOn("1Lable/button2");
    EXPECT_TRUE(shows("Treasures") && shows("1Lable") && !bag().IsVisible());
    // The script's cell must hold the very item that the manager knows, not a copy of it.
    EXPECT_EQ(itemIn(window("Treasures/cell0")), items().GetItemByBaseID(sample::kRoughRuby));
    savePicture("bag_treasures");
    CLabelDlg::CloseAllLabel();
    EXPECT_FALSE(shows("Treasures") || shows("1Lable"));
}

TEST_F(Bag, WhatDoesNotFitWaitsInTheTemporaryPack)
{
    openBag();
    bag().OnClose();
    // A stack holds 99. The bag takes 95 to fill up a stack it has and 22 new ones, 2273 in all;
    // the pack takes 15 stacks, 1485. The 7 left over fit in neither and wait.
    constexpr int kTakenInMainBag = 95 + 99 * 22, kTakenInPack = 99 * 15;
    give(sample::kPelt, kTakenInMainBag + kTakenInPack + 7);
    playFor(4000);
    tapOn("Hud/overflow/button");
    savePicture("bag_temporary");
    doubleTap(cell(0, BagTypes::TEMP));
    EXPECT_THAT(tips(), Contains("The bag is full."));

    const auto take = [&](int id) {
        server.forEachPlayer([id](sample::Player& player) { sample::takeItem(player, id); });
        awaitNoTips();
    };
    take(sample::kElixir);
    // The cell freed by the elixir goes to the 7 that were waiting, not to a stack from the pack.
    EXPECT_EQ(shown(2), "36500*7") << "it had waited for room";
    take(sample::kPouch);
    doubleTap(cell(0, BagTypes::TEMP));
    EXPECT_EQ(shown(7), "36500*99");
    tapOn("temporarybackpack/OK");
    tapEnding("MessageBox/OK");
    EXPECT_FALSE(shows("temporarybackpack"));
    EXPECT_FALSE(shows("Hud/overflow/button"));
}

TEST_F(Bag, ItemsMayGoWhileTheyAreInUse)
{
    openBag();
    // Replaces the whole bag by nine rubies in cell 0 under key 900, so items held by a drag, a
    // tooltip or a split are gone at one stroke.
    const item::SGetBagInfo anew(BagTypes::BAG, kestal::gsp::Bag(0, 30, {stack(sample::kRoughRuby, 900, 0, 9)}));
    pickUp(cell(0));
    receive(anew);
    EXPECT_FALSE(CFloatItemDlg::GetCell()->GetImage());
    carryTo(centre(cell(12)));
    lift();
    // Cell 0 holds an item again, but not the one picked up, so lifting the finger must not move
    // it.
    EXPECT_THAT(sent<item::CMoveItem>(), IsEmpty());

    tapCell(0);
    ASSERT_TRUE(shows("ItemTips"));
    receive(anew);
    tapOn("MainPackDlg/money");
    bag().HandleSpliteItem(*bagItem(900));
    // The new stack has the same key as the one being split, but it is another object; OK must not
    // go on with the old one.
    receive(anew);
    tapOn("SplitItemDlg/OK");
    EXPECT_FALSE(CFloatItemDlg::GetUserData());

    // And the world may be left with all of it open.
    give(sample::kAzureSword);
    give(sample::kRedPacket);
    CMainPackLabelDlg::GetSingleton()->Show(1);
    CTemporaryPack::GetSingletonDialogAndShowIt();
    items().DestroyItem(true, bagItem(900));
    bag().HandleSpliteItem(*bagItem(900));
    receive(kestal::gsp::SReturnLogin());
    // After the return to the login the bag has to start afresh, with its first contents and
    // nothing left open.
    openBag();
    EXPECT_EQ(shown(0), "33041*5");
}

TEST_F(Bag, GoesOnWithoutCellsThatScriptsDestroy)
{
    openBag();
    CEGUI::WindowManager::getSingleton().destroyWindow(&cell(0));
    // This and the next call go over the cells, one of which no longer exists; the others must
    // still be reached.
    bag().SetDialogType(CMainPackDlg::eAllForSale);
    bag().ExpendPackCapacity();
    playFor(200);
    EXPECT_TRUE(cell(1).isSelected());
}

} // namespace
