/*
 * Times one update of the portrait window and of the experience bar in a world at rest, and
 * reports the allocations per iteration.
 */
#include "bench/support/allocations.h"
#include "game/panels/character/experience_bar.h"
#include "game/panels/character/portraits.h"
#include "tests/game/fixture/in_world.h"

#include <benchmark/benchmark.h>

namespace {

struct IdleGame : test::InWorld {
    IdleGame() { enterWorld(); }
    void TestBody() override {}
};

/// What the portraits and the experience bar add to a frame in which nothing changes.
void idleBars(benchmark::State& state)
{
    IdleGame game;
    // Three frames let the work that follows entering the world pass first.
    game.step(3);
    const uint64_t before = bench::allocations();
    for (auto _ : state) {
        // The windows are updated directly, so the rest of a frame isn't in the figure.
        CPetAndUserIcon::GetSingleton()->GetWindow()->update(0.03f);
        CMainRoleExpDlg::GetSingleton()->GetWindow()->update(0.03f);
    }
    const uint64_t made = bench::allocations() - before;
    state.counters["allocations"] = benchmark::Counter(static_cast<double>(made), benchmark::Counter::kAvgIterations);
}
BENCHMARK(idleBars)->Unit(benchmark::kMicrosecond);

} // namespace
