/*
 * Runs particle systems step by step on an in-memory stage and checks mostly the vertices that
 * reach the renderer, not the state inside the system. A test starts a system from key text, lets
 * time pass in fixed steps and reads the places back as offsets from the emitter. The fixture's
 * helpers share one handle, so start must come before run, draw, places and alive. Drawing
 * replaces the vertices recorded by the drawing before it. The two curve tests need neither
 * manager nor renderer.
 */
#include "base/clock.h"
#include "base/paths.h"
#include "base/utf8.h"
#include "engine/particle/format/object_files.h"
#include "engine/particle/general_system.h"
#include "tests/engine/particle/particle_stage.h"
#include "tests/support/files.h"

#include <gmock/gmock.h>

using namespace Lorivane;
using testing::ElementsAre;

namespace {

// Subtracted from drawn positions, so expected places are offsets from an emitter at 400, 400,
// with y growing downwards.
constexpr FPOINT kCentre = {400, 400};
// An eighth has an exact binary form, so eight steps add up to one second without rounding.
constexpr float kStep = 1.0f / 8;

const std::string kOne = "bEmitterType=0 nSysMaxParticles=1 ";
const std::string kLongLived = "fParticleLifeMin=4 fParticleLifeMax=4 ";
const std::string kStill = "fSpeedMax=0 ";

// Takes anything with x and y, so points and vertices of both kinds can be compared; each axis may
// be off by less than 0.05.
MATCHER_P2(IsAt, x, y, "")
{
    *result_listener << "(" << arg.x << ", " << arg.y << ")";
    return std::abs(arg.x - x) < 0.05f && std::abs(arg.y - y) < 0.05f;
}

struct Listener : IParticleNotify {
    // Starts as an empty function because calling a std::function that holds nothing throws.
    std::function<void()> onEnd = [] {};
    int restarts = 0;

    void OnEmissionEnd() override { onEnd(); }
    void OnCycleRestart() override { ++restarts; }
};

class Particles : public testing::Test, protected test::ParticleStage {
protected:
    Particles()
    {
        // The sample files are copied under the short paths by which the manager asks for them, so
        // no package has to be mounted.
        for (const char* name : {"path/stairs.path", "path/loop3.path", "vertex/tiles4.vtx"}) {
            const std::string file = test::readFile(test::samplePackage() / "effect/particle" / name);
            files.contents[L"/" + base::toWide(name)].assign(file.begin(), file.end());
        }
    }

    /// With its first particles, if it emits them at once.
    void start(const std::string& keys, const PSParameter& parameters = {})
    {
        system = create(keys, parameters);
        ASSERT_NE(system, 0);
        // An update of no time emits the first particles without moving or ageing them.
        manager.UpdateParticleSystem(system, 0);
    }

    void run(int steps, float seconds = kStep)
    {
        while (steps-- > 0)
            manager.UpdateParticleSystem(system, seconds);
    }

    std::span<const TCT1VERTEX> draw()
    {
        // Both records are cleared first; a system that draws nothing would otherwise seem to
        // repeat its last drawing.
        renderer.quads = {};
        renderer.fans.clear();
        manager.RenderParticleSystem(system, true, true);
        return renderer.quads;
    }

    /// Of the drawn quads, from the emitter's usual centre.
    std::vector<FPOINT> places()
    {
        std::vector<FPOINT> middles;
        // Corners 0 and 2 are opposite, so half their sum is the middle. Screen quads lie half a
        // pixel up and left, which the added 1 makes good: corners at 383.5 and 415.5 give (799 +
        // 1) / 2 = 400.
        for (auto quads = draw(); !quads.empty(); quads = quads.subspan(4))
            middles.push_back(FPOINT(quads[0].x + quads[2].x + 1, quads[0].y + quads[2].y + 1) * 0.5f - kCentre);
        return middles;
    }

    // Answers -1 once the system has been deleted.
    int alive() const { return manager.GetNumActiveParticles(system); }

    ParticleSystemHandle system = 0;
};

TEST(ParticleCurves, FollowThePowersTheyStandFor)
{
    for (const float x : {0.1f, 0.33f, 0.5f, 0.9f}) {
        // A curve value of 0.25 stands for the square root and 0.75 for the same curve turned
        // about its middle: for x = 0.1 they give about 0.316 and 0.051.
        EXPECT_NEAR(GetPowfLerpValue(x, 0.25f), std::pow(x, 0.5f), 0.002);
        EXPECT_NEAR(GetPowfLerpValue(x, 0.75f), 1 - std::pow(1 - x, 0.5f), 0.002);
        EXPECT_EQ(GetPowfLerpValue(x, 0), 1);
        EXPECT_EQ(GetPowfLerpValue(x, 1), 0);
    }
}

TEST(ParticleCurves, AlphaJumpsAtTheMiddleTime)
{
    CParticle particle = {.life = 1,
                          .startColor = {.a = 0},
                          .endColor = {.a = 0},
                          .alphaCurve = 0.5f,
                          .middleAlpha = 200,
                          .middleTime = 0.25f};
    std::vector<int> alphas;
    while (particle.Update(0.125f))
        alphas.push_back(particle.color.a);
    // Up to the middle time alpha is 200 times the age, from then on 200 times the life that is
    // left: 200 * 0.125 = 25, then 200 * 0.75 = 150. A particle whose age equals its life still
    // counts, which makes the last value 0.
    EXPECT_THAT(alphas, ElementsAre(25, 150, 125, 100, 75, 50, 25, 0));
}

TEST_F(Particles, MoveAsTheirKeysSay)
{
    struct Case {
        const char* keys;
        // Along a path, speed counts path points per second. With speed 3 the particle on
        // stairs.path goes from 0, 0 over 10, 0 and 10, -10 to 20, -10; a zoom of 2 and the mirror
        // turn that into -40, -20.
        FPOINT afterOneSecond;
    };
    // A force acts a step late: 80 * (1 + 2 + ... + 7) / 64 = 35.
    const Case cases[] = {
        {"fSpeedMin=100", {100, 0}},
        {"fSpeedMin=100 fEmissionDirection=90", {0, -100}},
        {"fSpeedMin=100 fPSLzoom=0.5", {50, 0}},
        {"fSpeedMax=0 fGravity=8", {0, 35}},
        {"fSpeedMax=0 fRadialAcc=8 fEmissionDirection=180", {-35, 0}},
        {"fSpeedMax=0 fTangAcc=8 fEmissionDirection=-90", {-35, 0}},
        {"fSpeedMax=0 pointEmitterSpinCentX=20 fEmitterSpin=90", {20, -20}},
        {"fSpeedMax=0 nInterfacePsl=1 ptInterfacialCenterX=7 ptInterfacialCenterY=-9", {7, -9}},
        {"fSpeedMin=100 nAlignToHole=1 pointParticleHoleX=-300", {-100, 0}},
        {"fSpeedMax=0 nPosType=3 bPathOrder=1", {-50, -50}},
        {"fSpeedMin=3 fSpeedMax=3 nPosType=4 strFullPathFile=stairs.path nMotionToPath=1", {20, -10}},
        {"fSpeedMin=3 fSpeedMax=3 nPosType=4 strFullPathFile=stairs.path nMotionToPath=1 fPathZoom=2 nPathMirrorType=1",
         {-40, -20}},
    };
    for (const auto& [keys, place] : cases) {
        start(kOne + kLongLived + keys);
        run(8);
        EXPECT_THAT(places(), ElementsAre(IsAt(place.x, place.y))) << keys;
    }
}

TEST_F(Particles, AreBornAllOverTheirEmitter)
{
    struct Case {
        const char* keys;
        // The lambdas below capture nothing, so they convert to plain function pointers.
        bool (*holds)(FPOINT);
    };
    // The shapes are centred on the emitter: a line from -40, -20 to 40, 20, an ellipse of radii
    // 100 and 50 that doubling y turns into a circle, a filled disc, and the outline of a square
    // with half side 50.
    const Case cases[] = {
        {"nPosType=1 fPointX1=80 fPointY1=40",
         [](FPOINT p) { return std::abs(p.x - 2 * p.y) < 0.01f && std::abs(p.x) <= 40; }},
        {"nPosType=2 nSysPosRadiusY=50", [](FPOINT p) { return std::abs(std::hypot(p.x, 2 * p.y) - 100) < 0.01f; }},
        {"nPosType=2 bParFillMode=1", [](FPOINT p) { return VectorLength(p) < 100.01f; }},
        {"nPosType=3", [](FPOINT p) { return std::max(std::abs(p.x), std::abs(p.y)) == 50; }},
    };
    for (const auto& [keys, holds] : cases) {
        start(std::string("bEmitterType=0 nSysMaxParticles=200 ") + keys);
        const auto born = places();
        EXPECT_EQ(std::ranges::count_if(born, holds), 200) << keys;
        // Of 200 fair choices 100 fall on either side with a deviation of about 7, so 25 allows
        // more than three deviations. The stage's fixed seed makes the outcome repeat.
        EXPECT_NEAR(std::ranges::count_if(born, [](FPOINT p) { return p.x < 0; }), 100, 25) << keys;
        EXPECT_NEAR(std::ranges::count_if(born, [](FPOINT p) { return p.y < 0; }), 100, 25) << keys;
    }
}

TEST_F(Particles, QuadsShowTheirFrameSizeSpinAndColour)
{
    start(kOne + kLongLived + kStill +
              "nColNum=2 nRowNum=2 nTextureNum=4 bSingleParticleAni=1 bParticleAniTextureIndex1=1 nAniPlaySpeed=1 "
              "fParSizeEndX=3 fParSpinEnd=180 fRotateCentX=0.5 bUVmirrorh=1 nParColorEndG=255 nParAlphaMid=100",
          {.m_psModifyParam = {.m_dwColor = 0xFF8040FF}});
    // Sixteen steps are 2 of the 4 seconds of life.
    run(16);
    const auto quad = draw();
    // At half life it is 32 x 16 and hangs from its right edge, a quarter turn on.
    ASSERT_THAT(quad, ElementsAre(IsAt(407.5, 367.5), IsAt(407.5, 399.5), IsAt(391.5, 399.5), IsAt(391.5, 367.5)));
    // The quad shows the lower left of the 2 x 2 cells, and bUVmirrorh makes u run from 0.5 back
    // to 0.
    EXPECT_THAT(FPOINT(quad[0].u, quad[0].v), IsAt(0.5, 0.5));
    EXPECT_THAT(FPOINT(quad[2].u, quad[2].v), IsAt(0, 1));
    // The top byte is 50, the middle alpha of 100 times the half of life that is left.
    EXPECT_EQ(quad[0].color, 0x32004080u);
}

TEST_F(Particles, WorldQuadsHaveYPointingUpAndAreNeverCulled)
{
    // 5000 lies far to the right of the 960 wide display, where a screen quad would be left out.
    start(kOne + kStill, {.m_psModifyParam = {.m_pointCent = {5000, 100}}, .m_bVertexRHWflag = false});
    draw();
    // The height of 100 is negated and 16 is added and taken away, half of the 32 pixel picture.
    // World quads lack the half pixel shift of the screen quads.
    EXPECT_THAT(renderer.worldQuads, ElementsAre(IsAt(4984, -84), IsAt(5016, -84), IsAt(5016, -116), IsAt(4984, -116)));
}

TEST_F(Particles, TheRateCarriesItsRemainder)
{
    start(kLongLived + "nEmissionRate=32");
    std::vector<int> counts;
    for (int i = 0; i < 7; ++i) {
        run(1, 1.0f / 64);
        counts.push_back(alive());
    }
    // Each step adds 32 / 64 = 0.5 particles. The whole one gathered after two steps is emitted in
    // the third, and so on every second step.
    EXPECT_THAT(counts, ElementsAre(0, 0, 1, 1, 2, 2, 3));
}

TEST_F(Particles, AStallMovesNothingAndAgesOnlyWhatDoesNotCycle)
{
    for (const bool cycle : {false, true}) {
        start(kOne + "fSysLife=0.1 fParticleLifeMax=1 fSpeedMin=100", {.cycle = cycle});
        // A step this long counts as a stall: at speed 100 a single one would otherwise move the
        // particle by 30.
        run(3, 0.3f);
        EXPECT_THAT(places(), ElementsAre(IsAt(0, 0)));
        // This makes 4 * 0.3 = 1.2 seconds, past the life of 1, while the 0.9 before it was still
        // within.
        run(1, 0.3f);
        EXPECT_EQ(alive(), cycle ? 1 : 0);
    }
}

TEST_F(Particles, TheRebornStandInForNewOnes)
{
    Listener listener;
    start("nEmissionRate=16 fSysLife=1 fParticleLifeMax=1", {.cycle = true});
    manager.InsertParticleNotify(system, &listener);
    run(45);
    // 45 steps are 5.625 seconds, so five system lives of one second are complete.
    EXPECT_EQ(listener.restarts, 5);
    // Sixteen new ones a second on top of those reborn would pass 80 by now; a count near 18 shows
    // that the reborn take their places.
    EXPECT_NEAR(alive(), 18, 4);
}

TEST_F(Particles, AListenerMayDeleteTheSystemThatHasEnded)
{
    base::ManualClock clock;
    Listener listener;
    // The system is deleted from inside the manager's own pass over the layer, so that pass must
    // not touch it after the callback.
    listener.onEnd = [&] { manager.DeleteParticleSystem(system); };
    start(kOne + "fSysLife=0.5 fParticleLifeMax=1", {.layer = 3, .autorender = true});
    manager.InsertParticleNotify(system, &listener);
    int milliseconds = 0;
    // The limit of 5000 ends the loop even if the system never does.
    for (; manager.GetParticleSystemCount() > 0 && milliseconds < 5000; milliseconds += 80) {
        manager.RenderParticleSystemByLayer(3);
        clock.advance(80);
    }
    // The particle lives one second. The fourteenth call, at 13 * 80 = 1040 milliseconds, is the
    // first past that, and the loop adds 80 once more before it stops.
    EXPECT_EQ(milliseconds, 1120);
    EXPECT_EQ(alive(), -1);
}

TEST_F(Particles, StayOnTheMapOnTheScreenOrWithTheirEmitter)
{
    struct Case {
        const char* keys;
        bool onScreen;
        FPOINT place;
    };
    // The map scrolls by 30, 10 and the emitter goes 100 to the right after the particle was born.
    // On the map it seems to move by -30, -10, on the screen it stays, and with its emitter it
    // ends at 100 - 30 = 70, -10.
    for (const auto& [keys, onScreen, place] :
         {Case{"", false, {-30, -10}}, Case{"", true, {0, 0}}, Case{"nMoveType=1", false, {70, -10}}}) {
        manager.OnViewportUpdate({0, 0, 960, 640});
        start(kOne + kStill + keys, {.m_bScreenCoord = onScreen});
        manager.OnViewportUpdate({30, 10, 990, 650});
        manager.ModifyParticleSystem(system, PSModifyParam{.m_pointCent = {500, 400}});
        run(2);
        EXPECT_THAT(places(), ElementsAre(IsAt(place.x, place.y))) << keys << onScreen;
    }
}

TEST_F(Particles, ThatFollowTheirEmitterTurnWithIt)
{
    start(kOne + kLongLived + "nMoveType=1 fSpeedMin=100");
    run(8);
    manager.ModifyParticleSystem(system, PSModifyParam{.m_fEmitterSpinAngle = kPi / 2});
    // A step of no time takes up the new angle before motion goes on.
    run(1, 0);
    run(8);
    // The 100 already travelled turn too; if only the direction changed, the particle would be at
    // 100, 100.
    EXPECT_THAT(places(), ElementsAre(IsAt(0, 200)));
}

TEST_F(Particles, OfTheWholeScreenComeBackAtTheTop)
{
    start(kOne + kLongLived + "nMoveType=2 fSpeedMin=400 fSpeedMax=400 fEmissionDirection=-90");
    run(8);
    // It starts in the middle at height 320 and falls 400 to 720. Having left by the screen's 640
    // and its own 32, it comes back at 720 - 672 = 48.
    EXPECT_THAT(places(), ElementsAre(IsAt(480 - 400, 320 + 400 - (640 + 32) - 400)));
}

TEST_F(Particles, OfTheWholeScreenSurroundItsCentreWhereverTheMapIs)
{
    for (const int zoom : {1, 2}) {
        // At zoom 2 the viewport covers 480 x 320 of the map, yet the particle must still stand at
        // 480, 320 of the screen.
        manager.OnViewportUpdate(CRECT(0, 0, 960 / zoom, 640 / zoom) + CPOINT(3000, 2000));
        start(kOne + kStill + "nMoveType=2",
              {.m_psModifyParam = {.m_scaleType = QZEST_ALLSCALE, .m_fParticlePosCoef = float(zoom)}});
        run(2);
        EXPECT_THAT(places(), ElementsAre(IsAt(480 - 400, 320 - 400))) << zoom;
    }
}

TEST_F(Particles, ShowUntilTheirWholeQuadHasLeftTheScreen)
{
    // A zoom of 4 makes the quad 128 wide. With its middle at -63 the right edge is still at about
    // 1, and at -66 it is outside; the right side of the screen mirrors this.
    for (const auto& [x, shown] : {std::pair{-63, 1u}, {-66, 0u}, {960 + 63, 1u}, {960 + 66, 0u}}) {
        start(kOne + kStill + "fPSLzoom=4", {.m_psModifyParam = {.m_pointCent = FPOINT(x, 100)}});
        EXPECT_EQ(places().size(), shown) << x;
    }
}

TEST_F(Particles, RunClockwiseAroundARectangleOnce)
{
    start(kOne +
          "nPosType=3 nMotionToPath=1 bPathOrder=1 fSysLife=0 fParticleLifeMin=9 fParticleLifeMax=9 fSpeedMin=100");
    std::vector<CPOINT> sides;
    for (int side = 0; side < 4; ++side) {
        // The way starts at the top left corner, and at speed 100 a side of 100 takes a second.
        // The first half second therefore leads to the middle of the top, and each further second
        // to the middle of the next side.
        run(side == 0 ? 32 : 64, 1.0f / 64);
        // Middles lie 50 from the centre, so dividing by 40 and cutting off the fraction leaves
        // the side's direction and forgives small errors.
        sides.push_back(truncated(places().at(0) * (1 / 40.0f)));
    }
    EXPECT_THAT(sides, ElementsAre(CPOINT(0, -1), CPOINT(1, 0), CPOINT(0, 1), CPOINT(-1, 0)));
    // At 3.5 + 0.75 = 4.25 seconds the way of 400 is done, and the particle ends with it although
    // its life is 9.
    run(48, 1.0f / 64);
    EXPECT_EQ(alive(), 0);
}

TEST_F(Particles, TrackTheObjectPointAsItMoves)
{
    start(kOne + kLongLived + "bTrackFx=1 fSpeedMin=100");
    // The object is 500 to the right of the emitter, so one second at speed 100 covers a fifth of
    // the way there.
    manager.ModifyParticleSystem(system, PSModifyParam{.m_pointObject = {900, 400}});
    run(1, 0);
    run(8);
    EXPECT_THAT(places(), ElementsAre(IsAt(100, 0)));
}

TEST_F(Particles, AreBlockedReflectedAndHidden)
{
    const std::string flying = kOne + kLongLived + "fSpeedMin=80 fSpeedMax=80";
    // The line is given from the emitter's centre and crosses the flight at 40, 0, which steps of
    // 10 reach after the fourth.
    const LINE slanted = {{30, -10}, {50, 10}};

    start(flying, {.m_psModifyParam = {.m_blockLines = {slanted}}});
    run(8);
    EXPECT_THAT(places(), ElementsAre(IsAt(40, 0)));

    start(flying, {.m_psModifyParam = {.m_reflectLines = {slanted}}});
    run(8);
    // The slope of 45 degrees turns flight to the right into flight downwards, so the other four
    // steps add 40 to y.
    EXPECT_THAT(places(), ElementsAre(IsAt(40, 40)));

    start(flying, {.m_psModifyParam = {.m_rctBlindAreas = {{35, -5, 45, 5}}}});
    // After four steps the particle is at 40, inside the blind area from 35 to 45; the fifth takes
    // it out to 50, where it shows again. Hiding does not end it.
    run(4);
    EXPECT_THAT(places(), testing::IsEmpty());
    run(1);
    EXPECT_THAT(places(), ElementsAre(IsAt(50, 0)));
}

TEST_F(Particles, ALargerEmitterGetsMoreOfThemEvenBeforeItsTexturesCome)
{
    start("bEmitterType=0 nSysMaxParticles=10 nPosType=1 fPointX1=100");
    manager.ReleaseParticleSystemRes(system);
    // The length changes while the textures are released, so the new number must not depend on
    // them: three times the length makes 30 out of 10.
    manager.ModifyParticleSystem(system, PSModifyParam{.m_fLineLength = 300});
    ASSERT_EQ(manager.EnsureParticleSystemResouce(system, false, nullptr), Readiness::Ready);
    run(1);
    EXPECT_EQ(places().size(), 30u);

    start("bEmitterType=0 nSysMaxParticles=10 nPosType=3");
    manager.ModifyParticleSystem(system, PSModifyParam{.m_fRctWidth = 200, .m_fRctHeight = 300});
    run(1);
    // A rectangle counts by area: 200 x 300 is six times 100 x 100, although its outline is only
    // 2.5 times as long.
    EXPECT_EQ(alive(), 60);
}

TEST_F(Particles, EveryDescriptionOfAPathTakesItsOwnTime)
{
    // Both pass the far key point, half way round, after one second.
    for (const char* keys : {"nNumPointFullPath=20 fSpeedMin=10 fSpeedMax=10", "nNumPointFullPath=200 fSpeedMin=100"}) {
        // The file is stored as loop3.path, so the capital letter also shows that the name is
        // found regardless of case. 10 of 20 points and 100 of 200 are both half the way.
        start(kOne + kLongLived + "nPosType=4 strFullPathFile=Loop3.path nMotionToPath=1 " + keys);
        run(8);
        EXPECT_LT(distance(places().at(0), {80, 0}), 5) << keys;
    }
}

TEST_F(Particles, AKeyPointShortensThePath)
{
    start("bEmitterType=0 nSysMaxParticles=100 nPosType=4 strFullPathFile=stairs.path nParticlePathInitPosType=1");
    EXPECT_FALSE(manager.SetKeyPointIndex(system, 5));
    EXPECT_TRUE(manager.SetKeyPointIndex(system, 1));
    run(1);
    // Key point 1 leaves only the first stretch of the stairs, and the number of particles shrinks
    // with it from 100 to 20.
    EXPECT_THAT(places(), testing::AllOf(testing::SizeIs(20), testing::Each(testing::AnyOf(IsAt(0, 0), IsAt(10, 0)))));
}

TEST_F(Particles, ATravellingEmitterLeavesThemAlongItsPath)
{
    start(kLongLived + kStill + "nEmissionRate=8 nPosType=4 strFullPathFile=stairs.path bPathOrder=1 nEmitterSpeed=8");
    run(4);
    // Rate and emitter speed are both 8, so each step of an eighth leaves one motionless particle
    // and moves on by one path point.
    EXPECT_THAT(places(), ElementsAre(IsAt(0, 0), IsAt(10, 0), IsAt(10, -10), IsAt(20, -10)));
}

TEST_F(Particles, AnEditorMayGiveThemAnotherPath)
{
    const test::TemporaryFolder folder;
    CFileUtil::SetHostPaths(folder.path(), "");
    // The new path is read from the host's cache folder, not from the files in memory, so it has
    // to be written there first.
    test::writeFile(CFileUtil::GetCacheDir() + "/artres/effect/particle/path/new.path",
                    base::textOf(files.contents[L"/path/loop3.path"]));
    start(kOne + kLongLived + kStill + "nPosType=4 strFullPathFile=stairs.path fPathZoom=2");

    auto& general = static_cast<CGeneralParticleSystem&>(*manager.GetParticleSysByHandle(system));
    EXPECT_FALSE(general.SetPSLPathPointVector(L"gone.path"));
    EXPECT_TRUE(general.SetPSLPathPointVector(L"new.path"));
    EXPECT_EQ(general.description().nNumPointFullPath, 40);
    // The particle already born sits on the old path; after the reset it is born on the new one.
    general.Reset();
    run(1);
    // The zoom of 2 applies to the new path as well, making 160 out of the 80 in loop3.path.
    EXPECT_THAT(places(), ElementsAre(IsAt(-160, 0)));
}

TEST_F(Particles, TwoHalvesPartInOppositeDirections)
{
    start(kLongLived + "nAbsrtactPsl=1 strVtxsObjectPath=tiles4.vtx fEmissionDirection=210 fSpeedMin=100");
    const SHAPE dot = {.outline = {{0.5f, 0.5f}}, .anchor = {0.5f, 0.5f}};
    manager.SetSpecialPsVertexs(system, {dot, dot});
    PictureInfo info;
    // In a picture 401 wide the middle, less the half pixel shift, falls exactly on 200.
    manager.SetSpecialPsTexture(system, renderer.NewPicture(401, 401, &info, {}), 1, 1);
    // The first step does not move the pieces, so eight more are needed for a whole second.
    run(1 + 8);
    draw();
    // From 200, 200 each half goes 100 along a line at 30 degrees, 86.6 across and 50 down or the
    // reverse.
    EXPECT_THAT(renderer.fans, ElementsAre(ElementsAre(IsAt(113.4, 150)), ElementsAre(IsAt(286.6, 250))));
}

TEST_F(Particles, APictureStaysWholeAndThenFliesApart)
{
    start(kLongLived + "nAbsrtactPsl=1 strVtxsObjectPath=tiles4.vtx nDirMotion=1 fSpeedMin=100");
    PictureInfo info;
    const PictureHandle picture = renderer.NewPicture(400, 400, &info, {});
    // Without its picture the system cannot be updated yet.
    EXPECT_FALSE(manager.UpdateParticleSystem(system, kStep));
    EXPECT_TRUE(manager.SetSpecialPsTexture(system, picture, 0.5f, 1));
    // A second picture is refused once one is set.
    EXPECT_FALSE(manager.SetSpecialPsTexture(system, picture, 1, 1));
    manager.SetSilentTime(system, 1);

    // Seven steps are 0.875 seconds, still within the silent time, so the picture is one fan over
    // the whole screen.
    run(7);
    draw();
    ASSERT_THAT(renderer.fans,
                ElementsAre(ElementsAre(IsAt(-0.5, -0.5), IsAt(959.5, -0.5), IsAt(959.5, 639.5), IsAt(-0.5, 639.5))));
    run(1);
    draw();
    ASSERT_EQ(renderer.fans.size(), 16u);
    // The last of 4 x 4 tiles covers 300 to 400 of the picture both ways. Its right edge has u =
    // 0.5 because only that share of the texture was said to be used.
    EXPECT_THAT(renderer.fans[15],
                ElementsAre(IsAt(299.5, 399.5), IsAt(399.5, 399.5), IsAt(399.5, 299.5), IsAt(299.5, 299.5)));
    EXPECT_EQ(renderer.fans[15][1].u, 0.5f);
    run(8);
    draw();
    // The corner tile flies outwards along the diagonal: 100 in a second is 70.71 on each axis.
    EXPECT_THAT(renderer.fans[15][1], IsAt(399.5 + 70.71, 399.5 + 70.71));
}

TEST_F(Particles, RunOnlyWhereAndWhileTheyMay)
{
    start(kOne + kLongLived + "fSpeedMin=100 nPSConfigReq=1");
    manager.SetStopFlag(system, true);
    run(8);
    // A stopped system still draws its particle, but a second at speed 100 has not moved it.
    EXPECT_THAT(places(), ElementsAre(IsAt(0, 0)));

    manager.SetSystemConfig(QZCOMPUTERCONFIG_L);
    EXPECT_FALSE(manager.UpdateParticleSystem(system, kStep));
    EXPECT_TRUE(draw().empty());
    manager.SetSystemConfig(QZCOMPUTERCONFIG_M);
    manager.SetEnabled(false);
    EXPECT_TRUE(draw().empty());
    EXPECT_EQ(create(kOne), 0);
}

} // namespace
