/*
 * Turns an entry's content into a PackedEntry, its record together with the bytes to store. Both
 * routes for changed content start in packStored, which finds size and CRC; packByMethod may then
 * swap in a deflated copy, while packAsIs may declare the same bytes to be a stream deflated
 * beforehand. packUnchanged takes data and local extra field from the old archive instead.
 */
#include "pfs/zip/packing.h"

#include "pfs/meta/file_hash.h"
#include "pfs/zip/deflated_file.h"

namespace ZIPFILE {
namespace {

using namespace PFS;

constexpr int kFastestCompression = 1;

/// Of the rest of the file; nothing if that can't be read.
std::optional<uint32_t> crcOf(CBaseFile& file)
{
    helper::CCRC32 crc;
    const bool isRead = readInChunks(file, [&](base::ByteView chunk) {
        crc.Update(chunk);
        return true;
    });
    return isRead ? std::optional(crc.value()) : std::nullopt;
}

uint32_t sizeOf(CBaseFile& file)
{
    const uint64_t size = file.GetSize();
    require(size != CBaseFile::kNoSize);
    if (size > CDataBlock::kMaxSize)
        throw CZipWriteError{EC_FILE_TOO_LARGE};
    return size;
}

// An entry without new content is packed as empty, so one that still lives in the archive has to
// go through packUnchanged.
std::shared_ptr<CBaseFile> openNewContent(const EditableEntry& entry)
{
    if (!entry.newContent)
        return std::make_shared<CImageFile>();
    auto file = std::make_shared<PFSX::CNativeFile>();
    require(file->Open(entry.newContent->GetFileName()));
    return file;
}

std::shared_ptr<CBaseFile> deflatedCopy(CBaseFile& plain)
{
    auto copy = std::make_shared<CTempFile>();
    helper::CZipStreamDeflate deflater(kFastestCompression);
    CDataBlock piece;
    // The CRC pass has left the plain file at its end, hence the seek.
    require(copy->Open() && plain.Seek(0, FSM_SET) == 0 && readInChunks(plain, [&](base::ByteView chunk) {
                deflater.feed(chunk, piece);
                return writeAll(*copy, piece.bytes());
            }));
    // Brings out what the deflater still holds back; without it the stream would have no end.
    deflater.End(piece);
    require(writeAll(*copy, piece.bytes()));
    return copy;
}

PackedEntry packStored(const EditableEntry& entry)
{
    PackedEntry packed{.record = entry.record, .file = openNewContent(entry)};
    const uint32_t size = sizeOf(*packed.file);
    const auto crc = crcOf(*packed.file);
    require(crc.has_value());

    EntryFields& fields = packed.record.header.fields;
    // Only the name's encoding outlives the old content. Other bits, such as kHasDescriptor, spoke
    // of data that is now replaced.
    fields.flags &= kNameIsUtf8;
    fields.method = kStored;
    fields.crc32 = *crc;
    fields.originalSize = fields.compressedSize = size;
    fields.extraLength = 0; // what the extra field said was about the old content
    packed.record.extra.clear();
    return packed;
}

} // namespace

std::optional<CMetaInfo> describeDeflated(const EditableEntry& entry, const CMetaInfo& record)
{
    PFSX::CNativeFile content;
    if (record.tsid != kTsidPackageDeflated || !entry.newContent || !content.Open(entry.newContent->GetFileName()))
        return std::nullopt;

    PFSX::CZipReadFile plain(content, CBaseFile::kNoSize, true);
    const auto crc = crcOf(plain);
    CMetaInfo found = record;
    // crcOf has read the stream to its end, so the position is the inflated size. Both this and
    // hasEnded must be asked before the rewind for the hash, as they tell of the pass just made.
    found.fileSize = plain.GetPos();
    if (!crc || !plain.hasEnded() || found.fileSize > CDataBlock::kMaxSize || plain.Seek(0, FSM_SET) != 0 ||
        !CFileMetaInfo::GetFileHashMethod().MakeFileHash(plain, found.fileHash))
        return std::nullopt;
    // Plain content may well begin like a stream, so only the record can tell.
    if ((record.fileSize != 0 || record.fileHash != 0) && found != record)
        return std::nullopt;
    // Filled in after the comparison, so a new CRC can't make the file differ from its record.
    found.crc32 = *crc;
    return found;
}

uint64_t newSizeOf(const EditableEntry& entry)
{
    return sizeOf(*openNewContent(entry));
}

PackedEntry packByMethod(const EditableEntry& entry)
{
    PackedEntry packed = packStored(entry);
    EntryFields& fields = packed.record.header.fields;
    // An empty file is always stored, which says nothing about what comes into it later.
    const EntryFields& present = entry.record.header.fields;
    const bool isKeptStored = present.method == kStored && present.originalSize > 0;
    // A stored entry of 10 bytes stays stored when it grows to 500, but one that was empty is
    // deflated. The deflated form is taken even where it is the larger one.
    if (fields.originalSize > 0 && !isKeptStored) {
        packed.file = deflatedCopy(*packed.file);
        fields.method = kDeflated;
        fields.compressedSize = sizeOf(*packed.file);
    }
    return packed;
}

PackedEntry packAsIs(const EditableEntry& entry, const CMetaInfo& record)
{
    PackedEntry packed = packStored(entry);
    // The bytes and the compressed size stay as packStored left them; CRC and original size must
    // now be those of the inflated file.
    if (const auto original = describeDeflated(entry, record)) {
        EntryFields& fields = packed.record.header.fields;
        fields.method = kDeflated;
        fields.crc32 = original->crc32;
        fields.originalSize = original->fileSize;
    }
    return packed;
}

PackedEntry packUnchanged(const CImageData& archive, const CFileCentral& record)
{
    const auto data = storedBytes(archive, record.place());
    if (!data)
        throw CZipWriteError{EC_DAMAGED_DATA};
    // storedBytes has already read this header, so the optional holds a value. The local extra
    // field lies right before the data, which is why stepping back by its length finds it.
    const size_t extraLength = recordAt<CFileHeader>(archive.bytes(), record.header.headerOffset)->fields.extraLength;
    return {.record = record, .localExtra = std::string(data->GetData() - extraLength, data->GetData()), .data = *data};
}

} // namespace ZIPFILE
