/*
 * Measures how long a binary table of 60,000 items takes to load and what a lookup in it costs.
 * ItemTable writes the rows to a temporary folder and mounts that as /config; restart then
 * initializes the configuration afresh from there. Copying the same strings from memory gives the
 * loading time something to be compared with.
 */
#include "bench/support/allocations.h"
#include "config/framework/manager.h"
#include "config/framework/record_io.h"
#include "config/item.h"
#include "pfs/env.h"
#include "pfs/file_stream.h"
#include "pfs/memory_file.h"
#include "tests/support/files.h"

#include <benchmark/benchmark.h>

namespace {

using kestal::gsp::item::CItemAttr;
using kestal::gsp::item::GetCItemAttrTableInstance;

constexpr int kRows = 60'000;

/// A mounted item table with texts of the usual lengths.
struct ItemTable {
    ItemTable()
    {
        PFS::CDataFile file;
        PFS::CFileStreamLE stream(file);
        for (int id = 0; id < kRows; ++id) {
            // Lengths vary with the id, so a name has 5 to 11 characters. Each text is also kept
            // in `texts`, which makes the copying benchmark handle the very strings that the table
            // holds.
            const auto text = [&](size_t length) { return texts.emplace_back(length + id % 7, L'\u4FA0'); };
            CItemAttr row{.id = id,
                          .name = text(5),
                          .destribe = text(40),
                          .usemethod = text(12),
                          .units = text(1),
                          .colour = text(8),
                          .effectdes = text(20)};
            stream << row;
        }
        // The rows are gathered in memory and written out in one go, before the folder is mounted.
        test::writeFile(folder / "kestal.gsp.item.citemattr.bin", base::textOf(file.GetImage().bytes()));
        PFS::CEnv::Reset();
        PFS::CEnv::Mount(L"/config", folder.path().wstring(), PFS::FST_NATIVE, PFS::MT_NO_META);
    }

    static void restart()
    {
        XMLCONFIG::Uninitialize();
        XMLCONFIG::Initialize(L"/config", L"", L"/config", true);
    }

    test::TemporaryFolder folder;
    std::vector<std::wstring> texts;
};

void LoadBinaryTable(benchmark::State& state)
{
    const ItemTable table;
    for (auto _ : state) {
        ItemTable::restart();
        // Asking for the size belongs to the timed work, so a table that is loaded only on first
        // access is still measured.
        if (GetCItemAttrTableInstance().getSize() != kRows)
            state.SkipWithError("the table didn't load");
    }
}
BENCHMARK(LoadBinaryTable)->Unit(benchmark::kMillisecond);

/// The yardstick: loading should take at most twice as long.
void CopyItsStrings(benchmark::State& state)
{
    const ItemTable table;
    for (auto _ : state) {
        std::vector<std::wstring> copy = table.texts;
        benchmark::DoNotOptimize(copy);
    }
}
BENCHMARK(CopyItsStrings)->Unit(benchmark::kMillisecond);

void LookUp(benchmark::State& state)
{
    const ItemTable table;
    ItemTable::restart();
    int id = 0;
    // Reaches the table once before the counter is read, so that a first access isn't counted as a
    // lookup.
    GetCItemAttrTableInstance();
    const uint64_t before = bench::allocations();
    // 7919 shares no factor with 60,000, so the ids visit every row before one repeats, in jumps:
    // 7919, 15838 and so on to 55433, then 3352.
    for (auto _ : state)
        benchmark::DoNotOptimize(&GetCItemAttrTableInstance().getRecorder(id = (id + 7919) % kRows));
    state.counters["allocations"] = static_cast<double>(bench::allocations() - before);
}
BENCHMARK(LookUp);

} // namespace
