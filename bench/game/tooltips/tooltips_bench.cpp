/*
 * Times two small pieces of the game's interface in a world already entered: a turn of the message
 * manager while requests wait, and the filling of an item's tooltip.
 */
#include "bench/support/allocations.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "samples/server/game/role/goods.h"
#include "tests/game/fixture/in_world.h"
#include "ui/boxes/ask.h"
#include "ui/boxes/message_manager.h"

#include <benchmark/benchmark.h>

namespace {

struct AskedGame : test::InWorld {
    AskedGame() { enterWorld(); }
    void TestBody() override {}
};

/// What a request on the screen and seven in the strip add to a frame in which no second ends.
void waitingRequests(benchmark::State& state)
{
    AskedGame game;
    // Declared after the game, so that it ends first, while the game still stands.
    base::Life asker;
    for (int request = 0; request < 8; ++request)
        AskInTime(
            &asker, {eMessageTeam, L"Team", L"Will you join us?"}, [] {}, [] {});
    game.step(3);
    // Taken after the requests are made and three steps are played, so that only the allocations
    // of the timed turns count; the counter divides them by the iterations.
    const uint64_t before = bench::allocations();
    for (auto _ : state)
        GetMessageManager()->Run(0, 0);
    const uint64_t made = bench::allocations() - before;
    state.counters["allocations"] = benchmark::Counter(static_cast<double>(made), benchmark::Counter::kAvgIterations);
}
BENCHMARK(waitingRequests)->Unit(benchmark::kMicrosecond);

void showTooltip(benchmark::State& state)
{
    AskedGame game;
    for (auto _ : state)
        CToolTipsDlg::GetSingletonDialog()->RefreshItemTipsByBaseID(sample::kAzureSword, 100, 100);
}
BENCHMARK(showTooltip)->Unit(benchmark::kMicrosecond);

} // namespace
