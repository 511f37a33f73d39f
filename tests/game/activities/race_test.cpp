/*
 * Follows the race from the queue through a fight to its chests, log and rankings, and checks when
 * its windows come and go. The main window, the queue window and the entrance are separate dialogs
 * that depend on the map and on battles. The herald opens the race for most tests, while the last
 * one reaches it through a map of its own. Server messages are either played by the sample server
 * or built by the test, which mutes the server for part of the way.
 */
#include "app/session/net_connection.h"
#include "game/activities/race/race_dialog.h"
#include "game/activities/race/race_panels.h"
#include "game/battle/battle.h"
#include "protocol/battle.h"
#include "tests/game/activities/at_herald.h"

namespace test {
namespace {

namespace spvp = kestal::gsp::battle::spvp;

struct Race : AtHerald {
    void open() { askHerald({"Contests", "race"}); }

    // Moves the player on the server and waits until the client has followed. The extra half
    // second lets windows tied to the map appear or go.
    void sendTo(int map)
    {
        server.forEachPlayer([=](sample::Player& player) { sample::sendTo(player, map, sample::cell(58, 56)); });
        ASSERT_TRUE(playUntil([=] { return currentMapId() == map && !isChangingMap(); }));
        playFor(500);
    }

    static std::string raceLog() { return textOf("PvpiService/right/text"); }
};

TEST_F(Race, AFightIsQueuedForAndBringsAChest)
{
    open();
    EXPECT_EQ(textOf("PvpiService/name"), "The race, levels 1 to 49");
    // Rows are read with their columns joined by a bar. The player is fifth and stands in a list
    // of his own; with 40 points he is fourth, joins the main list, and the extra one disappears.
    EXPECT_THAT(rowsOf("PvpiService/left/toplist1"), ElementsAre("5|Autumn Reed|0"));
    EXPECT_EQ(window("PvpiService/left/toplist").getPixelSize().d_height, 175);
    press("PvpiService/ready");
    EXPECT_EQ(textOf("PVPMember/T1/Time"), "1");
    playFor(1000);
    EXPECT_EQ(textOf("PVPMember/T1/Time"), "2");
    savePicture("race_queue");

    ASSERT_TRUE(playUntil([] { return !shows("PVPMember"); }));
    EXPECT_EQ(textOf("PvpiService/ready"), "Find an opponent");
    EXPECT_EQ(textOf("PvpiService/num3"), "40");
    EXPECT_THAT(rowsOf("PvpiService/left/toplist"), Contains("4|Autumn Reed|40"));
    EXPECT_FALSE(shows("PvpiService/left/toplist1"));
    press("PvpiService/Type1/get");
    EXPECT_TRUE(shows("PvpiService/Type1/Image"));
    savePicture("race");

    press("PvpiService/right/all1");
    EXPECT_STRCASEEQ(window("PvpiService/right/all1").getProperty("Selected").c_str(), "true");
    // With the box ticked the log starts with the player's own fight, and without it with one
    // between two others.
    EXPECT_THAT(raceLog(), testing::StartsWith("Autumn Reed has beaten"));
    press("PvpiService/right/all1");
    EXPECT_THAT(raceLog(), testing::StartsWith("Iron Crane has beaten Pale Moon."));

    spvp::SRepRoleSinglePvPInfo standing;
    // State 1 makes a chest ready to be taken, even the one just emptied, and state 3 leaves its
    // button disabled.
    standing.chest1state = 1;
    standing.chest2state = 3;
    receive(standing);
    EXPECT_FALSE(shows("PvpiService/Type1/Image"));
    EXPECT_TRUE(isEnabled("PvpiService/Type1/get"));
    EXPECT_FALSE(isEnabled("PvpiService/Type2/get"));
}

TEST_F(Race, TheWaitGoesOnWhileTheAppRests)
{
    open();
    spvp::SReadyFight ready;
    ready.ready = 1;
    GetNetConnection()->dispatch(nullptr, 0, std::make_unique<spvp::SReadyFight>(ready));
    // One frame now lasts a minute. The clock starts at 1 and has to add the whole of it, giving
    // 61 and then 121, whatever the number of frames.
    frameTime = 60'000;
    step();
    EXPECT_EQ(textOf("PVPMember/T1/Time"), "61");
    step();
    EXPECT_EQ(textOf("PVPMember/T1/Time"), "121");
}

TEST_F(Race, NamesAreNoMarkUpAndADamagedLineCostsOnlyItself)
{
    allowError("UTF-16");
    open();
    const std::u16string name = u"\"></T><B>";
    spvp::SSendRaceBattleInfo line;
    line.msgid = 149301;
    // Three bytes end in the middle of a UTF-16 unit, so the first line is dropped. The second
    // carries all nine units, 18 bytes, and its brackets must be shown as text.
    for (const size_t bytes : {size_t{3}, 2 * name.size()}) {
        line.params = {GNET::Octets(name.data(), bytes), GNET::Octets(u"Ox", 4)};
        receive(line);
    }
    playFor(100);
    // The pattern has to match the whole log, so a remnant of the dropped line would fail it.
    EXPECT_THAT(raceLog(), testing::MatchesRegex("\"></T><B> has beaten Ox.\n?"));
}

TEST_F(Race, ABurstOfLinesIsLaidOutInTheNextFrame)
{
    open();
    auto& log = static_cast<gui::RichEditbox&>(window("PvpiService/right/text"));
    const float before = log.getVertScrollbar()->getDocumentSize();
    for (int line = 0; line < 50; ++line)
        CPvpservice::GetSingleton()->AddAMessage(true, 149301, {GNET::Octets(u"Ox", 4), GNET::Octets(u"Ox", 4)});
    // Adding lines must not lay out the text fifty times; the height stays as it was until the
    // next frame does it once.
    EXPECT_EQ(log.getVertScrollbar()->getDocumentSize(), before);
    step();
    EXPECT_GT(log.getVertScrollbar()->getDocumentSize(), before + 500);
}

TEST_F(Race, ItsMapsHaveAnEntranceAndLeavingThemEndsTheDialog)
{
    enterWorld();
    server.setMute(false);
    sendTo(1414);
    press("PVPentrance/button");
    server.setMute(true);
    CPvpservice::GetSingleton()->SetReady(true);
    receive(kestal::gsp::battle::SSendBattleStart());
    playFor(600);
    EXPECT_FALSE(shows("PvpiService") || shows("PVPMember") || CPvpentrance::GetSingleton());
    server.setMute(false);
    receive(spvp::SSendRoleScore());
    receive(kestal::gsp::battle::SSendBattleEnd());
    ASSERT_TRUE(playUntil([] { return !isInBattle() && shows("PVPentrance"); }, 8000));
    // The queue does not return after the fight, though the entrance does.
    EXPECT_FALSE(CPvpmember::GetSingleton());
    press("PVPentrance/button");
    CPvpservice::OnExit();
    playFor(500);
    // On a race map closing merely hides the dialog; leaving the map is what destroys it.
    EXPECT_TRUE(CPvpservice::GetSingleton() && !shows("PvpiService"));
    sendTo(sample::kHills);
    EXPECT_FALSE(CPvpservice::GetSingleton() || shows("PVPentrance"));
}

} // namespace
} // namespace test
