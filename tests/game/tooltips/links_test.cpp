/*
 * Follows links through the interface's goTo hook and checks what comes of them: a walk, a request
 * to the server, a panel or a script call. The fixture enters the world, follow() stands for a tap
 * on a link, and walker() shows where the character is heading. Walks are read from the walker, in
 * scene units, and journeys from the messages sent, in map cells. The test of the quest's reward
 * touches a real text instead and watches the tooltip.
 */
#include "config/npc.h"
#include "game/panels/character/acupoint_panel.h"
#include "game/role/bag/bag_dialog.h"
#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "protocol/specialquest.h"
#include "protocol/task.h"
#include "tests/game/tooltips/belongings.h"

namespace {

using namespace kestal::gsp;
using namespace testing;
using Lorivane::CPOINT;
using test::evaluate;

constexpr int kVillage = 1001, kHills = 1002, kElder = 101, kHunter = 106, kSchoolMaster = 99;

// The table holds cells and the walker uses units of 16 to a cell, so cell 52 becomes 832. The
// requests below carry cells again, hence the division by 16 there.
CPOINT placeOf(int npcId)
{
    const auto& row = npc::GetCNPCConfigTableInstance().getRecorder(npcId);
    return {row.xPos * 16, row.yPos * 16};
}

class Links : public test::WithItems {
protected:
    void SetUp() override { enterWorld(); }
    static void follow(const gui::GoToTarget& link) { gui::system().hooks.goTo(link); }
    static CMapWalker& walker() { return GetMainCharacter()->GetMapWalker(); }
};

TEST_F(Links, OnItsOwnMapTheCharacterWalks)
{
    // Both links must end near the elder, so the school master's number is led to him as well. The
    // distance allowed is 64 units, or four cells, since the character stops beside him.
    for (const int npcId : {kElder, kSchoolMaster}) {
        follow({.npcId = npcId, .goDirectly = true});
        EXPECT_LT(Lorivane::distance(walker().GetTarget(), placeOf(kElder)), 64) << "beside him";
        // Replaces the target between the rounds, so that the second does not read what the first
        // left.
        follow({kVillage, 52, 48});
    }
    EXPECT_EQ(walker().GetTarget(), CPOINT(52 * 16, 48 * 16));

    // An unknown character, an unknown map and a place outside the map: none may move the target
    // set above or send a request.
    for (const gui::GoToTarget nowhere : {gui::GoToTarget{.npcId = 7}, {.mapId = 7}, {kVillage, INT_MAX, -5}})
        follow(nowhere);
    EXPECT_EQ(walker().GetTarget(), CPOINT(52 * 16, 48 * 16));
    EXPECT_THAT(sent<task::CReqGoto>(), IsEmpty());
}

TEST_F(Links, ToAnotherMapItFliesOnlyWhenAllowed)
{
    // Without goDirectly the character sets out on foot for the other map. The list below has no
    // request for it.
    follow({.npcId = kHunter});
    EXPECT_EQ(walker().GetTargetMap(), kHills);
    follow({.npcId = kHunter, .goDirectly = true});
    follow({.mapId = kHills, .goDirectly = true});
    EXPECT_THAT(sent<task::CReqGoto>(),
                ElementsAre(Field(&task::CReqGoto::xpos, placeOf(kHunter).x / 16), Field(&task::CReqGoto::xpos, 58)));
    // This number on the same map asks for a patrol, by a message of another type.
    follow({.mapId = kHills, .npcId = 10500});
    EXPECT_THAT(sent<specialquest::CReqGotoPatrol>(), SizeIs(1));
}

TEST_F(Links, SomeStandForAPanelOrAJourney)
{
    follow({.mapId = 2, .npcId = 10913});
    EXPECT_TRUE(CAcupointLevelupDlg::GetSingleton() && CAcupointLevelupDlg::GetSingleton()->IsVisible());

    // A rectangle without width is its corner.
    setRows("map.CWorldMapConfig", R"(
        <record id="1001" LevelLimitMin="1" LevelLimitMax="23"/>
        <record id="1002" LevelLimitMin="24" LevelLimitMax="24" topx="40" bottomx="40" topy="50" bottomy="53"/>)");
    // The journey must go to the map of the second row. Its rectangle has equal left and right
    // edges, so x can only be 40, while y may be 50, 51 or 52, as the lower edge is left out.
    follow({.npcId = 54});
    EXPECT_THAT(sent<task::CReqGoto>(),
                ElementsAre(AllOf(Field(&task::CReqGoto::mapid, kHills), Field(&task::CReqGoto::xpos, 40),
                                  Field(&task::CReqGoto::ypos, AllOf(Ge(50), Lt(53))))));
}

TEST_F(Links, ADreamIsNotLeftByALink)
{
    GetScene()->SetDreamStatus(2);
    follow({.npcId = kHunter});
    follow({kHills, 52, 48});
    EXPECT_FALSE(walker().IsActive());
    EXPECT_THAT(tips(), Contains(HasSubstr("leave the dream")).Times(2));
    // The dream holds back the two links to another map, but a place on the current one is still
    // walked to.
    follow({kVillage, 52, 48});
    EXPECT_EQ(walker().GetTarget(), CPOINT(52 * 16, 48 * 16));
}

TEST_F(Links, AQuestsRewardShowsItsTooltipWhileAFingerRestsOnIt)
{
    evaluate("CTaskDialog.OpenAcceptQuest()");
    const auto& description = dynamic_cast<gui::RichEditbox&>(window("TaskDialog/ctaskinfo"));
    const gui::Vector2f corner = description.getPixelPosition();
    // Aims 20 pixels above the end of the whole content, where the reward stands in the last line.
    // This holds while the text is not scrolled.
    const float lastLine = corner.d_y + description.GetExtendSize().d_height - 20;
    touch(plat::TouchPhase::began, corner.d_x + 30, lastLine);
    step();
    EXPECT_TRUE(CToolTipsDlg::GetSingleton()->IsVisible());
    EXPECT_THAT(textOf("ItemTips/name"), EndsWith("Azure Sword"));
    savePicture("tooltip_reward");
    touch(plat::TouchPhase::ended, corner.d_x + 30, lastLine);
    step();
    EXPECT_FALSE(CToolTipsDlg::GetSingleton()->IsVisible());

    // With the quest's dialog gone, a late call of the hook must not bring the tooltip up.
    evaluate("require('quests.offer').DestroyDialog()");
    gui::system().hooks.rewardItemTips(sample::kPotion, 10, 10);
    EXPECT_FALSE(CToolTipsDlg::GetSingleton()->IsVisible());
}

TEST_F(Links, ScriptsOpenPanelsAndMayTakeALinkOver)
{
    // The recorded functions replace the real ones, so no panel opens and the order of the notes
    // is the order of the calls.
    record("WorkshopLabel", "Show");
    record("NotifyManager", "HandleGotoFunction");
    follow({.npcId = 56});
    follow({.npcId = 55});
    EXPECT_EQ(evaluate("calls"), "Show(1,3,0,0)Show(2,3,0,0)HandleGotoFunction(55)");

    // For this number mapId carries an item's id instead of a map.
    follow({.mapId = sample::kPotion, .npcId = 10390});
    EXPECT_TRUE(CMainPackDlg::GetSingleton()->IsVisible());

    // A script that returns 1 has dealt with the link itself, so the native walk must not start.
    evaluate("rawset(SpecialGoToNpc, 'LuaGoToNpc', function() return 1 end)");
    follow({.npcId = kElder});
    EXPECT_FALSE(walker().IsActive());
}

} // namespace
