/*
 * Moves a hero and a clock by hand and compares where the centre of the view goes in each way of
 * following. follow() sets the camera up and settles it with one update at (1000, 1000); after
 * that each centreAfter() is one more update with the hero at a given place. What an update does
 * can depend on those before it, so the order of calls within a test matters.
 */
#include "base/clock.h"
#include "engine/world/camera/camera.h"

#include <gmock/gmock.h>

#include <utility>

using namespace Lorivane;

namespace {

struct Hero : CameraTarget {
    CPOINT GetLocation() const override { return location; }
    void SetLocation(const CPOINT& to) override { location = to; }
    std::span<const astar::Point> remainingPath() const override { return path; }

    CPOINT location;
    astar::Path path;
};

/// A view of 640 x 480 around a hero at (1000, 1000), on a map of 8000 x 2000.
struct CameraOnMap : testing::Test {
    void follow(QZCAMERA_UPDATE_TYPE type)
    {
        camera.SetSize(640, 480);
        camera.SetCameraUpdateType(type);
        camera.Attach(&hero);
        camera.Reset({1000, 1000}, 8000, 2000);
        centreAfter({1000, 1000});
    }

    CPOINT centreAfter(CPOINT heroAt, int milliseconds = 33)
    {
        // The hero and the clock must move before Update, and both clock and Update get the same
        // step, so they agree on the time passed.
        hero.location = heroAt;
        clock.advance(milliseconds);
        camera.Update(0, milliseconds, false);
        return camera.GetViewport().Center();
    }

    base::ManualClock clock;
    Hero hero;
    Camera camera;
};

TEST_F(CameraOnMap, JumpsAfterTheSpriteButStaysOnTheMap)
{
    follow(QZCAMERA_JUMP);
    EXPECT_EQ(centreAfter({1234, 567}), CPOINT(1234, 567));
    // Half the view is 320 x 240, so the centre stops at 320 on the left and at 2000 - 240 = 1760
    // at the bottom.
    EXPECT_EQ(centreAfter({10, 1990}), CPOINT(320, 1760));

    camera.setChanged(false);
    centreAfter({20, 1990});
    EXPECT_FALSE(camera.changed());

    // A map width of 0 sets no limit, so x is -50 - 320 = -370. The map height of 300 is less than
    // the view's 480, so y is held at 0.
    EXPECT_EQ(camera.GetLTPosFromCenterPos({-50, 400}, 0, 300), CPOINT(-370, 0));
    camera.SetSize(641, 481);
    EXPECT_EQ(camera.GetLTPosFromCenterPos({8000, 2000}, 8000, 2000), CPOINT(8000 - 641, 2000 - 481));
}

TEST_F(CameraOnMap, SlidesBetweenADeadZoneAndAJump)
{
    follow(QZCAMERA_SLIDE);
    for (int update = 0; update < 3; ++update)
        EXPECT_EQ(centreAfter({1015, 1000}, 1000), CPOINT(1000, 1000));

    // One update sees the target, the next starts the slide.
    centreAfter({2000, 1000});
    EXPECT_EQ(centreAfter({2000, 1000}), CPOINT(1000, 1000));
    EXPECT_EQ(centreAfter({2000, 1000}, 1000), CPOINT(1100, 1000));
    // After a target that moves it is twice as quick.
    EXPECT_EQ(centreAfter({2100, 1000}, 1000), CPOINT(1500, 1000));
    // A minute leaves more than enough time for the rest of the way, and the slide ends on the
    // hero without passing him.
    EXPECT_EQ(centreAfter({2200, 1000}, 60'000), CPOINT(2200, 1000));

    centreAfter({7000, 1000});
    EXPECT_EQ(centreAfter({7000, 1000}), CPOINT(7000, 1000));
}

TEST_F(CameraOnMap, KeepsTheSpriteInABox)
{
    follow(QZCAMERA_BOX);
    EXPECT_EQ(centreAfter({1064, 968}), CPOINT(1000, 1000));
    // The hero may stray 64 sideways and 32 up or down before the view follows: 1070 - 64 = 1006
    // and 960 + 32 = 992.
    EXPECT_EQ(centreAfter({1070, 960}), CPOINT(1006, 992));

    camera.Reset({0, 0}, 500, 400);
    for (int update = 0; update < 2; ++update)
        EXPECT_EQ(centreAfter({499, 399}), CPOINT(320, 240)) << "on a map smaller than the view";
}

TEST_F(CameraOnMap, DriftsByTheSpritesOwnMovement)
{
    follow(QZCAMERA_DRIFT);
    EXPECT_EQ(centreAfter({1060, 1000}), CPOINT(1000, 1000));
    EXPECT_EQ(centreAfter({1064, 1000}), CPOINT(1000, 1000));
    // Beyond 64 the view copies the hero's own step of (5, 3); a box would have left y at 1000.
    // The long way back then ends with him 64 off the centre: 300 + 64 = 364.
    EXPECT_EQ(centreAfter({1069, 1003}), CPOINT(1005, 1003));
    EXPECT_EQ(centreAfter({300, 1003}), CPOINT(364, 1003));
}

TEST_F(CameraOnMap, FollowsAWalkSmoothlyAndComesToRestAtItsEnd)
{
    follow(QZCAMERA_SMOOTH);
    hero.path = {{1200, 1000}}; // logic units: 1800 in the world

    int last = 1000;
    for (int frame = 1; frame <= 600; ++frame) {
        // At 5 a frame the hero arrives in frame 160, which leaves 440 frames for the view to come
        // to rest.
        const int x = std::min(1000 + 5 * frame, 1800);
        if (x == 1800)
            hero.path.clear();
        const CPOINT centre = centreAfter({x, 1000});
        ASSERT_THAT(centre.x - last, testing::AllOf(testing::Ge(0), testing::Le(15))) << frame;
        ASSERT_LT(std::abs(centre.x - x), 320) << frame;
        ASSERT_EQ(centre.y, 1000);
        last = centre.x;
    }
    EXPECT_NEAR(last, 1800, 10);
}

TEST_F(CameraOnMap, GlidesAlsoAfterAFastWalk)
{
    follow(QZCAMERA_SMOOTH);
    hero.path = {{2000, 1000}};
    // x goes on counting after the hero has stopped at 3000, which gives the view 150 more frames
    // to settle.
    for (int x = 1000, last = 1000; x < 12'000; x += 60) {
        if (x >= 3000)
            hero.path.clear();
        const int centre = centreAfter({std::min(x, 3000), 1000}).x;
        ASSERT_LT(centre - last, 100) << x;
        last = centre;
    }
    EXPECT_NEAR(camera.GetViewport().Center().x, 3000, 10);
}

TEST_F(CameraOnMap, JumpsAfterASpriteThatIsPutOutOfItsView)
{
    follow(QZCAMERA_SMOOTH);
    EXPECT_EQ(centreAfter({1300, 1000}), CPOINT(1000, 1000));
    EXPECT_EQ(centreAfter({4000, 700}), CPOINT(4000, 700));
}

TEST(CameraTarget, IsChosenOnTheWayToTheWaypoint)
{
    // (20, 20) is the foot of the perpendicular from (40, 0) to the line: 4000 / 20000 = 0.2 of
    // the way to (100, 100).
    EXPECT_EQ(CTargetChooser::ChooseTarget({0, 0}, {100, 100}, {40, 0}), FPOINT(20, 20));
    EXPECT_EQ(CTargetChooser::ChooseTarget({0, 0}, {0, 100}, {7, -100}), FPOINT(7, 50));
}

TEST_F(CameraOnMap, ZoomsAroundItsCentre)
{
    follow(QZCAMERA_JUMP);
    camera.SetScale(2);
    EXPECT_EQ(camera.GetViewport(), CRECT(840, 880, 1160, 1120));
}

TEST_F(CameraOnMap, TakesEachShakeBackBeforeTheNext)
{
    struct Shaker : ShakeScreenController {
        // The offset is handed out once, then zero. In box mode a hero this near doesn't move the
        // view, so its return to 1000 comes from taking the shake back.
        CPOINT GetShakeScreenAdjust(int, int) override { return std::exchange(offset, {}); }
        CPOINT offset{5, 3};
    } shaker;
    follow(QZCAMERA_BOX);
    camera.SetShakeScreenController(&shaker);

    EXPECT_EQ(centreAfter({1000, 1000}), CPOINT(1005, 1003));
    EXPECT_EQ(centreAfter({1000, 1000}), CPOINT(1000, 1000));
}

} // namespace
