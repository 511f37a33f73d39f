/*
 * Checks the effects that play for a new level, a finished quest and roses: they start, and they
 * run out by themselves as time is played on.
 */
#include "game/activities/celebrations/celebrations.h"
#include "game/npc/quests/task_manager.h"
#include "samples/server/game/quests/quests.h"
#include "tests/game/contests/at_herald.h"

namespace test {
namespace {

using Celebrations = AtHerald;

TEST_F(Celebrations, ANewLevelPlaysOnceAndLeavesOtherEffectsAlone)
{
    enterWorld(9);
    server.forEachPlayer([](sample::Player& player) { sample::setAttributes(player, {{AttrType::LEVEL, 10}}); });
    playFor(800);
    CPlayRoseEffecst& effects = *GetPlayRoseEffecstManager();
    ASSERT_TRUE(effects.playing(effects.kLevelUp));
    // Started while the level's effect still plays, to show that the end of that one does not stop
    // this one.
    effects.PlayShakeHandsEffect();
    savePicture("contests_level");
    ASSERT_TRUE(playUntil([&] { return !effects.playing(effects.kLevelUp); }, 3000));
    EXPECT_TRUE(effects.playing(effects.kHandshake));
}

TEST_F(Celebrations, AFinishedQuestShowsItsBanner)
{
    enterWorld();
    CTaskManager::ScenarioQuest quest;
    quest.questid = sample::kThanksQuest;
    GetTaskManager()->AddScenarioQuest(quest);
    GetTaskManager()->RefreshScenarioQuestState(quest.questid, 1);
    playFor(500);
    EXPECT_TRUE(TaskOnOffEffectManager::GetInstance()->isPlaying());
    savePicture("contests_banner");
    EXPECT_TRUE(playUntil([] { return !TaskOnOffEffectManager::GetInstance()->isPlaying(); }, 3000));
}

TEST_F(Celebrations, FiveRosesPlayAndTheOthersWait)
{
    enterWorld();
    frameTime = 500;
    for (int rose = 0; rose < 7; ++rose)
        GetPlayRoseEffecstManager()->PlayRoseEffect(5207);
    // Each round lasts 1000 + 14500 = 15500 ms, in which the playing roses end and the waiting
    // ones move up. Of seven roses five play first, then the remaining two, then none.
    for (const int playing : {5, 2, 0}) {
        playFor(1000);
        EXPECT_EQ(GetPlayRoseEffecstManager()->playingRoses(), playing);
        playFor(14'500);
    }
}

} // namespace
} // namespace test
