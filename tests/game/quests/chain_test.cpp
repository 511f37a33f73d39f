/*
 * Plays a new hero's first chain of quests from the guide to the reward, mostly by taps, and
 * checks the marks on the NPCs, the trace list and the bag on the way. followList() taps the
 * list's first entry, waits for the NPC's menu and picks its first line; hearOut() taps through
 * the talk that follows. Each step starts from what the one before has left, so their order can't
 * be changed.
 */
#include "game/battle/battle.h"
#include "game/npc/guide/guide_manager.h"
#include "game/npc/shop/shop_dialog.h"
#include "game/role/role.h"
#include "gui/richtext/rich_editbox.h"
#include "samples/server/game/role/goods.h"
#include "tests/game/quests/with_quests.h"

using namespace sample;

namespace {

class Chain : public test::WithQuests {
protected:
    static constexpr char kEntry[] = "TaskTracingDialog/entry1";

    void tapList() { tapOn(kEntry); }

    /// Taps the list at the screen's edge, and at the NPC it leads to chooses the menu's first line.
    void followList()
    {
        // An ASSERT that fails in here ends this helper but not the test that called it, which
        // goes on with its next line.
        tapList();
        ASSERT_TRUE(playUntil([] { return shows("NpcDialog/RichEditBox1"); }, 90'000));
        playFor(500);
        const auto& menu = static_cast<gui::RichEditbox&>(window("NpcDialog/RichEditBox1"));
        tapAt(menu.GetLineScreenPos(0) + gui::Vector2f(80, 18));
        playFor(300);
    }

    void hearOut()
    {
        // Nine taps at most, so that a talk that doesn't close can't hang the test. Without a talk
        // there is no tap at all.
        for (int line = 0; line < 9 && shows("npcsceneaniback"); ++line)
            tapAt({480, 200});
        playFor(300);
    }
};

TEST_F(Chain, LeadsANewHeroFromTheGuideToTheReward)
{
    enterWorld(1);
    server.setMute(false);
    showFigures();
    playFor(1500);
    ASSERT_TRUE(GetNewRoleGuideManager()->NeedLockScreen());
    EXPECT_EQ(markOf(kElder), 6);
    savePicture("quests_guide");

    followList();
    EXPECT_FALSE(GetNewRoleGuideManager()->NeedLockScreen());
    EXPECT_THAT(textOf("npcsceneaniback/BottomPanel/content"), testing::HasSubstr("Autumn Reed of the"));
    savePicture("quests_talk");
    hearOut();
    EXPECT_EQ(markOf(kElder), 5);

    followList();
    EXPECT_EQ(markOf(kElder), 0);
    EXPECT_EQ(markOf(kHealer), 4);
    followList();
    hearOut();
    EXPECT_EQ(markOf(kHealer), 2);
    EXPECT_EQ(textOf("TaskTracingDialog/entry1/aim"), "Buy a potion: Merchant Qian");

    followList();
    tapOn("NpcSellItem/buyBtn");
    exchange();
    CNpcSellItemDlg::OnExit();
    // The purchase alone moves the healer's mark from 2 to 4, before the hero has come back.
    EXPECT_EQ(markOf(kHealer), 4);
    followList();
    hearOut();

    tapList();
    // No menu is awaited on this trip: the quest becomes ready without a talk, and the next
    // followList() hands it in.
    ASSERT_TRUE(playUntil([] { return tasks().GetQuestState(kHerbQuest) == eQuestReady; }));
    followList();
    hearOut();
    EXPECT_TRUE(tasks().GetScenarioQuest(kHerbQuest)) << "the herb is still being ground";
    ASSERT_TRUE(playUntil([] { return tasks().GetScenarioQuest(kWolvesQuest); }));

    tapList();
    ASSERT_TRUE(playUntil([] { return shows("CharacterOperateDlg"); }, 90'000));
    EXPECT_FALSE(shows(kEntry));
    tapOn("CharacterOperateDlg/back/cancel"); // fight automatically
    // Waits for the end of the battle as well as for the next quest, whichever comes last.
    ASSERT_TRUE(playUntil([] { return !isInBattle() && tasks().GetScenarioQuest(kThanksQuest); }, 200'000));
    playFor(1500);
    followList();
    hearOut();
    EXPECT_EQ(textOf("NpcTipsDialog/back/taskinfo/name2"), "500");
    EXPECT_EQ(textOf("NpcTipsDialog/back/taskinfo/name3"), "Azure Sword");
    savePicture("quests_reward");

    // Counted before the reward is taken, so a sword the hero may already own doesn't matter.
    const int swords = bagItemCount(kAzureSword);
    tapOn("NpcTipsDialog/back/taskinfo/ok");
    playFor(300);
    EXPECT_EQ(textOf("npcsceneaniback/BottomPanel/name"), "Elder Wen");
    hearOut();
    EXPECT_THAT(tips(), testing::Contains("Willow Village is safe again."));
    EXPECT_EQ(bagItemCount(kAzureSword), swords + 1);
    EXPECT_EQ(tasks().GetCurTaskNum(), 0);
    EXPECT_FALSE(shows(kEntry));
}

} // namespace
