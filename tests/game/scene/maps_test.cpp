// What a map's row and files decide.

#include "app/bridge/voice_manager.h"
#include "game/activities/race/race_panels.h"
#include "game/activities/zone/zone_strip.h"
#include "game/scene/objects/npcs/pet.h"
#include "platform/app.h"
#include "platform/audio.h"
#include "protocol/battle.h"
#include "protocol/npc.h"
#include "tests/game/scene/on_map.h"
#include "tests/support/captured_log.h"

namespace {

using namespace testing;
using namespace test;

// These maps get their nature from the rows set in the fixture below, except that the capital's
// number comes from the scene.
constexpr int kInstance = 1500, kContest = 1418, kArena = 1414, kSpectated = 1501, kCapital = CGameScene::kLinanMap;

class Maps : public OnMap {
protected:
    /// Small and quick to load, but for the village.
    Maps()
    {
        // Map 1500 is the one marked dynamic, and 1501 the one with a visibletype; the tests on
        // instances and on the hidden hero rest on these two columns. The two contest maps have no
        // music, which is why silence is expected there.
        setRows("map.CMapConfig", "<record id='1001' resdir='village' music='home.mp3'/>"
                                  "<record id='1007' resdir='hills'/>"
                                  "<record id='1414' resdir='flat'/>"
                                  "<record id='1418' resdir='flat'/>"
                                  "<record id='1500' resdir='flat' dynamic='1' music='cave.mp3'/>"
                                  "<record id='1501' resdir='flat' visibletype='3'/>");
    }

    /// From now on `told()` answers which of these script functions have been called since it was last asked.
    static void listenTo(std::initializer_list<std::string> functions)
    {
        // An assignment is no expression, so `loadstring` compiles it and the call at the end runs
        // it. The long brackets let the text hold quotes. The script's own function is replaced
        // and no longer runs.
        for (const std::string& name : functions)
            evaluate("loadstring([[" + name + " = function() told = (told or '') .. '" + name + " ' end]])()");
    }
    static std::string told() { return evaluate("(function() local all = told or '' told = nil return all end)()"); }
};

TEST_F(Maps, InstancesAndContestsBringTheirPanelsAndMusic)
{
    for (const std::string name : {"home", "cave"})
        storage.write("/sound/music/" + name + ".mp3", "music");
    enterWorld();
    // A reference to the recorder's field, so each later check sees the music playing at that
    // moment.
    const std::string& music = plat::recording_audio().record().music;
    EXPECT_THAT(music, EndsWith("home.mp3"));
    listenTo({"ShowHide.EnterFuben", "ShowHide.ExitFuben", "ShowHide.ExitEnChouPVPScene"});

    changeMap(kInstance, cell(10, 10));
    EXPECT_EQ(told(), "ShowHide.EnterFuben ");
    EXPECT_THAT(music, EndsWith("cave.mp3"));
    // Moving within the same instance is not a new entry, so no script is told.
    changeMap(kInstance, cell(12, 10));
    EXPECT_EQ(told(), "");

    // The battle begins before the map changes. The village's music then has to wait until the
    // battle ends, and must not be forgotten.
    receive(kestal::gsp::battle::SSendBattleStart());
    changeMap(sample::kVillage, cell(44, 54));
    EXPECT_THAT(music, Not(EndsWith("home.mp3"))) << "a battle has its own";
    receive(kestal::gsp::battle::SSendBattleEnd());
    EXPECT_THAT(music, EndsWith("home.mp3"));
    EXPECT_EQ(told(), "ShowHide.ExitFuben ");

    changeMap(kContest, cell(10, 10));
    EXPECT_TRUE(CPartnerMiniDlg::GetSingleton());
    EXPECT_EQ(music, "");
    changeMap(kArena, cell(10, 10));
    EXPECT_TRUE(CPvpentrance::GetSingleton());

    changeMap(kSpectated, cell(10, 10));
    // Only the start is compared, since other functions may be noted after this one.
    EXPECT_THAT(told(), StartsWith("ShowHide.ExitEnChouPVPScene"));
    EXPECT_FALSE(CPartnerMiniDlg::GetSingleton() || CPvpentrance::GetSingleton());
    // The pet in this message has the hero as its master, so it has to be hidden along with him.
    meet(strangerWithPet(kRoleId));
    EXPECT_FALSE(hero().IsVisiable() || hero().ActiveMoveTo(cell(14, 10)));
    EXPECT_FALSE(scene().FindPetByMasterID(kRoleId)->IsVisiable());

    // Leaving the spectated map must give back both the hero's looks and his power to walk.
    changeMap(sample::kVillage, cell(44, 54));
    EXPECT_TRUE(hero().IsVisiable() && hero().ActiveMoveTo(cell(48, 54)));
}

TEST_F(Maps, NothingSoundsInTheBackground)
{
    for (const std::string name : {"home", "cave"})
        storage.write("/sound/music/" + name + ".mp3", "music");
    storage.write("/sound/click.ogg", "sound");
    enterWorld();
    const plat::RecordingAudio::Record& heard = plat::recording_audio().record();
    // Drops the sounds made on entering, so that the list checked below holds only those from the
    // time of the pause.
    plat::audio().stop_effects();
    plat::app().pause();
    // The new map has music of its own, the end of a voice message could bring music back, and a
    // click asks for an effect. None of the three may be heard while the app is paused.
    changeMap(kInstance, cell(10, 10));
    app::voice::playingFinished("a.amr", 0);
    CGameApplication::PlayEffectSoundUtil("/sound/click.ogg");
    playFor(100);
    EXPECT_FALSE(plat::audio().music_playing() || !heard.effects.empty());
    plat::app().resume();
    EXPECT_TRUE(plat::audio().music_playing());
    // The music that starts is that of the map entered during the pause, not the one that was
    // playing before it.
    EXPECT_THAT(heard.music, EndsWith("cave.mp3"));
}

TEST_F(Maps, RegionsDimTheHeroAndTellTheScriptsOfDuels)
{
    // Copies a number's bytes as they lie in memory, for building a binary file.
    const auto bytes = [](auto number) { return std::string(reinterpret_cast<const char*>(&number), sizeof number); };
    // The file marks a single cell. Its column is in the upper half of the number and its row in
    // the lower, so 48 << 16 | 54 is the cell (48, 54) the hero walks to. The two bits given for
    // it make him dim and put him in the duel area.
    storage.write("/map/village/regiontypeinfo.dat",
                  "QUYU" + bytes(107) + bytes(96) + bytes(1) + bytes(48 << 16 | 54) + bytes(uint16_t{4 | 1024}));
    enterWorld();
    listenTo({"ShowHide.EnterLeavePVPArea"});
    // First into the marked cell, then out of it: the scripts are told both times, and the hero
    // becomes opaque again.
    for (const auto& [column, alpha] : {std::pair(48, 150), std::pair(44, 255)}) {
        hero().ActiveMoveTo(cell(column, 54));
        ASSERT_TRUE(finishWalk());
        EXPECT_EQ(hero().GetAlpha(), alpha);
        EXPECT_EQ(hero().IsInPVPArea(), column == 48);
        EXPECT_EQ(told(), "ShowHide.EnterLeavePVPArea ");
    }
}

TEST_F(Maps, WalksThroughTheCapitalLeadToItsManagerAndItsCoachman)
{
    constexpr int kManager = 10057, kCoachman = 10122;
    setRows("npc.CNPCConfig", "<record id='10057' modelID='101' npctype='1'/>"
                              "<record id='10122' modelID='102' npctype='1'/>");
    // The two paths form a chain from the village over the hills to the instance. The first walk
    // therefore ends at (50, 54), where the first path leaves the village.
    storage.write("/config/paths.xml", "<paths><path sourceMapID='1001' destMapID='1007' xPos='50' yPos='54'/>"
                                       "<path sourceMapID='1007' destMapID='1500' xPos='11' yPos='50'/></paths>");
    // Positions are in pixels at the middle of a cell of 16: 18 * 16 + 8 is 296 and 50 * 16 + 8 is
    // 808. The figures sent below stand on the same cells, in columns 18 and 24.
    storage.write("/map/hills/npc.dat",
                  "<npcs><npc id='10057' posx='296' posy='808'/><npc id='10122' posx='392' posy='808'/></npcs>");
    enterWorld();
    ASSERT_TRUE(hero().GetMapWalker().SetTarget(0, 0, kInstance, 0, CMapWalker::kThroughLinan));
    ASSERT_TRUE(finishWalk());
    EXPECT_EQ(hero().GetGridLocation(), CPOINT(50, 54));

    changeMap(kCapital, cell(11, 50));
    move::SAddUserScreen view;
    for (const auto& [npcBaseId, column] : {std::pair(kManager, 18), std::pair(kCoachman, 24)}) {
        move::NpcBasic& npc = view.npcs.emplace_back();
        // The key equals the base id, so the visits sent to the server can be compared with the
        // same constants.
        npc.npckey = npcBaseId;
        npc.npcbaseid = npcBaseId;
        npc.pos = sample::cell(column, 50);
    }
    receive(view);
    // No new target is given after the change of map: the walk begun in the village has to go on
    // by itself, and gets some time to set out.
    playFor(1200);
    ASSERT_TRUE(finishWalk());
    // A second target for the same instance, this time by coachman, has to lead to the other
    // figure in the capital.
    ASSERT_TRUE(hero().GetMapWalker().SetTarget(0, 0, kInstance, 0, CMapWalker::kByCoachman));
    ASSERT_TRUE(finishWalk());
    const auto visits = [](int64_t key) { return Field(&kestal::gsp::npc::CVisitNpc::npckey, key); };
    EXPECT_THAT(sent<kestal::gsp::npc::CVisitNpc>(), ElementsAre(visits(kManager), visits(kCoachman)));
}

TEST_F(Maps, AMissingModelOrEffectIsLoggedByName)
{
    // Captured before the world is entered, so that messages from the loading are included.
    const CapturedLog engineLog;
    allowError("There is no model for shape");
    setRows("npc.CNpcShape", "<record id='1010101' shape='nobody' shadow='2'/>");
    setRows("EffectPath.CEffectPathNoneDrama", "<record id='10153' Path='ani/nothing'/>");
    enterWorld();
    auto looks = strangerWithPet(300);
    // Gives the stranger a shape for which this test sets no row, so the log has to name its
    // number.
    looks.extradata[12] = sample::encoded(int32_t{4711});
    meet(looks);
    showFigures();
    tapOnMap(cell(48, 54));
    // The missing looks must not keep the hero from walking.
    ASSERT_TRUE(finishWalk());
    EXPECT_EQ(hero().GetGridLocation(), CPOINT(48, 54));
    // The two logs are joined because a name may turn up in either.
    EXPECT_THAT(log() + engineLog.text(),
                AllOf(HasSubstr("nobody"), HasSubstr("ani/nothing"), HasSubstr("shape 4711")));
}

} // namespace
