/*
 * Compares mounting and reading a large zip package through our file system with libzip and plain
 * zlib. Package builds the archive once per process, mounts it at /p and remembers for each entry
 * its names, its size and its packed bytes. readAll() runs any reader over a list of entries and
 * checks the size of what came back, so the contenders differ only in the reader they pass.
 * MountSource supplies the file for mounting, and for cold runs drops it from the page cache
 * before each round.
 */
#include "base/utf8.h"
#include "pfs/digest.h"
#include "pfs/env.h"
#include "pfs/file.h"
#include "pfs/zip/deflate.h"
#include "pfs/zip/writer.h"

#include <benchmark/benchmark.h>
#include <fcntl.h>
#include <filesystem>
#include <random>
#include <unistd.h>
#include <zip.h>
#include <zlib.h>

using namespace PFS;
using namespace ZIPFILE;

namespace {

constexpr int kEntries = 50'000;
constexpr int kReadsPerRound = 2'000;
constexpr int kTables = 40;

/// A mounted package of 50,000 files of 2 to 18 KB; the even ones are stored, the odd ones deflated. Behind them are
/// some deflated tables of half a megabyte.
class Package {
public:
    // The same entry as each contender needs it: the name inside the archive for libzip, the
    // mounted path for our files, and the packed bytes for inflating without a lookup.
    struct Entry {
        std::string name;
        std::wstring path;
        CImageData stored;
        size_t size;
    };

    // Built on first use. The initialization of a local static is safe with two benchmark threads,
    // and the destructor removes the file at exit.
    static const Package& instance()
    {
        static const Package package;
        return package;
    }

    std::vector<Entry> tables() const { return {m_entries.begin() + kEntries, m_entries.end()}; }

    /// The same random choice for every contender. Copies, so that none of them waits for its own scattered names.
    std::vector<Entry> pick(bool deflated, unsigned seed) const
    {
        std::mt19937 random(seed);
        std::vector<Entry> picked(kReadsPerRound);
        for (Entry& entry : picked)
            entry = m_entries[random() % (kEntries / 2) * 2 + deflated];
        return picked;
    }

    // The process id keeps two runs at the same time from writing one file.
    const std::string path = std::filesystem::temp_directory_path() / ("pfs_bench_" + std::to_string(getpid()));

private:
    Package()
    {
        // Must be even, so that the remainder keeps the parity of the entry's number: entry 303
        // gets content 101, which is deflated. With 201, entry 201 would get content 0, which is
        // stored.
        constexpr int kDistinctContents = 202;
        std::vector<PackedEntry> contents;
        for (int i = 0; i < kDistinctContents; ++i)
            contents.push_back(makeContent(i, 2'000, 18'000));
        // The bounds differ by one, so the remainder is 0 and the size is always the least one.
        // The odd index makes it deflated.
        const PackedEntry table = makeContent(1, 500'000, 500'001);

        PFSX::CNativeFile file;
        file.Open(base::toWide(path), FM_ANEW, FA_READ_WRITE);
        CFileWriter writer(file, kZipSignatures);
        uint64_t offset = 0;
        std::vector<uint64_t> dataOffsets;
        for (int i = 0; i < kEntries + kTables; ++i) {
            PackedEntry entry = i < kEntries ? contents[i % kDistinctContents] : table;
            // Forty entries share a folder: entry 85 is model/role2/body/attack_85.png.
            entry.record.name = "model/role" + std::to_string(i / 40) + "/body/attack_" + std::to_string(i) + ".png";
            // The offset is still that of the entry's start here; it moves on only after the
            // write.
            writer.WriteNextCentral(entry, offset);
            offset += entry.sizeInArchive();
            // The data is the last part of an entry. One that starts at 1,000 and has 70 bytes of
            // header and 500 of data ends at 1,570, so its data is at 1,070.
            dataOffsets.push_back(offset - entry.data.GetSize());
            m_entries.push_back({entry.record.name, L"/p/" + base::toWide(entry.record.name), entry.data,
                                 entry.record.header.fields.originalSize});
        }
        writer.WriteEnd(offset);

        const CImageData archive = file.GetImage();
        // Replaces the bytes from memory by the same bytes in the package, so that inflating alone
        // reads from the archive too and not from the 202 contents made above.
        for (size_t i = 0; i < m_entries.size(); ++i)
            m_entries[i].stored = archive.slice(dataOffsets[i], m_entries[i].stored.GetSize());
        CEnv::Mount(L"/p", base::toWide(path), FST_RUN_ZIP, MT_NO_META);
    }

    ~Package() { std::filesystem::remove(path); }

    // The index seeds the generator, so a content is the same in every run, and its parity decides
    // between storing and deflating. `most` is exclusive and must be greater than `least`, or the
    // remainder would divide by zero.
    static PackedEntry makeContent(int index, size_t least, size_t most)
    {
        std::mt19937 random(index);
        std::string text;
        // Whole lines are added until the size is reached. A line has at most 17 characters, so
        // the text ends no more than 16 over.
        for (const size_t size = least + random() % (most - least); text.size() < size;)
            text += "<frame x=\"" + std::to_string(random() % 1000) + "\"/>\n";
        const bool deflated = index % 2;
        const auto plain = base::bytesOf(text);
        PackedEntry entry{.data = CImageData(deflated ? ZIPFILE::helper::deflateAll(plain, 6) : CDataBlock(plain))};
        // The checksum and the original size are those of the plain text; the compressed size is
        // that of the data as kept, which for stored entries is the same number.
        entry.record.header.fields = {.method = deflated ? kDeflated : kStored,
                                      .crc32 = crc32_nn(0, plain.data(), plain.size()),
                                      .compressedSize = static_cast<uint32_t>(entry.data.GetSize()),
                                      .originalSize = static_cast<uint32_t>(plain.size())};
        return entry;
    }

    std::vector<Entry> m_entries;
};

template <class Read>
void readAll(benchmark::State& state, const std::vector<Package::Entry>& entries, Read read)
{
    int64_t bytes = 0;
    for (auto _ : state) {
        for (const Package::Entry& entry : entries) {
            // Errors come out here as well: a reader that fails answers 0 or some other wrong
            // size.
            if (read(entry) != entry.size)
                return state.SkipWithError("an entry came back short");
            bytes += entry.size;
        }
    }
    state.SetBytesProcessed(bytes);
}

template <class Read>
void readRandomEntries(benchmark::State& state, bool deflated, Read read)
{
    // The thread's number is the seed, so two threads read different entries, while every
    // contender on one thread reads the same ones.
    readAll(state, Package::instance().pick(deflated, state.thread_index()), read);
}

size_t readThroughFiles(const Package::Entry& entry)
{
    return readFile(entry.path)->GetSize();
}

/// No lookup, straight from the mapped package.
size_t inflateByZlib(const Package::Entry& entry)
{
    // Left uninitialized, as filling it with zeros would be added to the time.
    const auto buffer = std::make_unique_for_overwrite<Bytef[]>(entry.size);
    z_stream stream = {.next_in = const_cast<Bytef*>(entry.stored.GetData()),
                       .avail_in = static_cast<uInt>(entry.stored.GetSize()),
                       .next_out = buffer.get(),
                       .avail_out = static_cast<uInt>(entry.size)};
    // Negative window bits mean raw deflate data, without the zlib header that zip entries don't
    // have.
    inflateInit2(&stream, -MAX_WBITS);
    // Input and output are both there in full, so one call is enough.
    inflate(&stream, Z_FINISH);
    inflateEnd(&stream);
    return stream.total_out;
}

/// A copy of the package that nothing else keeps in memory, or the package itself.
class MountSource {
public:
    explicit MountSource(bool cold) : m_cold(cold)
    {
        // Copied because the package is mounted in this process, and the kernel doesn't drop pages
        // that are mapped.
        if (cold)
            std::filesystem::copy_file(Package::instance().path, path());
    }

    ~MountSource()
    {
        if (m_cold)
            std::filesystem::remove(path());
    }

    std::string path() const { return Package::instance().path + (m_cold ? ".cold" : ""); }

    void prepareRound(benchmark::State& state) const
    {
        if (!m_cold)
            return;
        state.PauseTiming();
        const int descriptor = open(path().c_str(), O_RDONLY);
        fdatasync(descriptor); // only what is on the disk can be dropped
        // A length of 0 means up to the end of the file.
        posix_fadvise(descriptor, 0, 0, POSIX_FADV_DONTNEED);
        close(descriptor);
        state.ResumeTiming();
    }

private:
    bool m_cold;
};

void Mount(benchmark::State& state, bool cold)
{
    const MountSource source(cold);
    const std::wstring path = base::toWide(source.path());
    for (auto _ : state) {
        source.prepareRound(state);
        // Unmounting is in the time too, and it frees the place for the next round. It is tried
        // only if the mount succeeded.
        if (!CEnv::Mount(L"/again", path, FST_RUN_ZIP, MT_NO_META) || !CEnv::Unmount(L"/again", false))
            return state.SkipWithError("the package doesn't mount");
    }
}

void Mount_libzip(benchmark::State& state, bool cold)
{
    const MountSource source(cold);
    for (auto _ : state) {
        source.prepareRound(state);
        zip_t* archive = zip_open(source.path().c_str(), ZIP_RDONLY, nullptr);
        if (!archive)
            return state.SkipWithError("the package doesn't open");
        // Closes the archive without writing anything back.
        zip_discard(archive);
    }
}

void ReadEntries(benchmark::State& state, bool deflated)
{
    readRandomEntries(state, deflated, readThroughFiles);
}

void ReadEntries_libzip(benchmark::State& state, bool deflated)
{
    zip_t* archive = zip_open(Package::instance().path.c_str(), ZIP_RDONLY, nullptr);
    readRandomEntries(state, deflated, [archive](const Package::Entry& entry) {
        const auto buffer = std::make_unique_for_overwrite<char[]>(entry.size);
        zip_file_t* file = zip_fopen(archive, entry.name.c_str(), 0);
        // A failure answers -1, which as a size_t equals no entry's size, so readAll() reports it.
        const size_t count = zip_fread(file, buffer.get(), entry.size);
        zip_fclose(file);
        return count;
    });
    zip_discard(archive);
}

/// The bar for ReadEntries/deflated is twice this pace.
void ReadEntries_zlib(benchmark::State& state)
{
    readRandomEntries(state, true, inflateByZlib);
}

void ReadTables(benchmark::State& state)
{
    // A round inflates all 40 tables, about 20 MB.
    readAll(state, Package::instance().tables(), readThroughFiles);
}

void ReadTables_zlib(benchmark::State& state)
{
    readAll(state, Package::instance().tables(), inflateByZlib);
}

/// The same with our own inflating: what ReadEntries/deflated would take without the file system around it.
void ReadEntries_inflateOnly(benchmark::State& state)
{
    readRandomEntries(state, true, [](const Package::Entry& entry) {
        const auto buffer = std::make_unique_for_overwrite<uint8_t[]>(entry.size);
        // The buffer has exactly the original size; a failure becomes 0, which readAll() takes for
        // a short entry.
        return ZIPFILE::helper::InflateAll(entry.stored.bytes(), {buffer.get(), entry.size}) ? entry.size : 0;
    });
}

} // namespace

BENCHMARK_CAPTURE(Mount, warm, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Mount_libzip, warm, false)->Unit(benchmark::kMillisecond);
// The number of rounds is fixed because the library looks only at timed work when it chooses one,
// and here much of the work is done while the timer stands.
BENCHMARK_CAPTURE(Mount, cold, true)->Unit(benchmark::kMillisecond)->Iterations(10);
BENCHMARK_CAPTURE(Mount_libzip, cold, true)->Unit(benchmark::kMillisecond)->Iterations(10);
// Run with one thread and again with two, which read through the same mount.
BENCHMARK_CAPTURE(ReadEntries, stored, false)->Unit(benchmark::kMillisecond)->ThreadRange(1, 2);
BENCHMARK_CAPTURE(ReadEntries_libzip, stored, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ReadEntries, deflated, true)->Unit(benchmark::kMillisecond)->ThreadRange(1, 2);
BENCHMARK(ReadEntries_inflateOnly)->Unit(benchmark::kMillisecond);
BENCHMARK(ReadEntries_zlib)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ReadEntries_libzip, deflated, true)->Unit(benchmark::kMillisecond);
BENCHMARK(ReadTables)->Unit(benchmark::kMillisecond);
BENCHMARK(ReadTables_zlib)->Unit(benchmark::kMillisecond);
