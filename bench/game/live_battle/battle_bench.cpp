/*
 * Times frames of a battle with every place taken, once with the battlers standing and once after
 * all have been told to strike. FullField begins a fight, fills it up, starts a round and plays 60
 * frames before the benchmark takes over.
 */
#include "bench/engine/measure_frames.h"
#include "tests/game/live_battle/fight.h"

#include <benchmark/benchmark.h>

namespace {

using namespace test;

constexpr int kBattlers = 2 * battle_index::kPerSide;
constexpr int kFrames = 300;

struct FullField : Fight {
    FullField()
    {
        begin();
        wire::SSendAddFighters rest;
        // Indexes start at 1. Places that are already taken are passed over, so no index is sent
        // twice.
        for (int index = 1; index <= kBattlers; ++index)
            if (!battle().FindBattlerByID(index))
                rest.fighters.push_back(fighter(index, eBattlerCreeps, 301 + index % 4));
        receive(rest);
        startRound();
        step(60);
    }
    void TestBody() override {}

    void letAllStrike()
    {
        std::vector<wire::NewResultItem> blows;
        // Everyone strikes the battler mirrored opposite, so each side both deals and takes blows.
        for (int index = 1; index <= kBattlers; ++index)
            blows.push_back(demo(index, eAttackOperate, {damage(battle_index::mirrored(index), 123)}));
        sendScript(blows);
    }
};

/// Our own time, without the GL driver's. While the battlers stand, the
/// counters only show the seconds that are counted down, and the pets that stroll in the hidden scene.
void frameOfFullField(benchmark::State& state, bool fighting)
{
    FullField field;
    if (fighting)
        field.letAllStrike();
    uint64_t rebuilt = 0;
    // Returning false leaves the event unhandled. The scoped connection is destroyed before
    // `rebuilt`, which the handler refers to.
    const CEGUI::Event::ScopedConnection counting = CEGUI::GlobalEventSet::getSingleton().subscribeEvent(
        "Window/RenderingStarted", [&](const gui::EventArgs&) { return ++rebuilt, false; });
    bench::measureFrames(state, [&] {
        field.clock.advance(field.frameTime);
        field.engine().OnIdle();
        field.engine().Draw();
    });
    // Includes the untimed first call in measureFrames, so 301 frames are divided by 300.
    state.counters["rebuilt"] = benchmark::Counter(rebuilt, benchmark::Counter::kAvgIterations);
}
// The blows are sent only once, so a fixed number of frames keeps the measured stretch the same
// however fast the machine is.
BENCHMARK_CAPTURE(frameOfFullField, standing, false)->Iterations(kFrames)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(frameOfFullField, fighting, true)->Iterations(kFrames)->Unit(benchmark::kMillisecond);

} // namespace
