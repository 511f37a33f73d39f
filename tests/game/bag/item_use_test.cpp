/*
 * Tests what happens when the player uses an item: whether a request goes out, a tip refuses it, a
 * box asks first, or the game waits for a bar or for a target. Many tests write their own rows
 * into the item and message tables and then enter the world, so an item's behaviour follows from
 * its id, type and level alone. Items arrive as server messages, are used through the manager or
 * by taps, and the requests sent and tips shown are compared. Tips must be gone before a tap, as
 * they would take it.
 */
#include "app/frame/application.h"
#include "app/services/operate_state.h"
#include "game/role/data/main_character_data.h"
#include "game/role/data/role_data.h"
#include "game/ui/timed_bar/timed_bar.h"
#include "tests/game/bag/with_bag.h"
#include "ui/boxes/ask.h"

namespace {

using namespace testing;
using namespace test;

struct ItemUse : WithBag {
    // Items from carry() share this key, so a lookup by it has to find the newest one.
    static constexpr int kKey = 900, kSundry = 0x16;

    // Builds one row of the item table. Just the id, the type and the needed level differ between
    // rows; a level of 0 asks for nothing.
    static std::string rowOf(int id, int type, int needLevel = 0)
    {
        using std::to_string;
        return "<record id='" + to_string(id) + "' itemtypeid='" + to_string(type) + "' needLevel='" +
               to_string(needLevel) + "' icon='1000' outbattleuse='1' bManuleDesrtrol='true'/>";
    }

    // Delivers the item at position 20 as the server would, then looks it up in the same
    // container. The result is dereferenced unchecked, so the message has to be accepted.
    CRoleItem& carry(int id, int in = BagTypes::BAG)
    {
        receive(item::SAddItem(in, {stack(id, kKey, 20)}));
        return *items().FindItemByBagAndThisID(kKey, in);
    }
};

TEST_F(ItemUse, AGemGoesIntoTheWeaponAndStaysInIt)
{
    constexpr int kRubies = 3;
    openBag();
    // Measured with the Iron Sword worn and no ruby in it yet; the later values are all relative
    // to this one.
    const int attack = mainRoleAttribute(sample::AttrType::ATTACK);
    doubleTap(cell(kRubies));
    EXPECT_EQ(shown(kRubies), std::to_string(sample::kRoughRuby) + "*6");
    EXPECT_EQ(mainRoleAttribute(sample::AttrType::ATTACK), attack + 4);
    awaitNoTips();
    doubleTap(cell(kRubies));
    // The second ruby is no better than the first, so it is refused with a tip.
    EXPECT_THAT(tips(), ElementsAre("No better than the one in it."));

    const auto sword = [](int in) { return items().GetItemByBaseID(sample::kIronSword, false, in); };
    // Without the sword the attack falls from +4 to -20, which is 24: 20 for the sword itself and
    // 4 for the ruby. Wearing it again has to bring back all 24, which shows that the gem moved
    // with the sword.
    CRoleItemManager::UnEquipItem(sword(BagTypes::EQUIP)->GetKey(), 10);
    exchange();
    EXPECT_EQ(mainRoleAttribute(sample::AttrType::ATTACK), attack - 20);
    ASSERT_TRUE(sword(BagTypes::BAG));
    items().RightClickItem(*sword(BagTypes::BAG));
    exchange();
    EXPECT_EQ(mainRoleAttribute(sample::AttrType::ATTACK), attack + 4);
}

TEST_F(ItemUse, FollowsTheFirstRuleThatMatches)
{
    // A tip is given by its number, and its text is made that same number so that it can be
    // recognised. A row with neither a tip nor a use, such as 36640, stands for an item that
    // silently does nothing. With "asks", the request may go out only after the box is confirmed.
    const struct {
        int id, type, needLevel;
        std::string tip;
        bool asks = false;
        int uses = 0;
    } cases[] = {
        {36900, kSundry, 0, "", false, 1}, {36901, kSundry, 25, "142535"},
        {36640, kSundry, 0, ""},           {36902, 306, 0, ""},
        {36324, kSundry, 0, "143703"},     {36359, kSundry, 0, "", true, 1},
        {36070, kSundry, 0, "", true, 1}, // a reset of the points is used once, and only after the question
        {36136, kSundry, 0, "142171"},     {36704, kSundry, 0, "144499"},
        {36122, kSundry, 0, "142509"},     {36069, kSundry, 0, "", false, 1},
        {36119, kSundry, 0, "141630"},     {36198, kSundry, 0, "", false, 1},
        {36903, 17, 0, "", false, 1},      {50900, 0x19, 30, "143731"},
        {36904, 49, 0, "144919"},          {36117, kSundry, 0, "", false, 1},
        {36705, kSundry, 0, "144499"},     {36706, kSundry, 0, "142509"},
        {36133, kSundry, 0, "", false, 1}, {36253, kSundry, 0, ""},
    };
    std::string rows, numberedTips;
    for (const auto& each : cases) {
        rows += rowOf(each.id, each.type, each.needLevel);
        // Some numbers occur twice, such as 144499 for 36704 and 36705. The repeated rows are
        // identical, so it does not matter which of them the table keeps.
        if (!each.tip.empty())
            numberedTips += "<r id='" + each.tip + "' type='1' msg='" + each.tip + "'/>";
    }
    setRows("item.CItemAttr", rows);
    setRows("message.CMessageTip", numberedTips);
    // 24 is just below the 25 that item 36901 needs, so that one is refused for its level, as is
    // 50900 with its 30.
    enterWorld(24);
    for (const auto& each : cases) {
        SCOPED_TRACE(each.id);
        server.forgetRequests();
        // Taken before the item arrives, so a tip caused by the arrival would be noticed too.
        const auto before = tips();
        items().RightClickItem(carry(each.id));
        if (each.asks) {
            EXPECT_THAT(sent<item::CUseItem>(), IsEmpty());
            awaitNoTips();
            tapEnding("MessageBox/OK");
        } else if (each.tip.empty()) {
            EXPECT_EQ(tips(), before);
        } else {
            // This has to stop the test, because back() on an empty list is undefined.
            ASSERT_THAT(tips(), Not(IsEmpty()));
            EXPECT_THAT(tips().back(), HasSubstr(each.tip));
        }
        EXPECT_EQ(sent<item::CUseItem>().size(), each.uses);
    }
}

TEST_F(ItemUse, WhatExpandsNothingIsNotUsedForThatAtAnyCapacity)
{
    enterWorld();
    CRoleItem& potion = carry(sample::kPotion);
    // Walking through all capacities from 0 to 250 meets both sides of any limit in that range. A
    // potion expands nothing, so none of these calls may send a request, though the depot's tip
    // has to turn up on the way.
    for (int capacity = 0; capacity <= 250; ++capacity) {
        items().SetBagCapacity(BagTypes::DEPOT, capacity);
        GetMainRoleDataManager()->SetPetCapacity(kCarriedPets, capacity);
        items().UseExtentDeportCapacityItem(potion, sample::kPotion);
        items().UseExtentPetCapacityItem(potion, sample::kPotion);
    }
    EXPECT_THAT(sent<item::CUseItem>(), IsEmpty());
    EXPECT_THAT(tips(), Contains("Your depot is too large."));
}

TEST_F(ItemUse, ATaskItemWorksOnlyInItsAreaAndIsGreyWhileItsBarFills)
{
    constexpr int kForHills = 50901, kForVillage = 50902;
    // The first item belongs to map 1002 and the second to map 1001, where the player stands. So
    // the first starts no bar and its cell stays as it was, while the second turns grey.
    setRows("item.CItemAttr", rowOf(kForHills, 0x19) + rowOf(kForVillage, 0x19));
    setRows("item.CTaskRelative", R"(<record id="50901" usemap="1002" rbx="999" rby="999" readtime="1"/>
                                     <record id="50902" usemap="1001" rbx="999" rby="999" readtime="1"/>)");
    enterWorld();
    for (const int id : {kForHills, kForVillage}) {
        bag().HandleUseItem(carry(id, BagTypes::QUEST));
        EXPECT_EQ(cell(20, BagTypes::QUEST).IsAshy(), id == kForVillage);
    }
    // Starting the bar sends nothing; the request follows when it has filled. Exactly one is
    // expected, so the item for the other map must not have added its own.
    EXPECT_THAT(sent<item::CUseItem>(), IsEmpty());
    playFor(3000);
    EXPECT_THAT(sent<item::CUseItem>(), ElementsAre(Field(&item::CUseItem::itemkey, kKey)));
    EXPECT_FALSE(cell(20, BagTypes::QUEST).IsAshy());
    EXPECT_EQ(bag().GetDialogType(), CMainPackDlg::eNormal);

    // Destroying a quest item is asked about twice, and the first OK must not send anything yet.
    items().DestroyItem(true, items().FindItemByBagAndThisID(kKey, BagTypes::QUEST));
    tapEnding("MessageBox/OK");
    EXPECT_THAT(sent<item::CDropItem>(), IsEmpty());
    tapEnding("MessageBox/OK");
    EXPECT_THAT(sent<item::CDropItem>(), ElementsAre(Field(&item::CDropItem::bagid, BagTypes::QUEST)));
}

TEST_F(ItemUse, ABarMayOutliveTheWorld)
{
    constexpr int kTorch = 50901;
    setRows("item.CItemAttr", rowOf(kTorch, 0x19));
    setRows("item.CTaskRelative", R"(<record id="50901" usemap="1001" rbx="999" rby="999" readtime="1"/>)");
    enterWorld();
    items().UseTaskItem(&carry(kTorch, BagTypes::QUEST));
    // Without a running bar the rest would pass without testing anything.
    ASSERT_TRUE(CReadTimeProgressBarDlg::GetSingleton());
    GetGameApplication()->ExitGame(eExitToLoginTypeSpecial);
    // Long enough for a bar with this read time to fill, as the test above shows. Its end must not
    // send a request once the world has been left.
    playFor(3000);
    EXPECT_THAT(server.received<item::CUseItem>(), IsEmpty());
}

TEST_F(ItemUse, IsWithheldFromWhoMayNotGiveOrFly)
{
    constexpr int kFlower = 36036, kFirework = 36134, kKite = 36130;
    setRows("item.CItemAttr",
            rowOf(kFlower, 86) + rowOf(kFlower + 1, 86) + rowOf(kFirework, kSundry) + rowOf(kKite, kSundry));
    setRows("message.CMessageTip", "<r id='140986' type='1' msg='140986'/><r id='141917' type='1' msg='141917'/>");
    enterWorld();
    // The two flowers have neighbouring ids, and the role's sex decides which is refused.
    // Subtracting from their sum gives the other: 73073 - 36036 = 36037, and the reverse.
    const int forbidden = mainRole().sex == 1 ? kFlower : kFlower + 1, allowed = 2 * kFlower + 1 - forbidden;
    items().RightClickItem(carry(forbidden));
    EXPECT_THAT(tips(), ElementsAre("140986"));
    items().RightClickItem(carry(kKite));
    EXPECT_THAT(tips(), Contains("141917"));

    // Others wait for the next touch on the map, and the controls are hidden meanwhile.
    for (const int id : {allowed, kFirework}) {
        // A tip left from the item before would take the touch at 300, 300, and the controls would
        // stay hidden.
        awaitNoTips();
        items().RightClickItem(carry(id));
        playFor(200);
        EXPECT_FALSE(shows("Hud/bag/button"));
        tap(300, 300);
        playFor(200);
        EXPECT_TRUE(shows("Hud/bag/button"));
    }
    EXPECT_THAT(sent<item::CUseItem>(), IsEmpty());

    // What opens meanwhile is as hidden, and takes no touch before it can be seen.
    items().RightClickItem(carry(kFirework));
    const ui::Question question = Ask(&items(), eConfirmExitGame, L"Sure?", [] {});
    EXPECT_FALSE(shownEnding("MessageBox/OK"));
    // This touch goes to the map and ends the wait. The box becomes visible with the other
    // controls, and its own OK then closes it.
    tap(300, 300);
    playFor(200);
    tapEnding("MessageBox/OK");
    EXPECT_FALSE(question.isOpen());
}

TEST_F(ItemUse, ARepairOrASupplyIsForTheItemThatIsTappedNext)
{
    constexpr int kPearl = 36910, kFlag = 36022;
    setRows("item.CItemAttr", rowOf(kPearl, 102) + rowOf(kSmallFlagSupply, kSundry) + rowOf(kFlag, kSundry) +
                                  rowOf(sample::kIronSword, 264));
    openBag();
    // Positions 0 to 3 get the keys 901 to 904 in order: pearl, supply, flag, sword.
    receive(item::SAddItem(BagTypes::BAG, {stack(kPearl, 901, 0), stack(kSmallFlagSupply, 902, 1), stack(kFlag, 903, 2),
                                           stack(sample::kIronSword, 904, 3)}));
    // With the server silent, the state given to the flag and the sword by hand is not changed by
    // an answer.
    server.setMute(true);
    bagItem(903)->GetObjectAs<GroceryObject>()->suppliesLeft = 1;
    bagItem(904)->GetObjectAs<EquipObject>()->identified = 1;

    const gui::ItemCell &flag = cell(2), &sword = cell(3);
    // The pearl at 0 is meant for the sword at 3, and the supply at 1 for the flag at 2. While a
    // target is chosen, just one of those two cells is disabled; after the OK both are usable
    // again.
    for (const auto& [used, target] : {std::pair(0, 3), {1, 2}}) {
        doubleTap(cell(used));
        EXPECT_NE(flag.isDisabled(), sword.isDisabled());
        tapCell(target);
        savePicture("bag_choice" + std::to_string(used));
        tapEnding("MessageBox/OK");
        EXPECT_FALSE(flag.isDisabled() || sword.isDisabled());
    }
    using Use = item::CUseItem;
    // The request's id carries the target: its key in the lower 32 bits and a 1 above them, so the
    // sword gives 4294967296 + 904 = 4294968200.
    EXPECT_THAT(sent<Use>(), ElementsAre(AllOf(Field(&Use::itemkey, 901), Field(&Use::id, (1LL << 32) + 904)),
                                         AllOf(Field(&Use::itemkey, 902), Field(&Use::id, (1LL << 32) + 903))));

    // The choice ends with the item that was to be used.
    doubleTap(cell(0));
    // Shows that the choice is running, or the check after the removal would prove nothing.
    EXPECT_TRUE(flag.isDisabled());
    receive(item::SRemoveItem(BagTypes::BAG, 901));
    EXPECT_FALSE(flag.isDisabled());
    receive(item::SAddItem(BagTypes::BAG, {stack(kPearl, 901, 0)}));

    // Hiding the bag ends the choice: the other items can be used again, and the player can walk.
    doubleTap(cell(0));
    tapOn("Hud/bag/button");
    EXPECT_FALSE(flag.isDisabled());
    EXPECT_EQ(GetGameOperateState()->GetGameCursorType(), eCursorNormal);
}

TEST_F(ItemUse, FlyFlagsAreUsedAndSupplied)
{
    constexpr int kFlag = 36022;
    setRows("item.CItemAttr", rowOf(kFlyRune, 0x16) + rowOf(kFlag, 0x16) + rowOf(kSmallFlagSupply, 0x16));
    enterWorld();
    // No rune is carried yet, so this call must send nothing; the single request expected below
    // belongs to the second call.
    items().UseFlyFlag(1002, 3, 4);
    carry(kFlyRune);
    // Key 901 names no carried item, so the rune with key 900 has to be found in its place.
    items().flyItemKey = kKey + 1; // was chosen, and has gone
    items().UseFlyFlag(1002, 3, 4);
    EXPECT_THAT(sent<item::CUseFlyRune>(),
                ElementsAre(AllOf(Field(&item::CUseFlyRune::itemkey, kKey), Field(&item::CUseFlyRune::mapid, 1002))));

    receive(item::SAddItem(BagTypes::BAG, {stack(kFlag, 7, 0), stack(kSmallFlagSupply, 8, 1)}));
    items().AddFlyFlagSupplyConfirmDlg(*bagItem(7), *bagItem(8));
    tapEnding("MessageBox/OK");
    items().AddFlyFlagSupplyConfirmDlg(*bagItem(7), *bagItem(8));
    // The flag goes while the box is open. Its OK must then send nothing, which leaves the one
    // request from the first box: supply 8 for flag 7.
    receive(item::SRemoveItem(BagTypes::BAG, 7));
    tapEnding("MessageBox/OK");
    EXPECT_THAT(sent<item::CUseItem>(),
                ElementsAre(AllOf(Field(&item::CUseItem::itemkey, 8), Field(&item::CUseItem::id, (1LL << 32) + 7))));
}

} // namespace
