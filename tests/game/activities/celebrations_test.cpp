/*
 * Checks that effects for new levels, finished quests and roses start, end by themselves and don't
 * disturb each other. Some tests watch a pixel to learn when an effect is on screen, then ask the
 * effect managers what still plays. Those need the world drawn first, so that the pixel has a
 * colour to differ from.
 */
#include "game/activities/celebrations/celebrations.h"
#include "game/npc/quests/task_manager.h"
#include "samples/server/game/quests/quests.h"
#include "tests/game/activities/at_herald.h"

namespace test {
namespace {

struct Celebrations : AtHerald {
    /// An effect's files are read by another thread. The point lies on the village's empty square.
    bool waitUntilCovered(int x, int y)
    {
        // The colour is taken once, when the lambda is made, and compared with each later reading.
        return waitUntil([this, x, y, before = pixel(x, y)] { return pixel(x, y) != before; });
    }
};

TEST_F(Celebrations, ANewLevelPlaysOnceAndLeavesOtherEffectsAlone)
{
    enterWorld(9);
    drawWorld();
    server.forEachPlayer([](sample::Player& player) { sample::setAttributes(player, {{AttrType::LEVEL, 10}}); });
    exchange();
    ASSERT_TRUE(waitUntilCovered(445, 322));
    playFor(800);
    CPlayRoseEffecst& effects = *GetPlayRoseEffecstManager();
    ASSERT_TRUE(effects.playing(effects.kLevelUp));
    // Starts while the level effect is still playing; the end of the older one must not stop it.
    effects.PlayShakeHandsEffect();
    savePicture("level");
    ASSERT_TRUE(playUntil([&] { return !effects.playing(effects.kLevelUp); }, 3000));
    EXPECT_TRUE(effects.playing(effects.kHandshake));
}

TEST_F(Celebrations, AFinishedQuestShowsItsBanner)
{
    enterWorld();
    drawWorld();
    CTaskManager::ScenarioQuest quest;
    quest.questid = sample::kHealerQuest;
    GetTaskManager()->AddScenarioQuest(quest);
    GetTaskManager()->RefreshScenarioQuestState(quest.questid, 1);
    ASSERT_TRUE(waitUntilCovered(400, 390));
    playFor(500);
    EXPECT_TRUE(TaskOnOffEffectManager::GetInstance()->isPlaying());
    savePicture("banner");
    EXPECT_TRUE(playUntil([] { return !TaskOnOffEffectManager::GetInstance()->isPlaying(); }, 3000));
}

TEST_F(Celebrations, SomeQuestsHaveAFanfareToo)
{
    using quests::Id;
    constexpr int kSuccess = 1;
    enterWorld();
    const CPlayRoseEffecst& effects = *GetPlayRoseEffecstManager();
    for (const auto& [quest, hasFanfare] :
         {std::pair(Id::schoolquestid, true), {Id::baotuquestid, true}, {Id::huishiid, false}}) {
        // The school quest is held among the special quests, the other two among the received
        // ones. Each is added before its state is refreshed by id.
        if (quest == Id::schoolquestid) {
            stSpecialQuest held;
            held.questid = quest;
            GetTaskManager()->AddSpecialQuest(held);
        } else {
            CTaskManager::ReceivedQuest held;
            held.questid = quest;
            GetTaskManager()->AddReceiveQuest(held);
        }
        GetTaskManager()->RefreshQuestState(quest, kSuccess);
        EXPECT_EQ(effects.playing(effects.kFinishedQuest) != nullptr, hasFanfare) << quest;
        // Both effects must be over before the next round, or the second quest's fanfare would
        // still play when the third expects none.
        const auto areOver = [&] {
            return !effects.playing(effects.kFinishedQuest) && !TaskOnOffEffectManager::GetInstance()->isPlaying();
        };
        EXPECT_TRUE(TaskOnOffEffectManager::GetInstance()->isPlaying());
        ASSERT_TRUE(playUntil(areOver));
    }
}

TEST_F(Celebrations, FiveRosesPlayAndTheOthersWait)
{
    enterWorld();
    frameTime = 500;
    for (int rose = 0; rose < 7; ++rose)
        GetPlayRoseEffecstManager()->PlayRoseEffect(5207);
    // The checks fall at 1, 16.5 and 32 seconds: five roses play, then the two that waited, then
    // none.
    for (const int playing : {5, 2, 0}) {
        playFor(1000);
        EXPECT_EQ(GetPlayRoseEffecstManager()->playingRoses(), playing);
        playFor(14'500);
    }
}

} // namespace
} // namespace test
