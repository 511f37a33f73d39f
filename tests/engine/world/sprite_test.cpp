/*
 * Drives a single Sprite through a running engine in frames of 50 ms and checks what can be seen
 * and heard of it. The fixture hooks into the frame: game.tick advances the sprite and its action,
 * game.draw renders it to a canvas, and the listener writes reports with their times into heard. A
 * test changes something, calls step or advance, and then compares pixels around (300, 200), the
 * canvas elements or the whole of heard. Times there count from began, so a test that expects
 * exact times sets began shortly before it acts.
 */
#include "engine/anim/ani_manager.h"
#include "engine/base/milliseconds.h"
#include "engine/core/env.h"
#include "engine/effect/effect.h"
#include "engine/world/iworld.h"
#include "engine/world/path/path_finder.h"
#include "engine/world/sprite/sprite.h"
#include "tests/fixture/engine_fixture.h"
#include "tests/support/captured_log.h"

#include <gmock/gmock.h>

using namespace Lorivane;

namespace {

constexpr uint32_t kBlack = 0xFF000000, kWhite = 0xFFFFFFFF, kWeapon = 0xFF00FF00, kHorse = 0xFFFF0000;
enum FlatAction { Stand, Attack, Running, Charge, Death };
enum FlatLayer { Body, Weapon, Glow, Mount };

// Packs the action into red, the frame into green and the direction into blue, so that one pixel
// tells which picture was drawn. Adding 1 keeps index 0 apart from black. Stand, direction 4,
// frame 0 gives 40, 40 and 200, thus 0xFF2828C8. An index may go up to 5, which gives 240; 6 would
// give 280 and spill into the next channel.
constexpr uint32_t bodyColour(FlatAction action, int direction, int frame = 0)
{
    return kBlack | 40 * (action + 1) << 16 | 40 * (frame + 1) << 8 | 40 * (direction + 1);
}

/// One sprite of the flat model at (300, 200), which the test drives as the world would, in frames of 50 ms.
struct OneSprite : testing::Test, test::EngineFixture, SpriteNotify {
    // Passes the engine's callback on to a replaceable function. It has to be set before the first
    // report, because calling an empty std::function throws.
    struct Listener : test::TestApp {
        void OnUpdateSpriteAction(ISprite*, QZUSA_TYPE type) override { report(type); }
        std::function<void(QZUSA_TYPE)> report;
    };

    OneSprite()
    {
        frameTime = 50;
        start({.asyncRead = true, .app = &game});
        sprite.emplace(&engine(), L"flat");
        sprite->SetLocation({300, 200});
        sprite->SetComponent(Body, L"bodyonly");
        game.report = [this](QZUSA_TYPE type) { note("report " + std::to_string(type)); };
        game.tick = [this](int now, int delta) {
            sprite->tick(now, delta);
            sprite->UpdateAction(delta);
        };
        game.draw = [this] {
            // Cleared in every frame, so that a test can count and index what the last frame alone
            // has drawn.
            canvas.elements.clear();
            sprite->RenderBeforeMid();
            sprite->Render(&canvas);
        };
    }

    ~OneSprite() override
    {
        // Members are destroyed only after this body has run, so the sprite, which was built on
        // the engine, has to go by hand before the engine does.
        sprite.reset();
        DestroyEngine();
    }

    void OnPlayFrame(ISprite*, const std::wstring&, int frame) override { note("frame " + std::to_string(frame)); }
    // Entries are joined in the order they come, so one string comparison checks order, number and
    // timing together, and also that nothing else was reported.
    void note(const std::string& what) { heard += what + " at " + std::to_string(engine().GetTick() - began) + "; "; }
    // Takes an offset from the sprite's first place, (300, 200). It doesn't follow a sprite that
    // has moved.
    uint32_t at(int x, int y) const { return pixel(300 + x, 200 + y); }

    /// Gives it a map on which column 14 is a wall, but for rows 16 and below.
    void enterMap()
    {
        // A cell covers 24 by 16 pixels of the map, so the wall spans x 336 to 359 and ends at y
        // 255; the way round it begins at y 256. The maze is stored row by row with 64 cells each,
        // hence the index 14 + 64 * row.
        const QZLoadmapParam corner;
        ASSERT_TRUE(engine().GetWorld()->LoadMap(L"flat", L"flat/maze.dat", &corner, false));
        for (int row = 0; row < 16; ++row)
            maze[14 + 64 * row] = 1;
        engine().GetPathFinder()->grid = astar::AMap(maze, 64, 48);
        // Wall cells hold 1, so they block the sprite only when its mask has that bit.
        sprite->SetMoveMask(1);
        began = engine().GetTick();
    }

    Listener game;
    std::optional<Sprite> sprite;
    Canvas canvas;
    std::vector<uint8_t> maze = std::vector<uint8_t>(64 * 48);
    int began = GetMilliSeconds();
    std::string heard;
};

struct SpriteLooks : OneSprite {
    SpriteLooks() { sprite->SetDefaultAction(L"stand1"); }
};

TEST_F(SpriteLooks, ATeleportLeavesAFadingTrail)
{
    // The glide covers 400 pixels in 200 ms, so after the first frame of 50 ms the sprite itself
    // is at x 400, the place that trail() samples. A frame later 50 of the 100 ms of fading have
    // passed there, and after another frame all of them.
    sprite->TeleportWithBlur({700, 200}, 200, 100);
    const auto trail = [&] { return at(100, -20) & 0xFF0000; };
    step();
    const uint32_t body = trail();
    step();
    const uint32_t fading = trail();
    EXPECT_GT(body, fading);
    EXPECT_GT(fading, 0u);
    step();
    EXPECT_EQ(trail(), 0u);
}

TEST_F(SpriteLooks, TheLeftSideMirrorsTheRightAndLayersFollowTheActionsOrder)
{
    sprite->SetComponent(Weapon, L"weapononly");
    sprite->SetDirection(QZDIR_RIGHT);
    step();
    EXPECT_EQ(at(0, -20), bodyColour(Stand, 2));
    EXPECT_EQ(at(12, -60), kWhite);
    EXPECT_EQ(at(12, -35), kWeapon);

    // There is no picture of its own for the left: the colour still says direction 2, and the
    // white spot has moved from 12 to -12.
    sprite->SetDirection(QZDIR_LEFT);
    step();
    EXPECT_EQ(at(12, -60), bodyColour(Stand, 2));
    EXPECT_EQ(at(-12, -60), kWhite);
    ASSERT_EQ(canvas.elements.size(), 2u);
    // Mirrored about x 300, this is 308 to 328, where the weapon was found at 312 while the sprite
    // looked right.
    EXPECT_EQ(canvas.elements[1].rect, CRECT(272, 160, 292, 170));

    // Seen from this side the body covers the weapon, which only sticks out at its edge.
    sprite->SetDirection(QZDIR_TOP);
    step();
    EXPECT_EQ(at(12, -35), bodyColour(Stand, 0));
    EXPECT_EQ(at(20, -35), kWeapon);

    // The action shows its picture for direction 1 although the sprite faces direction 0, and its
    // order leaves the weapon out, so a single element is drawn.
    sprite->PlayAction(L"fightrun");
    step();
    EXPECT_EQ(at(0, -20), bodyColour(Charge, 1));
    EXPECT_EQ(canvas.elements.size(), 1u);
}

TEST_F(SpriteLooks, ARiderIsLiftedAndHitWhereHeIsDrawn)
{
    ASSERT_TRUE(sprite->SetComponent(Mount, L"horse"));
    step();
    EXPECT_EQ(at(0, -10), kHorse);
    EXPECT_EQ(at(0, -30), kBlack);
    EXPECT_EQ(at(0, -100), bodyColour(Stand, 4));
    EXPECT_EQ(sprite->GetTitleLocation(), CPOINT(300, 70));

    // Before a pixel test is chosen, even a point as far off as (0, 0) counts as a hit.
    EXPECT_TRUE(sprite->TestPoint({0, 0}, 2, 0.8f));
    sprite->SetMouseTestMode(QZMTM_PIXELS);
    // The first point lies on the lifted body. The second falls on the black gap between horse and
    // rider that was seen at -30.
    EXPECT_TRUE(sprite->TestPoint({300, 100}, 2, 0.8f));
    EXPECT_FALSE(sprite->TestPoint({300, 170}, 2, 0.8f));

    {
        const test::CapturedLog log;
        // Both failures happen twice but are logged once each, so a wrong name doesn't fill the
        // log frame after frame. A refused mount leaves the old one in place.
        for (int again = 0; again < 2; ++again) {
            EXPECT_FALSE(sprite->SetComponent(Mount, L"dragon"));
            EXPECT_FALSE(sprite->PlayAction(L"hover"));
        }
        EXPECT_EQ(log.text(), "The sprite flat has no mount 'dragon'.\nThe sprite flat has no action 'hover'.\n");
    }
    EXPECT_TRUE(sprite->IsRiding());
    sprite->SetComponent(Mount, L"");
    EXPECT_EQ(sprite->GetBubbleItemOffset(), 90);
    // With the horse gone, the sprite reaches to the right beyond x 310 but not as far as 316.
    EXPECT_TRUE(sprite->TestViewport({310, 0, 400, 140}));
    EXPECT_FALSE(sprite->TestViewport({316, 0, 400, 140}));
}

TEST_F(SpriteLooks, ComponentsAreLinkedTintedDyedAndGlow)
{
    // This component has no pictures of its own but refers to those of the horse, so the horse's
    // colour appears.
    sprite->SetComponent(Weapon, L"borrowed");
    step();
    EXPECT_EQ(at(25, -10), kHorse);

    sprite->SetComponent(Weapon, L"weapononly", 0x00008000);
    step();
    EXPECT_EQ(at(25, -35), 0xFF008000);
    // The last byte, 0x55 or 85, is a third of 255, and a third of a turn takes green to red. The
    // mask in the comparison below forgives rounding in the low four bits of each colour channel.
    EXPECT_TRUE(sprite->SetComponentColor(Weapon, 0xFF808055)); // A third round the colour wheel.
    step();
    EXPECT_EQ(at(25, -35) & 0xFFF0F0F0, 0xFFF00000);
    // The answer is false although the call does its work: the last line of this test finds the
    // weapon in its own green again.
    EXPECT_FALSE(sprite->SetComponentColor(Weapon, ISprite::kNoDye));

    sprite->SetComponent(Glow, L"halo");
    std::set<int> reds;
    // Sixteen frames last 800 ms, long enough to meet both ends of the glow, about 25 and 128 out
    // of 255.
    for (int frame = 0; frame < 16; ++frame) {
        step();
        reds.insert(at(-25, -15) & 0xFF);
    }
    EXPECT_NEAR(*reds.begin(), 0.1 * 255, 8);
    EXPECT_NEAR(*reds.rbegin(), 0.5 * 255, 8);
    EXPECT_EQ(at(25, -35), kWeapon);
}

using SpriteAction = SpriteLooks;

TEST_F(SpriteAction, IsPlayedOnceOverTheDefault)
{
    // Frame notices go by the name that was asked for and not by the action it stands for. So
    // frame 2 of "magic1" is heard, while the notice for "attack1" stays silent.
    sprite->RegisterFrameNotify(this, L"magic1", 2);
    sprite->RegisterFrameNotify(this, L"attack1", 1);
    began = engine().GetTick();
    ASSERT_TRUE(sprite->PlayAction(L"magic1", QZSALT_SYNC, 2)); // It stands for "attack1".
    EXPECT_FALSE(sprite->PlayAction(L"fly"));
    advance(650);
    EXPECT_EQ(at(0, -20), bodyColour(Attack, 4, 2));
    advance(1500);
    // Report 2 closes the played action and report 3 the round of the default action that follows
    // it, 850 ms later.
    EXPECT_EQ(heard, "frame 2 at 650; report 2 at 1250; report 3 at 2100; ");
    EXPECT_EQ(sprite->GetCurActionName(), L"");
    EXPECT_EQ(sprite->GetCurrentActionType(), 1);
}

TEST_F(SpriteAction, MayHoldItsLastFrame)
{
    // The last argument keeps the action on its final frame, so it never reaches an end to report.
    sprite->SetDefaultAction(L"death", QZSALT_SYNC, 1, true);
    advance(500);
    EXPECT_EQ(at(0, -20), bodyColour(Death, 4, 1));
    EXPECT_EQ(heard, "");
}

TEST_F(SpriteAction, ItsEndMayBeAnsweredWithAnotherActionOrModel)
{
    // The callback runs while the sprite is still busy with the action that ends, so the sprite
    // has to bear having its action, and below its whole model, replaced under it.
    game.report = [&](QZUSA_TYPE) { sprite->PlayAction(L"run"); };
    advance(850);
    EXPECT_EQ(at(0, -20), bodyColour(Running, 4));
    game.report = [&](QZUSA_TYPE) { sprite->SetModel(L"nobody"); };
    advance(500);
    EXPECT_EQ(at(0, -20), kBlack);
}

TEST_F(SpriteAction, MayWaitForItsPicturesAndHoldThem)
{
    // An asynchronous action is refused until its pictures are there; the refused call starts
    // their loading, so the same call succeeds after finishReads.
    EXPECT_FALSE(sprite->PlayAction(L"attack1", QZSALT_ASYNC));
    finishReads();
    EXPECT_TRUE(sprite->PlayAction(L"attack1", QZSALT_ASYNC));

    // Pretends that a minute has gone by, so that pictures nobody has used or holds are old enough
    // to be dropped.
    const auto collect = [&] { engine().GetAniManager()->GarbageCollection(engine().GetTick() + 60'000); };
    sprite->HoldAction(L"attack1");
    // The weapon is put on after the hold, which must therefore cover the pictures of components
    // added later as well.
    sprite->SetComponent(Weapon, L"weapononly");
    finishReads();
    collect();
    EXPECT_EQ(sprite->PrefetchAction(L"attack1"), Prefetch::Loaded);
    sprite->ReleaseAction(L"attack1");
    collect();
    EXPECT_EQ(sprite->PrefetchAction(L"attack1"), Prefetch::NotLoaded);

    // Loaded and collected again before it was ever seen.
    sprite->PlayAction(L"");
    sprite->SetVisible(false);
    sprite->SetDefaultAction(L"death", QZSALT_ASYNC, 100);
    finishReads();
    collect();
    // Being hidden, the sprite hasn't drawn the loaded pictures, and they were collected. Once
    // visible it has to ask for them again, which takes more than one frame.
    sprite->SetVisible(true);
    step(3);
    EXPECT_EQ(at(0, -20), bodyColour(Death, 4));
}

using SpriteEffects = SpriteLooks;

TEST_F(SpriteEffects, FollowTheSpriteAndLieBeforeOrBehindIt)
{
    const EffectHandle turning = sprite->SetDurativeEffect(L"ani/spark", {10, -20}, EffectOffsetTurns);
    const EffectHandle under =
        sprite->SetDurativeEffect(L"ani/spark", {-16, 0}, EffectUnderneath | EffectAtEffectPoint);
    step();
    EXPECT_EQ(at(10, -20), 0xFFFF0000);
    EXPECT_EQ(at(-20, -45), 0xFFFF0000);
    EXPECT_EQ(at(-12, -45), bodyColour(Stand, 4));

    // From direction 4 to the right is a quarter turn, which takes the offset (10, -20) to (-20,
    // -10), hence (280, 190).
    sprite->SetDirection(QZDIR_RIGHT);
    step();
    EXPECT_EQ(turning->GetLocation(), CPOINT(280, 190));

    sprite->RemoveDurativeEffect(turning.get());
    // Removing an effect a second time must do no harm.
    sprite->RemoveDurativeEffect(turning.get());
    sprite->PlayEffect(L"ani/spark", 0, 0, 2, 0);
    // Two rounds of the spark end between 1500 and 1700 ms, so the played effect still counts here
    // and is gone 200 ms later.
    advance(1500);
    EXPECT_FALSE(turning);
    EXPECT_EQ(sprite->effectCount(), 2);
    advance(200);
    EXPECT_EQ(sprite->effectCount(), 1);
    EXPECT_TRUE(under);
}

TEST_F(SpriteEffects, ThatLoadInTheBackgroundAppearUnlessTheyFailOrAreRemoved)
{
    const auto add = [&](const wchar_t* name) { return sprite->SetDurativeEffect(name, {}, EffectLoadsInBackground); };
    const EffectHandle wanted = add(L"ani/spark"), removed = add(L"ani/glow"), failing = add(L"ani/missing");
    sprite->PlayEffect(L"ani/missing", 0, 0, 1, EffectLoadsInBackground);
    sprite->RemoveDurativeEffect(removed.get());
    // The new offset is kept while the effect is still loading and applies once it appears, at 300
    // + 50.
    EXPECT_TRUE(sprite->ChangeEffectOffset(wanted.get(), {50, 0}));
    EXPECT_EQ(sprite->effectCount(), 0);
    finishReads();
    step();
    EXPECT_EQ(sprite->effectCount(), 1);
    EXPECT_EQ(wanted->GetLocation(), CPOINT(350, 200));
    EXPECT_FALSE(removed);
    // A failed load doesn't empty the handle of a lasting effect; that happens when the sprite
    // goes, as checked at the end.
    EXPECT_TRUE(failing);

    const EffectHandle orphan = sprite->SetContinueEffect(L"ani/walker", L"", L"", 0, {}, EffectLoadsInBackground);
    ASSERT_TRUE(orphan);
    // emplace destroys the old sprite first, so this read finishes when its owner no longer exists
    // and must not reach for it.
    sprite.emplace(&engine(), L"");
    finishReads();
    EXPECT_FALSE(orphan || failing);
}

TEST_F(SpriteEffects, MayBeReplacedByTheirOwnListeners)
{
    struct Replacer : IEffectNotify {
        explicit Replacer(ISprite& sprite) : sprite(sprite) {}
        void OnEnd(IEffect* effect) override
        {
            // The listener removes the very effect that is calling it and adds nine others, so the
            // sprite's effects change in the middle of the call. Nine at the end, not ten, shows
            // that the old one has gone.
            sprite.RemoveDurativeEffect(effect);
            for (int count = 0; count < 9; ++count)
                sprite.SetDurativeEffect(L"ani/spark", {}, 0);
        }
        ISprite& sprite;
    } replacer(*sprite);
    sprite->SetDurativeEffect(L"ani/spark", {}, 0)->AddNotify(&replacer);
    advance(1000);
    EXPECT_EQ(sprite->effectCount(), 9);
}

using SpriteWalk = OneSprite;

// The fixture sets no default action here, so heard holds only what the walk reports.
TEST_F(SpriteWalk, LeadsRoundAWallAndIsReported)
{
    sprite->MoveTo(372, 200);
    EXPECT_FALSE(sprite->IsMoving()) << "without a map";
    enterMap();
    sprite->SetLocation({324, 200});
    sprite->KeepMoveTrail(true);
    sprite->MoveTo(372, 200); // 64 down, 32 to the right and 64 up, at 8 a frame.
    step();
    EXPECT_EQ(sprite->GetLocation(), CPOINT(324, 208));
    advance(550);
    EXPECT_EQ(sprite->GetDirection(), QZDIR_RIGHT);
    advance(1000);
    EXPECT_EQ(sprite->GetLocation(), CPOINT(372, 200));
    // Horizontal pixels count two thirds, which is why 48 of them are 32. At 8 a frame the 32 take
    // 200 ms and the last 64 take 400, the gaps between the middle reports. The final report
    // follows the arrival by three frames.
    EXPECT_EQ(heard, "report 0 at 0; report 1 at 450; report 1 at 650; report 1 at 1050; report 0 at 1200; ");

    astar::Path trail;
    ASSERT_TRUE(sprite->TakeMoveTrail(trail));
    // Taking the trail empties it, so a second attempt fails.
    EXPECT_FALSE(sprite->TakeMoveTrail(trail));
    Sprite follower(&engine(), L"");
    follower.MoveTo(trail);
    EXPECT_EQ(follower.GetLocation(), CPOINT(324, 200));
    // Distance isn't simply proportional to the delta: 5000 brings the follower only 5 pixels on,
    // while the 1000 after it covers the rest.
    follower.tick(0, 5000);
    EXPECT_EQ(follower.GetLocation(), CPOINT(324, 205));
    follower.tick(0, 1000);
    EXPECT_EQ(follower.GetLocation(), CPOINT(372, 200));
}

TEST_F(SpriteWalk, AShortStopGoesUnheardButAnArrivalNever)
{
    enterMap();
    sprite->MoveTo(0, 200);
    sprite->StopMove();
    step(2);
    EXPECT_FALSE(sprite->IsMoving());
    sprite->MoveTo(0, 200);
    step(4);
    // Four frames at 8 make 32, or 48 pixels across, so the sprite stands near x 252. That is
    // already within 50 of the goal, and the arrival is still reported.
    sprite->MoveTo(240, 200, 50);
    step(4);
    EXPECT_EQ(heard, "report 0 at 0; report 0 at 400; ");
}

TEST_F(SpriteWalk, KeepsToItsAreaAndSeesNotThroughWalls)
{
    enterMap();
    // The 120 pixels across count as 80, which fits into 100 but not into 79. The wall blocks the
    // view for mask 1 only, as its cells don't hold the bit 8.
    EXPECT_FALSE(sprite->InAttackRange({420, 200}, 100, 1));
    EXPECT_TRUE(sprite->InAttackRange({420, 200}, 100, 8));
    EXPECT_FALSE(sprite->InAttackRange({420, 200}, 79, 8));

    // The areas differ in height alone. The way round the wall has to dip at least 56 pixels, from
    // y 200 to y 256, and the lower area has no room for that.
    const CPOINT small(240, 96), large(240, 192);
    sprite->MoveTo(372, 200, 0, &small);
    EXPECT_FALSE(sprite->IsMoving());
    sprite->MoveTo(372, 200, 0, &large);
    EXPECT_TRUE(sprite->IsMoving());
}

TEST_F(SpriteWalk, GoesOnThroughPiecesOfALongRoute)
{
    enterMap();
    // With so small a limit and so far a goal the route comes in pieces, and the sprite must not
    // stop between them.
    engine().GetEnv()->SetSpriteMoveSmoothLimit(5);
    sprite->SetMoveSpeed(2);
    sprite->MoveTo(1212, 200);
    ASSERT_TRUE(stepUntil([&] { return !sprite->IsMoving(); }));
    EXPECT_EQ(sprite->GetLocation(), CPOINT(1212, 200));
}

TEST_F(SpriteWalk, ATeleportGlidesAndEndsAfterItsFade)
{
    began = engine().GetTick();
    sprite->TeleportWithBlur({400, 250}, 200, 300);
    advance(100);
    // Half of the 200 ms has passed, so the sprite is halfway. The end comes after glide and fade
    // together, 500 ms, and is reported in the next frame.
    EXPECT_EQ(sprite->GetLocation(), CPOINT(350, 225));
    advance(900);
    EXPECT_EQ(sprite->GetLocation(), CPOINT(400, 250));
    EXPECT_EQ(heard, "report 4 at 550; ");
}

} // namespace
