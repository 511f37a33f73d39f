/*
 * Plays the server's part in finding antiques: item messages go in, and the item manager's answers
 * are read back through scripts, the page map and the bag cells. The fixture fills the item and
 * price tables and enters the world. After that `dig` puts one piece in the bag and sends the tips
 * that carry its grade. The second test covers items under a lock in place of graded ones.
 */
#include "tests/game/role/with_role.h"

namespace {

using namespace testing;
using namespace test;

struct Antiques : WithRole {
    static constexpr int kVase = 36800, kBronze = 36801, kPuzzle = 36079;

    void SetUp() override
    {
        std::string rows;
        for (const auto& [id, type] : {std::pair(kVase, 0x1B6), {kBronze, 0x2B6}, {kPuzzle, 0x3B6}})
            rows += "<r id='" + std::to_string(id) + "' itemtypeid='" + std::to_string(type) +
                    "' name='Vase' icon='1000' price='100' bManuleDesrtrol='true'/>";
        setRows("item.CItemAttr", rows);
        // A ratio counts in ten-thousandths of the item's price: 100 * 15000 / 10000 gives the 150
        // expected for a vase of grade 4.
        setRows("npc.CAntiquePrice", "<r id='4' ratio='15000' color='FF112233'/><r id='5' ratio='20000'/>");
        enterWorld();
    }

    void dig(int id, int key, int grade)
    {
        // The key serves as the position too, so pieces with different keys lie in different
        // cells.
        receive(item::SAddItem(BagTypes::BAG, {stack(id, key, key)}));
        GNET::OctetsStream tips;
        tips << grade;
        receive(item::SItemTips(BagTypes::BAG, key, GNET::Octets(tips.view())));
    }
};

TEST_F(Antiques, AreFoundByTheirGradeAndAskedAboutBeforeTheirUse)
{
    dig(kVase, 1, 3);
    EXPECT_EQ(evaluate("GetRoleItemManager():GetFirstPackAntiqueType()"), "0") << "it is too common";
    dig(kVase, 2, 4);
    dig(kBronze, 3, 5);
    dig(kPuzzle, 4, 5);
    EXPECT_EQ(sent<item::CItemTips>().size(), 3);
    EXPECT_EQ(evaluate("GetRoleItemManager():GetFirstPackAntiqueType(), "
                       "GetRoleItemManager():GetFirstPackAntiqueKeyByBaseID(36800):GetKey(), "
                       "GetRoleItemManager():GetAntiquePrice(36800, 4)"),
              "2, 2, 150");
    std::map<int, int> grades;
    EXPECT_TRUE(items().GetPackAntiquePageInf(1, grades));
    // Both vases share one id, and the map holds 4 for it, not the 3 of the first vase.
    EXPECT_THAT(grades, ElementsAre(Pair(kVase, 4)));
    EXPECT_FALSE(items().GetPackAntiquePageInf(3, grades));
    EXPECT_EQ(bagItem(2)->GetNameColour(), 0xFF112233);

    bag().HandleUseItem(*bagItem(1));
    EXPECT_FALSE(shownEnding("MessageBox/OK"));
    bag().HandleUseItem(*bagItem(2));
    EXPECT_TRUE(shownEnding("MessageBox/OK"));
}

TEST_F(Antiques, AndOthersAreLockedUntilTheProtectionEnds)
{
    kestal::gsp::Item vase = stack(kVase, 1, 0);
    vase.flags = kestal::gsp::Item::LOCK | kestal::gsp::Item::BIND;
    vase.timeout = 5;
    receive(item::SAddItem(BagTypes::BAG, {vase}));
    // The pointer is read again after the unlocking, so the cell has to keep this text unit for
    // the whole test.
    const auto* lock = cell(0).GetTextUnit(gui::ItemCell::TopLeft);
    EXPECT_NE(lock->text, "");
    items().DestroyItem(true, bagItem(1));
    EXPECT_FALSE(shownEnding("MessageBox/OK"));

    RunScriptString("items = GetRoleItemManager() items:SetProtectBelogingsState(1)");
    EXPECT_TRUE(bagItem(1)->isTimeLock());
    RunScriptString("items:SetProtectBelogingsState(0) items:RequestClearPassword(false)");
    // LOCK and BIND were set together, and clearing the password takes off LOCK alone.
    EXPECT_EQ(bagItem(1)->GetData().flags, kestal::gsp::Item::BIND);
    EXPECT_EQ(lock->text, "");
    EXPECT_THAT(sent<item::security::CClearProtectPassword>(),
                ElementsAre(Field(&item::security::CClearProtectPassword::action, 3)));
}

} // namespace
