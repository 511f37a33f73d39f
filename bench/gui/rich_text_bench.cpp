/*
 * Times a rich edit box as a chat window: parsing and laying out markup, wrapping long text,
 * adding to a full box and drawing it unchanged. Chat sets up the engine, the GUI and one box that
 * is the whole sheet. Text appended to the box is laid out by Refresh, so the timed loops call the
 * two together. The first two benchmarks run at three sizes, from which the library estimates how
 * the time grows.
 */
#include "bench/support/allocations.h"
#include "gui/richtext/rich_editbox.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "tests/fixture/engine_fixture.h"

#include <benchmark/benchmark.h>

namespace {

// Ends with its own break, so that lines() can join copies without anything between them.
constexpr char kChatLine[] = "<N roleid='1' RoleName='青衫客'/><T t='有人一起去打副本吗? level 40, meet at the gate ' "
                             "c='FFFFF5E2'/><E e='3'/><B/>";

/// A read-only box in the flat skin of the tests.
class Chat {
public:
    Chat()
    {
        using enum std::filesystem::copy_options;
        std::filesystem::copy(test::sourceFolder() / "tests/gui/skin", m_game.storage.nativePath("/ui"),
                              recursive | overwrite_existing);
        m_game.storage.write("/ui/imagesets/plain.png", test::plainPng(8, 8, 0xFFFFFFFF));
        m_game.start();
        m_gui.emplace(gui::System::Options{m_game.adapter});
        // Set before the schemes load, so that no picture is still on its way when the timing
        // starts.
        m_gui->renderer().loadsInBackground = false;
        m_gui->loadScheme("Plain.scheme");
        m_gui->loadScheme("Rich.scheme");
        m_gui->context().setDefaultFont("simhei-12");
        // Every emotion and every frame of it gets the same picture. It is looked up once, here,
        // which is possible only after the scheme with the Plain images has been loaded.
        m_gui->hooks.emotionFrameChange = [face = m_gui->imagesets().findImage("Plain", "White")](int, float) {
            return face;
        };
        box = dynamic_cast<gui::RichEditbox*>(CEGUI::WindowManager::getSingleton().createWindow("Rich/Box"));
        m_gui->setGUISheet(box);
        box->setSize({{0, 800}, {0, 400}});
        box->setReadOnly(true);
    }

    // Joins the copies as UTF-8 and converts them once; a count of zero gives an empty text.
    static gui::String lines(int64_t count)
    {
        std::string all;
        while (count-- > 0)
            all += kChatLine;
        return gui::fromUtf8(all);
    }

    void fill()
    {
        // The limit is set first and then filled exactly, so the next line appended is one too
        // many.
        box->d_maxLineCount = 3000;
        box->AppendParseText(lines(box->d_maxLineCount));
        box->Refresh();
        frame();
    }

    void frame()
    {
        m_gui->injectTimePulse(0.033f);
        m_gui->renderGUI();
    }

    // The window manager owns the box; the pointer is good as long as m_gui lives.
    gui::RichEditbox* box;

private:
    test::EngineFixture m_game{1024, 768};
    std::optional<gui::System> m_gui;
};

/// 2,000 lines are to take less than 20 ms.
void ReadAndLayOutChatLines(benchmark::State& state)
{
    Chat chat;
    const gui::String markup = Chat::lines(state.range(0));
    for (auto _ : state) {
        // Cleared in every round, or the text would grow and the time would no longer belong to
        // one size.
        chat.box->Clear();
        chat.box->AppendParseText(markup);
        chat.box->Refresh();
    }
    state.SetComplexityN(state.range(0));
}

void WrapOneLongText(benchmark::State& state)
{
    Chat chat;
    // One word without a space, so no line can end between words. The size counts 60 letters as a
    // line: 500 means 30,000 letters.
    const gui::String text(state.range(0) * 60, 'x');
    for (auto _ : state) {
        chat.box->Clear();
        chat.box->AppendText(text);
        chat.box->Refresh();
    }
    state.SetComplexityN(state.range(0));
}

void AddALineToAFullChat(benchmark::State& state)
{
    Chat chat;
    chat.fill();
    const gui::String line = Chat::lines(1);
    for (auto _ : state) {
        // The box starts at its limit of 3,000 lines, so each round also meets the case of a line
        // too many.
        chat.box->AppendParseText(line);
        chat.box->Refresh();
    }
}

void IdleFrameOfAFullChat(benchmark::State& state)
{
    Chat chat;
    chat.fill();
    uint64_t rebuilt = 0;
    // Subscribed after fill(), whose frame has built the geometry; what is counted here are
    // rebuilds in frames where nothing changed.
    chat.box->subscribeEvent(gui::Window::EventRenderingStarted, [&](const gui::EventArgs&) { return ++rebuilt > 0; });
    const uint64_t allocationsBefore = bench::allocations();
    for (auto _ : state)
        chat.frame();
    const auto perFrame = [](uint64_t total) { return benchmark::Counter(total, benchmark::Counter::kAvgIterations); };
    state.counters["allocations"] = perFrame(bench::allocations() - allocationsBefore);
    state.counters["rebuilt"] = perFrame(rebuilt);
    state.counters["vertices"] = chat.box->getGeometryBuffer().getVertexCount();
}

BENCHMARK(ReadAndLayOutChatLines)->Unit(benchmark::kMillisecond)->Arg(500)->Arg(2000)->Arg(8000)->Complexity();
BENCHMARK(WrapOneLongText)->Unit(benchmark::kMillisecond)->Arg(500)->Arg(2000)->Arg(8000)->Complexity();
BENCHMARK(AddALineToAFullChat)->Unit(benchmark::kMicrosecond);
BENCHMARK(IdleFrameOfAFullChat)->Unit(benchmark::kMillisecond)->Iterations(200);

} // namespace
