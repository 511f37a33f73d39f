/*
 * Checks the parts of the game that serve others: settings, the list of visited servers, sounds,
 * texts and effects from tables, the cursor's state, drawing by scripts and the tick timer. Most
 * tests lay out tables or files in the client's storage, start it, act through the game object or
 * a script, and then read a document, a recorded sound, a hook's variable or a pixel. Tables and
 * files have to be in place before `start`, which is why the fixture leaves that call to the
 * tests.
 */
#include "app/frame/hooks.h"
#include "app/script/calls.h"
#include "app/services/global_texts.h"
#include "app/services/operate_state.h"
#include "app/services/tick_timer.h"
#include "app/settings/game_config.h"
#include "platform/audio.h"
#include "tests/client/client_fixture.h"

#include <gmock/gmock.h>

namespace {

using namespace testing;
using test::evaluate;

struct Services : Test, test::ClientFixture {
    /// Has the client read its tables from their XML files, and this one with these rows.
    void setTable(const std::string& name, const std::string& rows)
    {
        extendMainScript("SetReadXmlFromBinary(false)");
        // A table's name becomes part of its path: "pet.cpetstars" is read from
        // kestal.gsp.pet.cpetstars.xml.
        storage.write("/config/autoconfig/kestal.gsp." + name + ".xml", "<data>" + rows + "</data>");
    }

    std::string document(const char* name) const { return test::readFile(storage.path() / name); }

    // Refers to the recorder's own record, so it shows what is played after the fixture was built.
    const plat::RecordingAudio::Record& heard = plat::recording_audio().record();
};

TEST_F(Services, SettingsComeFromTheTableAndTheFile)
{
    setTable("systemsetting.cgameconfig", R"(<record id="1" key="sound" value="1"/>
                                             <record id="2" key="soundvalue" value="255"/>)");
    // The file's 51 goes before the table's 255, and the volume is their ratio, 51 / 255 = 0.2. A
    // key without a row in the table reads as -1 but is kept in the file when it is saved.
    test::writeFile(storage.path() / "SystemSetting.ini", "[GameConfig]\nsoundvalue=51\nstray=1\n");
    start();
    EXPECT_EQ(GetGameConfigManager()->GetConfigValue(L"stray"), -1);
    EXPECT_FLOAT_EQ(heard.music_volume, 0.2f);

    plat::audio().play_music("theme", true);
    RunScriptString("local s = GetGameConfigManager() s:SetConfigValue('sound', 0) s:ApplyConfig() s:SaveConfig()");
    EXPECT_FALSE(plat::audio().music_playing());
    EXPECT_FALSE(CGameConfigManager::isPlayBackMusicBoot());

    // The defaults return to memory alone: the value is 255 again, while the file still holds the
    // 51.
    GetGameConfigManager()->SetForDefaultConfig();
    EXPECT_EQ(GetGameConfigManager()->GetConfigValue(L"soundvalue"), 255);
    EXPECT_EQ(document("SystemSetting.ini"), "[GameConfig]\nsoundvalue=51\nsound=0\nstray=1\n");

    // Another client on this folder changes one setting, and this one the other.
    GetGameConfigManager()->LoadConfig();
    test::writeFile(storage.path() / "SystemSetting.ini", "[GameConfig]\nsoundvalue=7\nsound=0\n");
    // Saving writes just the setting changed here. This client had loaded 51, and writing
    // everything back would undo the other's 7.
    RunScriptString("local s = GetGameConfigManager() s:SetConfigValue('sound', 1) s:SaveConfig()");
    EXPECT_EQ(document("SystemSetting.ini"), "[GameConfig]\nsoundvalue=7\nsound=1\n");

    // A name with '=' could not be read back from a line of the form key=value, so it is left out
    // and logged, and the other setting is saved all the same.
    RunScriptString("local s = GetGameConfigManager() s:SetConfigValue('a=b', 1) s:SetConfigValue('sound', 0) "
                    "s:SaveConfig()");
    EXPECT_EQ(document("SystemSetting.ini"), "[GameConfig]\nsoundvalue=7\nsound=0\n");
    EXPECT_THAT(log(), testing::HasSubstr("The setting 'a=b' can't be saved"));
}

TEST_F(Services, VisitedServersAreListedOnceEach)
{
    game().SetAreaServerInfo(L"东", L"One");
    game().SetAreaServerInfo(L"West", L"Two");
    // A repeated visit makes this server the current one again but adds no entry.
    game().SetAreaServerInfo(L"东", L"One");
    EXPECT_EQ(game().GetSeverNameInfo(), L"东--One");
    EXPECT_EQ(document("LastServerAccount.ini"),
              "[AreaList]\narea2=West\narea1=东\n[ServerList]\nserver2=Two\nserver1=One\n");

    // Two entries exist, so names and numbers agree from 3 on. The list ends at 29 and the
    // thirtieth server is not written.
    for (int i = 3; i <= 30; ++i)
        game().SetAreaServerInfo(L"West", std::to_wstring(i));
    EXPECT_THAT(document("LastServerAccount.ini"), AllOf(HasSubstr("server29=29"), Not(HasSubstr("server30"))));
}

TEST_F(Services, ASoundIsPlayedFromWhereItLies)
{
    // The package is a real archive, since the sound inside it has to be found by looking into the
    // file the host names.
    test::TemporaryFolder package;
    test::writeFile(package / "assets/zvor_assets/artres/sound/packed.mp3", "x");
    ASSERT_EQ(test::runTool("zip -qr game.apk assets", package.path()).status, 0);
    host.answer("getApkDir", package / "game.apk");
    storage.write("/sound/loose.mp3", "x");
    start();
    plat::audio().stop_effects();

    // A loose file is played by its full path and a packed one by its path among the package's
    // assets, with or without a leading slash in the name. The missing one leaves no record.
    for (const char* name : {"/sound/loose.mp3", "sound/packed.mp3", "/sound/missing.mp3"})
        game().PlayEffectSoundUtil(name);
    EXPECT_THAT(heard.effects,
                ElementsAre(storage.path() / "artres/sound/loose.mp3", "zvor_assets/artres/sound/packed.mp3"));
}

TEST_F(Services, TextsAndTimedEffectsComeFromTheTables)
{
    setTable("message.cstringres", R"(<record id="966" msg="School"/><record id="1031" msg="Boots"/>
                                      <record id="1260" msg="Away"/>)");
    setTable("pet.cpetstars", R"(<record id="3" color="2"/>)");
    setTable("pet.cpetxuemaiconfig", R"(<record id="2" colourrgb="FF00FF00"/>)");
    setTable("npc.cspecialeffect", R"(<record id="1" SpecialEffectstyle="2"/>
        <record id="2" SpecialEffectstyle="1" SpecialEffectCD="9" starttime="2015-1-7 9:05:00" deadline="2015-1-8 9:05:01"/>)");
    start();

    EXPECT_EQ(listSchoolName[6], L"School");
    EXPECT_EQ(c_stEquipInfoList.back().type, 88);
    EXPECT_EQ(c_stEquipInfoList.back().name, L"Boots");
    EXPECT_EQ(evaluate("GetTeamStateName(4), GetTeamStateName(5)"), "Away, ");
    // The colour takes two steps: star 3 leads to colour 2, and row 2 of the other table holds
    // FF00FF00, used for all four corners. Star 4 has no row and falls back to white.
    EXPECT_EQ(evaluate("GetPetNameTextColourByStar(3)"), "[colrect='tl:FF00FF00 tr:FF00FF00 bl:FF00FF00 br:FF00FF00']");
    EXPECT_THAT(evaluate("GetPetNameTextColourByStar(4)"), HasSubstr("tl:FFFFFFFF"));

    game().StartGame();
    // Just the second row becomes an effect. It lasts a day and one second, 86,401,000 ms, and its
    // 9 seconds become 9000 ms.
    ASSERT_THAT(game().GetSpecialEffects(), SizeIs(1));
    const app::SpecialEffect effect = game().GetSpecialEffects().front();
    EXPECT_EQ(effect.end - effect.start, 86'401'000);
    EXPECT_EQ(effect.duration, 9000);
}

TEST_F(Services, ChoosingATargetHidesTheControls)
{
    start();
    bool visible = true;
    // Takes the place of the real interface, so `visible` holds what the cursor's state last asked
    // for.
    app::hooks().setGameUiVisible.replace([&](bool shown) { visible = shown; });
    CGameOperateState cursor;
    // The two flags differ for 7 and 13, which hide the controls without belonging to a battle.
    const struct {
        int state;
        bool hides;
        bool ofBattle;
    } cases[] = {{0, false, false}, {5, false, false}, {7, true, false},  {8, true, true},
                 {12, true, true},  {13, true, false}, {14, false, false}};
    for (const auto& [state, hides, ofBattle] : cases) {
        // The state is set through the script's access and read through `cursor`, so both have to
        // reach the same one.
        RunScriptString("GetGameOperateState():SetOperateState(" + std::to_string(state) + ")");
        EXPECT_EQ(visible, !hides) << state;
        EXPECT_EQ(cursor.IsBattleOperateState(), ofBattle) << state;
        cursor.ResetCursor();
        EXPECT_TRUE(visible);
    }

    cursor.SetOperateState(eCursorStateItem);
    // Resetting asks this hook, which now throws. The state must be back at null all the same, or
    // the next tap would still choose a target.
    app::hooks().isBattleRunning.replace([]() -> bool { throw std::runtime_error("out of order"); });
    EXPECT_THROW(cursor.ResetCursor(), std::runtime_error);
    EXPECT_EQ(cursor.GetOperateState(), eCursorStateNull) << "a tap leads the hero again";
}

TEST_F(Services, AScriptDrawsWithTheEngine)
{
    storage.write("/image/red.png", test::plainPng(4, 2, 0xFF0000FF));
    start();
    // The script draws while the login bar is being drawn, so its picture belongs to that frame.
    // The 4 by 2 picture is stretched over the square from 10 to 20: the pixel at 15 has its
    // colour and the one at 25 stays black.
    app::hooks().drawLoadingBar.replace([](float) {
        RunScriptString(R"(
            local renderer = Lorivane.GetEngine():GetRenderer()
            local picture = renderer:LoadPicture("/image/red.png")
            width = renderer:GetPictureInfo(picture).m_nPicWidth
            renderer:DrawPicture(picture, Lorivane.FRECT(10, 10, 20, 20)))");
    });
    game().DrawLoginBar(50);
    EXPECT_EQ(evaluate("width"), "4");
    EXPECT_EQ(pixel(15, 15), 0xFF0000FF);
    EXPECT_EQ(pixel(25, 15), 0xFF000000);
}

// With a period of 1000 and ticks of 500, the second tick reaches the period exactly and does not
// fire; the third does. Counting then begins at zero without carrying over the extra 500, so the
// next call comes at tick 6. Cancelled before tick 7, the timer stays quiet at tick 9, where it
// would have fired again.
TEST(TickTimer, FiresWhenMoreThanItsPeriodHasPassed)
{
    struct Counter : ITickTimer {
        using ITickTimer::ITickTimer;
        void OnTimer() override { ++count; }
        int count = 0;
    } timer(1000);

    std::vector<int> counts;
    for (int tick = 1; tick <= 9; ++tick) {
        if (tick == 7)
            timer.CancelTimer();
        timer.OnTick(0, 500);
        counts.push_back(timer.count);
    }
    EXPECT_THAT(counts, ElementsAre(0, 0, 1, 1, 1, 2, 2, 2, 2));
}

} // namespace
