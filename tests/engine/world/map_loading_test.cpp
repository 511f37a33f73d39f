/*
 * Loads maps through the running engine and checks what can be observed afterwards: pixels,
 * texture counts, walls, progress reports and log text. The tests change files in storage or the
 * answer to progress reports, call load, and then step so that the engine runs on. Pictures are
 * read asynchronously, so exact texture counts after the view has moved are taken only once
 * finishReads has let the reads end. Refused files are recognised by kRefused followed by their
 * path.
 */
#include "tests/engine/world/on_map.h"
#include "tests/support/damage.h"

using namespace Lorivane;
using testing::HasSubstr;

namespace {

using MapLoading = OnMap;

constexpr char kRefused[] = "Missing or damaged: ";

/// The tile of the wide map in that column and the first row.
uint32_t wideTile(int column)
{
    // Only the red byte tells the columns apart: column 1 gives 0xFF808010 and column 15 gives
    // 0xFF8080F0. A column 16 would carry into green.
    return 0xFF808000 | column * 16;
}

TEST_F(MapLoading, ReportsRisingProgressAndShowsNothingMeanwhile)
{
    ASSERT_TRUE(load(L"wide"));
    std::ignore = pixel(0, 0); // ends a test that runs without pixels
    // Runs a whole step inside each progress report, in the middle of the load. Neither the old
    // map nor a half-loaded new one may appear.
    game.goesOn = [&](int) {
        step();
        EXPECT_TRUE(shows(100, 100, kNothing));
        return true;
    };
    ASSERT_TRUE(load(L"flat"));
    EXPECT_TRUE(std::ranges::is_sorted(game.progress));
    EXPECT_THAT(game.progress, testing::IsSupersetOf({1, 5, 6, 18, 20, 21, 22, 96, 99, 100}));
    step();
    EXPECT_TRUE(shows(20, 20, kDarkTile));
}

TEST_F(MapLoading, MayBeGivenUpAtEveryReport)
{
    ASSERT_TRUE(load(L"flat"));
    // Goes through a copy, because load clears game.progress. Each round gives up at the first
    // report that reaches last.
    for (const int last : std::vector(game.progress)) {
        game.goesOn = [&](int percent) { return percent < last; };
        EXPECT_FALSE(load(L"flat"));
        // Given up at 1, the earlier map is still there. At any later report it has already been
        // dropped, and no later round brings it back.
        EXPECT_EQ(world().hasMap(), last == 1) << last;
        step();
    }
    EXPECT_EQ(world().mapTextureCount(), 0u);
}

TEST_F(MapLoading, TexturesComeAndGoWithTheView)
{
    ASSERT_TRUE(load(L"wide"));
    const size_t atStart = world().mapTextureCount();
    EXPECT_EQ(atStart, 10u);
    for (int trip = 0; trip < 10; ++trip) {
        // One trip goes from the left edge to the right and back: leg -8 gives 4096 - 512 * 8 = 0,
        // leg 0 gives 4096 and leg 8 gives 0 again. As it ends where it began, the count must
        // return to atStart.
        for (int leg = -8; leg <= 8; ++leg) {
            world().SetViewport({4096 - 512 * std::abs(leg), 0}, false);
            step();
            EXPECT_LE(world().mapTextureCount(), 14u);
        }
        finishReads();
        EXPECT_EQ(world().mapTextureCount(), atStart);
    }
    // 5000 lies beyond the 4096 pixels of the map, so the viewport has to stop at the edge for
    // point 4000 to be in view.
    world().SetViewportLT(5000, 0);
    step();
    EXPECT_TRUE(shows(4000, 100, wideTile(15)));
    world().UnloadMap();
    EXPECT_EQ(world().mapTextureCount(), 0u);
}

TEST_F(MapLoading, AStageLeavesTheMapBehindItAsItWas)
{
    ASSERT_TRUE(load(L"flat"));
    const size_t textures = world().mapTextureCount();
    const uint8_t wall[] = {1};
    ASSERT_TRUE(world().SetMazeMask(wall, {0, 0, 1, 1}));
    ISprite *walker = figure({100, 100}), *actor = figure({100, 100});
    actor->SetActor(true);

    for (const wchar_t* stage : {L"flat", L"wide"}) {
        ASSERT_TRUE(load(stage, {.asStage = true}));
        EXPECT_EQ(world().GetMazeMask(0, 0), 1);
    }
    CPOINT size;
    EXPECT_TRUE(world().GetMapSize(size));
    EXPECT_EQ(size, CPOINT(1536, 768));
    EXPECT_EQ(world().GetShownMapSize(), CPOINT(4096, 512));
    // Row 700 is inside the map, which is 768 high, but below the stage, which is 512 high. Only
    // the actor is bound by the stage, so it stays while the walker goes; column 4000 below is the
    // reverse case, outside the map but on the stage.
    for (ISprite* sprite : {walker, actor}) {
        sprite->MoveTo(100, 700); // below the stage
        EXPECT_EQ(sprite->IsMoving(), sprite == walker);
    }
    actor->MoveTo(4000, 100);
    EXPECT_TRUE(actor->IsMoving());

    world().LeaveStage({});
    step();
    EXPECT_TRUE(shows(20, 20, kDarkTile));
    EXPECT_EQ(world().GetMazeMask(0, 0), 1);
    EXPECT_EQ(world().GetShownMapSize(), size);
    EXPECT_EQ(world().mapTextureCount(), textures);

    // A map loaded while a stage is shown replaces the map beneath it too, so the wall set above
    // is gone. The walker must still be able to move.
    ASSERT_TRUE(load(L"wide", {.asStage = true}));
    ASSERT_TRUE(load(L"flat"));
    EXPECT_EQ(world().GetMazeMask(0, 0), 0) << "that is the map anew";
    walker->MoveTo(100, 600);
    step();
}

TEST_F(MapLoading, AMissingPictureCostsOnlyItselfAndIsSoughtAgainOnReturn)
{
    const std::string path = "/map/tiles/midtile/flat/2.png", picture = storage.read(path);
    storage.remove(path);
    ASSERT_TRUE(load(L"wide"));
    step();
    EXPECT_THAT(log.text(), HasSubstr(kRefused + path));
    EXPECT_TRUE(shows(300, 100, kNothing));
    EXPECT_TRUE(shows(600, 100, wideTile(2)));

    storage.write(path, picture);
    // Column 1 has to leave the view and come back before the restored picture is read.
    world().SetViewportLT(3000, 0);
    world().SetViewportLT(0, 0);
    step();
    EXPECT_TRUE(shows(300, 100, wideTile(1)));
}

TEST_F(MapLoading, TheMapMayChangeWhilePicturesAreRead)
{
    // Each round replaces the map while reads for the one before may still be running. Those that
    // end after UnloadMap must not add a texture.
    for (int round = 0; round < 20; ++round) {
        ASSERT_TRUE(load(L"wide"));
        world().SetViewport({3000, 0}, false);
        world().AssureMapResource(true);
        world().PrefetchMapRes(L"village", L"village/maze.dat", {}, true);
    }
    world().CancelPrefetch();
    world().UnloadMap();
    finishReads();
    EXPECT_EQ(world().mapTextureCount(), 0u);
    EXPECT_EQ(world().GetMazeMask(0, 0), -1);
    astar::Path path;
    EXPECT_FALSE(world().GetAStartPath(path, {10, 10}, {200, 200}));
}

TEST_F(MapLoading, InTheBackgroundItEndsEvenWithoutAPictureAndAFailureKeepsTheOldMap)
{
    storage.remove("/map/tiles/midtile/flat/31.png");
    // A background load returns true before its outcome is known. Success shows in a later step,
    // and so does failure, as with the missing map below.
    ASSERT_TRUE(load(L"wide", {4000, 0}, true));
    ASSERT_TRUE(stepUntil([&] { return world().hasMap(); }, 50));
    EXPECT_EQ(game.progress.back(), 100);
    EXPECT_TRUE(shows(4000, 100, wideTile(15)));

    ASSERT_TRUE(load(L"nowhere", {}, true));
    ASSERT_TRUE(stepUntil([&] { return game.failures == 1; }, 50));
    step();
    EXPECT_TRUE(shows(4000, 100, wideTile(15)));
}

TEST_F(MapLoading, APrefetchedMapNeedsNoFileAgain)
{
    ASSERT_TRUE(load(L"flat"));
    ASSERT_TRUE(world().PrefetchMapRes(L"wide", L"wide/maze.dat", {}, false));
    step(10);
    EXPECT_TRUE(shows(470, 250, kHouse));

    // With the files gone, the load can succeed only from what the prefetch kept.
    storage.remove("/map/wide");
    storage.remove("/map/tiles/midtile");
    ASSERT_TRUE(load(L"wide"));
    step();
    EXPECT_TRUE(shows(300, 100, wideTile(1)));
    EXPECT_EQ(world().mapTextureCount(), 10u);
}

TEST_F(MapLoading, TheMapSurvivesALostContext)
{
    ASSERT_TRUE(load(L"flat"));
    step();
    loseContext();
    step();
    EXPECT_TRUE(shows(20, 20, kDarkTile));
    EXPECT_TRUE(shows(470, 250, kHouse));
}

TEST_F(MapLoading, WhateverADamagedFileLeavesCanBeDrawnAndWalked)
{
    settings().SetRenderNightEffectWithRenderTarget(true);
    settings().SetEnableMaskPic(true);
    ISprite* walker = figure({470, 350});
    int loads = 0;
    for (const std::string name : {"map.rmp", "maze.dat", "house.img", "flag.dis", "reed.lko", "ssm.ssm"}) {
        const std::string path = "/map/flat/" + name, sound = storage.read(path);
        // One missing byte is enough for a file to be refused and logged, but only map.rmp makes
        // the whole load fail.
        storage.write(path, sound.substr(0, sound.size() - 1));
        EXPECT_EQ(load(L"flat"), name != "map.rmp");
        EXPECT_THAT(log.text(), HasSubstr(kRefused + path));

        const auto play = [&](base::ByteView damaged) {
            storage.write(path, damaged);
            // The result is ignored, since a damaged copy may load or not. Either way the world
            // must still move, tick and sort.
            load(L"flat");
            walker->MoveTo(470, 250);
            world().OnTick(0, 50);
            world().UpdateBeforeRender(50);
            world().SortMid();
            if (++loads % 16 == 0) // Without a graphics card, drawing is slow.
                world().Render(0, true);
        };
        test::forEachDamaged(base::bytesOf(sound), play, {.places = 24, .randomCopies = 20});
        // Restored so that the next file is damaged alone.
        storage.write(path, sound);
    }
}

TEST_F(MapLoading, TheSampleGamesMapsAreWholeAndCanBeCrossed)
{
    const struct {
        const wchar_t* name;
        CPOINT from, to;
    } walks[] = {{L"village", {1068, 872}, {2436, 808}}, {L"hills", {108, 808}, {1500, 424}}};

    ISprite* hero = world().NewSprite(QZSL_GROUND, L"hero");
    hero->SetComponent(0, L"bodyonly");
    hero->SetDefaultAction(L"run");
    hero->SetMoveMask(1);
    hero->SetMoveSpeed(2);
    world().AttachCameraTo(hero);
    for (const auto& [name, from, to] : walks) {
        ASSERT_TRUE(load(name, {from.x, from.y}));
        hero->MoveTo(to.x, to.y);
        ASSERT_TRUE(stepUntil([&] { return hero->GetLocation() == to; }, 40));
        EXPECT_TRUE(world().GetViewport().PtInRect(to));
    }
    // The hero starts from 1500, 424 in the hills, where the last walk ended.
    hero->MoveTo(2172, 648);
    step(2);
    EXPECT_FALSE(hero->IsMoving()) << "across the gap";
    EXPECT_THAT(log.text(), testing::Not(HasSubstr(kRefused)));
}

} // namespace
