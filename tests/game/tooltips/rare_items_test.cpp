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
    static constexpr int kVase = 36901, kTreasureMap = 36017, kClue = 36124, kFlag = 36022, kEnergyPill = 50107;

    void SetUp() override
    {
        setRows("item.CItemAttr", R"(
            <record id="36901" itemtypeid="438" price="100"/>
            <record id="36017" itemtypeid="22"/> <record id="36124" itemtypeid="22"/> <record id="36022" itemtypeid="22"/>
            <record id="50107" itemtypeid="22" destribe="$parameter1$ $parameter2$ $parameter3$"/>
            <record id="40001" itemtypeid="8"/>)");
        setRows("item.Cequipstars", R"(<record id="3" uprate="15" stars="0"/>)");
        setRows("skill.CEquipSkill", R"(<record id="400001" name="Frostbite" icon="1"/>)");
        setRows("item.CTimelinessprop", R"(<record id="36022" timetype="2" tipstime="3 days"/>)");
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
    data.npcid = 101;
    EXPECT_THAT(tipsOf(kClue, data), AllOf(HasSubstr("Ask at "), Not(HasSubstr("(7,9)"))));
}

TEST_F(RareItems, EquipmentTellsItsStarsSkillAndWearer)
{
    EquipObject data;
    data.identified = 1;
    data.baseAttributes = {{81, 20}};
    data.crystalnum = 3;
    data.skill = 400001;
    data.sexNeed = 2;
    EXPECT_THAT(tipsOf(sample::kIronSword, data), ContainsRegex("Attack \\+20\\+15%.*Frostbite.*For women only"));
}

TEST_F(RareItems, ATimeLimitStartsWithTheFirstUse)
{
    Tip::Item::CGroceryTipsMaker(box()).MakeTimelimit(own(kFlag, 101));
    box().Refresh();
    EXPECT_EQ(textOf("ItemTips"), "Lasts: 3 days from its first use");
}

TEST_F(RareItems, ScriptsWriteTheTipsOfAKind)
{
    test::evaluate("rawset(_G, 'LuaMakeTips', function(box) CTipsMaker:MakeTips(50107, box) return 1 end)");
    GetMainRoleDataManager()->RefreshAttributes({{AttrType::ENLIMIT, 250}});
    CTipsMaker::MakeTips(own(kFlag, 101), box(), true);
    EXPECT_THAT(textOf("ItemTips"), HasSubstr("4 13 5"));
}

} // namespace
