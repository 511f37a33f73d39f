/*
 * Times one step of a client that shows 3000 chat lines and 100 item cells while nothing changes.
 * The chat and the cells share one handler that counts how often their rendering starts, and the
 * count is reported beside the time.
 */
#include "gui/richtext/rich_editbox.h"
#include "gui/system/system.h"
#include "gui/widgets/cells/item_table.h"
#include "tests/client/client_fixture.h"

#include <benchmark/benchmark.h>

namespace {

/// It is to rebuild nothing.
void IdleFrameOfAFullChatAnd100Cells(benchmark::State& state)
{
    test::ClientFixture client(1280, 800);
    client.start();
    gui::Window& sheet = *gui::system().getGUISheet();

    auto& chat = dynamic_cast<gui::RichEditbox&>(*sheet.createChild("TaharezLook/RichEditbox"));
    chat.setArea({0, 800}, {0, 0}, {0, 480}, {0, 800});
    chat.setReadOnly(true);
    for (int line = 0; line < 3000; ++line)
        chat.AppendParseText("<N roleid='1' RoleName='Mei'/><T t=' Meet at the gate.'/><B/>");
    chat.Refresh();

    auto& table = dynamic_cast<gui::ItemTable&>(*sheet.createChild("TaharezLook/ItemTable"));
    table.setArea({0, 0}, {0, 0}, {0, 800}, {0, 800});
    table.SetRowCount(10);
    table.SetColCount(10);

    uint64_t rebuilt = 0;
    const auto countRebuild = [&](const gui::EventArgs&) { return ++rebuilt > 0; };
    chat.subscribeEvent(gui::Window::EventRenderingStarted, countRebuild);
    for (gui::ItemCell* cell : table.cells()) {
        // The remainder spreads the cells over 16 images, 1000 to 1015; the cell with index 17
        // gets 1001.
        cell->SetImage("itemicon0", std::to_string(1000 + cell->GetIndex() % 16));
        cell->SetTextUnitText("12", gui::ItemCell::BottomRight);
        cell->subscribeEvent(gui::Window::EventRenderingStarted, countRebuild);
    }
    // Pending reads and the first drawing belong to the setup. They have to be over before the
    // counter is reset, or they would count as idle work.
    client.finishReads();
    client.advance(1000);

    rebuilt = 0;
    for (auto _ : state)
        client.step();
    // A sum over all 200 rounds, not a mean, so even one rebuild shows.
    state.counters["rebuilt"] = rebuilt;
}
BENCHMARK(IdleFrameOfAFullChatAnd100Cells)->Unit(benchmark::kMillisecond)->Iterations(200);

} // namespace
