/*
 * Times game frames around a bag with all 125 places taken: left open, sent its whole contents
 * again before each frame, and opened from closed. FullBag does the common set-up, and playFrame
 * is the unit that all three measure.
 */
#include "bench/engine/measure_frames.h"
#include "tests/game/bag/with_bag.h"

#include <benchmark/benchmark.h>

namespace {

using namespace test;

struct FullBag : WithBag {
    FullBag()
    {
        contents.bagid = BagTypes::BAG;
        contents.baginfo.money = 5000;
        contents.baginfo.capacity = 125;
        // Three item ids take turns over the places, while 1000 + position is different for every
        // stack.
        for (int position = 0; position < contents.baginfo.capacity; ++position)
            contents.baginfo.items.push_back(
                stack(sample::kPotion + position % 3, 1000 + position, position, 1 + position));
        openBag();
        // Sent after the bag is opened, so the contents arrive at a window that already exists.
        receive(contents);
        step(3);
    }
    // GoogleTest leaves TestBody pure virtual; an empty one lets a benchmark create the fixture as
    // a plain object.
    void TestBody() override {}

    void playFrame()
    {
        clock.advance(frameTime);
        engine().OnIdle();
        engine().Draw();
    }

    using WithBag::bag, WithBag::receive;
    item::SGetBagInfo contents;
};

/// What the frame alone costs in the two below.
void frameWithOpenBag(benchmark::State& state)
{
    FullBag game;
    // Declared after the game, so it is destroyed first and the game is taken down with its GL
    // context back in place.
    const bench::WithoutGl withoutGl;
    for (auto _ : state)
        game.playFrame();
}
BENCHMARK(frameWithOpenBag)->Unit(benchmark::kMillisecond);

void receiveFullBag(benchmark::State& state)
{
    FullBag game;
    const bench::WithoutGl withoutGl;
    for (auto _ : state) {
        game.receive(game.contents);
        game.playFrame();
    }
}
BENCHMARK(receiveFullBag)->Unit(benchmark::kMillisecond);

void openFullBag(benchmark::State& state)
{
    FullBag game;
    gui::system().renderer().loadsInBackground = true; // as for players
    const bench::WithoutGl withoutGl;
    for (auto _ : state) {
        // Closing the bag and playing a frame without it happen off the clock; only showing it and
        // the frame that follows are timed.
        state.PauseTiming();
        FullBag::bag().OnClose();
        game.playFrame();
        state.ResumeTiming();
        CMainPackLabelDlg::GetSingletonDialog()->Show(0);
        game.playFrame();
    }
}
BENCHMARK(openFullBag)->Unit(benchmark::kMillisecond);

} // namespace
