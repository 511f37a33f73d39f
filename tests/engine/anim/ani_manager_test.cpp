/*
 * Drives the animation manager inside a running engine whose clock, storage and frames are moved
 * by hand, so that loading and collecting advance step by step. A background load is begun with a
 * Waiter, which notes the callbacks it gets, and goes on as the game is stepped or its reads are
 * finished. Collection is checked by letting time pass while a test keeps either a hard or a weak
 * reference.
 */
#include "engine/anim/ani_manager.h"
#include "engine/anim/xap_batch.h"
#include "engine/base/direction.h"
#include "engine/io/file_io_manager.h"
#include "tests/fixture/engine_fixture.h"

#include <gmock/gmock.h>

using namespace Lorivane;

namespace {

const std::wstring kWalker = L"/effect/ani/walker.xap";

// Joins the callbacks into one text, so a single comparison covers both their order and their
// number. The hook runs after "ready" is noted and lets a test call back into the manager while it
// is still telling its waiters.
struct Waiter final : AniLoadingNotify {
    void OnLoadAniBaseReady(const std::wstring&) override { heard += "base "; }
    void OnLoadAniReady(const std::wstring&) override
    {
        heard += "ready";
        then();
    }

    std::string heard;
    std::function<void()> then = [] {};
};

struct Animations : testing::Test {
    Animations() { game.start(); }

    AniManager& manager() { return *game.engine().GetAniManager(); }
    // Reads the state without completing the load: right after AsyncLoadAni it still shows
    // PackLoading.
    XAni::State state(const std::wstring& path) { return manager().GetAni(path, true).lock()->state; }

    // The returned hard reference keeps the animation from being collected. Assigning the result
    // to an XWeakRef drops that hold at the end of the statement.
    XHardRef<XAni> loadNow(const std::wstring& path)
    {
        XHardRef<XAni> ani = manager().GetAni(path, false).lock();
        manager().SyncLoadAni(ani);
        return ani;
    }

    /// Lets time pass in a single frame, then steps on until the collector has had its turn.
    void idleFor(int milliseconds)
    {
        game.clock.advance(milliseconds);
        game.frameTime = 1;
        game.step(64);
    }

    // Declared before the game and so destroyed after it, since the manager is given a plain
    // pointer to it.
    Waiter waiter;
    test::EngineFixture game;
};

TEST_F(Animations, LoadInTheBackgroundFirstPictureFirst)
{
    EXPECT_EQ(manager().AsyncLoadAni(kWalker, &waiter), Readiness::Loading);
    EXPECT_EQ(state(kWalker), XAni::PackLoading);
    // Stops at the first callback, so that the state between "base" and "ready" can be seen.
    ASSERT_TRUE(game.stepUntil([&] { return !waiter.heard.empty(); }));
    EXPECT_EQ(state(kWalker), XAni::FirstPictureReady);

    game.finishReads();
    EXPECT_EQ(waiter.heard, "base ready");
    EXPECT_EQ(manager().AsyncLoadAni(kWalker, &waiter), Readiness::Ready);
    for (const auto& picture : manager().GetAni(kWalker, true).lock()->bigPics)
        EXPECT_EQ(game.renderer().GetPictureInfo(picture->handle)->fileuri, picture->path);
}

TEST_F(Animations, WaitersAreToldHoweverLoadingEnds)
{
    // A pack without pictures is still a valid one and ends as Ready, while one missing picture
    // file is enough to make the walker Unavailable.
    XBuffer withoutPictures;
    PAniPack().SaveToMem(withoutPictures);
    game.storage.write("/effect/empty.xap", withoutPictures.bytes());
    game.storage.write("/effect/damaged.xap", "nonsense");
    game.storage.remove("/effect/ani/walker/41.png");

    const std::pair<std::wstring, Readiness> cases[] = {{L"/effect/empty.xap", Readiness::Ready},
                                                        {L"/effect/none.xap", Readiness::Unavailable},
                                                        {L"/effect/damaged.xap", Readiness::Unavailable},
                                                        {kWalker, Readiness::Unavailable}};
    for (const auto& [path, afterwards] : cases) {
        waiter.heard.clear();
        // The first request answers Loading even for a file that doesn't exist; the outcome is
        // known only once the reads are finished. The second request then gives it at once.
        EXPECT_EQ(manager().AsyncLoadAni(path, &waiter), Readiness::Loading);
        game.finishReads();
        EXPECT_THAT(waiter.heard, testing::EndsWith("ready")) << path;
        EXPECT_EQ(manager().AsyncLoadAni(path, &waiter), afterwards) << path;
    }
}

TEST_F(Animations, TheErrorPackStandsInForAMissingOne)
{
    // The copied pack has 8 frames, so a frame count of 8 for the missing path shows that its
    // content was used.
    game.storage.write("/error/error.xap", game.storage.read("/effect/ani/spark.xap"));
    EXPECT_EQ(manager().GetAni(L"/effect/none.xap", false).lock()->frameCount, 8);
}

TEST_F(Animations, AWaiterMayRemoveAnotherWhileItIsTold)
{
    auto second = std::make_unique<Waiter>();
    // The first waiter removes and destroys the second in the middle of the telling. The manager
    // must not go on to a pointer it took beforehand, or it would call a destroyed object.
    waiter.then = [&] {
        manager().RemoveLoadingNotify(kWalker, second.get());
        second.reset();
    };
    second->then = [] { ADD_FAILURE(); };
    manager().AsyncLoadAni(kWalker, &waiter);
    manager().AsyncLoadAni(kWalker, second.get());
    game.finishReads();
    EXPECT_FALSE(second);
}

TEST_F(Animations, AWaiterIsToldOnceEvenIfAnotherLoadBeginsMeanwhile)
{
    Waiter reloading;
    // Frees the pictures and begins a new load from inside the callback. Waiters of the first load
    // must be off the list by then: otherwise the first would hear "ready" twice, and this one
    // would begin another load each time it was told.
    reloading.then = [&] {
        manager().FreeAniPic(*manager().GetAni(kWalker, true).lock());
        EXPECT_EQ(manager().AsyncLoadAni(kWalker, nullptr), Readiness::Loading);
    };
    manager().AsyncLoadAni(kWalker, &waiter);
    manager().AsyncLoadAni(kWalker, &reloading);
    game.finishReads();
    EXPECT_EQ(waiter.heard, "base ready");
    EXPECT_EQ(state(kWalker), XAni::Ready);
}

TEST_F(Animations, LoadingAtOnceOvertakesABackgroundLoadWithoutRepeatingIt)
{
    // With 0 steps the immediate load comes before any frame has run, with 2 it cuts into a load
    // that has been given time to advance. Destroy makes each round start without the animation of
    // the round before.
    for (const int headStart : {0, 2}) {
        manager().Destroy();
        waiter.heard.clear();
        manager().AsyncLoadAni(kWalker, &waiter);
        game.step(headStart);
        const XHardRef<XAni> ani = loadNow(kWalker);
        // If the overtaken background reads loaded the picture again when they finish, its handle
        // would change.
        const PictureHandle last = ani->bigPics.back()->handle;

        game.finishReads();
        EXPECT_EQ(ani->state, XAni::Ready);
        EXPECT_EQ(ani->bigPics.back()->handle, last);
        EXPECT_THAT(waiter.heard, testing::EndsWith("ready"));
    }
}

TEST_F(Animations, ReadsUnderWayAtTheExitComeToNothing)
{
    manager().AsyncLoadAni(kWalker, &waiter);
    game.step(2);
    // Begun two steps after the walker, so that the exit meets loads that have been under way for
    // different times.
    manager().AsyncLoadAni(L"/effect/ani/spark.xap", &waiter);
    game.engine().Exit();
    plat::app().step();

    FileIOManager& files = *game.engine().GetFileIOManager();
    files.waitForWorker();
    // Hands out the reads that finished after the exit; none of them may bring a waiter to
    // "ready".
    while (files.finishedReadCount() > 0)
        files.OnUpdate();
    EXPECT_THAT(waiter.heard, testing::Not(testing::HasSubstr("ready")));
}

TEST_F(Animations, IdleOnesLoseTheirPicturesAndThenTheirPackUnlessHeld)
{
    const XHardRef<XAni> held = loadNow(L"/effect/ani/spark.xap");
    const XWeakRef<XAni> idle = loadNow(kWalker);
    const PictureHandle picture = idle.lock()->bigPics[0]->handle;

    // The times add up: at 19 s nothing is dropped, at 20 s the pictures go but the pack stays,
    // and at 300 s the animation itself is gone. The held one is idle just as long and keeps
    // everything.
    idleFor(19'000);
    EXPECT_EQ(idle.lock()->state, XAni::Ready);
    idleFor(1'000);
    EXPECT_EQ(idle.lock()->state, XAni::PackLoaded);
    EXPECT_FALSE(game.renderer().GetPictureInfo(picture));
    idleFor(280'000);
    EXPECT_TRUE(idle.expired());
    EXPECT_EQ(held->state, XAni::Ready);
}

TEST_F(Animations, ACollectionOnRequestKeepsItsCooldown)
{
    // Each round asks about 5.5 s after the one before. The first request collects, the second
    // comes too soon and does nothing, and the third, about 11 s after the first, collects again.
    // 5.5 s is far below the 20 s at which idle pictures go by themselves.
    for (const bool collected : {true, false, true}) {
        const XWeakRef<XAni> ani = loadNow(kWalker);
        idleFor(5'500);
        game.engine().GCNow();
        EXPECT_EQ(ani.expired(), collected);
    }
}

TEST_F(Animations, AreHitOnOpaquePixelsOrInsideTheOutline)
{
    struct Case {
        const char* name;
        QZDIRECTION direction;
        CPOINT point;
        QZMOUSE_TEST_MODE mode;
        int radius;
        bool hit;
    };
    // Points are relative to the animation's base point, with y negative upwards. A radius of 2
    // reaches from (12, -15) to the opaque pixel at (12, -17), but gives no hit at x = 16, just
    // past the picture's right edge. Facing left, the hat's x changes its sign.
    const Case cases[] = {
        {"body", QZDIR_RIGHT, {12, -17}, QZMTM_PIXELS, 0, true},
        {"clear half", QZDIR_RIGHT, {12, -16}, QZMTM_PIXELS, 0, false},
        {"near the body", QZDIR_RIGHT, {12, -15}, QZMTM_PIXELS, 2, true},
        {"beside the rectangle", QZDIR_RIGHT, {16, -20}, QZMTM_PIXELS, 2, false},
        {"hat", QZDIR_RIGHT, {4, -36}, QZMTM_PIXELS, 0, true},
        {"mirrored hat", QZDIR_LEFT, {-4, -36}, QZMTM_PIXELS, 0, true},
        {"where it isn't mirrored to", QZDIR_LEFT, {4, -36}, QZMTM_PIXELS, 0, false},
        {"in the outline", QZDIR_RIGHT, {4, -4}, QZMTM_OUTLINE, 0, true},
        {"outside the outline", QZDIR_RIGHT, {12, -28}, QZMTM_OUTLINE, 0, false},
    };
    const XHardRef<XAni> ani = loadNow(kWalker);
    for (const Case& c : cases)
        EXPECT_EQ(ani->TestPoint(c.direction, 0, c.point, c.mode, &game.renderer(), c.radius, 0.5f), c.hit) << c.name;
}

TEST_F(Animations, ABatchPlaysInAllItsRectanglesEvenAfterACollection)
{
    XapBatch water(&game.engine());
    ASSERT_TRUE(water.SetAni(L"ani/spark"));
    // A failed change must leave the former animation in place, as the spark is what is drawn
    // below.
    EXPECT_FALSE(water.SetAni(L"ani/none"));
    water.PushARect({0, 0, 16, 16}, 0);
    water.PushARect({100, 0, 132, 32}, 5);
    // Longer than the 300 s after which an unheld animation is dropped.
    idleFor(400'000);
    game.app.draw = [&] { water.Render(); };

    water.Update(250);
    game.step();
    EXPECT_EQ(game.pixel(8, 8), 0xFFFF0000 + 60);
    // 250 + 550 = 800 is one full round of 8 frames at 100 each, so the first frame's plain red is
    // back. The 5 given with this rectangle is therefore no count of frames.
    water.Update(550);
    game.step();
    EXPECT_EQ(game.pixel(116, 16), 0xFFFF0000);
}

} // namespace
