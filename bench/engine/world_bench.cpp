/*
 * Times frames of a village crowded with 150 sprites, and the loading of its map. The crowd is
 * placed after the map has loaded; a tick hook then keeps half of it walking while measureFrames
 * plays the frames.
 */
#include "bench/engine/measure_frames.h"
#include "engine/world/isprite.h"
#include "engine/world/world.h"
#include "tests/fixture/engine_fixture.h"

using namespace Lorivane;

namespace {

/// All stand in view of the village's square; every other one walks to and fro, so routes are searched too.
void villageFrameWith150Sprites(benchmark::State& state)
{
    constexpr int kStroll = 240;
    const wchar_t* const models[] = {L"hero", L"heroine", L"elder", L"merchant", L"fox"};

    test::EngineFixture game(1280, 720);
    game.start();
    World& world = *game.engine().world();
    const QZLoadmapParam square{1050, 800};
    if (!world.LoadMap(L"village", L"village/maze.dat", &square, false))
        return state.SkipWithError("the village doesn't load");

    std::vector<ISprite*> walkers;
    for (int index = 0; index < 150; ++index) {
        ISprite* sprite = world.NewSprite(QZSL_GROUND, models[index % std::size(models)]);
        sprite->SetComponent(0, L"bodyonly");
        sprite->SetComponent(1, L"weapononly");
        sprite->SetMoveMask(1);
        // Fifteen columns 50 apart and ten rows 28 apart, so the crowd covers x from 700 to 1400
        // and y from 690 to 942, around the square.
        sprite->SetLocation({700 + index % 15 * 50, 690 + index / 15 * 28});
        sprite->SetDefaultAction(index % 2 ? L"run" : L"stand1");
        if (index % 2)
            walkers.push_back(sprite);
    }
    // Only a walker that has stopped gets a new goal, 240 towards the middle and often past it:
    // from 700 it goes to 940, then 1180, then back to 940. Each arrival thus leads to another
    // MoveTo, and the walking never dies out.
    game.app.tick = [&](int, int) {
        for (ISprite* walker : walkers)
            if (const CPOINT at = walker->GetLocation(); !walker->IsMoving())
                walker->MoveTo(at.x + (at.x < square.x ? kStroll : -kStroll), at.y);
    };

    const auto frame = [&] {
        game.clock.advance(game.frameTime);
        game.engine().OnIdle();
        game.engine().Draw();
    };
    // Pending reads are finished and 60 frames played before measuring, so that loading isn't
    // mixed into the frames.
    game.finishReads();
    game.step(60);
    bench::measureFrames(state, frame);
    // Counted after the last frame, as a sign that the walkers really were on their way.
    state.counters["walking"] = std::ranges::count_if(walkers, &ISprite::IsMoving);
}
BENCHMARK(villageFrameWith150Sprites)->Unit(benchmark::kMicrosecond);

void loadVillage(benchmark::State& state)
{
    test::EngineFixture game(1280, 720);
    game.start();
    const QZLoadmapParam square{1050, 800};
    // From the second iteration on, the village is loaded while an earlier load of it is in place.
    for (auto _ : state)
        game.engine().GetWorld()->LoadMap(L"village", L"village/maze.dat", &square, false);
}
BENCHMARK(loadVillage)->Unit(benchmark::kMillisecond);

} // namespace
