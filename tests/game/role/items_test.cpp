/*
 * Sends item messages to the role's bags and checks what cells, scripts, tips and later requests
 * make of them. Most tests enter the world, pass messages to `receive`, and then read a cell with
 * `shown` or the noted script calls with `heard`. `swordTips` builds the byte stream that the
 * first test cuts short and gives false counts. The star suit test calls static functions and
 * needs no world.
 */
#include "app/frame/application.h"
#include "tests/game/role/with_role.h"

#include <climits>

namespace {

using namespace testing;
using namespace test;
using GNET::OctetsStream;
using Items = WithRole;

/// Identified, made by "A", with one property, two rubies, two stars and a blessing.
OctetsStream swordTips(int properties = 1, int gems = 2)
{
    // The two counts are parameters so that they can lie: one property and two gems follow
    // whatever the counts claim.
    OctetsStream tips;
    // The length is given because the text has zero bytes inside, where a plain C string would
    // end. Scripts must still read the producer as just "A".
    tips << 1 << 2 << 3 << 4 << 5 << GNET::Octets("A\0\0\0\0\xD8\0\0B", 9) << 6;
    tips << properties << 81 << 7 << 1 << gems << int{sample::kRoughRuby} << int{sample::kCutRuby} << 2 << 30 << 9;
    return tips;
}

TEST_F(Items, TipsDataIsReadAsFarAsItGoes)
{
    enterWorld();
    const OctetsStream whole = swordTips();
    // Tries each prefix of the stream, from no bytes to all of them. The first number takes four
    // bytes and decides whether the sword is identified. The blessing comes last, so it is 9 for
    // the whole stream and stays 0 for a shorter one.
    for (size_t size = 0; size <= whole.view().size(); ++size) {
        CRoleItem sword;
        ASSERT_TRUE(sword.SetItemBaseData(sample::kAzureSword, BagTypes::BAG));
        sword.GetObject()->MakeTips(OctetsStream(GNET::Octets(whole.view().first(size))));
        EXPECT_EQ(sword.IsIdentified(), size >= 4);
        EXPECT_EQ(sword.GetObjectAs<EquipObject>()->blesslv, size == whole.view().size() ? 9 : 0);
    }

    tObject& worn = *items().GetCurrentEquip(BagTypes::EQUIP, 0)->GetObject();
    const auto& sword = dynamic_cast<EquipObject&>(worn);
    // A property is three numbers. With an endless count, reading goes on through what follows:
    // (81, 7, 1), then the gem count with both rubies, then (2, 30, 9). That makes three
    // properties before the stream ends.
    worn.MakeTips(swordTips(INT_MAX));
    EXPECT_THAT(sword.extendedProperties, SizeIs(3));
    // Here the gem list swallows the numbers after it: two rubies, 2, 30 and 9 make five.
    worn.MakeTips(swordTips(1, INT_MAX));
    EXPECT_THAT(sword.gems, SizeIs(5));

    // Reading true tips again has to replace the lists filled above: the script sees two gems, not
    // seven.
    worn.MakeTips(swordTips());
    RunScriptString("sword = tolua.cast(GetRoleItemManager():GetCurrentEquip(3, 0):GetObject(), 'EquipObject')");
    EXPECT_EQ(evaluate("sword.producer, sword:GetBaseEffec()[81], sword:GetGemAttributeMap()[81], "
                       "sword:GetGemlist():size(), sword.extendedProperties[0].value, sword.crystalnum"),
              "A, 20, 14, 2, 7, 2");
}

TEST_F(Items, ScriptsGetListsThatMayOutliveTheirItems)
{
    enterWorld();
    // Both lists are kept in script globals, so they are still there when the equipment is emptied
    // below.
    RunScriptString("worn = GetRoleItemManager():GetEquippedItems() gems = GetRoleItemManager():GetAllMyGem()");
    EXPECT_EQ(evaluate("worn:size(), worn:at(0):GetName(), gems:at(0):GetBaseID(), worn:at(-1), worn:at(99)"),
              "2, Iron Sword, 35001, nil, nil");
    receive(item::SGetBagInfo(BagTypes::EQUIP, kestal::gsp::Bag(0, 10, {})));
    // The list keeps its length after its items have gone, and an entry whose item no longer
    // exists reads as nil.
    EXPECT_EQ(evaluate("worn:size(), worn:at(0)"), "2, nil");
}

TEST_F(Items, SeveralGoFromTheirOwnBagAndUnknownOnesAreSkipped)
{
    enterWorld();
    // The letter in the quest bag gets the key of the potions in the main bag. A search by key
    // alone could therefore change the wrong item.
    const int potions = items().GetItemKeyByBaseID(sample::kPotion);
    receive(item::SAddItem(BagTypes::QUEST,
                           {stack(sample::kLetter, potions, 0), stack(7, 800, 1), stack(sample::kLetter, 801, 2)}));
    EXPECT_FALSE(items().FindItemByBagAndThisID(800, BagTypes::QUEST));
    hear("GetRoleItemManager", {"ItemsRemoved"});
    hearCalls({"BagItemsChangeManager.RefreshBagItems"});
    RunScriptString(("GetRoleItemManager():InsertLuaItemNumChangeNotify(" + noteTaker("count") + ")").c_str());

    item::SRemoveItems message;
    message.bagid = BagTypes::QUEST;
    // Keys 999 and 998 belong to no item and must not stop the entries after them. For 801 the
    // number left is -1, which removes the letter and is told as 0.
    for (const auto& [key, left] : {std::pair(999, 1), {801, -1}, {998, -1}, {potions, 3}}) {
        message.items.emplace_back().itemkey = key;
        message.items.back().curnum = left;
    }
    receive(message);
    // The last two notes come once for the whole message, after the counts of the single items.
    EXPECT_EQ(heard(), "count(1," + std::to_string(potions) +
                           ",50001,0) count(6,801,50001,0) ItemsRemoved BagItemsChangeManager.RefreshBagItems");
    EXPECT_EQ(shown(0, BagTypes::QUEST), "50001*3");
    EXPECT_EQ(shown(2, BagTypes::QUEST), "");
    EXPECT_EQ(shown(0), "33041*5");
}

TEST_F(Items, AKeySentAgainLeavesNothingOfTheOldItem)
{
    enterWorld();
    // The reference is used for the last time while the message is built, since that message puts
    // another item in the place of this one.
    CRoleItem& potions = *itemIn(cell(0));
    potions.SetAshy(true);
    potions.MarkAsNew();
    receive(item::SAddItem(BagTypes::BAG, {stack(sample::kPelt, potions.GetKey(), 0)}));
    EXPECT_EQ(shown(0), "36500");
    EXPECT_FALSE(cell(0).IsAshy());
    EXPECT_FALSE(cell(0).HasFloodLight());
}

TEST_F(Items, ThoseThatChangePlacesTakeNothingOfEachOther)
{
    enterWorld();
    CRoleItem &potions = *itemIn(cell(0)), &herbs = *itemIn(cell(1));
    herbs.SetAshy(true);
    herbs.MarkAsNew();
    // An exchange comes as two moves, so between them both items claim position 1. The second
    // message needs the herbs to have survived the first.
    receive(item::SModItemPos(BagTypes::BAG, potions.GetKey(), 1));
    receive(item::SModItemPos(BagTypes::BAG, herbs.GetKey(), 0));
    EXPECT_EQ(shown(0), "33042*3");
    EXPECT_EQ(shown(1), "33041*5");
    // The potions now lie where the herbs were, and must not take over their grey look or their
    // light.
    EXPECT_FALSE(cell(1).IsAshy() || cell(1).HasFloodLight());
}

TEST_F(Items, AVeilCoversTheSecondMaskToo)
{
    constexpr int kVeil = 40900, kVeilType = 0xA8;
    setRows("item.CItemAttr", "<r id='" + std::to_string(kVeil) + "' itemtypeid='" + std::to_string(kVeilType) + "'/>");
    enterWorld();
    using Slot = item::EquipItemType;
    const gui::ItemCell& second = cell(Slot::RESPIRATOR, BagTypes::EQUIP);
    // Images are compared by address: the cell has to show another image under the veil and this
    // very one again after it.
    const CEGUI::Image* bare = second.GetBackIamge();
    receive(item::SAddItem(BagTypes::EQUIP, {stack(kVeil, 900, Slot::VEIL)}));
    EXPECT_NE(second.GetBackIamge(), bare);
    receive(item::SRemoveItem(BagTypes::EQUIP, 900));
    EXPECT_EQ(second.GetBackIamge(), bare);
}

TEST_F(Items, ABagSentAnewDrawsEachCellOnce)
{
    openBag();
    // Lets the drawing caused by opening the bag come to an end, so that it isn't counted.
    playFor(1000);
    item::SGetBagInfo anew(BagTypes::BAG, kestal::gsp::Bag(0, items().GetBagCapacity(), {}));
    // Each handler holds its own share of the counters, because the cells may be drawn again after
    // this function has returned.
    const auto drawings = std::make_shared<std::vector<int>>(kCellsPerPage);
    for (int position = 0; position < kCellsPerPage; ++position) {
        anew.baginfo.items.push_back(stack(sample::kPelt, 900 + position, position, 2));
        cell(position).subscribeEvent(gui::Window::EventRenderingStarted, [=] { ++(*drawings)[position]; });
    }
    receive(anew);
    // Three steps pass, yet one drawing per cell is expected: the new contents are drawn together
    // and then left alone.
    step(3);
    EXPECT_THAT(*drawings, Each(1));
}

TEST_F(Items, ATimeLimitIsWarnedOfTwiceAndReportedOnce)
{
    setRows("item.CTimelinessprop", "<record id='36500'/>");
    enterWorld();
    kestal::gsp::Item pelt = stack(sample::kPelt, 900, 20);
    pelt.flags = kestal::gsp::Item::TIMEOUT;
    // Twenty minutes lie under the half hour of the first warning and above the ten minutes of the
    // second.
    pelt.loseeffecttime = GetServerTime() + 20 * 60'000;
    receive(item::SAddItem(BagTypes::BAG, {pelt}));
    playFor(2200);
    EXPECT_THAT(tips(), ElementsAre(HasSubstr("in half an hour")));

    // Shortens the time left in the item's own data. After 2200 ms some 300 remain, enough for the
    // second warning alone; the 4000 ms after that pass the end and bring the report.
    bagItem(900)->GetObject()->data.loseeffecttime = GetServerTime() + 2500;
    playFor(2200);
    EXPECT_THAT(tips(), Contains(HasSubstr("in ten minutes")).Times(1));
    playFor(4000);
    EXPECT_THAT(sent<item::CItemLoseEffect>(), ElementsAre(Field(&item::CItemLoseEffect::itemkey, 900)));
}

TEST(StarSuit, FollowsTheWeakestSlot)
{
    // The lowest slot sets the type: 11 gives 5, and 3 gives 1 however high the rest are. The last
    // number counts the slots already good enough for the next type: five at 12 in the first case,
    // none where all six have 6. A single slot gives type 1 in spite of its 12 stars.
    const std::tuple<std::vector<int>, int, int> cases[] = {
        {{12, 12, 12, 12, 12, 11}, 5, 5}, {{3, 20, 20, 20, 20, 20}, 1, 5}, {{6, 6, 6, 6, 6, 6}, 3, 0}, {{12}, 1, 1}};
    for (const auto& [stars, type, next] : cases) {
        std::map<int, int> bySlot;
        for (const int each : stars)
            bySlot.emplace(bySlot.size(), each);
        EXPECT_EQ(CRoleItemManager::GetSuitStarTypeByEquipStarMap(bySlot), type);
        EXPECT_EQ(CRoleItemManager::GetNextSuitStarTypeEquipNum(bySlot, type), next);
    }
}

} // namespace
