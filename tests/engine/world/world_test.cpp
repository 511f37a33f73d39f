/*
 * Loads a small flat map for each test and checks what the world shows, finds and counts on it.
 * Tests place figures and effects, let frames pass with step or advance, and compare single pixels
 * with the plain colour of each thing. Since a picture has one known colour, the colour at a point
 * tells what lies on top there. Other tests ask the world directly, about its maze, water, time of
 * day or what a touch would hit.
 */
#include "engine/world/immovable_obj.h"
#include "engine/world/map/map_item.h"
#include "tests/engine/world/on_map.h"

using namespace Lorivane;
using testing::ElementsAre;

namespace {

constexpr wchar_t kSquareEffect[] = L"ani/flat/square";

struct FlatWorld : OnMap {
    void SetUp() override { ASSERT_TRUE(load(L"flat")); }

    // The order of the result is kept, as the tests check that too.
    std::vector<ISelectableObj*> pick(CPOINT point)
    {
        std::vector<ISelectableObj*> found;
        world().SelectObjs(point, found);
        return found;
    }
};

TEST_F(FlatWorld, ShowsOneOfEverything)
{
    step();
    EXPECT_TRUE(shows(20, 20, kDarkTile));
    EXPECT_TRUE(shows(200, 20, kLightTile));
    EXPECT_TRUE(shows(800, 600, kSky));
    EXPECT_TRUE(shows(1, 639, kNothing)) << "a dark corner";
    EXPECT_TRUE(shows(470, 250, kHouse));
    EXPECT_TRUE(shows(750, 430, kBridge));
    EXPECT_TRUE(shows(230, 430, kTreetop));
    EXPECT_TRUE(shows(130, 130, kFlag));
    EXPECT_TRUE(shows(600, 500, kSquare));
    EXPECT_TRUE(shows(300, 110, kLightTile)) << "plants are off";
    EXPECT_TRUE(shows(700, 60, 0xFFC0C000));
    advance(500);
    EXPECT_TRUE(shows(700, 60, 0xFFE0E000));

    // Positions given to shows are those of the map and not of the screen: the square is still
    // found at (600, 500) after the view has moved.
    world().SetViewportLT(100, 50);
    step();
    EXPECT_TRUE(shows(645, 60, 0xFFE0E000));
    EXPECT_TRUE(shows(635, 60, kDarkTile));
    EXPECT_TRUE(shows(600, 500, kSquare));
}

TEST_F(FlatWorld, NearerThingsCoverFartherOnes)
{
    // The figure's chest is 30 above its feet, so that pixel shows either the figure or whatever
    // covers it. Beside the house it is the feet that decide: at y 280 the figure is behind, at
    // 340 before it. The upper layer lifts it over roof and bridge, but not over the treetop.
    const struct {
        const char* where;
        CPOINT feet;
        QZSPRITE_LAYER layer;
        uint32_t atChest;
    } cases[] = {
        {"behind the house", {470, 280}, QZSL_GROUND, kHouse},
        {"behind its left corner", {412, 300}, QZSL_GROUND, kHouse},
        {"behind its right corner", {532, 300}, QZSL_GROUND, kHouse},
        {"before it", {470, 340}, QZSL_GROUND, kFigure},
        {"before its corner", {412, 335}, QZSL_GROUND, kFigure},
        {"on its roof", {470, 280}, QZSL_UPPER, kFigure},
        {"under the bridge", {750, 460}, QZSL_GROUND, kBridge},
        {"on the bridge", {750, 460}, QZSL_UPPER, kFigure},
        {"under the tree", {230, 460}, QZSL_UPPER, kTreetop},
        {"behind the flag", {130, 160}, QZSL_GROUND, kFlag},
        {"over an effect of the map", {600, 530}, QZSL_GROUND, kFigure},
        {"in the layer that isn't drawn", {20, 80}, QZSL_UNDRAWN, kDarkTile},
    };
    for (const auto& [where, feet, layer, atChest] : cases) {
        ISprite* sprite = figure(feet, layer);
        step();
        EXPECT_TRUE(shows(feet.x, feet.y - 30, atChest)) << ", " << where;
        // The figure goes before the next case, so that it can't cover or be found in a later one.
        world().DeleteSprite(sprite);
    }
}

TEST_F(FlatWorld, ASpriteChangesLayersOnlyFromTheOneItStandsIn)
{
    ISprite* sprite = figure({750, 460});
    // The sprite stands on the ground, so this call names the wrong layer and must change nothing.
    // Had it worked, the next one would name the wrong layer in its turn, and the figure wouldn't
    // be on the bridge.
    world().MoveSpriteLayer(sprite, QZSL_UPPER, QZSL_BATTLE);
    world().MoveSpriteLayer(sprite, QZSL_GROUND, QZSL_UPPER);
    step();
    EXPECT_TRUE(shows(750, 430, kFigure));
}

TEST_F(FlatWorld, ATouchFindsWhatWasDrawnAndNothingThatIsGone)
{
    ISprite *near = figure({50, 320}), *far = figure({50, 300});
    IImmovableObj* object = world().NewImmovableObj(L"/effect/ani/flat/square", 0, {}, 1);
    object->SetLocation({80, 280});
    step();
    EXPECT_TRUE(shows(90, 280, kSquare));
    // Found things come from the farthest to the nearest, by their y of 280, 300 and 320. The
    // second point is below the feet of the far figure, so only the near one is hit.
    EXPECT_THAT(pick({62, 280}), ElementsAre(object, far, near));
    EXPECT_THAT(pick({50, 310}), ElementsAre(near));

    world().AttachCameraTo(near);
    world().DeleteSprite(far);
    // Deleting a sprite that is already gone must be harmless.
    world().DeleteSprite(far);
    // The near figure, to which the camera is attached, outlives both this and the unloading of
    // the map, so one sprite is left. Still a touch finds nothing, even before another frame is
    // drawn.
    world().DeleteAllSprite(QZSL_GROUND, true);
    world().UnloadMap();
    EXPECT_THAT(pick({62, 280}), ElementsAre());
    EXPECT_EQ(world().GetAllSpriteCount(), 1);
    world().DeleteSprite(near);
    step(2);
    // The camera lets go of a deleted sprite and keeps no pointer to it.
    EXPECT_EQ(world().GetCamera().attached(), nullptr);
}

TEST_F(FlatWorld, EffectsLieInTheirLayersAndTheirHandlesTurnEmpty)
{
    figure({50, 300});
    figure({150, 300});
    const EffectHandle under = world().SetEffect(kSquareEffect, QZEL_GROUND, 50, 270, false);
    const EffectHandle over = world().SetEffect(kSquareEffect, QZEL_UPPER, 150, 270, false);
    const EffectHandle withdrawn = world().SetEffect(L"ani/glow", QZEL_TOP, 0, 0, true);
    world().RemoveEffect(withdrawn.get());
    world().PlayEffect(kSquareEffect, QZEL_TOP, 230, 430, 1, false, 0);
    EXPECT_FALSE(world().SetEffect(L"ani/missing", QZEL_TOP, 0, 0, false));
    step();
    // The square is wider than the figure: under it, it still shows at the side, at x 68, while
    // the one in the upper layer covers the figure's middle.
    EXPECT_TRUE(shows(50, 270, kFigure));
    EXPECT_TRUE(shows(68, 270, kSquare));
    EXPECT_TRUE(shows(150, 270, kSquare));
    EXPECT_TRUE(shows(230, 430, kSquare));

    world().RemoveEffect(over.get());
    // The effect at the top was played once and has ended by now, so the tree under it is seen
    // again.
    advance(700);
    EXPECT_TRUE(shows(230, 430, kTreetop));
    EXPECT_FALSE(over || withdrawn);
    EXPECT_EQ(world().GetAllEffectCount(), 2); // One is the map's.
    // Loading another map removes the effects of the old one, and a handle still held turns empty.
    ASSERT_TRUE(load(L"wide"));
    EXPECT_FALSE(under);
}

TEST_F(FlatWorld, ABattleShowsItsOwnGroundSpritesAndEffects)
{
    figure({50, 300});
    figure({400, 350}, QZSL_BATTLE);
    world().SetEffect(kSquareEffect, QZEL_BATTLE_LOW, 400, 345, false);
    world().SetEffect(kSquareEffect, QZEL_BATTLE_MID, 400, 290, false);
    const int ground = world().LoadWarBackgound(L"/map/flat/battle.png");
    // The same picture gives the same handle again, and 0 means that it couldn't be loaded.
    EXPECT_EQ(world().LoadWarBackgound(L"/map/flat/battle.png"), ground);
    EXPECT_EQ(world().LoadWarBackgound(L"/map/flat/missing.png"), 0);
    ASSERT_TRUE(world().SetWarBackground(ground, QZWBT_CENTRED));

    // In this mode the map stays as the background, but its ground figure is hidden, so the bare
    // tile appears at (50, 270). Of the effects, the low one lies under the fighter and shows only
    // below his feet; the middle one covers him.
    world().SetWorldMode(QZWM_BATTLE_ON_MAP);
    step();
    EXPECT_TRUE(shows(50, 270, kDarkTile));
    EXPECT_TRUE(shows(285, 225, kBattleGround));
    EXPECT_TRUE(shows(400, 340, kFigure));
    EXPECT_TRUE(shows(400, 360, kSquare));
    EXPECT_TRUE(shows(400, 300, kSquare));

    // Here the map isn't drawn at all, so what the battle picture doesn't cover stays empty.
    world().SetWorldMode(QZWM_BATTLE);
    step();
    EXPECT_TRUE(shows(50, 270, kNothing));
    // Filling stretches the picture to the outermost pixels, whereas centred it kept its place in
    // the middle.
    world().SetWarBackground(ground, QZWBT_FILLING);
    step();
    EXPECT_TRUE(shows(1, 1, kBattleGround));
    EXPECT_TRUE(shows(958, 638, kBattleGround));
    world().FreeWarBackgroundHandle(ground);
    world().UnloadMap();
    step();
    EXPECT_TRUE(shows(1, 1, kNothing));
    EXPECT_TRUE(shows(400, 340, kFigure)) << "it goes on without a map";
}

TEST_F(FlatWorld, TheMazeCanBeReadPatchedAndWalked)
{
    EXPECT_EQ(world().GetMazeMask(300, 300), 1);
    EXPECT_EQ(world().GetMazeMask(15, 15), 0);
    EXPECT_EQ(world().GetMazeMask(-1, 5), -1);
    const uint8_t patch[] = {1, 2, 3, 4};
    // The patch is two by two cells and starts one cell outside the map. Only its last value, 4,
    // falls on cell (0, 0), which holds the point (15, 15); the rest is dropped without an error.
    EXPECT_TRUE(world().SetMazeMask(patch, {-1, -1, 1, 1}));
    // Three by three cells would need nine values, and the whole maze far more, so four are
    // refused in both cases.
    EXPECT_FALSE(world().SetMazeMask(patch, {0, 0, 3, 3}));
    EXPECT_FALSE(world().SetMapMaze(patch));
    EXPECT_EQ(world().GetMazeMask(15, 15), 4);

    ISprite* walker = figure({470, 350});
    walker->SetMoveMask(1);
    walker->MoveTo(470, 360);
    astar::Path path;
    // The house stands between the two points, so the path needs a bend and thus more than two
    // points.
    ASSERT_TRUE(world().GetAStartPath(path, {312, 344}, {312, 264}));
    EXPECT_GT(path.size(), 2u);

    // A map without its maze file still loads, with all cells free and the usual size: x 1023 is
    // inside, 1024 is not.
    storage.remove("/map/flat/maze.dat");
    ASSERT_TRUE(load(L"flat"));
    EXPECT_EQ(world().GetMazeMask(1023, 767), 0);
    EXPECT_EQ(world().GetMazeMask(1024, 767), -1);
}

TEST_F(FlatWorld, WaterDeepensFromItsEdge)
{
    for (const auto& [x, expected] : {std::pair(630, 0u), {650, 50u}, {660, 100u}, {700, 100u}}) {
        // Starts at a value that no case expects, so that a depth of 0 must really have been
        // written.
        unsigned depth = 1;
        EXPECT_TRUE(world().GetWaterDepth({x, 64}, depth));
        EXPECT_EQ(depth, expected) << x;
    }
    unsigned depth;
    EXPECT_FALSE(world().GetWaterDepth({1536, 0}, depth));
}

TEST_F(FlatWorld, TheDayWrapsAndItsMaskFades)
{
    world().SetGameTime(0.5f);
    world().UpdateBeforeRender(5000);
    EXPECT_EQ(world().GetGameTime(), 3'602'000);
    // The time already reached is far beyond so short a day, so it has to wrap: it drops from
    // 3'602'000 to 2000 although the clock went forward.
    world().SetGameTimeCycle(400);
    world().UpdateBeforeRender(200);
    EXPECT_EQ(world().GetGameTime(), 2000);

    world().SetGameTimeCycle(720'000);
    settings().SetEnableMaskPic(true);
    // The mask is darkest at 0, gone at 0.5 and equally strong at a quarter and three quarters of
    // the day.
    for (const auto& [time, house] :
         {std::pair(0.0f, kNothing), {0.25f, 0xFF000060}, {0.5f, kHouse}, {0.75f, 0xFF000060}}) {
        world().SetGameTime(time);
        step();
        EXPECT_TRUE(shows(470, 250, house)) << " at " << time;
    }
}

TEST_F(FlatWorld, AFlagWavesAndAPlantSways)
{
    settings().SetRenderNightEffectWithRenderTarget(true);
    finishReads();
    step(2);
    // The sampled points lie just beyond the flag and the plant at rest. Over 20 samples, 200 ms
    // apart, each must show both the moving thing and the tile behind it; other colours in between
    // are allowed. The lower part of the plant must stay in place throughout.
    std::set<uint32_t> aboveFlag, besidePlant;
    for (int frame = 0; frame < 20; ++frame) {
        advance(200);
        aboveFlag.insert(pixel(110, 92));
        besidePlant.insert(pixel(318, 60));
        EXPECT_TRUE(shows(300, 100, 0xFF004080));
    }
    EXPECT_THAT(aboveFlag, testing::IsSupersetOf({kFlag, kLightTile}));
    EXPECT_THAT(besidePlant, testing::IsSupersetOf({0xFF0080FF, kDarkTile}));
}

/// Fails in every frame.
struct BrokenItem : MapItem {
    using MapItem::MapItem;
    void animate(int) override { throw std::runtime_error("out of order"); }
    bool Render(Canvas*, bool) override { throw std::runtime_error("out of order"); }
};

TEST_F(FlatWorld, ShowsEverythingElseBesideWhatFails)
{
    step();
    BrokenItem object(&engine(), MapItem::Kind::Picture), effect(&engine(), MapItem::Kind::Effect);
    // Put in front of everything else in each layer, the broken items throw before the rest is
    // drawn. An exception that ended the whole layer would leave the things checked below missing.
    for (auto& layer : world().GetCamera().drawLists)
        layer.insert(layer.begin(), {&object, &effect});
    figure({50, 300});
    world().SetEffect(kSquareEffect, QZEL_UPPER, 150, 270, false);
    step();
    EXPECT_TRUE(shows(50, 270, kFigure));
    EXPECT_TRUE(shows(150, 270, kSquare));
    for (const auto& [x, y, colour] : std::initializer_list<std::tuple<int, int, uint32_t>>{
             {20, 20, kDarkTile}, {470, 250, kHouse}, {750, 430, kBridge}, {230, 430, kTreetop}, {600, 500, kSquare}})
        EXPECT_TRUE(shows(x, y, colour));
}

} // namespace
