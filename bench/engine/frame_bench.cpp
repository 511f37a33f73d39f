/*
 * Times the engine's OnIdle and Draw with nothing to do, with 10,000 timers and with 200
 * animations, and separately the parsing of one animation pack. The frame benchmarks set up a
 * started fixture and hand it to runFrames, which moves the fixture's clock on by one frame before
 * each iteration and reports the allocations.
 */
#include "bench/support/allocations.h"
#include "engine/anim/ani_pack.h"
#include "engine/effect/ieffect.h"
#include "tests/fixture/engine_fixture.h"

#include <benchmark/benchmark.h>

using namespace Lorivane;

namespace {

/// The engine's share of a frame. Clearing and showing the screen is the driver's, and left out.
void runFrames(benchmark::State& state, test::EngineFixture& game)
{
    // Two frames run first, so that work done only at the start is in neither the time nor the
    // allocations.
    game.step(2);
    const uint64_t before = bench::allocations();
    for (auto _ : state) {
        game.clock.advance(game.frameTime);
        game.engine().OnIdle();
        game.engine().Draw();
    }
    state.counters["allocations"] =
        benchmark::Counter(bench::allocations() - before, benchmark::Counter::kAvgIterations);
}

void idleFrame(benchmark::State& state)
{
    test::EngineFixture game;
    game.start();
    runFrames(state, game);
}
BENCHMARK(idleFrame);

/// The periods spread over a second from the shortest one on.
void frameWith10000Timers(benchmark::State& state)
{
    struct Counting : ITimer {
        void OnTimer() override { ++fired; }
        int64_t fired = 0;
    };

    test::EngineFixture game;
    game.start();
    // Sized once and never grown, because the engine is given the addresses of its elements.
    std::vector<Counting> timers(10'000);
    for (int index = 0; Counting & timer : timers)
        game.engine().ScheduleTimer(&timer, state.range(0) + index++ % 1000);
    runFrames(state, game);

    // The sum includes whatever fired during the two frames that runFrames plays before it starts
    // timing.
    int64_t fired = 0;
    for (const Counting& timer : timers)
        fired += timer.fired;
    state.counters["fired"] = benchmark::Counter(fired, benchmark::Counter::kAvgIterations);
}
// With 50 the periods run from 50 to 1049 ms, ten timers to each. With 3,000,000 none is due
// before 50 minutes of the fixture's clock, which shows the cost of timers that merely wait.
BENCHMARK(frameWith10000Timers)->ArgName("shortest_ms")->Arg(50)->Arg(3'000'000);

void frameUpdating200Animations(benchmark::State& state)
{
    test::EngineFixture game;
    game.start();
    for (int count = 0; count < 200; ++count)
        game.engine().CreateEffect(L"ani/walker", false);
    runFrames(state, game);
}
BENCHMARK(frameUpdating200Animations);

void readAnimationPack(benchmark::State& state)
{
    // The file is read once beforehand, so the loop times parsing alone, into a new pack each
    // time.
    const std::string file = test::readFile(test::samplePackage() / "effect/ani/walker.xap");
    const XBuffer content(file.data(), file.size());
    for (auto _ : state)
        benchmark::DoNotOptimize(PAniPack().LoadFromMem(content));
    state.SetBytesProcessed(state.iterations() * content.size());
}
BENCHMARK(readAnimationPack);

} // namespace
