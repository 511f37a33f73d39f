/*
 * Checks how particle descriptions, paths, shapes and editor files are read, and what becomes of
 * damaged ones. The first tests parse or load bytes directly and compare the values, or save them
 * again and compare the bytes. The ParticleFiles tests put bytes under a path in files.contents
 * and let the manager create systems from them. For damaged input the demand is not that it be
 * refused, but that whatever loads can also run, so play() updates and draws each such system. The
 * last tests cover error reports, sharing and collecting.
 */
#include "base/clock.h"
#include "engine/particle/particle_system.h"
#include "tests/engine/particle/particle_stage.h"
#include "tests/support/captured_log.h"
#include "tests/support/damage.h"
#include "tests/support/files.h"

#include <gmock/gmock.h>

using namespace Lorivane;
using test::widened;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

base::Bytes sample(const std::string& name)
{
    const std::string file = test::readFile(test::samplePackage() / "effect/particle" / name);
    return {file.begin(), file.end()};
}

// A failed load is reported but doesn't end the test; the caller then gets the object in whatever
// state loading left it.
template <class Object>
Object loaded(const std::string& name)
{
    Object object;
    EXPECT_TRUE(object.LoadFromMem(XBuffer(sample(name)))) << name;
    return object;
}

base::Bytes saved(const PObject& object)
{
    XBuffer file;
    EXPECT_TRUE(object.SaveToMem(file));
    return {file.constbegin(), file.constend()};
}

TEST(ParticleDescription, ReadsTheSamplesOfEachVersion)
{
    const PSL fountain = PSL::parse(sample("psl/fountain.psl")).value();
    EXPECT_EQ(fountain.version, 1);
    EXPECT_EQ(fountain.fGravity, 30);
    EXPECT_THAT(fountain.textures, ElementsAre(L"glow.png"));

    EXPECT_THAT(PSL::parse(sample("psl/sparkle.psl"))->textures,
                ElementsAre(L"stars/red.png", L"stars/green.png", L"stars/blue.png"));
    EXPECT_EQ(PSL::parse(sample("psl/ripples.psl"))->nTextureNum, 4);

    const ParticleState comet = PSL::parse(sample("psl/comet.psl"))->drawingState();
    EXPECT_EQ(comet.operation, QZTOP_MODULATE2X);
    EXPECT_EQ(comet.blend, PSLRENDSTATE_LIGHTING);
}

TEST(ParticleDescription, FollowsTheRulesOfItsText)
{
    const std::string header = "[ParticleSystem 3.00]\n";
    struct Case {
        const char* name;
        std::string text;
        // Without a value, the text must be refused. A rate of 100 means that it was accepted but
        // the key wasn't read, so the default stayed.
        std::optional<int> rate;
    };
    const Case cases[] = {
        {"blanks and trailing text", "\n\r\nx" + header + "  nEmissionRate  = 7x \n", 7},
        {"no number", header + "nEmissionRate=many\n", 0},
        {"no value", header + "nEmissionRate\n", 0},
        {"no last line feed", header + "nEmissionRate=7", 100},
        {"after the longest line", header + std::string(256, 'x') + "\nnEmissionRate=7\n", 7},
        {"after a longer one", header + std::string(257, 'x') + "\nnEmissionRate=7\n", 100},
        {"in line 1000", header + std::string(998, '\n') + "nEmissionRate=7\n", 7},
        {"in line 1001", header + std::string(999, '\n') + "nEmissionRate=7\n", 100},
        {"a key twice", header + "a=1\na =2\n", {}},
        {"a late header", "a=1\n" + header, {}},
        {"an unknown version", "[ParticleSystem 5.00]\n", {}},
        {"nothing", "", {}},
    };
    for (const auto& [name, text, rate] : cases) {
        const auto psl = PSL::parse(widened(text));
        EXPECT_EQ(psl ? std::optional(psl->nEmissionRate) : std::nullopt, rate) << name;
    }
}

TEST(ParticleDescription, VersionsDiffer)
{
    const auto parsed = [](int version) {
        return PSL::parse(
                   test::pslFile("nColNum=3 nParticleRandAngle=1 fSpinRandom=5 fTangAccMax=8 fGravityMax=8 fGravity=1",
                                 version))
            .value();
    };
    // Version 1 derives fTangAcc from its maximum, here half of 8, but a value given directly
    // wins: fGravity stays 1 despite fGravityMax=8. Keys newer than the file's version are
    // ignored: fSpinRandom counts from version 3, nColNum from version 4.
    for (const int version : {1, 2, 3, 4}) {
        EXPECT_EQ(parsed(version).fTangAcc, version == 1 ? 4 : 0);
        EXPECT_EQ(parsed(version).fGravity, 1);
        EXPECT_EQ(parsed(version).fSpinRandom, version <= 2 ? 0 : 5);
        EXPECT_EQ(parsed(version).nColNum, version == 4 ? 3 : 1);
    }
}

TEST(ParticleDescription, AManagerWithoutFilesOnlyParses)
{
    ParticleManager manager;
    PSL psl;
    EXPECT_TRUE(manager.LoadPSLFromMem(XBuffer(test::pslFile("nEmissionRate=7")), &psl));
    EXPECT_EQ(psl.nEmissionRate, 7);
    // There is nowhere to read "fire" from. 0 is no handle but the sign of failure.
    EXPECT_EQ(manager.CreateParticleSystem(L"fire", {}, true), 0);
}

TEST(ParticleObjectFiles, AllVersionsHoldTheSame)
{
    for (const std::string version : {"1", "2", "3"}) {
        const auto path = loaded<CPslPathObject>("path/loop" + version + ".path");
        ASSERT_EQ(path.keyPoints.size(), 3u);
        EXPECT_EQ(path.keyPoints[1].incoming, POINT(80, 70));
        EXPECT_EQ(path.keyPoints[2].outgoing, POINT(-80, 0));

        CPslPathObject again;
        EXPECT_TRUE(again.LoadFromMem(XBuffer(saved(path))));
        // Saving and loading again must lose nothing, whichever version the path came from.
        EXPECT_EQ(saved(again), saved(path));
    }
    for (const std::string version : {"1", "2", "3", "4"}) {
        const auto tiles = loaded<PSVertexsObject>("vertex/tiles" + version + ".vtx");
        ASSERT_EQ(tiles.shapes.size(), 16u);
        EXPECT_EQ(tiles.shapeType, version == "1" ? PSLSHAPETYPE_VORONOI : PSLSHAPETYPE_RECTANGLE);
        // The 16 tiles form a grid of four by four, each a quarter wide. The last reaches from
        // 0.75 to 1, so its middle is at 0.875.
        EXPECT_EQ(tiles.shapes[15].anchor, FPOINT(0.875, 0.875));
        EXPECT_EQ(tiles.shapes[15].outline.back(), FPOINT(0.75, 1));
    }
    EXPECT_EQ(loaded<CPsParamObject>("editor/yard.param").m_reflectLines.at(0), (LINE{{9, 0}, {0, 9}}));
    EXPECT_EQ(loaded<pslgroupobject>("editor/all.group").groups.at(1).name, L"雪花");
}

template <class Object>
void checkFormat(const std::string& name)
{
    SCOPED_TRACE(name);
    const base::Bytes file = sample(name);
    EXPECT_EQ(saved(loaded<Object>(name)), file);
    test::forEachDamaged(file, [&](base::ByteView damaged) {
        const bool read = Object().LoadFromMem(damaged.data(), damaged.size());
        EXPECT_FALSE(read && damaged.size() < file.size());
    });
}

TEST(ParticleObjectFiles, AreWrittenAsTheyWereReadAndRefusedWhenCut)
{
    checkFormat<CPslPathObject>("path/loop3.path");
    checkFormat<CPslPathObject>("path/stairs.path");
    checkFormat<PSVertexsObject>("vertex/tiles4.vtx");
    checkFormat<CPsParamObject>("editor/yard.param");
    checkFormat<pslgroupobject>("editor/all.group");
}

TEST(ParticlePaths, AreSampledAlongTheirCurves)
{
    const SampledPath loop = SampledPath::of(loaded<CPslPathObject>("path/loop3.path"), 8).value();
    // The points 10 and 30 lie half a round apart, 20 of 40, and mirror each other across the
    // centre.
    ASSERT_EQ(loop.points.size(), 40u);
    EXPECT_EQ(loop.points[10], POINT(0, 52));
    EXPECT_EQ(loop.points[30], POINT(0, -52));
    // Straight stretches need no points in between, so only the key points remain, although the
    // same 8 is passed.
    EXPECT_THAT(SampledPath::of(loaded<CPslPathObject>("path/straight.path"), 8)->points,
                ElementsAre(POINT(-80, 0), POINT(80, 0), POINT(-80, 0)));

    // The angles are in degrees; the tolerance allows for rounding.
    const EmitterPath stairs(loaded<CPslPathObject>("path/stairs.path").points);
    EXPECT_NEAR(stairs.angleAt(1), 180, 0.01);
    EXPECT_NEAR(stairs.angleAt(2), 270, 0.01);
}

class ParticleFiles : public testing::Test, protected test::ParticleStage {
protected:
    ParticleFiles()
    {
        files.contents[L"/path/p"] = sample("path/loop3.path");
        files.contents[L"/vertex/v"] = sample("vertex/tiles4.vtx");
    }

    /// Whatever can be made of the description must run.
    void play(base::ByteView description)
    {
        files.contents[L"/psl/played.psl"].assign(description.begin(), description.end());
        // A refused description gives 0 and is simply passed over.
        if (const int system = manager.CreateParticleSystem(L"played", {.cycle = true}, true)) {
            PictureInfo info;
            // Supplies a picture from outside as well, so that descriptions which draw fragments
            // of one have something to cut up.
            manager.SetSpecialPsTexture(system, renderer.NewPicture(64, 64, &info, {}), 1, 1);
            // Four updates of 0.15 s make 0.6 s, long enough for particles living 0.2 s to die and
            // be replaced. The spin angle changes once and returns, so that both a turning and a
            // resting emitter are run.
            for (const float spin : {0.0f, 0.0f, 1.0f, 0.0f}) {
                manager.ModifyParticleSystem(
                    system, PSModifyParam{.m_fEmitterSpinAngle = spin, .m_fRctWidth = 90, .m_fRctHeight = 90});
                manager.UpdateParticleSystem(system, 0.15f);
                manager.RenderParticleSystem(system, true, true);
            }
            // Whatever number the damaged text asks for, the particles must stay within this
            // limit.
            EXPECT_LE(manager.GetNumActiveParticles(system), PSL::kMostParticles);
            ++played;
        }
        renderer.fans.clear();
        // The next description has the same name; without this, the manager could go on using the
        // one it has loaded.
        manager.ClearAllResouce();
    }

    // Counts the descriptions that really ran. The tests require more than 500, since they would
    // otherwise pass even if every damaged file were refused at once.
    int played = 0;
};

TEST_F(ParticleFiles, NoNumberInADescriptionDoesHarm)
{
    const std::string common =
        "TextureNum=1 Texture0=dot nSysMaxParticles=8 nEmissionRate=30 fSysLife=1 fParticleLifeMin=0.2 "
        "fParticleLifeMax=0.2 "
        "nRowNum=2 nColNum=2 nTextureNum=4 bSingleParticleAni=1 nAniPlaySpeed=9 fPSLzoom=1 fSpeedMax=9 fGravity=1 "
        "fEmissionDirection=1 fEmitterSpin=1 fParSizeStrtX=1 fParSizeVar=1 fParColorVar=1 nParAlphaMid=1 "
        "fParSpinEnd=1 ";
    // Each set of keys leads through different code: another way to place the particles, to move
    // them, or to shape them from a file.
    for (const char* keys : {
             "nPosType=1 nMoveType=2 nAlignToHole=1 pointParticleHoleX=1",
             "nPosType=3 nMoveType=1 nMotionToPath=1 nRctLeft=1 nRctRight=2 nRctTop=1 nRctBottom=2",
             "nPosType=4 strFullPathFile=p nNumPointFullPath=9 fPathZoom=1 nMotionToPath=1 nAlignToPath=1 bPathOrder=1 "
             "nEmitterSpeed=9 nParticlePathInitPosType=2",
             "nAbsrtactPsl=1 strVtxsObjectPath=v nDirMotion=1 nMoveType=2",
         }) {
        // Damaged while it is narrow text, in which numbers can be found.
        const std::string sound = test::pslText(common + keys);
        test::forEachDamaged(base::bytesOf(sound), [&](base::ByteView text) {
            // Copies with unprintable bytes are skipped, which leaves those whose damage still
            // reads as text, such as altered numbers.
            if (std::ranges::all_of(text, [](uint8_t c) { return std::isprint(c) || c == '\n'; }))
                play(widened(base::textOf(text)));
        });
    }
    // One byte is enough, as the file only has to be there for the description to load.
    files.contents[L"/texture/rings.png"] = {1};
    test::forEachDamaged(sample("psl/ripples.psl"), [&](base::ByteView file) { play(file); }, {.places = 100});
    EXPECT_GT(played, 500);
}

TEST_F(ParticleFiles, NoDamageToAPathOrToShapesDoesHarm)
{
    const auto damage = [&](const wchar_t* file, const std::string& keys) {
        // A copy, because the entry itself is overwritten with each damaged version.
        const base::Bytes sound = files.contents[file];
        test::forEachDamaged(sound,
                             [&](base::ByteView damaged) {
                                 files.contents[file].assign(damaged.begin(), damaged.end());
                                 play(test::pslFile("TextureNum=1 Texture0=dot nSysMaxParticles=8 " + keys));
                             },
                             {.places = 128});
    };
    damage(L"/path/p", "nPosType=4 strFullPathFile=p nNumPointFullPath=9 nMotionToPath=1 nAlignToPath=1");
    damage(L"/vertex/v", "nAbsrtactPsl=1 strVtxsObjectPath=v nDirMotion=1");
    EXPECT_GT(played, 500);
}

TEST_F(ParticleFiles, FailuresAreToldAndLogged)
{
    struct Case {
        const char* keys;
        PSLLOADERROR error;
        const char* logged;
        const char* toldToAuthor;
    };
    // The first two cases cause the same failure, which leaves two different lines in the log. The
    // others fail one step later each time: at a texture, at the path, at textures that can't be
    // combined, and at the shapes.
    const Case cases[] = {
        {"a=1 a=2", PSLLOADERROR_FILE, "LoadPSLFromMem failed, fileName: bad.psl\n", "bad.psl has the key 'a' twice."},
        {"a=1 a=2", PSLLOADERROR_FILE, "LoadPSLFromMem()--4.00 \n", ""},
        {"TextureNum=1 Texture0=gone", PSLLOADERROR_TEXTURE, "LoadTextureFromFile()-FAILED, fileName: gone\n",
         "/texture/gone is missing or damaged."},
        {"nPosType=4 strFullPathFile=gone", PSLLOADERROR_PATH,
         "LoadPathFromFile()--ReadPFSFile failed, fileName: gone\n", "/path/gone is missing."},
        {"TextureNum=2 Texture0=dot Texture1=dot", PSLLOADERROR_TEXTURE,
         "InsertPslTexture(textureNum:2, nVesion:4)--Failed\n", "bad.psl names textures that don't go together."},
        {"nAbsrtactPsl=1", PSLLOADERROR_SHAPELIST, "LoadShapeListFromFile()-FAILED", "/vertex/ is missing."},
    };
    const test::TemporaryFolder folder;
    // Takes the first file in the folder, so the log must be the only one there. It keeps growing
    // from case to case, which is why the cases look for a part of it.
    const auto log = [&] { return test::readFile(*std::filesystem::directory_iterator(folder.path())); };
    manager.SetLogPath(folder.path().wstring());
    for (const auto& [keys, error, logged, toldToAuthor] : cases) {
        // Made anew for each case, so that a message from an earlier one can't satisfy the check.
        const test::CapturedLog systemLog;
        files.contents[L"/psl/bad.psl"] = test::pslFile(keys);
        EXPECT_EQ(manager.CreateParticleSystem(L"bad", {}, true), 0) << keys;
        EXPECT_EQ(manager.GetLastError(), error) << keys;
        EXPECT_EQ(manager.GetParticleSystemCount(), 0);
        EXPECT_THAT(log(), HasSubstr(logged));
        EXPECT_THAT(systemLog.text(), HasSubstr(toldToAuthor));
        manager.ClearAllResouce();
    }
    // An unknown handle is answered with 0 and a line in the log.
    EXPECT_EQ(manager.GetSysLife(77), 0);
    EXPECT_THAT(log(), testing::EndsWith(":\tParticleManager::GetSysLife(77)--Failed\n"));
}

TEST_F(ParticleFiles, AreSharedAndCollectedWhenIdle)
{
    base::ManualClock clock;
    files.contents[L"/texture/other"] = {1};
    files.contents[L"/psl/pair.psl"] = test::pslFile("TextureNum=2 Texture0=dot Texture1=other", 3);
    const int first = manager.CreateParticleSystem(L"pair", {}, true);
    // The ending may be left out: both names lead to the same description object, not to two equal
    // ones.
    const int second = manager.CreateParticleSystem(L"pair.psl", {}, true);
    EXPECT_EQ(&manager.GetParticleSysByHandle(first)->description(),
              &manager.GetParticleSysByHandle(second)->description());
    EXPECT_EQ(renderer.pictures.size(), 3u);
    // This system stays alive through all the collecting, and the one picture left at the end is
    // in use by it.
    create("");
    manager.DeleteParticleSystem(first);
    manager.DeleteParticleSystem(second);

    const auto picturesAfterCollecting = [&](float megabytes, float minutes) {
        manager.SetGCParam(megabytes, minutes);
        manager.GarbageCollect();
        return renderer.pictures.size();
    };
    // The pair has now been idle for 1.5 minutes. Pictures go only if they exceed the memory limit
    // and have been idle long enough: at 1 MB they fit, at 0.01 MB and two minutes it is too
    // early, and at one minute both conditions hold.
    clock.advance(90'000);
    EXPECT_EQ(picturesAfterCollecting(1, 1), 3u);
    EXPECT_EQ(picturesAfterCollecting(0.01f, 2), 3u);
    EXPECT_EQ(picturesAfterCollecting(0.01f, 1), 1u);
}

} // namespace
