#include "pfs/zip/commit.h"

#include "pfs/meta/meta_file.h"
#include "pfs/native/file_io.h"
#include "pfs/out_log.h"
#include "pfs/zip/deflate.h"
#include "pfs/zip/directory.h"
#include "pfs/zip/packing.h"

#include <cerrno>
#include <utility>

namespace ZIPFILE {
namespace {

using namespace PFS;

constexpr uint64_t kAlwaysCompactBelow = 10 << 20;
constexpr uint64_t kMostDeadSpace = 3 << 20;
constexpr uint64_t kUselessGap = 32;
constexpr uint64_t kLongestDescriptor = 24;
/// A write that stays inside one page happens whole or not at all when the process is killed.
constexpr uint64_t kPageSize = 4096;

const Signatures& signaturesFor(const Changes& changes)
{
    return changes.ownFormat ? kOwnSignatures : kZipSignatures;
}

PackedEntry packChanged(const Changes& changes, const std::wstring& name, const EditableEntry& entry)
{
    const std::wstring path = L'/' + name;
    if (!changes.ownFormat || path == kMetaFileName)
        return packByMethod(entry);
    const auto record = changes.meta.find(path);
    return packAsIs(entry, record == changes.meta.end() ? CMetaInfo() : record->second);
}

void logChangedFiles(const Changes& changes)
{
    const auto isChanged = [](const auto& named) { return !named.second->isUnchanged(); };
    outLog().Print(L"INFO: %u modified files is committing.\n",
                   static_cast<unsigned>(std::ranges::count_if(changes.entries, isChanged)));
}

void writeWholeArchive(const Changes& changes, CBaseFile& target)
{
    // What changes most often comes last: the changed files, and after them the meta files.
    std::vector<const EntryMap::value_type*> order;
    for (const auto& named : changes.entries)
        order.push_back(&named);
    std::ranges::stable_sort(order, {}, [](const EntryMap::value_type* named) {
        return named->second->isUnchanged() ? 0 : named->first.starts_with(L'.') ? 2 : 1;
    });

    CFileWriter writer(target, signaturesFor(changes));
    uint64_t offset = 0;
    for (const auto* named : order) {
        const auto& [name, entry] = *named;
        const PackedEntry packed =
            entry->isUnchanged() ? packUnchanged(changes.archive, entry->record) : packChanged(changes, name, *entry);
        writer.WriteNextCentral(packed, offset);
        offset += packed.sizeInArchive();
    }
    writer.WriteEnd(offset);
}

/// The room in an archive that its present directory doesn't lead to. Entries that are removed or replaced by this
/// commit still count as used: they must stay readable if it fails.
class FreeSpace {
public:
    FreeSpace(const CImageData& archive, const CDirCentral& end) : m_tail(archive.GetSize())
    {
        std::vector<std::pair<uint64_t, uint64_t>> used = {{uint64_t{end.directoryOffset}, m_tail}};
        ParseFileCentral(archive.bytes(), end, [&](const DirectoryRecord& record) {
            const EntryPlace place = EntryPlace::of(record.header);
            if (const auto data = storedBytes(archive, place)) {
                const uint64_t descriptor = record.header.fields.flags & kHasDescriptor ? kLongestDescriptor : 0;
                const uint64_t dataOffset = data->GetData() - archive.GetData();
                used.emplace_back(place.headerOffset, dataOffset + data->GetSize() + descriptor);
            }
        });
        std::ranges::sort(used);
        uint64_t reached = 0;
        for (const auto& [first, last] : used) {
            if (first > reached)
                addGap(reached, first - reached);
            reached = std::max(reached, last);
        }
    }

    /// From the smallest gap that is large enough, else from the end.
    uint64_t take(uint64_t size)
    {
        const auto gap = m_gaps.lower_bound(size);
        if (gap == m_gaps.end())
            return std::exchange(m_tail, m_tail + size);
        const auto [room, offset] = *gap;
        m_gaps.erase(gap);
        addGap(offset + size, room - size);
        return offset;
    }

    uint64_t tail() const { return m_tail; }

private:
    void addGap(uint64_t offset, uint64_t size)
    {
        if (size > kUselessGap)
            m_gaps.emplace(size, offset);
    }

    std::multimap<uint64_t, uint64_t> m_gaps; ///< offsets by size
    uint64_t m_tail;
};

/// The most that the changed entries and a new directory can add to the archive.
uint64_t growthBound(const Changes& changes)
{
    uint64_t bound = sizeof(CDirCentral);
    for (const auto& [name, entry] : changes.entries) {
        const CFileCentral& record = entry->record;
        bound += sizeof(CentralHeader) + record.name.size() + record.extra.size() + record.comment.size();
        if (!entry->isUnchanged())
            bound += sizeof(CFileHeader) + record.name.size() + helper::CZipStreamDeflate::Bound(newSizeOf(*entry));
    }
    return bound;
}

/// The archive's present directory, if it shares one page with an end record.
std::optional<CImageData> shortDirectory(const CImageData& archive)
{
    const CDirCentral end = findEndRecord(archive.bytes()).value();
    uint64_t size = 0;
    ParseFileCentral(archive.bytes(), end, [&](const DirectoryRecord& record) {
        size += sizeof(CentralHeader) + record.name.size() + record.extra.size() + record.comment.size();
    });
    if (size + sizeof end > kPageSize)
        return std::nullopt;
    return archive.slice(end.directoryOffset, size);
}

/// Readers take the last end record in the file. One that is put beyond all that will be written keeps the old
/// directory in force until the file is cut behind the new one. Other programs than ours also need the directory
/// right before it.
void writeGuard(const CImageData& archive, CDirCentral end, uint64_t beyond, CFileWriter& writer)
{
    const uint64_t offset = (beyond + kPageSize - 1) / kPageSize * kPageSize;
    CDataBlock guard;
    if (const auto directory = shortDirectory(archive)) {
        guard.Append(directory->bytes());
        end.directoryOffset = offset;
        end.directorySize = guard.GetSize();
    }
    end.commentLength = 0;
    guard.Append(bytesOfRecord(end));
    writer.writeAt(offset, guard.bytes());
}

void writeInPlace(const Changes& changes, CBaseFile& archive)
{
    const CDirCentral oldEnd = findEndRecord(changes.archive.bytes()).value();
    FreeSpace space(changes.archive, oldEnd);
    CFileWriter writer(archive, signaturesFor(changes));

    writeGuard(changes.archive, oldEnd, space.tail() + growthBound(changes), writer);
    require(archive.sync());

    for (const auto& [name, entry] : changes.entries) {
        if (entry->isUnchanged()) {
            writer.AddFileCentral(entry->record);
        } else {
            const PackedEntry packed = packChanged(changes, name, *entry);
            writer.WriteNextCentral(packed, space.take(packed.sizeInArchive()));
        }
    }
    writer.WriteEnd(space.tail());
    require(archive.sync() && archive.SetEnd());
    archive.sync();
}

/// Runs one of the two strategies, and answers its code.
int attempt(void (*strategy)(const Changes&, CBaseFile&), const Changes& changes, CBaseFile& target,
            const Accept& accept)
{
    logChangedFiles(changes);
    try {
        strategy(changes, target);
        return accept(target);
    } catch (const CZipWriteError& error) {
        outLog().Print(L"ERROR: - CZipWriteError occurred(%d).\n", error.code);
        return error.code;
    } catch (const std::bad_alloc&) {
        return ENOMEM;
    }
}

} // namespace

bool deservesCompaction(const Changes& changes)
{
    uint64_t kept = 0;
    for (const auto& [name, entry] : changes.entries)
        kept += entry->isUnchanged() ? entry->record.header.fields.compressedSize : 0;
    const uint64_t size = changes.archive.GetSize();
    return size < kAlwaysCompactBelow || size / 2 > kept || size > kept + kMostDeadSpace ||
           (!changes.ownFormat && !shortDirectory(changes.archive));
}

int compact(const Changes& changes, const std::wstring& nativePath, const Accept& accept)
{
    outLog().Print(L"INFO: Compact BEGIN\n");
    const int code = CFileIO::replaceFile(
        nativePath, [&](CBaseFile& file) { return attempt(writeWholeArchive, changes, file, accept); });
    outLog().Print(L"INFO: Compact END\n");
    return code;
}

int updateInPlace(const Changes& changes, CBaseFile& archive, const Accept& accept)
{
    outLog().Print(L"INFO: UnCompact BEGIN\n");
    const int code = attempt(writeInPlace, changes, archive, accept);
    if (code != EC_SUCCESS && archive.Seek(changes.archive.GetSize(), FSM_SET) >= 0)
        archive.SetEnd();
    outLog().Print(L"INFO: UnCompact END\n");
    return code;
}

} // namespace ZIPFILE
