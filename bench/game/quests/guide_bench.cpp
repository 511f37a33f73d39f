/*
 * Times the guide manager's Run while a started guide waits for a window that isn't open, and
 * reports the allocations per call.
 */
#include "bench/support/allocations.h"
#include "game/npc/guide/guide_manager.h"
#include "tests/game/fixture/in_world.h"

#include <benchmark/benchmark.h>

namespace {

struct Beginner : test::InWorld {
    void TestBody() override {}

    using InWorld::enterWorld;
};

void guideWaitsForItsWindow(benchmark::State& state)
{
    constexpr int kWelcomeGuide = 30101;
    Beginner beginner;
    beginner.enterWorld(2);
    CNewRoleGuideManager& guides = *GetNewRoleGuideManager();
    // A name this long doesn't fit in a string's internal buffer, so copying it would show up as
    // an allocation.
    guides.StartGuide(kWelcomeGuide, L"ADialogThatIsNotOpen/with/a/long/name/button");

    uint64_t allocations = 0;
    for (auto _ : state) {
        // Read around Run alone, inside the loop.
        const uint64_t before = bench::allocations();
        guides.Run(0.016f);
        allocations += bench::allocations() - before;
    }
    state.counters["allocations"] = benchmark::Counter(allocations, benchmark::Counter::kAvgIterations);
}
BENCHMARK(guideWaitsForItsWindow);

} // namespace
