/*
 * Times pictures drawn in batches, text blocks drawn unchanged, the rendering of single glyphs and
 * the making of text blocks. The first two pass a frame to measureFrames, which also counts GL
 * work; the other two are plain loops. Those that need text begin with startWithFont, which starts
 * the engine and registers font type 0.
 */
#include "bench/engine/measure_frames.h"
#include "engine/text/font_manager.h"
#include "tests/fixture/engine_fixture.h"

#include <benchmark/benchmark.h>

namespace {

using namespace Lorivane;
using bench::measureFrames;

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
            // A hundred pictures make a row, and each of the 20 rows has its own handle, so equal
            // handles follow one another. Number 250 uses handle 2 and stands at (400, 16).
            const FRECT place = FRECT(0, 0, 8, 8) + FPOINT(i % 100 * 8, i / 100 * 8);
            renderer.LazyDrawPicture({.handle = pictures[i / 100], .pRect = &place});
        }
        // End is part of the measured frame, so what the lazy draws leave for it is counted too.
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
    // Comes after the blocks are made and before the first draw, so drawing starts from a released
    // font.
    fonts.font(0)->Release();

    measureFrames(state, [&] {
        for (int name : names)
            fonts.DrawText(name, 10, 10, nullptr);
        game.renderer().End();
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
        // Walks through 3000 consecutive characters from U+4E00 on and then starts again. The
        // release after each one is timed as well.
        benchmark::DoNotOptimize(glyphs.GetBitmap(L'一' + count++ % 3000));
        glyphs.Release();
    }
}
BENCHMARK(renderAChineseGlyph)->Unit(benchmark::kMicrosecond);

void writeANameOfKnownGlyphs(benchmark::State& state)
{
    test::EngineFixture game;
    CFontManager& fonts = startWithFont(game);
    // Releasing each block at once keeps them from piling up over the iterations; the time covers
    // both calls.
    for (auto _ : state)
        fonts.ReleaseTextBlock(fonts.CreateTextBlock(0, L"长安城的剑客"));
}
BENCHMARK(writeANameOfKnownGlyphs)->Unit(benchmark::kMicrosecond);

} // namespace
