/*
 * Plays single particle effects through the whole engine and judges them by the pixels on screen
 * and by what their listener hears. A test writes a description or takes a sample, load() makes it
 * the fixture's effect, and step() or advance() moves time on before pixel() looks at the result.
 * Tests that need their own drawing order replace app.draw. Several also count the particle
 * systems, to show that failed or deleted effects leave none behind.
 */
#include "engine/effect/particle_effect.h"
#include "tests/engine/effect/effect_fixture.h"

using namespace Lorivane;
using test::sameColour;

namespace {

using ParticleEffects = test::EffectTest;

TEST_F(ParticleEffects, PlayTheirPassesAndTellOfEach)
{
    writeSquare("a", "red");
    ASSERT_EQ(load(L"particle/psl/a"), Readiness::Ready);
    // Two passes give two "end" reports, and a "stop" follows the second. The 5000 ms spent paused
    // count towards neither.
    effect->SetLoopNum(2);
    EXPECT_FALSE(effect->Play());
    step();
    EXPECT_EQ(pixel(93, 93), Red);
    EXPECT_EQ(pixel(106, 106), Red);
    EXPECT_EQ(pixel(108, 100), Black);

    EXPECT_TRUE(effect->Pause());
    advance(5000);
    EXPECT_EQ(pixel(100, 100), Red);
    EXPECT_TRUE(effect->Resume());
    advance(1950);
    EXPECT_EQ(diary.told, "end ");
    step();
    EXPECT_EQ(diary.told, "end end stop ");
    EXPECT_EQ(pixel(100, 100), Black);

    // Release gives up the resources, so Play fails until AssureResource has loaded them again.
    // The effect then starts anew, although its two passes were used up.
    effect->Release();
    EXPECT_FALSE(effect->Play());
    EXPECT_EQ(effect->AssureResource(false), Readiness::Ready);
    step();
    EXPECT_EQ(pixel(100, 100), Red);

    const base::LifeToken token = effect->token();
    effect.reset();
    EXPECT_FALSE(token.alive());
    EXPECT_EQ(diary.told, "end end stop delete ");
    EXPECT_EQ(particles().GetParticleSystemCount(), 0);
}

TEST_F(ParticleEffects, TheLengthOfAPassFollowsTheMode)
{
    load(L"particle/psl/fire");
    IParticleEffect& fire = *effect->TryConvertToParticle();
    EXPECT_EQ(effect->GetPlayOnceTime(), 3200);
    EXPECT_FALSE(fire.SetSysLife(1));
    // The pass outlasts the play time by 800 ms: with 500 set, its length is 1300.
    effect->SetPlayTime(500);
    EXPECT_EQ(effect->GetPlayOnceTime(), 1300);
    fire.SetCycleMode(QZPCM_RESTART);
    EXPECT_TRUE(fire.SetSysLife(1));
    EXPECT_EQ(fire.GetSysLife(), 1);

    // In both modes the effect keeps playing after the first report. With QZPCM_RESTART the last
    // particles are gone by then, while with QZPCM_ENDLESS some are still alive.
    for (const auto& [mode, emptied] : {std::pair{QZPCM_RESTART, true}, {QZPCM_ENDLESS, false}}) {
        load(L"particle/psl/fire");
        effect->TryConvertToParticle()->SetCycleMode(mode);
        stepUntil([&] { return !diary.told.empty(); });
        EXPECT_EQ(effect->TryConvertToParticle()->GetNumActiveParticles() == 0, emptied);
        EXPECT_EQ(effect->GetPlayState(), QZEPS_PLAYING);
    }
}

TEST_F(ParticleEffects, BlendAndTintAsDescribed)
{
    struct Case {
        const char* keys;
        uint32_t tint;
        uint32_t onBlue;
    };
    // Tints hold red in the third byte from the right, pixels hold it in the last. Half red,
    // 0xFF800000, over the red texture is therefore read back as 0xFF000080. The second case adds
    // red to the blue ground, the third shows the tint without the texture, and the fourth adds
    // green to red, which gives yellow.
    const Case cases[] = {
        {"", 0xFF800000, 0xFF000080},
        {"nDestBlendMode=3", White, 0xFFFF00FF},
        {"BlendMode=d3dtop_selectarg2", 0xFF00FF00, Green},
        {"BlendMode=D3DTOP_ADD", 0xFF00FF00, 0xFF00FFFF},
    };
    const PictureHandle ground = renderer().LoadPicture(L"/effect/particle/texture/blue.png", nullptr);
    app.draw = [&] {
        renderer().DrawPicture(ground, FRECT(0, 0, 200, 200), White);
        effect->Render(nullptr);
    };
    // The descriptions are named 1 to 4, since one name for all could bring back a description
    // that is already loaded.
    for (int number = 0; const auto& [keys, tint, onBlue] : cases) {
        writeSquare(std::to_string(++number), "red", keys);
        load(L"particle/psl/" + std::to_wstring(number));
        effect->SetVertexColor(tint);
        step();
        EXPECT_TRUE(sameColour(pixel(100, 100), onBlue, 1)) << keys;
    }
}

TEST_F(ParticleEffects, CollectedQuadsWaitForTheirBatch)
{
    writeSquare("a", "red");
    load(L"particle/psl/a");
    app.draw = [&] {
        effect->TryConvertToParticleEffect()->CollectRender();
        // Collecting alone must leave the screen as it was; the quad appears with
        // BatchDrawParticles.
        EXPECT_EQ(pixel(100, 100), Black);
        renderer().BatchDrawParticles();
    };
    step();
    EXPECT_EQ(pixel(100, 100), Red);
}

TEST_F(ParticleEffects, PlayTheirTexturesFromAnAtlasThatOutlivesTheContext)
{
    writeParticles("a",
                   "nSysMaxParticles=1 bSingleParticleAni=1 bParticleAniTextureIndex1=1 TextureNum=4 Texture0=red.png "
                   "Texture1=green.png Texture2=blue.png Texture3=red.png");
    EXPECT_EQ(load(L"particle/psl/a", false, true), Readiness::Loading);
    ASSERT_TRUE(stepUntil([&] { return diary.told == "loaded "; }));
    // Every picture is checked before the context is lost, and the next one is drawn after it.
    // Green, blue and the second red must therefore come from textures restored without another
    // load.
    for (const uint32_t color : {Red, Green, Blue, Red}) {
        EXPECT_EQ(pixel(100, 100), color);
        loseContext();
        advance(100);
    }
}

TEST_F(ParticleEffects, CompressedTexturesGoIntoAnAtlasToo)
{
    // The same file is named twice because a single texture would need no atlas. Both formats lose
    // some colour, hence the tolerance of 10.
    for (const std::string name : {"quarters_dxt5.dds", "quarters.pkm"}) {
        storage.write("/effect/particle/texture/" + name, storage.read("/image/formats/" + name));
        writeParticles(name, "nSysMaxParticles=1 fPSLzoom=4 TextureNum=2 Texture0=" + name + " Texture1=" + name);
        ASSERT_EQ(load(L"particle/psl/" + base::toWide(name)), Readiness::Ready);
        step();
        EXPECT_TRUE(sameColour(pixel(92, 92), Red, 10)) << name;
        EXPECT_TRUE(sameColour(pixel(92, 108), Blue, 10)) << name;
    }
}

TEST_F(ParticleEffects, MoreQuadsThanOneDrawCallTakesAreAllDrawn)
{
    writeParticles(
        "a", "nSysMaxParticles=7000 nPosType=1 TextureNum=1 Texture0=red.png fParSizeStrtX=0.25 fParSizeEndX=0.25");
    effect = effects().CreateLinkedEffect(L"particle/psl/a", {100, 50}, {800, 50}, -1);
    effect->AssureResource(false);
    step();
    EXPECT_EQ(pixel(101, 50), Red);
    EXPECT_EQ(pixel(798, 50), Red);
}

TEST_F(ParticleEffects, ALinkedOneLiesBetweenItsPoints)
{
    writeParticles("a", "nSysMaxParticles=50 nPosType=1 nMoveType=1 TextureNum=1 Texture0=red.png");
    // Only particle systems can be linked; the path of a composite gives null.
    EXPECT_EQ(effects().CreateLinkedEffect(L"geffect/burst", {}, {}, -1), nullptr);
    effect = effects().CreateLinkedEffect(L"particle/psl/a", {400, 50}, {600, 50}, -1);
    effect->AssureResource(false);
    step();
    EXPECT_EQ(effect->GetLocation(), CPOINT(500, 50));
    EXPECT_EQ(pixel(400, 50), Red);
    EXPECT_EQ(pixel(595, 50), Red);

    // The line now runs from (400, 50) to (400, 450). Moving the location by 100 takes both ends
    // along, so it is drawn at x = 500.
    effect->TryConvertToParticle()->SetEmitterLinkPoint({400, 450}, 1);
    effect->SetLocation(effect->GetLocation() + CPOINT(100, 0));
    step();
    EXPECT_EQ(pixel(595, 50), Black);
    EXPECT_EQ(pixel(500, 50), Red);
    EXPECT_EQ(pixel(500, 440), Red);
}

TEST_F(ParticleEffects, AMissingOrDamagedTextureFailsEveryoneWhoWaits)
{
    // Forty bytes of a PNG can be read but not decoded, so "cut" fails at a later stage than
    // "gone".
    storage.write("/effect/particle/texture/cut.png", storage.read("/effect/particle/texture/red.png").substr(0, 40));
    for (const char* texture : {"gone", "cut"}) {
        const std::wstring path = L"particle/psl/" + base::toWide(texture);
        writeSquare(texture, texture);
        EXPECT_EQ(load(path), Readiness::Unavailable);

        test::EffectDiary otherDiary;
        // Two effects wait for the same description, and each must hear of the failure. The failed
        // load just before isn't held against them: both start out as Loading.
        const auto other = effects().CreateEffect(path, false);
        other->AddNotify(&otherDiary);
        other->AssureResource(true);
        EXPECT_EQ(load(path, false, true), Readiness::Loading);
        finishReads();
        EXPECT_EQ(diary.told + otherDiary.told, "failed failed ");
        EXPECT_EQ(particles().GetParticleSystemCount(), 0);
    }
}

TEST_F(ParticleEffects, AListenerMayDeleteThoseThatWaitWithIt)
{
    struct Sweeper : IEffectNotify {
        std::vector<std::unique_ptr<Effect>> waiting;
        // The first report deletes all three effects, including the one it is about and two that
        // haven't been told yet. Whoever sends the reports must not touch any of them afterwards.
        void OnAsyncLoaded(IEffect*, bool) override { waiting.clear(); }
    } sweeper;
    for (int i = 0; i < 3; ++i) {
        Effect& fire = *sweeper.waiting.emplace_back(effects().CreateEffect(L"particle/psl/fire", true));
        fire.AddNotify(&sweeper);
        EXPECT_EQ(fire.AssureResource(true), Readiness::Loading);
    }
    finishReads();
    EXPECT_EQ(particles().GetParticleSystemCount(), 0);
    // Even an asynchronous load is Ready at once, because what was read for the deleted effects is
    // still kept.
    EXPECT_EQ(load(L"particle/psl/fire", true, true), Readiness::Ready);
}

TEST_F(ParticleEffects, FragmentsTogetherShowTheirPicture)
{
    load(L"particle/psl/shatter");
    IParticleEffect& shatter = *effect->TryConvertToParticle();
    shatter.SetSpecialPsTexture(renderer().LoadPicture(L"/effect/particle/texture/green.png", nullptr), 1, 1);
    shatter.SetSpecialPsScale(20, 20);
    step();
    // The pixels 79 and 80 are neighbours, so a seam between two fragments there would show. One
    // step later the pieces have moved and the middle is bare.
    for (const int place : {1, 79, 80, 200, 318})
        EXPECT_EQ(pixel(place, place), Green) << place;
    step();
    EXPECT_EQ(pixel(160, 160), Black);
}

TEST_F(ParticleEffects, EverySampleShowsTheSameAfterALostContext)
{
    step();
    const plat::Image nothing = picture();
    for (const wchar_t* name : {L"fire", L"fountain", L"sparkle", L"ripples", L"snow", L"frame", L"comet", L"beam"}) {
        ASSERT_EQ(load(L"particle/psl/" + std::wstring(name), true), Readiness::Ready) << name;
        advance(300);
        // Without the pause, the step after the loss would move the particles and the pictures
        // would differ for that reason alone.
        effect->Pause();
        const plat::Image before = picture();
        EXPECT_FALSE(before == nothing) << name;
        loseContext();
        step();
        EXPECT_TRUE(picture() == before) << name;
    }
}

} // namespace
