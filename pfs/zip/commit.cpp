#include "pfs/zip/commit.h"

#include "pfs/meta/meta_file.h"
#include "pfs/native/file_io.h"
#include "pfs/out_log.h"
#include "pfs/zip/deflated_file.h"
#include "pfs/zip/directory.h"
#include "pfs/zip/writer.h"

#include <utility>

namespace ZIPFILE {
namespace {

using namespace PFS;

constexpr uint64_t kAlwaysCompactBelow = 10 << 20;
constexpr uint64_t kMostDeadSpace = 3 << 20;
constexpr uint64_t kUselessGap = 32;
constexpr uint64_t kLongestDescriptor = 24;
constexpr int kFastestCompression = 1;

const Signatures& signaturesFor(const Changes& changes)
{
    return changes.ownFormat ? kOwnSignatures : kZipSignatures;
}

PFS::CImageData contentOf(const EditableEntry& entry)
{
    if (!entry.newContent)
        return {};
    PFSX::CNativeFile file;
    require(file.Open(entry.newContent->GetFileName()));
    if (file.GetSize() > CDataBlock::kMaxSize)
        throw CZipWriteError{EC_FILE_TOO_LARGE};
    const auto content = wholeImage(file);
    require(content.has_value());
    return *content;
}

/// Fills in the CRC and size of what `deflated` inflates to; false if it is no whole stream.
bool describeDeflated(const CImageData& deflated, EntryFields& fields)
{
    CImageFile source(deflated);
    PFSX::CZipReadFile plain(source, CBaseFile::kNoSize, true);
    helper::CCRC32 crc;
    readInChunks(plain, [&](base::ByteView chunk) {
        crc.Update(chunk);
        return true;
    });
    if (!plain.hasEnded() || static_cast<uint64_t>(plain.GetPos()) > CDataBlock::kMaxSize)
        return false;
    fields.crc32 = crc.value();
    fields.originalSize = plain.GetPos();
    return true;
}

/// In our own format files are stored as they come, deflated beforehand or not; in a ZIP they keep their method.
PackedEntry packChanged(const Changes& changes, const std::wstring& name, const EditableEntry& entry)
{
    PackedEntry packed{.record = entry.record, .data = contentOf(entry)};
    EntryFields& fields = packed.record.header.fields;
    fields.flags &= kNameIsUtf8;
    fields.extraLength = 0; // what the extra field said was about the old content
    packed.record.extra.clear();

    const std::wstring path = L'/' + name;
    const bool takenAsIs = changes.ownFormat && path != kMetaFileName;
    const auto meta = changes.meta.find(path);
    if (takenAsIs && meta != changes.meta.end() && meta->second.tsid == kTsidPackageDeflated &&
        describeDeflated(packed.data, fields)) {
        fields.method = kDeflated;
    } else {
        const base::ByteView plain = packed.data.bytes();
        fields.crc32 = helper::CCRC32().Update(plain);
        fields.originalSize = plain.size();
        fields.method = takenAsIs || plain.empty() || fields.method == kStored ? kStored : kDeflated;
        if (fields.method == kDeflated)
            packed.data = CImageData(helper::deflateAll(plain, kFastestCompression));
    }
    fields.compressedSize = packed.data.GetSize();
    return packed;
}

PackedEntry packUnchanged(const CImageData& archive, const CFileCentral& record)
{
    const auto data = storedBytes(archive, record.place());
    if (!data)
        throw CZipWriteError{EC_DAMAGED_DATA};
    const size_t extraLength = recordAt<CFileHeader>(archive.bytes(), record.header.headerOffset)->fields.extraLength;
    return {record, std::string(data->GetData() - extraLength, data->GetData()), *data};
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
            bound += sizeof(CFileHeader) + record.name.size() +
                     helper::CZipStreamDeflate::Bound(contentOf(*entry).GetSize());
    }
    return bound;
}

void writeInPlace(const Changes& changes, CBaseFile& archive)
{
    CDirCentral oldEnd = findEndRecord(changes.archive.bytes()).value();
    FreeSpace space(changes.archive, oldEnd);
    CFileWriter writer(archive, signaturesFor(changes));

    // Readers take the last end record in the file. A copy of the old one, put beyond all that will be written, keeps
    // the old directory in force until the file is cut behind the new one.
    oldEnd.commentLength = 0;
    writer.writeAt(space.tail() + growthBound(changes), bytesOfRecord(oldEnd));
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
int attempt(void (*strategy)(const Changes&, CBaseFile&), const Changes& changes, CBaseFile& target)
{
    logChangedFiles(changes);
    try {
        strategy(changes, target);
        return EC_SUCCESS;
    } catch (const CZipWriteError& error) {
        outLog().Print(L"ERROR: - CZipWriteError occurred(%d).\n", error.code);
        return error.code;
    }
}

} // namespace

bool deservesCompaction(const Changes& changes)
{
    uint64_t kept = 0;
    for (const auto& [name, entry] : changes.entries)
        kept += entry->isUnchanged() ? entry->record.header.fields.compressedSize : 0;
    const uint64_t size = changes.archive.GetSize();
    return size < kAlwaysCompactBelow || size / 2 > kept || size > kept + kMostDeadSpace;
}

int compact(const Changes& changes, const std::wstring& nativePath)
{
    outLog().Print(L"INFO: Compact BEGIN\n");
    const int code =
        CFileIO::replaceFile(nativePath, [&](CBaseFile& file) { return attempt(writeWholeArchive, changes, file); });
    outLog().Print(L"INFO: Compact END\n");
    return code;
}

int updateInPlace(const Changes& changes, CBaseFile& archive)
{
    outLog().Print(L"INFO: UnCompact BEGIN\n");
    const int code = attempt(writeInPlace, changes, archive);
    if (code != EC_SUCCESS && archive.Seek(changes.archive.GetSize(), FSM_SET) >= 0)
        archive.SetEnd();
    outLog().Print(L"INFO: UnCompact END\n");
    return code;
}

} // namespace ZIPFILE
