/*
 * Times the client's start and the example dialog, using the test fixtures. Opening is measured
 * alone, with the closing off the clock, and then once more together with the closing.
 */
#include "tests/client/client_fixture.h"
#include "tests/ui/example_dialog.h"

#include <benchmark/benchmark.h>

namespace {

/// With the software driver's first frames.
void StartToLoginScreen(benchmark::State& state)
{
    test::ClientFixture client;
    for (auto _ : state)
        client.start();
}
// The client is built outside the loop, so a second round would start one that is already running.
// Real time also counts waiting, which CPU time leaves out.
BENCHMARK(StartToLoginScreen)->Iterations(1)->UseRealTime()->Unit(benchmark::kMillisecond);

/// From the layout file to eight windows on the sheet with their handlers.
void OpenDialog(benchmark::State& state)
{
    test::ClientFixture client;
    client.start();
    for (auto _ : state) {
        const auto dialog = test::ExampleDialog::GetSingletonDialog();
        state.PauseTiming();
        if (!dialog->IsVisible())
            return state.SkipWithError("the layout did not load");
        dialog->OnClose();
        // CEGUI only parks destroyed windows in its dead pool. Emptying it here keeps them from
        // piling up over the rounds.
        CEGUI::WindowManager::getSingleton().cleanDeadPool();
        state.ResumeTiming();
    }
}
BENCHMARK(OpenDialog)->Unit(benchmark::kMillisecond);

void OpenAndCloseDialog(benchmark::State& state)
{
    test::ClientFixture client;
    client.start();
    for (auto _ : state) {
        test::ExampleDialog::GetSingletonDialog()->OnClose();
        CEGUI::WindowManager::getSingleton().cleanDeadPool();
    }
}
BENCHMARK(OpenAndCloseDialog)->Unit(benchmark::kMillisecond);

} // namespace
