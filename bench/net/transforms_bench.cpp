/*
 * Compares our MPPC compression and decompression with FreeRDP's on the same game traffic. The
 * traffic is cut into 64 packets of 8,000 bytes, and runOver() goes round them, handing one to the
 * contender in each iteration. For decompression they are first packed by FreeRDP, each with a new
 * coder, so that any packet can be unpacked without the others. Without FreeRDP's header a single
 * benchmark reports that it was skipped.
 */
#include "bench/net/traffic.h"
#include "net/security/mppc.h"

#include <benchmark/benchmark.h>

#if __has_include(<freerdp/codec/mppc.h>)
#include <freerdp/codec/mppc.h>

namespace {

using GNET::Octets;

/// FreeRDP won't fill its history to the brim.
constexpr size_t kPacketSize = 8000;
/// Enough different packets that the processor can't learn their branches by heart.
constexpr size_t kPackets = 64;

struct FreeRdp {
    explicit FreeRdp(bool compressing) : context(mppc_context_new(0, compressing), mppc_context_free) {}

    // The view points into `room` and holds until the next call.
    base::ByteView compress(base::Bytes& plain)
    {
        uint8_t* output = room.data();
        uint32_t size = room.size();
        uint32_t flags = 0;
        mppc_compress(context.get(), plain.data(), plain.size(), &output, &size, &flags);
        return {output, size};
    }

    // The view points into the context's own history and holds until the next call. The flags tell
    // the decoder to begin at the front of that history, so one decoder can serve unrelated
    // packets.
    base::ByteView decompress(base::Bytes& packet)
    {
        uint8_t* output = nullptr;
        uint32_t size = 0;
        mppc_decompress(context.get(), packet.data(), packet.size(), &output, &size,
                        PACKET_COMPRESSED | PACKET_AT_FRONT);
        return {output, size};
    }

    std::unique_ptr<MPPC_CONTEXT, void (*)(MPPC_CONTEXT*)> context;
    // Packed data can grow: MPPC spends up to 9 bits on a byte, which makes 9,000 bytes of 8,000.
    base::Bytes room = base::Bytes(2 * kPacketSize);
};

std::vector<base::Bytes> plainPackets()
{
    // Makes 32,000 moves for 512,000 bytes, so a frame must have at least 16 bytes, or the loop
    // would run past the end. The cuts pay no heed to where frames begin.
    const base::Bytes frames = bench::framesOfMoves(kPackets * kPacketSize / 16);
    std::vector<base::Bytes> packets;
    for (auto at = frames.begin(); packets.size() < kPackets; at += kPacketSize)
        packets.emplace_back(at, at + kPacketSize);
    return packets;
}

/// Both decoders get the same bytes.
std::vector<base::Bytes> compressedPackets()
{
    std::vector<base::Bytes> packets = plainPackets();
    for (base::Bytes& packet : packets) {
        FreeRdp coder(true);
        const base::ByteView compressed = coder.compress(packet);
        // Copied while the coder still lives, since the view is into its buffer.
        packet.assign(compressed.begin(), compressed.end());
    }
    return packets;
}

/// `work` answers the size of what it made of a packet.
void runOver(benchmark::State& state, std::vector<base::Bytes> packets, auto work)
{
    size_t done = 0;
    size_t made = 0;
    for (auto _ : state)
        made += work(packets[done++ % packets.size()]);
    // Counts unpacked bytes in both directions, so that the speeds of packing and unpacking can be
    // set side by side.
    state.SetBytesProcessed(static_cast<int64_t>(done * kPacketSize));
    state.counters["output_size"] = static_cast<double>(made) / static_cast<double>(done);
}

void Decompress_Ours(benchmark::State& state)
{
    Octets buffer;
    runOver(state, compressedPackets(), [&](const base::Bytes& packet) {
        // A new decoder for each packet, matching the new coder that made it. The buffer is
        // refilled each time because Update leaves the result in it.
        GNET::Decompress().Update(buffer.replace(packet.data(), packet.size()));
        return buffer.size();
    });
}
BENCHMARK(Decompress_Ours);

void Decompress_FreeRdp(benchmark::State& state)
{
    FreeRdp decoder(false);
    runOver(state, compressedPackets(), [&](base::Bytes& packet) { return decoder.decompress(packet).size(); });
}
BENCHMARK(Decompress_FreeRdp);

void Compress_Ours(benchmark::State& state)
{
    GNET::Compress coder;
    runOver(state, plainPackets(), [&](const base::Bytes& packet) {
        // Final works in place, so each round packs a copy and the copying is part of the time.
        Octets buffer(packet);
        coder.Final(buffer);
        return buffer.size();
    });
}
BENCHMARK(Compress_Ours);

void Compress_FreeRdp(benchmark::State& state)
{
    FreeRdp coder(true);
    runOver(state, plainPackets(), [&](base::Bytes& packet) { return coder.compress(packet).size(); });
}
BENCHMARK(Compress_FreeRdp);

} // namespace

#else

void Transforms(benchmark::State& state)
{
    state.SkipWithError("this release of Debian has no FreeRDP 2 to compare with");
}
BENCHMARK(Transforms);

#endif
