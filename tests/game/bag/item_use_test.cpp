#include "config/item.h"
#include "tests/game/bag/with_bag.h"

namespace {

using namespace testing;
using namespace test;

struct ItemUse : WithBag {
    static constexpr int kKey = 900;

    /// Lays an item of a row that the sample lacks into the bag.
    CRoleItem& carry(int id, int type, int needLevel = 0, int in = BagTypes::BAG)
    {
        item::CItemAttr row;
        row.id = id;
        row.itemtypeid = type;
        row.needLevel = needLevel;
        row.icon = 1000;
        row.outbattleuse = 1;
        row.bManuleDesrtrol = true;
        item::GetCItemAttrTableInstance().InsertBean(row);
        receive(item::SAddItem(in, {stack(id, kKey, 20)}));
        return *items().FindItemByBagAndThisID(kKey, in);
    }
};

TEST_F(ItemUse, FollowsTheFirstRuleThatMatches)
{
    constexpr int kSundry = 0x16;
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
    };
    enterWorld(24);
    for (const auto& each : cases) {
        SCOPED_TRACE(each.id);
        server.forgetRequests();
        const auto before = tips();
        items().RightClickItem(carry(each.id, each.type, each.needLevel));
        if (each.asks) {
            EXPECT_THAT(sent<item::CUseItem>(), IsEmpty());
            tapEnding("MessageBox/OK");
        } else if (each.tip.empty()) {
            EXPECT_EQ(tips(), before);
        } else {
            ASSERT_THAT(tips(), Not(IsEmpty()));
            EXPECT_THAT(tips().back(), HasSubstr(each.tip));
        }
        EXPECT_EQ(sent<item::CUseItem>().size(), each.uses);
    }
}

TEST_F(ItemUse, ATaskItemWorksOnlyInItsAreaAndIsGreyWhileItsBarFills)
{
    enterWorld();
    for (const int map : {1002, 1001}) {
        item::CTaskRelative area;
        area.id = 50'000 + map;
        area.usemap = map;
        area.rbx = area.rby = 1000;
        area.readtime = 1;
        item::GetCTaskRelativeTableInstance().InsertBean(area);
        bag().HandleUseItem(carry(area.id, 0x19, 0, BagTypes::QUEST));
        EXPECT_EQ(cell(20, BagTypes::QUEST).IsAshy(), map == 1001);
    }
    EXPECT_THAT(sent<item::CUseItem>(), IsEmpty());
    playFor(3000);
    EXPECT_THAT(sent<item::CUseItem>(), ElementsAre(Field(&item::CUseItem::itemkey, kKey)));
    EXPECT_FALSE(cell(20, BagTypes::QUEST).IsAshy());
    EXPECT_EQ(bag().GetDialogType(), CMainPackDlg::eNormal);

    items().DestroyItem(true, items().FindItemByBagAndThisID(kKey, BagTypes::QUEST));
    tapEnding("MessageBox/OK");
    EXPECT_THAT(sent<item::CDropItem>(), IsEmpty());
    tapEnding("MessageBox/OK");
    EXPECT_THAT(sent<item::CDropItem>(), ElementsAre(Field(&item::CDropItem::bagid, BagTypes::QUEST)));
}

} // namespace
