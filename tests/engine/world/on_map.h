/*
 * Gives the map tests a running engine, a game object that records load reports, and helpers to
 * load maps, place figures and check colours. OnMap starts the engine with its Loader as the
 * application; during a load the Loader notes each percentage, and its goesOn answer decides
 * whether loading continues.
 */
#pragma once

#include "engine/core/config_manager.h"
#include "engine/world/isprite.h"
#include "engine/world/world.h"
#include "tests/fixture/engine_fixture.h"
#include "tests/support/captured_log.h"
#include "tests/support/colours.h"

namespace Lorivane {

// What the maps of samples/world/maps/make_test_maps.py show. Red is the lowest byte.
inline constexpr uint32_t kNothing = 0xFF000000, kDarkTile = 0xFF204020, kLightTile = 0xFF306030, kSky = 0xFFFFC080,
                          kHouse = 0xFF0000C0, kBridge = 0xFFC00000, kTreetop = 0xFF00C000, kFlag = 0xFF00FFFF,
                          kSquare = 0xFFFF00FF, kBattleGround = 0xFF204060, kFigure = 0xFF2828C8;

/// The engine with its world, and a game that notes how maps load.
struct OnMap : testing::Test, test::EngineFixture {
    struct Loader : test::TestApp {
        bool LoadingMapNotify(int percent) override
        {
            progress.push_back(percent);
            return goesOn(percent);
        }
        void LoadingMapFaildNotify() override { ++failures; }

        // False makes the load give up at that report.
        std::function<bool(int)> goesOn = [](int) { return true; };
        std::vector<int> progress;
        int failures = 0;
    };

    OnMap()
    {
        frameTime = 50;
        start({.asyncRead = true, .app = &game});
    }
    // The engine goes first, while game and log still exist: members are destroyed only after this
    // body.
    ~OnMap() override { DestroyEngine(); }

    World& world() const { return *engine().world(); }
    ConfigManager& settings() const { return *engine().GetConfigManager(); }

    bool load(const std::wstring& name, QZLoadmapParam centre = {}, bool async = false)
    {
        // Clears the reports only; goesOn and failures carry over from earlier loads.
        game.progress.clear();
        return world().LoadMap(name, name + L"/maze.dat", &centre, async);
    }

    /// A box of 32 x 64 pixels in `kFigure` above that point.
    ISprite* figure(CPOINT location, QZSPRITE_LAYER layer = QZSL_GROUND)
    {
        ISprite* sprite = world().NewSprite(layer, L"flat");
        sprite->SetComponent(0, L"bodyonly");
        sprite->SetDefaultAction(L"stand1");
        sprite->SetLocation(location);
        return sprite;
    }

    /// At a point of the map.
    testing::AssertionResult shows(int x, int y, uint32_t colour, int tolerance = 2) const
    {
        // Turns the map point into a window point: with the left edge of the view at 3000, map
        // column 3100 is window column 100.
        const CRECT view = world().GetViewport();
        return test::sameColour(pixel(x - view.left, y - view.top), colour, tolerance) << " at " << x << ", " << y;
    }

    Loader game;
    test::CapturedLog log;
};

} // namespace Lorivane
