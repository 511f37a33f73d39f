/*
 * Follows a gathering point from being picked, through its cool-down, to glowing again, and checks
 * how quests decide whether it glows. The first test lets the sample server do the picking; the
 * others hand the client the result through finish() and the quest messages directly. State is
 * read through herb(), which needs the point to be in the scene.
 */
#include "game/role/data/role_data.h"
#include "game/scene/gathering/gathering_point.h"
#include "game/ui/timed_bar/timed_bar.h"
#include "protocol/item.h"
#include "protocol/specialquest.h"
#include "protocol/task.h"
#include "samples/server/game/role/role.h"
#include "tests/game/scene/on_map.h"

namespace test {
namespace {

namespace item = kestal::gsp::item;
namespace task = kestal::gsp::task;

class Gathering : public OnMap {
protected:
    // Looked up anew each time, since the point may be sent again during a test. The cast to a
    // reference throws std::bad_cast if something else bears the key.
    static CFossickNpc& herb() { return dynamic_cast<CFossickNpc&>(*sceneNpc(sample::kFirstHerbKey)); }

    void goToHerb()
    {
        server.forEachPlayer([](sample::Player& player) { sendTo(player, sample::kVillage, sample::cell(18, 52)); });
        exchange();
    }
    int herbsInBag()
    {
        // Each player overwrites the count, so the result is meant for a server with a single
        // player.
        int count = 0;
        server.forEachPlayer([&](sample::Player& player) { count = itemCount(player, sample::kHerb); });
        return count;
    }
    void finish(int result, int64_t key = sample::kFirstHerbKey)
    {
        task::SFinishFossick message;
        message.npckey = key;
        message.result = result;
        receive(message);
    }
};

TEST_F(Gathering, AHerbIsPickedAndGrowsAgain)
{
    // The callback holds its own share of the counter, which therefore lives on even if a server
    // thread sends something after the test body has returned. Either of the two message types
    // adds 1, so a total of 1 also shows that they don't both come.
    const auto flights = std::make_shared<std::atomic<int>>(); // shared with the server's threads
    server.onSend = [flights](uint32_t type, base::ByteView) {
        *flights += type == item::SAddCaijiItem::PROTOCOL_TYPE || type == item::SNotifyNewItemAdded::PROTOCOL_TYPE;
    };
    enterWorld();
    server.setMute(false);
    goToHerb();
    playFor(500);
    const int before = herbsInBag();
    showFigures();
    EXPECT_TRUE(herb().IsGlowing());
    tapOnMap(herb().GetLogicLocation() - CPOINT(0, 10));
    ASSERT_TRUE(playUntil([] { return CReadTimeProgressBarDlg::GetSingleton(); }));
    playFor(1000);
    showFigures();
    savePicture("gathering");
    ASSERT_TRUE(playUntil([] { return herb().IsCooling(); }, 2000));
    EXPECT_EQ(herbsInBag(), before + 1);
    EXPECT_EQ(*flights, 1) << "one herb flies into the bag";
    EXPECT_THAT(tips(), testing::Contains("You have picked a Spirit Herb."));
    EXPECT_FALSE(herb().IsVisiable() || herb().IsGlowing() || herb().CanPickedUp());

    // The server's clock goes back by an hour, 3,600,000 ms; a cool-down reckoned by it would be
    // an hour out.
    game().SetTime(GetServerTime() - 3'600'000); // the cool-down is our own affair
    goToHerb();                                  // it is sent anew
    // The herb has to come back between 18 and 20.5 seconds after this second visit.
    playFor(18'000);
    EXPECT_FALSE(herb().IsVisiable());
    playFor(2500);
    EXPECT_TRUE(herb().IsVisiable() && herb().IsGlowing() && herb().CanPickedUp());
    EXPECT_TRUE(GetMainRoleDataManager()->gatheringCoolDowns.empty());
}

TEST_F(Gathering, AQuestEndsTheCoolDown)
{
    enterWorld();
    finish(1, sample::npcKeyOf(sample::kElder)); // no gathering point
    finish(7);
    EXPECT_THAT(tips(), testing::IsEmpty());
    // The argument is the kind of point, not the key of a single one, so a neighbouring number
    // must leave this herb cooling.
    scene().RemoveFossicNpcCoolingState(sample::kHerbPatch + 1);
    EXPECT_TRUE(herb().IsCooling());
    scene().RemoveFossicNpcCoolingState(sample::kHerbPatch);
    EXPECT_TRUE(herb().IsVisiable() && herb().IsGlowing());
    // Once nothing is cooling, a further call puts out the glow.
    scene().RemoveFossicNpcCoolingState(sample::kHerbPatch);
    EXPECT_FALSE(herb().IsGlowing());
}

TEST_F(Gathering, APointOfQuestsWaitsForOne)
{
    // The point is tied to quest 777, which the player doesn't have, so it can't be gathered. When
    // a result arrives all the same it cools down, but stays visible, unlike the herb in the first
    // test.
    setRows("npc.CCaiJiNpcConfig", "<record id='14500' coolingtime='5'><tasks><int>777</int></tasks></record>");
    enterWorld();
    EXPECT_FALSE(herb().CanFossick() || herb().IsGlowing());
    finish(0);
    EXPECT_TRUE(herb().IsCooling() && herb().IsVisiable());
}

TEST_F(Gathering, NothingGlowsForAQuestThatHasEnded)
{
    using kestal::gsp::specialquest::SpecialQuestID, kestal::gsp::specialquest::SpecialQuestState;
    // The point serves two quests, of which the story quest 200777 comes first. The errand further
    // down points to it by dstnpcid instead.
    setRows("npc.CCaiJiNpcConfig",
            "<record id='14500' coolingtime='5'><tasks><int>200777</int><int>810009</int></tasks></record>");
    enterWorld();
    task::SAcceptScenarioQuest story;
    story.questinfo.questid = 200777;
    receive(story);
    EXPECT_TRUE(herb().IsGlowing());
    task::SRefreshScenarioQuestState done;
    done.questid = 200777;
    done.queststate = SpecialQuestState::DONE;
    receive(done);
    EXPECT_FALSE(herb().IsGlowing());

    kestal::gsp::specialquest::SRefreshActiveQuest errand;
    errand.questdata.questid = SpecialQuestID::huangyeshiyiid;
    errand.questdata.queststate = SpecialQuestState::UNDONE;
    errand.questdata.dstnpcid = sample::kHerbPatch;
    receive(errand);
    EXPECT_TRUE(herb().IsGlowing());
    finish(1);
    kestal::gsp::specialquest::SRefreshSpecialQuestState givenUp;
    givenUp.questid = SpecialQuestID::huangyeshiyiid;
    givenUp.queststate = SpecialQuestState::ABANDONED;
    receive(givenUp);
    EXPECT_FALSE(herb().IsGlowing());
}

} // namespace
} // namespace test
