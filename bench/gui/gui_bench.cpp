// With the GUI library's own skin, whose looks are as elaborate as a game's.

#include "base/wide_string.h"
#include "bench/support/allocations.h"
#include "bench/support/gl_calls.h"
#include "gui/system/system.h"
#include "gui/window/window_extras.h"
#include "platform/gl/gl_state.h"
#include "tests/fixture/engine_fixture.h"

#include <benchmark/benchmark.h>

namespace {

using gui::Window;

// The frame window and its seven rows. It must agree with dialogLayout(), or open200Windows()
// opens another number of windows.
constexpr int kWindowsInADialog = 8;

// A row is 20 pixels high and as wide as its parent. Row 3 reaches from 60 to 80 and is called
// dialog/60, so the name differs from row to row.
std::string window(const std::string& kind, int row)
{
    const std::string top = std::to_string(row * 20), bottom = std::to_string(row * 20 + 20);
    return "<Window Type='TaharezLook/" + kind + "' Name='dialog/" + top + "'><Property Name='Text' Value='释放宠物 " +
           top + "'/><Property Name='UnifiedAreaRect' Value='{{0,0},{0," + top + "},{1,0},{0," + bottom +
           "}}'/></Window>";
}

// The seven rows take 140 of the 150 pixels of height. Without an automatic rendering surface the
// dialog is drawn into the surface it lies on, not into a texture of its own.
std::string dialogLayout()
{
    std::string layout = "<GUILayout><Window Type='TaharezLook/FrameWindow' Name='dialog'>"
                         "<Property Name='AutoRenderingSurface' Value='False'/>"
                         "<Property Name='UnifiedAreaRect' Value='{{0,0},{0,0},{0,190},{0,150}}'/>";
    int row = 0;
    for (const char* kind : {"StaticText", "Label", "Label", "Editbox", "Checkbox", "Button", "Button"})
        layout += window(kind, row++);
    return layout + "</Window></GUILayout>";
}

// A game engine with the GUI on top. The files must be in the storage before the engine and the
// GUI start, as the scheme and the layout are loaded from there.
class Screen {
public:
    Screen()
    {
        // Stored under lower-case names, while the library's folder is read with the names as they
        // are written.
        for (const std::string file : {"schemes/TaharezLook.scheme", "imagesets/TaharezLook.imageset",
                                       "imagesets/TaharezLook.png", "looknfeel/TaharezLook.looknfeel"})
            m_game.storage.write("/ui/" + base::lowerAscii(file), test::readFile(GUI_LIBRARY_DATA "/" + file));
        // The font's name is bound to simhei.ttf, so text that asks for DejaVuSans-12 is drawn
        // with that file.
        m_game.storage.write("/ui/fonts/dejavusans-12.font",
                             "<Font Name='DejaVuSans-12' Filename='simhei.ttf' Type='FreeType' Size='8'/>");
        m_game.storage.write("/ui/layouts/dialog.layout", dialogLayout());
        m_game.start();
        m_gui.emplace(gui::System::Options{m_game.adapter});
        // Set before the scheme loads, so that its pictures are not left to arrive during timed
        // frames.
        m_gui->renderer().loadsInBackground = false;
        m_gui->loadScheme("TaharezLook.scheme");
        m_gui->setGUISheet(CEGUI::WindowManager::getSingleton().createWindow("DefaultWindow"));
    }

    Window& openDialog(int place)
    {
        // The place is the prefix of the window names, which CEGUI wants to be unique; the same
        // layout can thus be open many times.
        Window* dialog = m_gui->loadWindowLayout("dialog.layout", std::to_string(place));
        m_gui->getGUISheet()->addChild(dialog);
        // Five dialogs to a line: place 7 is at (400, 150). The 25 dialogs of open200Windows()
        // cover 1000 by 750 pixels and so fit on the screen.
        dialog->setPosition(gui::pixels(gui::Vector2f(place % 5 * 200, place / 5 * 150)));
        return *dialog;
    }

    /// Answers the last of the dialogs that they are in.
    Window& open200Windows()
    {
        Window* last = nullptr;
        for (int place = 0; place < 200 / kWindowsInADialog; ++place)
            last = &openDialog(place);
        // The first drawing builds the geometry of all windows, so it is done before anyone
        // measures.
        frame();
        return *last;
    }

    void pulse() { m_gui->injectTimePulse(0.033f); }

    void frame()
    {
        pulse();
        m_gui->renderGUI();
        m_gui->UpdateTextureState();
    }

private:
    test::EngineFixture m_game{1024, 768};
    // Declared after the engine, and so destroyed before it, because it draws through the engine's
    // adapter.
    std::optional<gui::System> m_gui;
};

/// Runs frames over 200 windows, not counting the automatic ones inside them. The time is the game thread's, and
/// includes what a software GL driver does on it.
template <class Change>
void runFrames(benchmark::State& state, Change change)
{
    Screen screen;
    Window& last = screen.open200Windows();

    uint64_t rebuilt = 0, allocations = 0;
    // The global set hears the event from every window. CEGUI fires it when a window's geometry is
    // built anew, not when the old geometry is drawn again.
    CEGUI::GlobalEventSet::getSingleton().subscribeEvent("Window/RenderingStarted",
                                                         [&](const gui::EventArgs&) { return ++rebuilt > 0; });
    // The reference follows the running counters, while the copy below keeps their state before
    // the first frame.
    const plat::GlState::Counters& now = plat::gl_state().counters();
    const plat::GlState::Counters before = now;
    const uint64_t glCallsBefore = bench::glCalls();
    for (auto _ : state) {
        // Counted around the change and the frame alone, so that pausing the timer adds nothing.
        const uint64_t allocationsBefore = bench::allocations();
        change(last);
        screen.frame();
        allocations += bench::allocations() - allocationsBefore;
        state.PauseTiming();
        // Lets the driver finish this frame's work now, or it would pile up and slow a later timed
        // frame.
        glFinish();
        state.ResumeTiming();
    }
    const auto perFrame = [](uint64_t total) { return benchmark::Counter(total, benchmark::Counter::kAvgIterations); };
    state.counters["rebuilt"] = perFrame(rebuilt);
    state.counters["allocations"] = perFrame(allocations);
    state.counters["GL calls"] = perFrame(bench::glCalls() - glCallsBefore);
    state.counters["uploads"] = perFrame(now.uploads - before.uploads);
    state.counters["draw calls"] = perFrame(now.draw_calls - before.draw_calls);
}

void IdleFrameOf200Windows(benchmark::State& state)
{
    runFrames(state, [](Window&) {});
}

/// Each window causes an event, which nobody asks for.
void TimePulseOf200Windows(benchmark::State& state)
{
    Screen screen;
    screen.open200Windows();
    for (auto _ : state)
        screen.pulse();
}

void FrameOf200WindowsWithOneChanged(benchmark::State& state)
{
    // The window is the frame window of the last dialog, and its rows are not invalidated by name;
    // the rebuilt counter tells how many windows the change really reached.
    runFrames(state, [](Window& window) { window.invalidate(); });
}

/// From the file to the first picture, beside another dialog; closing it is not timed.
void OpenADialogOfEightWindows(benchmark::State& state)
{
    Screen screen;
    screen.openDialog(0);
    for (auto _ : state) {
        Window& dialog = screen.openDialog(1);
        screen.frame();
        state.PauseTiming();
        // Must happen before the next round, which uses the prefix 1 and thus the same names
        // again. The frame after it brings the screen back to one dialog.
        CEGUI::WindowManager::getSingleton().destroyWindow(&dialog);
        screen.frame();
        glFinish();
        state.ResumeTiming();
    }
}

BENCHMARK(IdleFrameOf200Windows)->Unit(benchmark::kMillisecond)->Iterations(200);
BENCHMARK(TimePulseOf200Windows)->Unit(benchmark::kMicrosecond);
BENCHMARK(FrameOf200WindowsWithOneChanged)->Unit(benchmark::kMillisecond)->Iterations(200);
BENCHMARK(OpenADialogOfEightWindows)->Unit(benchmark::kMillisecond)->Iterations(200);

} // namespace
