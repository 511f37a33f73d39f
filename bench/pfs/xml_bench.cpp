#include "xmlio/file_reader.h"

#include <benchmark/benchmark.h>
#include <malloc.h>
#include <pugixml.hpp>

namespace {

/// 60,000 records of twelve attributes: 11 MB.
const std::string& table()
{
    static const std::string text = [] {
        std::string xml = "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<data>\n";
        for (int i = 0; i < 60'000; ++i) {
            const std::string id = std::to_string(i);
            xml += "\t<record id=\"" + id + "\" name=\"宝剑" + id + "\" level=\"" + std::to_string(i % 120) +
                   "\" icon=\"" + id + "\" price=\"1500\" rate=\"0.25\" stack=\"99\" bound=\"false\" kind=\"3\" " +
                   "use=\"a&amp;b\" effect=\"skill/fire\" text=\"攻击力提高\"/>\n";
        }
        return xml + "</data>\n";
    }();
    return text;
}

/// Page faults can cost more than parsing, and whether a round meets any depends on what the allocator saw before.
/// So it is told to keep everything, and a cold round gives it all back first.
void prepareRound(benchmark::State& state, bool cold)
{
    mallopt(M_MMAP_MAX, 0);
    mallopt(M_TRIM_THRESHOLD, -1);
    if (!cold)
        return;
    state.PauseTiming();
    malloc_trim(0);
    state.ResumeTiming();
}

/// Opens the table and takes every attribute by name, as a wide string.
void XmlTable(benchmark::State& state, bool cold)
{
    constexpr std::wstring_view kNames[] = {L"id",    L"name",  L"level", L"icon", L"price",  L"rate",
                                            L"stack", L"bound", L"kind",  L"use",  L"effect", L"text"};
    const std::string& xml = table();
    for (auto _ : state) {
        prepareRound(state, cold);
        XMLIO::CFileReader reader;
        if (reader.OpenData(xml.data(), xml.size()) != 0)
            return state.SkipWithError("the table doesn't parse");
        for (const XMLIO::CINode record : reader.GetRootNode().children()) {
            for (const std::wstring_view name : kNames)
                benchmark::DoNotOptimize(record.GetAttribute(name));
        }
    }
    state.SetBytesProcessed(state.iterations() * xml.size());
}

/// Walks the attributes, and turns each value into a wide string.
void XmlTable_pugixml(benchmark::State& state, bool cold)
{
    const std::string& xml = table();
    for (auto _ : state) {
        prepareRound(state, cold);
        pugi::xml_document document;
        document.load_buffer(xml.data(), xml.size());
        for (const pugi::xml_node record : document.document_element()) {
            for (const pugi::xml_attribute attribute : record.attributes())
                benchmark::DoNotOptimize(pugi::as_wide(attribute.value()));
        }
    }
    state.SetBytesProcessed(state.iterations() * xml.size());
}

} // namespace

BENCHMARK_CAPTURE(XmlTable, warm, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(XmlTable_pugixml, warm, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(XmlTable, cold, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(XmlTable_pugixml, cold, true)->Unit(benchmark::kMillisecond);
