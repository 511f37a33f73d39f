/*
 * Checks the effects that the engine itself creates, draws and releases by pointer or by path. A
 * release takes hold in a later frame, so the tests step the engine and watch life tokens or weak
 * references instead of touching an object that may be gone.
 */
#include "engine/anim/ani_manager.h"
#include "engine/effect/ieffect.h"
#include "engine/world/world.h"
#include "tests/fixture/engine_fixture.h"

#include <gmock/gmock.h>

using namespace Lorivane;

namespace {

struct EngineEffects : testing::Test {
    EngineEffects() { game.start(); }

    test::EngineFixture game;
    Engine& engine = game.engine();
};

TEST_F(EngineEffects, LoopOnTheScreenWhereverTheCameraIs)
{
    // The camera moves away, yet the pixel is read at the effect's own location: the map must not
    // shift it.
    engine.world()->GetCamera().SetPosition(500, 500);
    IEffect* spark = engine.CreateEffect(L"ani/spark", false);
    spark->SetLocation({50, 50});
    game.app.draw = [&] { engine.DrawEffect(spark); };
    game.step();
    game.advance(800 + 300);
    EXPECT_EQ(game.pixel(50, 50), 0xFFFF0000 + 90);
}

TEST_F(EngineEffects, MayBeReleasedAndCreatedByTheirListeners)
{
    struct Chain : IEffectNotify {
        // The second release of the same effect must do nothing, and the twenty new effects arrive
        // while the engine is still telling listeners.
        void OnEnd(IEffect* effect) override
        {
            GetEngine()->ReleaseEffect(effect);
            GetEngine()->ReleaseEffect(effect);
            for (int count = 0; count < 20; ++count)
                GetEngine()->CreateEffect(L"ani/arrow", false);
        }
        void OnDelete(IEffect*) override { GetEngine()->ReleaseEffect(follower); }
        IEffect* follower;
    } chain;
    IEffect* first = engine.CreateEffect(L"ani/spark", false);
    chain.follower = engine.CreateEffect(L"ani/walker", false);
    first->AddNotify(&chain);
    const base::LifeToken firstLife = first->token(), followerLife = chain.follower->token();

    ASSERT_TRUE(game.stepUntil([&] { return first->GetPlayState() == QZEPS_STOPPED; }));
    // The stopped effect outlives the frame of its end. The next frame deletes it, OnDelete() then
    // releases the follower, and that one goes a frame later.
    EXPECT_TRUE(firstLife.alive());
    game.step();
    EXPECT_FALSE(firstLife.alive());
    game.step();
    EXPECT_FALSE(followerLife.alive());
}

TEST_F(EngineEffects, AHeldOneKeepsItsAnimationFromTheCollector)
{
    engine.HoldEffect(L"ani/spark");
    game.finishReads();
    const XWeakRef<XAni> ani = engine.GetAniManager()->GetAni(L"/effect/ani/spark.xap", true);
    engine.setGCCooldown(0);
    const auto collect = [&] {
        game.clock.advance(6'000);
        game.step();
        engine.GCNow();
    };

    collect();
    // The weak reference holds nothing itself, so the animation can be alive here just because of
    // HoldEffect().
    ASSERT_FALSE(ani.expired());
    EXPECT_EQ(ani.lock()->state, XAni::Ready);
    engine.ReleaseEffect(L"ani/spark");
    collect();
    EXPECT_TRUE(ani.expired());
}

} // namespace
