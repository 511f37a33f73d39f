/*
 * Checks the tooltip text of item kinds that the sample game lacks, by adding table rows for them
 * and reading back what CTipsMaker writes into the tooltip's box. SetUp() puts the rows in place
 * before entering the world and then creates the tooltip dialog, since box() finds its window by
 * name. Tests either hand MakeTips() an id with data made up on the spot, through tipsOf(), or
 * give it an item that lies in the bag.
 */
#include "app/frame/application.h"
#include "game/role/data/role_data.h"
#include "game/ui/item_tips/kind_makers.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "tests/game/tooltips/belongings.h"

namespace {

using namespace testing;
using Tip::Item::CTipsMaker;

/// The lines of items that the sample game lacks.
class RareItems : public test::WithItems {
protected:
    // These ids must match the rows in SetUp(), where they are written out as text.
    static constexpr int kVase = 36901, kTreasureMap = 36017, kClue = 36124, kFlag = 36022, kEnergyPill = 50107;

    void SetUp() override
    {
        setRows("item.CItemAttr", R"(
            <record id="36901" itemtypeid="438" price="100"/>
            <record id="36017" itemtypeid="22"/> <record id="36124" itemtypeid="22"/> <record id="36022" itemtypeid="22"/>
            <record id="50107" itemtypeid="22" destribe="$parameter1$ $parameter2$ $parameter3$"/>)");
        setRows("item.CTimelinessprop", R"(
            <record id="36022" timetype="2" tipstime="3 days"/> <record id="36017" timetype="1"/>
            <record id="36124" timetype="3" timepoint="Last spring"/>)");
        enterWorld();
        CToolTipsDlg::GetSingletonDialog();
    }

    static gui::RichEditbox& box() { return dynamic_cast<gui::RichEditbox&>(window("ItemTips")); }
    static std::string tipsOf(int itemId, tObject& data)
    {
        CTipsMaker::MakeTips(itemId, box(), &data, true);
        return textOf("ItemTips");
    }
};

TEST_F(RareItems, GroceriesTellTheirWorthPlaceAndUses)
{
    GetMainRoleDataManager()->RefreshAttributes({{AttrType::ENLIMIT, 250}});
    // One object serves all five items, so differences between their texts come from the id and
    // its rows, not from the data.
    GroceryObject data;
    data.grade = 2;
    data.mapid = 1002;
    data.x = 7;
    data.y = 9;
    data.usesLeft = 12;
    const std::pair<int, const char*> cases[] = {{kVase, "Condition: Sound.*Worth: 250"},
                                                 {kTreasureMap, " \\(7,9\\)"},
                                                 {kClue, "Look at .* \\(7,9\\)"},
                                                 {kFlag, "Uses left: 12/30.*Refills left: 0/10"},
                                                 {kEnergyPill, "4 13 5"}};
    for (const auto& [itemId, words] : cases)
        EXPECT_THAT(tipsOf(itemId, data), ContainsRegex(words));
    // Once the data names a character to ask, the clue points to him and leaves the coordinates
    // out.
    data.npcid = 101;
    EXPECT_THAT(tipsOf(kClue, data), AllOf(HasSubstr("Ask at "), Not(HasSubstr("(7,9)"))));
}

TEST_F(RareItems, ATimeLimitIsTheLastLine)
{
    constexpr int kMinute = 60'000;
    const struct {
        int item;
        double minutesLeft; ///< 0: not in use yet
        const char* words;
    } cases[] = {{kFlag, 0, "Lasts: 3 days from its first use"},
                 {kFlag, -1, "Lasts: has run out (it can only be thrown away)"},
                 {kTreasureMap, 26 * 60 + 5.5, "Lasts: 1 d 2 h 5 min"},
                 {kClue, -1, "Lasts: Last spring at the latest"}};
    // Each item gets a key of its own, from 101 to 104, which own() also turns into the slots 11
    // to 14. Keys ten apart would share a slot.
    for (int key = 101; const auto& [itemId, minutesLeft, words] : cases) {
        CRoleItem& item = own(itemId, key++);
        // Zero is the mark for a limit that has not begun, so it is stored as it is and not added
        // to the server's time. A minute of -1 gives a moment already past.
        item.GetObject()->data.loseeffecttime =
            minutesLeft == 0 ? 0 : GetServerTime() + std::llround(minutesLeft * kMinute);
        CTipsMaker::MakeTips(item, box(), true);
        EXPECT_THAT(textOf("ItemTips"), EndsWith(words));
    }
    // No time is set on this one. Its kind then shows no limit at all, unlike the flag above,
    // which tells how long it would last. Key 110 falls in slot 10, clear of the others.
    CTipsMaker::MakeTips(own(kTreasureMap, 110), box(), true);
    EXPECT_THAT(textOf("ItemTips"), Not(HasSubstr("Lasts")));
}

TEST_F(RareItems, ScriptsWriteTheTipsOfAKind)
{
    // Returning 1 tells the native maker that the tips are written. The script writes those of the
    // pill, so finding the pill's words in the tips of a flag proves that it was asked.
    test::evaluate("rawset(_G, 'LuaMakeTips', function(box) CTipsMaker:MakeTips(50107, box) return 1 end)");
    GetMainRoleDataManager()->RefreshAttributes({{AttrType::ENLIMIT, 250}});
    CTipsMaker::MakeTips(own(kFlag, 101), box(), true);
    EXPECT_THAT(textOf("ItemTips"), HasSubstr("4 13 5"));
}

} // namespace
