/*
 * Times how fast DDSCodec and libsquish decode the same 512 by 512 picture in DXT1, DXT3 and DXT5.
 * One digit picks the format, and the file is built from it before the clock starts. DDSCodec
 * reads the whole file through a stream, header included, while libsquish gets the bare blocks and
 * is told the size and kind. Both report the decoded four bytes a pixel, so their throughputs
 * compare directly.
 */
#include "platform/image/dds/dds_codec.h"

#include <benchmark/benchmark.h>
#include <omp.h>
#include <squish.h>

#include <random>

namespace {

using namespace qerro2d;

constexpr int kSide = 512;
constexpr size_t kDataOffset = 4 + sizeof(DDSHeader);

/// Random blocks, so that no branch on a block's mode can be foreseen.
base::Bytes randomFile(char digit)
{
    // The digit fills the top byte of the code: '1' gives 0x31545844, which little-endian memory
    // holds as the letters DXT1.
    const DDSHeader header{.size = sizeof header,
                           .height = kSide,
                           .width = kSide,
                           .formatSize = 32,
                           .formatFlags = DDSHeader::kHasFourCC,
                           .fourCC = 0x00545844u | digit << 24};
    // One byte a pixel is what DXT3 and DXT5 take. DXT1 takes half, so its blocks end at 131072 of
    // the 262144 bytes.
    base::Bytes file(kDataOffset + kSide * kSide);
    // The fixed seed gives both decoders the same blocks. This fills the header's place too, so
    // the header has to be written afterwards.
    std::ranges::generate(file, std::mt19937(1));
    std::memcpy(&file[0], "DDS ", 4);
    std::memcpy(&file[4], &header, sizeof header);
    std::memset(&file[kDataOffset], 0, 2); // gives a DXT1 picture alpha, as libsquish's always have
    return file;
}

void ours(benchmark::State& state, char digit)
{
    const base::Bytes file = randomFile(digit);
    for (auto _ : state) {
        MemStream stream(file);
        CDDSImage image;
        if (!DDSCodec().decode(stream, image) || image.size != kSide * kSide * 4)
            state.SkipWithError("not decoded");
        benchmark::DoNotOptimize(image.data.data());
    }
    state.SetBytesProcessed(state.iterations() * kSide * kSide * 4);
}

void libsquish(benchmark::State& state, char digit)
{
    const base::Bytes file = randomFile(digit);
    omp_set_num_threads(1); // as ours; on a busy machine its threads mostly wait for each other
    const int kind = digit == '1' ? squish::kDxt1 : digit == '3' ? squish::kDxt3 : squish::kDxt5;
    for (auto _ : state) {
        // Allocated in every round, as the image in the other benchmark is made anew in every
        // round too.
        base::Bytes pixels(kSide * kSide * 4);
        squish::DecompressImage(pixels.data(), kSide, kSide, &file[kDataOffset], kind);
        benchmark::DoNotOptimize(pixels.data());
    }
    state.SetBytesProcessed(state.iterations() * kSide * kSide * 4);
}

BENCHMARK_CAPTURE(ours, dxt1, '1');
BENCHMARK_CAPTURE(libsquish, dxt1, '1');
BENCHMARK_CAPTURE(ours, dxt3, '3');
BENCHMARK_CAPTURE(libsquish, dxt3, '3');
BENCHMARK_CAPTURE(ours, dxt5, '5');
BENCHMARK_CAPTURE(libsquish, dxt5, '5');

} // namespace
