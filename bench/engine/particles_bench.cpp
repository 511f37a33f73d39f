/*
 * Times a frame of one particle system under three sets of keys: the common ones alone, many
 * forces and variations, and aimed particles with animated pictures. Each frame modifies, updates
 * and renders the system in that order, against a stage that collects the quads. The texts of keys
 * are all that differs between the runs.
 */
#include "bench/support/allocations.h"
#include "tests/engine/particle/particle_stage.h"

#include <benchmark/benchmark.h>

using namespace Lorivane;

namespace {

/// One frame of 1,000 particles that keep dying and being born: placed, updated and built into quads.
/// It must take less than 150 microseconds, and allocate nothing.
void particleFrame(benchmark::State& state, const char* keys)
{
    constexpr float frameSeconds = 1.0f / 30;
    test::ParticleStage stage;
    // The same parameters are passed again in every frame, so the system is placed anew each time
    // but stays where it is.
    const PSParameter parameters = {.m_psModifyParam = {.m_pointCent = {480, 320}}, .cycle = true};
    // The common text ends with a space, so `keys` can be appended without one of its own.
    const int system = stage.create(
        std::string("nSysMaxParticles=1000 nEmissionRate=1000 fParticleLifeMax=2 fEmissionSpread=360 ") + keys,
        parameters);
    const auto frame = [&] {
        stage.manager.ModifyParticleSystem(system, parameters.m_psModifyParam);
        stage.manager.UpdateParticleSystem(system, frameSeconds);
        stage.manager.RenderParticleSystem(system, true, true);
    };
    // A hundred frames of 1/30 second make 3.3 seconds, more than the fParticleLifeMax of 2, so
    // the measured frames see a system in which particles are already being replaced.
    for (int warming = 0; warming < 100; ++warming)
        frame();

    const uint64_t allocationsBefore = bench::allocations();
    for (auto _ : state)
        frame();
    const uint64_t allocated = bench::allocations() - allocationsBefore;
    state.counters["allocations"] = benchmark::Counter(allocated, benchmark::Counter::kAvgIterations);
    // Four entries make one quad. The figure is what the renderer holds after the last frame.
    state.counters["quads"] = stage.renderer.quads.size() / 4;
}

const char* const kBusy =
    "nPosType=2 fGravity=3 fRadialAcc=1 fTangAcc=2 bParticleColorChange=1 fParColorVar=0.3 fParAlphaVar=0.7 "
    "fParSizeEndX=2 fParSizeVar=0.2 fSizeRandom=0.3 fSpinRandom=180 fParSpinVar=0.6 fAngleRandom=180 fParAngleVar=0.4";

BENCHMARK_CAPTURE(particleFrame, plain, "")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(particleFrame, every_curve_and_force, kBusy)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(particleFrame, aimed_and_animated,
                  "nPosType=2 nAlignToHole=1 bSingleParticleAni=1 nColNum=4 nTextureNum=4")
    ->Unit(benchmark::kMicrosecond);

} // namespace
