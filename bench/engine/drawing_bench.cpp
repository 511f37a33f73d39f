#include "bench/support/allocations.h"
#include "engine/text/font_manager.h"
#include "platform/gl/gl_state.h"
#include "tests/fixture/engine_fixture.h"

#include <EGL/egl.h>
#include <benchmark/benchmark.h>

namespace {

using namespace Lorivane;

/// While it lives, GL calls go nowhere: a software rasteriser's time would hide ours.
class WithoutGl {
public:
    WithoutGl() { eglMakeCurrent(m_display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT); }
    ~WithoutGl() { eglMakeCurrent(m_display, m_surface, m_surface, m_context); }

private:
    EGLDisplay m_display = eglGetCurrentDisplay();
    EGLSurface m_surface = eglGetCurrentSurface(EGL_DRAW);
    EGLContext m_context = eglGetCurrentContext();
};

/// Times `draw`, and reports what each call of it asks of GL and of the heap.
void measureFrames(benchmark::State& state, const std::function<void()>& draw)
{
    draw();
    const WithoutGl withoutGl;
    const plat::GlState::Counters& now = plat::gl_state().counters();
    const plat::GlState::Counters before = now;
    const uint64_t allocationsBefore = bench::allocations();
    for (auto _ : state)
        draw();
    const uint64_t allocations = bench::allocations() - allocationsBefore;

    const auto perFrame = [](uint64_t count) { return benchmark::Counter(count, benchmark::Counter::kAvgIterations); };
    state.counters["allocations"] = perFrame(allocations);
    state.counters["draw_calls"] = perFrame(now.draw_calls - before.draw_calls);
    state.counters["vertex_bytes"] = perFrame(now.vertex_bytes - before.vertex_bytes);
    state.counters["texture_writes"] = perFrame(now.texture_writes - before.texture_writes);
}

CFontManager& startWithFont(test::EngineFixture& game)
{
    game.start();
    auto& fonts = static_cast<CFontManager&>(*game.renderer().GetFontManager());
    fonts.AddFontType(0, L"/ui/fonts/simhei.ttf", 22);
    return fonts;
}

void batch2000PicturesOf20Textures(benchmark::State& state)
{
    test::EngineFixture game;
    game.start();
    Renderer& renderer = game.renderer();
    std::vector<PictureHandle> pictures(20);
    for (PictureHandle& picture : pictures)
        picture = renderer.LoadPictureFromMem(test::plainPng(8, 8, 0xFF336699));

    measureFrames(state, [&] {
        for (int i = 0; i < 2000; ++i) {
            const FRECT place = FRECT(0, 0, 8, 8) + FPOINT(i % 100 * 8, i / 100 * 8);
            renderer.LazyDrawPicture({.handle = pictures[i / 100], .pRect = &place});
        }
        renderer.End();
    });
}
BENCHMARK(batch2000PicturesOf20Textures)->Unit(benchmark::kMicrosecond);

void draw100UnchangedNamesWithStroke(benchmark::State& state)
{
    test::EngineFixture game;
    CFontManager& fonts = startWithFont(game);
    std::vector<int> names(100);
    for (int& name : names) {
        name = fonts.CreateTextBlock(0, L"长安城的剑客");
        fonts.GetTextBlock(name)->SetStrokeColor(0xFF000000);
    }
    fonts.font(0)->Release();

    measureFrames(state, [&] {
        for (int name : names)
            fonts.DrawText(name, 10, 10, nullptr);
    });
    state.counters["glyphs_rendered"] = fonts.font(0)->glyphCount();
}
BENCHMARK(draw100UnchangedNamesWithStroke)->Unit(benchmark::kMicrosecond);

void renderAChineseGlyph(benchmark::State& state)
{
    test::EngineFixture game;
    CBitmapCache& glyphs = *startWithFont(game).font(0);
    int count = 0;
    for (auto _ : state) {
        benchmark::DoNotOptimize(glyphs.GetBitmap(L'一' + count++ % 3000));
        glyphs.Release();
    }
}
BENCHMARK(renderAChineseGlyph)->Unit(benchmark::kMicrosecond);

void writeANameOfKnownGlyphs(benchmark::State& state)
{
    test::EngineFixture game;
    CFontManager& fonts = startWithFont(game);
    for (auto _ : state)
        fonts.ReleaseTextBlock(fonts.CreateTextBlock(0, L"长安城的剑客"));
}
BENCHMARK(writeANameOfKnownGlyphs)->Unit(benchmark::kMicrosecond);

} // namespace
