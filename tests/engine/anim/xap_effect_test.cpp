/*
 * Plays animation effects in a running engine and checks them by the pixels they leave on the
 * screen and the callbacks they send. The fixture creates an effect at (100, 100), a test moves it
 * on with Update, and drawnAt steps the game, which draws the current effect, before it reads a
 * pixel. Expected colours come from the sample pictures, where the colour tells which frame or
 * direction was drawn.
 */
#include "engine/core/env.h"
#include "engine/effect/effect_manager.h"
#include "engine/effect/xap_effect.h"
#include "engine/world/world.h"
#include "tests/fixture/engine_fixture.h"
#include "tests/support/damage.h"

#include <gmock/gmock.h>

using namespace Lorivane;

namespace {

constexpr uint32_t kBlack = 0xFF000000, kWhite = 0xFFFFFFFF, kGreen = 0xFF00FF00;

constexpr uint32_t sparkFrame(int frame)
{
    // Each frame adds 30 to the blue byte. The eighth, frame 7, gives 210, so the sum doesn't
    // carry into green.
    return 0xFFFF0000 + 30 * frame;
}

struct Listener : IEffectNotify {
    void OnStop(IEffect*) override { heard += "stop "; }
    void OnEnd(IEffect*) override { heard += "end "; }
    void OnAsyncLoaded(IEffect*, bool ok) override { heard += ok ? "loaded " : "failed "; }

    std::string heard;
};

/// Draws one animation effect at (100, 100).
struct AnimationEffect : testing::Test {
    AnimationEffect()
    {
        game.start();
        // Looks the effect up at each draw, so create may replace it at any time, but one must
        // exist before the game is stepped.
        game.app.draw = [this] { effect->Render(nullptr); };
    }

    void create(const std::wstring& name, bool loop = true)
    {
        effect = game.engine().GetEffectManager()->CreateEffect(name, loop);
        effect->AddNotify(&listener);
        effect->SetLocation({100, 100});
    }

    void play(const std::wstring& name, bool loop = true)
    {
        create(name, loop);
        // A failed ASSERT leaves only this helper, not the test that called it.
        ASSERT_EQ(effect->AssureResource(false), Readiness::Ready);
        effect->Update(0);
    }

    uint32_t drawnAt(int x, int y)
    {
        game.step();
        return game.pixel(x, y);
    }

    test::EngineFixture game;
    Listener listener;
    // Declared last and so destroyed first, while the engine and the listener it points to still
    // exist.
    std::unique_ptr<Effect> effect;
};

TEST_F(AnimationEffect, ShowsItsFramesInTimeAndStopsAfterItsLoops)
{
    play(L"ani/spark");
    effect->SetLoopNum(2);
    // At 100 per frame, 250 falls into frame 2. The picture is 16 wide and centred, so it covers
    // 92 to 107 and leaves 108 black.
    effect->Update(250);
    EXPECT_EQ(drawnAt(92, 92), sparkFrame(2));
    EXPECT_EQ(drawnAt(107, 107), sparkFrame(2));
    EXPECT_EQ(drawnAt(108, 107), kBlack);

    // 250 + 650 = 900 is one loop of 800 and 100 more: one end is reported and frame 1 shows. The
    // next 700 reach 1600, the end of the second and last loop, where Update returns 0 and nothing
    // is drawn any more.
    EXPECT_EQ(effect->Update(650), 1);
    EXPECT_EQ(drawnAt(100, 100), sparkFrame(1));
    EXPECT_EQ(effect->Update(700), 0);
    EXPECT_EQ(drawnAt(100, 100), kBlack);
    EXPECT_EQ(listener.heard, "end end stop ");
}

TEST_F(AnimationEffect, ReportsItsEndEvenIfAListenerStoppedItFirst)
{
    struct Stopper : IEffectNotify {
        void OnEnd(IEffect* ended) override { ended->Stop(); }
    } stopper;
    play(L"ani/spark", false);
    effect->AddNotify(&stopper);
    // The listener was added first and hears the end before the other one stops the effect. Update
    // must notice that and not stop it again, or "stop" would be heard twice.
    EXPECT_EQ(effect->Update(800), 0);
    EXPECT_EQ(listener.heard, "end stop ");
    // The stopper is a local that dies before the fixture's effect would, so the effect has to go
    // first.
    effect.reset();
}

TEST_F(AnimationEffect, TakesAPaceAndAPlayTimeOfItsOwn)
{
    play(L"ani/spark");
    // 20 frames a second make 50 for each frame and 400 for all 8.
    static_cast<XapEffect&>(*effect).SetFps(20);
    EXPECT_EQ(effect->GetPlayOnceTime(), 400);
    effect->SetPlayTime(1000);

    // 999 is two rounds of 400 and 199 more, which is the last moment of frame 3. With a play time
    // set, the rounds passed at 400 and 800 are not reported as ends; the only end comes at 1000.
    EXPECT_EQ(effect->Update(999), 1);
    EXPECT_EQ(drawnAt(100, 100), sparkFrame(3));
    EXPECT_EQ(effect->Update(1), 0);
    EXPECT_EQ(listener.heard, "end stop ");
}

TEST_F(AnimationEffect, MirrorsTheLeftSideFromTheRight)
{
    play(L"ani/walker");
    for (int direction = 0; direction < kDirectionCount; ++direction) {
        effect->SetDirection(static_cast<QZDIRECTION>(direction));
        effect->Update(0);
        // Direction 6, for example, shows the stored 2 with x negated: the body is looked for at
        // 88 instead of 112, and its colour has 50 * 2 added.
        const int side = direction > 4 ? -1 : 1, stored = direction > 4 ? 8 - direction : direction;
        EXPECT_EQ(drawnAt(100 + 12 * side, 75), 0xFFC80000 + 50 * stored) << direction;
        EXPECT_EQ(drawnAt(100 + 4 * side, 64), kWhite) << direction;
        // The same body height on the other side must stay empty, or the picture would not have
        // been flipped but drawn twice or too wide.
        EXPECT_EQ(drawnAt(100 - 4 * side, 75), kBlack) << direction;
    }
}

TEST_F(AnimationEffect, TurnsAndForeshortensASingleDirection)
{
    // One stored arrow is turned for all eight directions and flattened on the way: it reaches 38
    // sideways but only 30 up or down. A fifth beyond each tip must be black, so the length is
    // bounded from both sides.
    const CPOINT tips[] = {{0, -30}, {29, -16}, {38, 0}, {29, 16}, {0, 30}, {-29, 16}, {-38, 0}, {-29, -16}};
    play(L"ani/arrow");
    for (int direction = 0; const CPOINT& tip : tips) {
        effect->SetDirection(static_cast<QZDIRECTION>(direction++));
        EXPECT_EQ(drawnAt(100 + tip.x, 100 + tip.y), kGreen) << direction;
        EXPECT_EQ(drawnAt(100 + tip.x * 6 / 5, 100 + tip.y * 6 / 5), kBlack) << direction;
    }
}

TEST_F(AnimationEffect, FollowsTheCameraAsItsScaleTypeSays)
{
    Camera& camera = game.engine().world()->GetCamera();
    camera.SetScale(2);
    camera.SetPosition(40, 20);
    play(L"ani/spark");

    // The effect stands at 100 and reaches 8 to the right. Unscaled this gives 100 - 40 + 8 = 68.
    // Scaling the position alone gives 60 * 2 + 8 = 128, and scaling the size as well gives 60 * 2
    // + 16 = 136. The y values follow in the same way from 20.
    const std::pair<QZEFFECT_SCALE_TYPE, CPOINT> bottomRights[] = {
        {QZEST_NOSCALE, {68, 88}}, {QZEST_ONLY_SCALE_POS, {128, 168}}, {QZEST_ALLSCALE, {136, 176}}};
    for (const auto& [type, corner] : bottomRights) {
        effect->SetScaleType(type);
        EXPECT_EQ(drawnAt(corner.x - 2, corner.y - 2), sparkFrame(0)) << type;
        EXPECT_EQ(drawnAt(corner.x, corner.y - 2), kBlack) << type;
    }
}

TEST_F(AnimationEffect, BlendsAsItsPackSaysAndIsLeftOutOnWeakDevices)
{
    const PictureHandle ground = game.renderer().LoadPictureFromMem(test::plainPng(4, 4, kGreen));
    // Replaces the fixture's drawing, because blending shows only over a ground that isn't black.
    game.app.draw = [&] {
        game.renderer().DrawPicture(ground, {0, 0, 200, 200});
        effect->Render(nullptr);
    };
    create(L"ani/glow");
    effect->AssureResource(true);
    game.finishReads();
    effect->Update(0);
    // The ground's green stays whole and blue is added to it; a plain overlay would have covered
    // or dimmed the green.
    EXPECT_EQ(drawnAt(100, 100), kGreen + 0x80);

    // Takes effect on the next draw, without loading or updating the effect again.
    game.engine().GetEnv()->SetSystemLevel(QZCOMPUTERCONFIG_M);
    EXPECT_EQ(drawnAt(100, 100), kGreen);
}

TEST_F(AnimationEffect, TellsHowABackgroundLoadEnded)
{
    for (const wchar_t* name : {L"ani/none", L"ani/walker"}) {
        create(name);
        EXPECT_EQ(effect->AssureResource(true), Readiness::Loading);
        game.finishReads();
    }
    EXPECT_EQ(listener.heard, "failed loaded ");
    EXPECT_EQ(effect->GetPlayState(), QZEPS_PLAYING);
    EXPECT_EQ(effect->GetEffectBindType(), QZEBT_EFFECT_POINT);
    EXPECT_EQ(effect->GetRelBouningBox(), CRECT(0, -40, 16, 0));

    // This effect is destroyed by the next create while its load is under way. Its end must not
    // reach the listener, nor a destroyed effect, so the text heard stays the same.
    create(L"ani/spark");
    effect->AssureResource(true);
    create(L"ani/none");
    game.finishReads();
    EXPECT_EQ(effect->AssureResource(false), Readiness::Unavailable);
    EXPECT_EQ(listener.heard, "failed loaded ");
}

TEST_F(AnimationEffect, LooksTheSameAfterALostContextAndAfterACollection)
{
    create(L"ani/walker");
    effect->AssureResource(true);
    game.finishReads();
    effect->Update(0);
    EXPECT_EQ(drawnAt(104, 64), kWhite);
    const plat::Image before = game.picture();

    // No Update comes in between, so the frame stays the same and the whole pictures can be
    // compared.
    game.loseContext();
    game.step();
    EXPECT_TRUE(game.picture() == before);

    // Drops the manager's animations under a living effect, which must show the same picture in
    // the very next frame.
    game.engine().GetAniManager()->Destroy();
    game.step();
    EXPECT_TRUE(game.picture() == before);
}

TEST_F(AnimationEffect, SurvivesAnyDamageToItsPack)
{
    // The only picture file mode 8 asks for, put where the damaged pack will look: in the folder
    // named like the pack.
    game.storage.write("/effect/ani/damaged/3.png", test::plainPng(8, 4, kGreen));
    const std::string sound = game.storage.read("/effect/ani/compass/mode8.xap");
    int played = 0;
    test::forEachDamaged(base::bytesOf(sound), [&](base::ByteView damaged) {
        // Without this the manager could answer with the animation of the round before instead of
        // reading the new bytes.
        game.engine().GetAniManager()->Destroy();
        game.storage.write("/effect/ani/damaged.xap", damaged);
        create(L"ani/damaged");
        played += effect->AssureResource(false) == Readiness::Ready;
        effect->SetDirection(QZDIR_BOTTOMLEFT);
        for (int frame = 0; frame < 3; ++frame) {
            effect->Update(700);
            effect->Render(nullptr);
        }
        // Even for a pack that was refused, GetAni must give an object that can be asked, as the
        // result is used without a check.
        const XHardRef<XAni> ani = game.engine().GetAniManager()->GetAni(L"/effect/ani/damaged.xap", false).lock();
        ani->TestPoint(QZDIR_BOTTOMRIGHT, 0, {2, 2}, QZMTM_PIXELS, &game.renderer(), 2, 0.5f);
    });
    // Guards against a run in which each damaged pack is refused and the playing is never put to
    // the test.
    EXPECT_GT(played, 0);
}

} // namespace
