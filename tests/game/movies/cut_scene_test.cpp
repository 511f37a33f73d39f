/*
 * Plays scripted cut-scenes in the client and checks what the player sees, what the client reports
 * and whether the world is usable afterwards. Most tests put a script in place with
 * enterWorldWith, hand over the start message, let time pass with playFor or playUntil, and then
 * look at actors, view and windows. The messages behind endsReported() tell how often a cut-scene
 * has ended, and expectWorldIsBack() closes many tests by walking the hero. A wait of 60000 keeps
 * a script from running out before the test breaks it off.
 */
#include "engine/world/world.h"
#include "game/npc/talk/speech_dialogs.h"
#include "game/scene/movie/movie_manager.h"
#include "platform/audio.h"
#include "protocol/battle.h"
#include "protocol/common.h"
#include "tests/game/scene/on_map.h"

namespace test {
namespace {

using kestal::gsp::CEndPlayCG;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr char kSkip[] = "SceneAniBack/TopPanel/btn";
// The number in the file name is the movieid of the start message, so start() without an argument
// plays this script.
constexpr char kScript[] = "/cfg/movie/1.txt";

class CutScene : public OnMap {
protected:
    CutScene() : OnMap(1280, 720) {}

    static CSceneMovieManager& movies() { return *GetSceneMovieManager(); }
    // Null once the script has deleted the actor, so wait for it or know that it exists before
    // using the result.
    static CMovieSceneNpc* actor(const wchar_t* name) { return movies().GetMovieNpcByVarName(name); }
    static bool isOver() { return !movies().isOnSceneMovie(); }
    static CPOINT viewCentre()
    {
        // The view is measured with 24 by 16 pixels to a cell, while logic locations have 16 by
        // 16. Cell 58,56 is therefore 1392,896 here, but 928,896 as a logic location.
        const Lorivane::CRECT view = Lorivane::GetEngine()->GetViewport();
        return {(view.left + view.right) / 2, (view.top + view.bottom) / 2};
    }

    /// In place of the sample's: what follows a NUL is not read.
    void enterWorldWith(const std::string& script)
    {
        // The replacement hangs on this text, so it has to stay the same as the first line of the
        // sample's script.
        const std::string firstLine = "CreateNpc varname=player id=0";
        // The NUL is added as a character, because the literal "\0" would append nothing and the
        // rest of the sample's script would be played as well.
        replaceInFile(kScript, firstLine, script + '\0');
        enterWorld();
    }
    void start(int id = 1)
    {
        // The message goes straight to the client, so a test can start a cut-scene at any moment,
        // even during another one or in a battle.
        kestal::gsp::SStartPlayCG message;
        message.movieid = id;
        receive(message);
    }
    std::vector<int> endsReported()
    {
        // Reading doesn't use the messages up: a second call lists the earlier ends again, which
        // is why a test may expect 1 first and then 1, 1.
        std::vector<int> ids;
        for (const CEndPlayCG& end : sent<CEndPlayCG>())
            ids.push_back(end.movieid);
        return ids;
    }
    void expectWorldIsBack()
    {
        EXPECT_EQ(gui::system().getGUISheet(), manager().GetRootWindow());
        EXPECT_TRUE(shows("Place"));
        // Actors the script never deleted must be gone too.
        EXPECT_TRUE(scene().GetSceneObjects(eSceneMovie).empty());
        EXPECT_TRUE(hero().IsVisiable());
        playFor(2000);
        // Three cells to the right and one down, in logic units of 16. That the hero gets there
        // shows that taps reach the map again.
        const CPOINT goal = hero().GetLogicLocation() + CPOINT(48, 16);
        tapOnMap(goal);
        finishWalk();
        EXPECT_LT(hero().distanceTo(goal), 16);
        // The view has to follow the hero again. Only the height is compared, with a tolerance of
        // 64 pixels or four cells.
        EXPECT_NEAR(viewCentre().y, hero().GetLocation().y, 64);
    }
};

TEST_F(CutScene, TheSamplesPlaysOnceOnReachingTheHills)
{
    sample::teachCutScenes(server);
    enterWorld();
    // Here the sample server itself starts the cut-scene when the player reaches the hills, so it
    // must not be mute; start() isn't called.
    server.setMute(false);
    const auto goToHills = [&] {
        server.forEachPlayer([](sample::Player& player) { sendTo(player, sample::kHills, sample::cell(11, 50)); });
        exchange();
    };
    goToHills();
    ASSERT_FALSE(isOver());
    EXPECT_FALSE(hero().IsVisiable());
    EXPECT_FALSE(sceneNpcOfBase(sample::kHunter)->IsVisiable());
    EXPECT_FALSE(shows("Place"));

    ASSERT_TRUE(playUntil([] { return CMovieNpcSpeakDlg::GetSingleton(); }));
    // The script calls this actor player and gives it the id 0; it has to bear the name of the
    // player's own role.
    EXPECT_EQ(actor(L"player")->GetName(), kRoleName);
    EXPECT_LT(actor(L"hunter")->distanceTo(cell(17, 50)), 24);
    EXPECT_NEAR(window("SceneAniBack/TopPanel").getPixelSize().d_height, 108, 1);
    // Both bars are 108 high, so the centre of the lower one lies 54 above the bottom edge of the
    // 720 high screen, at 666.
    EXPECT_NEAR(gui::of(window("SceneAniBack/BottomPanel")).GetScreenPosOfCenter().d_y, 720 - 54, 1);
    EXPECT_EQ(textOf("SceneMovieNpcSpeak/Name"), "Hunter Gao");

    // The first tap completes the line, the second turns the page; neither moves the player.
    tapAt({640, 300});
    EXPECT_TRUE(CMovieNpcSpeakDlg::GetSingleton()->isCurTextEnd());
    showFigures();
    savePicture("cut_scene_speech");
    tapAt({640, 300});
    EXPECT_EQ(textOf("SceneMovieNpcSpeak/Name"), "Autumn Reed");
    EXPECT_FALSE(hero().hasPath());

    ASSERT_TRUE(playUntil([] { return actor(L"wolf")->GetCurAction() == eActionAttack; }));
    EXPECT_EQ(viewCentre(), CPOINT(56 * 24, 54 * 16));
    showFigures();
    savePicture("cut_scene_clearing");
    // The end is reported when the cut-scene is over, not while it plays.
    EXPECT_THAT(endsReported(), ElementsAre());

    ASSERT_TRUE(playUntil(isOver));
    EXPECT_THAT(endsReported(), ElementsAre(1));
    expectWorldIsBack();
    // Coming to the hills a second time must not start it again.
    goToHills();
    EXPECT_TRUE(isOver());
}

TEST_F(CutScene, SkippingLeavesItsMapInTwoSeconds)
{
    enterWorldWith("Setmap id=1002 pos=58,56\nSetSE name=mist pos=58,56\nStart\nSpeak name=A head=9101 text=The End\n"
                   "Wait time=60000\n");
    start();
    EXPECT_FALSE(shows(kSkip));
    ASSERT_TRUE(playUntil([] { return CMovieNpcSpeakDlg::GetSingleton(); }));
    EXPECT_EQ(viewCentre(), CPOINT(58 * 24, 56 * 16));
    // Setmap changes only what is shown: the player's own map stays the village throughout.
    EXPECT_EQ(currentMapId(), sample::kVillage);

    tapOn(kSkip);
    playFor(1000);
    EXPECT_FALSE(shows(kSkip));
    movies().RequestBreakMovie(); // it is ending, and doesn't begin to end again
    // With the second that has passed since the tap, the whole ending may take 2300 ms. One report
    // in the list shows that the repeated request had no effect of its own.
    EXPECT_TRUE(playUntil(isOver, 1300));
    EXPECT_THAT(endsReported(), ElementsAre(1));
    expectWorldIsBack();
}

TEST_F(CutScene, TheQuestionWhetherToLeaveBreaksItOff)
{
    enterWorldWith("Wait time=60000\n");
    start();
    // The dialog is opened directly, and its Ok has to end the cut-scene and close the dialog as
    // well.
    CExitMovieConfirmDlg::GetSingletonDialogAndShowIt();
    tapOn("ScenMovieExitConfirm/Ok");
    ASSERT_TRUE(playUntil(isOver, 2500));
    EXPECT_FALSE(CExitMovieConfirmDlg::GetSingleton());
    expectWorldIsBack();
}

TEST_F(CutScene, ActorsJumpFallAndGo)
{
    // Say names an actor that doesn't exist, which must not hold up the steps after it. The last
    // wait keeps the cut-scene going after DeleteNPC, so that the remaining actor can still be
    // counted.
    enterWorldWith(
        "CreateNpc varname=a id=1 model=1010101 pos=40,54 dir=2\nCreateNpc varname=b id=2 model=301 pos=44,50\n"
        "PlayAct varname=a id=46 dir=5\nPlayAct varname=b id=13\nSay varname=nobody text=Jump\n"
        "Wait time=1000\nJump varname=a type=1 pos=50,54\nWait time=3000\nDeleteNPC varname=b\n"
        "Wait time=500\n");
    start();
    playFor(800);
    // The actor keeps the direction it was created with, although PlayAct came with another.
    EXPECT_EQ(actor(L"a")->GetDirection(), 2);
    ASSERT_TRUE(playUntil([] { return actor(L"a")->IsJumping(); }));
    // The jump is still going on after 1200 ms and over after 1800, well within the script's wait
    // of 3000, so b hasn't been deleted yet.
    playFor(1200);
    EXPECT_TRUE(actor(L"a")->IsMoving());
    playFor(600);
    // The target 50,54 in logic units: 50 * 16 is 800 and 54 * 16 is 864.
    EXPECT_EQ(actor(L"a")->GetLogicLocation(), CPOINT(800, 864));
    EXPECT_EQ(actor(L"a")->GetMoveMask(), eMoveMaskNormal);
    EXPECT_EQ(actor(L"a")->GetCurAction(), eActionStand);
    EXPECT_EQ(actor(L"b")->GetCurAction(), eActionDying);
    ASSERT_TRUE(playUntil([] { return !actor(L"b"); }));
    EXPECT_EQ(scene().GetSceneObjects(eSceneMovie).size(), 1);
}

TEST_F(CutScene, ItsMusicStopsByItsNumber)
{
    // PlaySound names its music by res, and this row leads from that name to the file.
    setRows("EffectPath.CEffectPath", "<record id='1' Name='tune' Patn='sound/tune.mp3'/>");
    storage.write("/sound/tune.mp3", "music");
    // Number 4 is stopped after one second and 3 after two. The looks at 1800 and 2800 ms thus
    // fall after each of them: the wrong number must leave the music playing.
    enterWorldWith("PlaySound id=3 res=tune repeat=1\nWait time=1000\nStopSound id=4\nWait time=1000\nStopSound id=3\n"
                   "Wait time=60000\n");
    const auto& heard = plat::recording_audio().record();
    start();
    playFor(1800);
    EXPECT_THAT(heard.music, testing::EndsWith("/sound/tune.mp3"));
    EXPECT_TRUE(heard.music_loops);
    playFor(1000);
    EXPECT_EQ(heard.music, "");
}

TEST_F(CutScene, TheFirstOneLiftsTheBlackScreenOfTheFirstEntry)
{
    enterWorldWith("Start\nWait time=60000\n");
    evaluate("GetScene():AddFirstEnterBlackEffect()");
    // The mask drops the top byte of the pixel and leaves the three of its colour.
    EXPECT_EQ(pixel(300, 300) & 0xFFFFFF, 0);
    // Under the black screen a tap must not set the hero walking.
    tapOnMap(hero().GetLogicLocation() + CPOINT(48, 16));
    EXPECT_FALSE(hero().hasPath());
    start();
    playFor(100);
    EXPECT_NE(pixel(300, 300) & 0xFFFFFF, 0);
    EXPECT_FALSE(game().IsFirstEntryBlackout());
}

TEST_F(CutScene, OneThatForgetsToReturnOrIsCutShortStillGivesTheWorldBack)
{
    // The script neither deletes its actor nor goes back to the first map, so the clearing up is
    // left to the end of the cut-scene.
    enterWorldWith("SetCam pos=80,70\nCreateNpc varname=a id=1 model=301 pos=58,56\nSetmap id=1002 pos=58,56\n"
                   "Wait time=1000\n");
    start();
    // SetCam has worked by the time start() returns. Setmap, which would move the view to 58,56,
    // hasn't yet.
    EXPECT_EQ(viewCentre(), CPOINT(80 * 24, 70 * 16));
    playFor(500);
    // Starting one during another ends the first, which is reported at once; the second then plays
    // to its own end and is reported again.
    start();
    EXPECT_THAT(endsReported(), ElementsAre(1));
    ASSERT_TRUE(playUntil(isOver));
    EXPECT_THAT(endsReported(), ElementsAre(1, 1));
    expectWorldIsBack();
}

TEST_F(CutScene, AMapChangeGoesUnseenUntilItReturns)
{
    enterWorldWith("SetCam pos=80,70\nCreateNpc varname=a id=1 model=301 pos=58,56\nSpeak name=A text=Look!\n");
    start();
    ASSERT_TRUE(playUntil([] { return CMovieNpcSpeakDlg::GetSingleton(); }));
    changeMap(sample::kHills, cell(11, 50));
    meet(stranger(300), cell(14, 50));
    playFor(300);
    // Neither the new map nor the newcomer may disturb the picture, so the view, the actor and the
    // speech stay as they were.
    EXPECT_EQ(viewCentre(), CPOINT(80 * 24, 70 * 16));
    EXPECT_TRUE(actor(L"a") && CMovieNpcSpeakDlg::GetSingleton());
    EXPECT_FALSE(hero().IsVisiable() || sceneCharacter(300)->IsVisiable());

    // Nobody taps, so the speech has to run out by itself.
    ASSERT_TRUE(playUntil(isOver));
    EXPECT_THAT(endsReported(), ElementsAre(1));
    EXPECT_EQ(hero().GetLogicLocation(), cell(11, 50));
    EXPECT_TRUE(sceneCharacter(300)->IsVisiable());
    expectWorldIsBack();
}

TEST_F(CutScene, ABattleEndsOneAndPutsOffTheNext)
{
    enterWorldWith("Setmap id=1002 pos=58,56\nWait time=60000\n");
    start();
    playFor(300);
    drawWorld();
    receive(kestal::gsp::battle::SSendBattleStart());
    // Unlike skipping, a battle ends the cut-scene at once, with no time passing in between.
    EXPECT_TRUE(isOver());
    EXPECT_THAT(endsReported(), ElementsAre(1));
    Lorivane::World::Counts effects;
    static_cast<Lorivane::World&>(*Lorivane::GetEngine()->GetWorld()).GetAllEffectDetail(effects);
    EXPECT_TRUE(effects.contains(L"geffect/sprite/targetring")) << "it went with the cut-scene's map";
    playFor(300);
    savePicture("battle_after_cut_scene");

    // During the battle the start is only remembered: nothing plays until the battle's end, and
    // then no second message is needed.
    start();
    EXPECT_TRUE(isOver());
    receive(kestal::gsp::battle::SSendBattleEnd());
    ASSERT_TRUE(playUntil([] { return !isOver(); }));
    tapOn(kSkip);
}

TEST_F(CutScene, OneThatIsMissingOrHasNoStepEndsAtOnce)
{
    allowError("/cfg/movie/77.txt");
    // None of these lines gives a step, the last because no actor a was created.
    enterWorldWith("ZoomIn\nnothing at all\nJump varname=a\n");
    start(77);
    start(1);
    EXPECT_THAT(endsReported(), ElementsAre(77, 1));
    ASSERT_TRUE(waitForTip());
    // Only the missing file is worth a tip; the script without steps ends silently.
    EXPECT_THAT(tips(), ElementsAre(HasSubstr("/cfg/movie/77.txt")));
    expectWorldIsBack();
}

TEST_F(CutScene, OneWithoutItsLayoutEndsAtOnce)
{
    allowError("");
    // Emptied before the world is entered. Without its window the cut-scene can't be shown, yet
    // its end still has to be reported.
    storage.write("/ui/layouts/sceneaniback.layout", "");
    enterWorld();
    start();
    EXPECT_THAT(endsReported(), ElementsAre(1));
    expectWorldIsBack();
}

TEST_F(CutScene, LoggingOutEndsIt)
{
    enterWorld();
    start();
    ASSERT_TRUE(playUntil([] { return CMovieNpcSpeakDlg::GetSingleton(); }));
    EXPECT_EQ(evaluate("GetSceneMovieManager():isOnSceneMovie()"), "true");
    game().ExitGame(eExitToLoginTypeLogout, 0);
    step();
    EXPECT_TRUE(isOver());
    // expectWorldIsBack() would walk the hero, but the game has been left, so only the windows are
    // looked at.
    EXPECT_EQ(gui::system().getGUISheet(), manager().GetRootWindow());
    EXPECT_TRUE(manager().GetRootWindow()->isVisible());
}

} // namespace
} // namespace test
