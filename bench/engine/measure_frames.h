/*
 * Measures a frame by its time and by what it asks of GL and of the heap. measureFrames takes
 * counter readings on both sides of the timed loop and reports the differences per iteration, with
 * the EGL context detached by WithoutGl in between.
 */
#pragma once

#include "bench/support/allocations.h"
#include "bench/support/gl_calls.h"
#include "platform/gl/gl_state.h"

#include <EGL/egl.h>
#include <benchmark/benchmark.h>

#include <functional>

namespace bench {

/// While it lives, GL calls go nowhere: a software rasteriser's time would hide ours.
class WithoutGl {
public:
    // The members are initialized before this body runs, so they hold the current context before
    // it is let go.
    WithoutGl() { eglMakeCurrent(m_display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT); }
    ~WithoutGl() { eglMakeCurrent(m_display, m_surface, m_surface, m_context); }

private:
    EGLDisplay m_display = eglGetCurrentDisplay();
    EGLSurface m_surface = eglGetCurrentSurface(EGL_DRAW);
    EGLContext m_context = eglGetCurrentContext();
};

/// Times `draw`, and reports what each call of it asks of GL and of the heap.
inline void measureFrames(benchmark::State& state, const std::function<void()>& draw)
{
    // The first call still has a real context, so one-off work such as uploads is truly done and
    // stays out of the figures.
    draw();
    const WithoutGl withoutGl;
    // A reference to the live counters, whereas `before` must be a copy: otherwise every
    // difference would be zero.
    const plat::GlState::Counters& now = plat::gl_state().counters();
    const plat::GlState::Counters before = now;
    const uint64_t glCallsBefore = bench::glCalls();
    const uint64_t allocationsBefore = bench::allocations();
    for (auto _ : state)
        draw();
    // Read before the results are stored, since adding entries to `state.counters` allocates too.
    const uint64_t allocations = bench::allocations() - allocationsBefore;

    const auto perFrame = [](uint64_t count) { return benchmark::Counter(count, benchmark::Counter::kAvgIterations); };
    state.counters["allocations"] = perFrame(allocations);
    state.counters["gl_calls"] = perFrame(bench::glCalls() - glCallsBefore);
    state.counters["uploads"] = perFrame(now.uploads - before.uploads);
    state.counters["draw_calls"] = perFrame(now.draw_calls - before.draw_calls);
    state.counters["vertex_bytes"] = perFrame(now.vertex_bytes - before.vertex_bytes);
    state.counters["texture_writes"] = perFrame(now.texture_writes - before.texture_writes);
}

} // namespace bench
