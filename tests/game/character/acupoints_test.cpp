/*
 * Drives the panel in which skills are trained: rows are chosen by a tap, trained by "yes" or
 * "yesall", and checked through the panel's texts and the requests it sends. Where a test unmutes
 * the server, the answers come from there; elsewhere the test looks at what was sent and feeds in
 * messages with receive(). The later tests switch the panel to the awake skills, by OnUseHuFu() or
 * by using a tally from the bag. The panel and the purse offer are singletons that go with
 * OnExit(), so tests close and reopen them to start afresh.
 */
#include "game/npc/shop/quick_buy.h"
#include "game/panels/character/acupoint_panel.h"
#include "game/role/data/role_data.h"
#include "game/role/items/item_manager.h"
#include "game/ui/links/links.h"
#include "protocol/skill.h"
#include "tests/game/character/with_panels.h"

using namespace kestal::gsp::skill;
using testing::HasSubstr;

namespace {

struct Acupoints : test::WithPanels {
    void open()
    {
        enterWorld();
        tapOn("Hud/skills/button");
    }

    static std::string text(const std::string& name) { return textOf("SkillStudyDlg/" + name); }
    void tap(const std::string& name) { tapOn("SkillStudyDlg/" + name); }
};

TEST_F(Acupoints, ATapChoosesAndTheButtonsTrain)
{
    open();
    // The new level and the money left are read after the server has answered, so it has to be
    // heard from here on.
    server.setMute(false);
    EXPECT_EQ(text("AcupointTips/name"), "Crane's Beak");
    tap("left/skill2");
    EXPECT_EQ(text("AcupointTips/name"), "Still Water");
    // The price is green while it can be paid; the test of the awake skills shows it in red.
    EXPECT_EQ(text("rightdown/num4"), "[colour='FF00FF00']20");
    EXPECT_TRUE(sent<CUpdateAcupoint>().empty());

    tap("yes");
    EXPECT_EQ(sent<CUpdateAcupoint>().size(), 1);
    EXPECT_EQ(text("left/level2"), "2");
    EXPECT_EQ(text("rightdown/num5"), "11980");
    EXPECT_EQ(text("rightdown/num3"), "40230");
    EXPECT_THAT(text("AcupointTips"), HasSubstr("Level 2"));
    savePicture("acupoints");

    for (const char* skill : {"left/skill2", "left/skill1"}) {
        tap(skill);
        tap("yesall");
        exchange();
    }
    EXPECT_EQ(text("left/level2"), "60");
    playFor(100);
    EXPECT_TRUE(shows("UserPeticon/levelup")) << "training takes nothing that his next level needs";
}

TEST_F(Acupoints, ALockedRowIsOnlyChosenUntilItsForerunnerIsHighEnough)
{
    // The second row depends on the first having reached level 3, so it starts locked.
    setRows("role.AcupointInfo", R"(
        <record id="1111" maxlevel="9"><pointToSkillList><int>111101</int></pointToSkillList></record>
        <record id="1112" maxlevel="9" dependAcupoint="1111" dependLevel="3">
            <pointToSkillList><int>111201</int></pointToSkillList></record>)");
    open();
    EXPECT_TRUE(window("SkillStudyDlg/left/skill2").isDisabled());
    // A disabled row still takes the tap and shows its tip, but "yes" then sends nothing.
    tap("left/skill2");
    EXPECT_EQ(text("AcupointTips/name"), "Still Water");
    tap("yes");
    EXPECT_TRUE(sent<CUpdateAcupoint>().empty());
    SUpdateAcupoint raised;
    raised.acupointid = 1111;
    // Exactly the level asked for is enough to unlock the row, and the open panel follows the
    // message by itself.
    raised.level = 3;
    receive(raised);
    EXPECT_FALSE(window("SkillStudyDlg/left/skill2").isDisabled());
}

TEST_F(Acupoints, ReserveMoneyCountsAndAPurseIsOfferedWhenBothAreShort)
{
    open();
    // The price is 20. 12 + 8 just covers it and sends the one request counted below; with 7 in
    // reserve the sum is 19, and no further tap sends anything.
    GetRoleItemManager()->SetPackMoney(12);
    GetRoleItemManager()->SetSMoney(8);
    tap("yes");
    GetRoleItemManager()->SetSMoney(7);
    // Both edges of each step are tried: below 10 nothing is offered, from 10 the small purse,
    // from 100 the full one and from 600 the chest, which is also the answer to -1.
    for (const auto& [yuanbao, purse] : {std::pair(9, ""),
                                         {10, "Small Purse"},
                                         {99, "Small Purse"},
                                         {100, "Full Purse"},
                                         {599, "Full Purse"},
                                         {600, "Money Chest"},
                                         {-1, "Money Chest"}}) {
        GetMainRoleDataManager()->SetYuanBaoNumber(yuanbao);
        tap("yes");
        EXPECT_EQ(CGreenChannel::GetSingleton() ? textOf("Greenchannel/name") : "", purse) << yuanbao;
        // Closes the offer, so the next amount can't pass on one left open by the amount before.
        CGreenChannel::OnExit();
    }
    EXPECT_EQ(sent<CUpdateAcupoint>().size(), 1);

    // The number is still -1 from the last pass, so this tap brings up an offer again.
    tap("yes");
    ASSERT_TRUE(CGreenChannel::GetSingleton());
    CAcupointLevelupDlg::OnExit();
    playFor(600);
    EXPECT_FALSE(CGreenChannel::GetSingleton()) << "the offer goes with the panel";
}

TEST_F(Acupoints, AwakeSkillsAreTrainedWithoutACheck)
{
    setRows("skill.Cjuexingjinengcost", R"(<record id="3" cost="99999"/>)");
    // The tip fills the placeholder with paramA times the level, so level 2 reads 2 * 5000 = 10000
    // MP.
    setRows("skill.CSkillitem", R"(<record id="800001" bCanUseInBattle="1" paramA="5000" costA="$parameter1$ MP"/>)");
    open();
    EXPECT_FALSE(shows("SkillStudyDlg/left/SkillBack/imgbtn1"));
    // With no awake skill known there is no price to show and nothing to send.
    CAcupointLevelupDlg::GetSingleton()->OnUseHuFu();
    EXPECT_EQ(text("rightdown/num4"), "—");
    tap("yes");
    EXPECT_TRUE(sent<awake::CUpgradeAwakeSkill>().empty());

    CAcupointLevelupDlg::OnExit();
    awake::SAwakeSkill known;
    known.skills = {{800001, 1}};
    receive(known);
    // OnExit() has left no panel, so GetSingletonDialog() is used here, which makes a new one, and
    // not GetSingleton().
    CAcupointLevelupDlg::GetSingletonDialog()->OnUseHuFu();
    receive(awake::SUpgradeAwakeSkill(800001, 2));
    // The price of row 3 is shown once the skill stands at level 2. It is red, yet "yesall" still
    // sends its request: the decision is left to the server.
    EXPECT_EQ(text("rightdown/num4"), "[colour='FFFF0000']99999");
    EXPECT_THAT(text("AcupointTips"), HasSubstr("10000 MP"));
    EXPECT_EQ(text("rightdown/num2"), "—");
    tap("yesall");
    const auto requests = sent<awake::CUpgradeAwakeSkill>();
    ASSERT_EQ(requests.size(), 1);
    EXPECT_EQ(std::pair(requests[0].skillid, requests[0].opertype), std::pair(800001, 2));
}

TEST_F(Acupoints, ATallyAwakensTheRoleWhoThenTrainsItsAwakeSkills)
{
    enterWorld();
    server.setMute(false);
    // The tally is given on the server's side, so the server knows of it when it is used;
    // exchange() brings it into the bag.
    server.forEachPlayer([](sample::Player& player) { sample::giveItem(player, sample::kTigerTally); });
    exchange();
    // Read before the awakening, so the comparison below covers both levels, at 5 each.
    const int attack = mainRoleAttribute(AttrType::ATTACK);
    GetRoleItemManager()->RightClickItem(*GetRoleItemManager()->GetItemByBaseID(sample::kTigerTally));
    exchange();
    EXPECT_EQ(text("AcupointTips/name"), "Tiger's Eye");
    EXPECT_TRUE(shows("SkillStudyDlg/left/SkillBack/imgbtn"));
    tap("yes");
    exchange();
    EXPECT_EQ(text("left/SkillBack/juexingback/skill/level0"), "2");
    EXPECT_EQ(mainRoleAttribute(AttrType::ATTACK), attack + 2 * 5) << "as its tip promises";
    EXPECT_EQ(text("rightdown/num5"), "11600");
    savePicture("awake_skills");
    EXPECT_FALSE(bagItemCount(sample::kTigerTally));
}

TEST_F(Acupoints, ALinkOpensItsRowAndTheScriptsMayCloseThePanelWhileItCloses)
{
    enterWorld();
    HandleGoToFunction({.mapId = 2, .npcId = 10913});
    EXPECT_EQ(text("AcupointTips/name"), "Still Water");
    // The replaced script function calls back into the panel from within OnExit(). Closing has to
    // bear this second request and still leave no panel behind.
    test::evaluate("(function() function SkillLable.DestroyDialog() "
                   "CAcupointLevelupDlg:GetSingleton():CloseDialogForLable() end end)()");
    CAcupointLevelupDlg::OnExit();
    EXPECT_FALSE(CAcupointLevelupDlg::GetSingleton());
}

} // namespace
