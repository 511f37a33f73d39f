/*
 * Turns a map of meta records into its file form and back. Writing puts a plain header first and
 * then sends each name and record through a deflating stream; reading checks the header, inflates
 * the rest and rebuilds the map. Names are stored relative to the one before, so both sides go
 * through the records in map order and carry the previous name along. Stream errors arrive as
 * exceptions and leave as a false result with the last error. The block variants put a memory file
 * around the same code.
 */
#include "pfs/meta/meta_file.h"

#include "base/utf8.h"
#include "pfs/file_stream.h"
#include "pfs/memory_file.h"
#include "pfs/zip/deflated_file.h"

#include <cerrno>

namespace PFS {
namespace {

/// As it lies in the file.
struct Header {
    uint16_t magic = 0x464D; // "MF"
    uint16_t version = 0;
    uint16_t size = 16;
    uint8_t alwaysZero = 0;
    uint8_t alwaysOne = 1;
    uint32_t recordCount = 0;
    uint32_t reserved = 0;

    bool isValid() const
    {
        // The version isn't looked at here, so that a well-formed file of an unknown version gets
        // an error of its own in `DoRead`.
        const Header model;
        return magic == model.magic && size == model.size && alwaysZero == 0 && alwaysOne == 1;
    }
};
static_assert(sizeof(Header) == 16);

constexpr int kBestCompression = 9;
constexpr size_t kLongestName = 0x10000; // "/" and the longest name in a package
/// Shared starts and deflate together could make gigabytes of names from a few kilobytes.
constexpr uint64_t kMostCharactersPerByte = 1000;
/// Padding makes a file larger at no cost, so there are limits whatever its size, far above any game's needs.
constexpr uint64_t kMostCharacters = 16 << 20;
constexpr uint32_t kMostRecords = 500'000;

// A name that begins like the one before is stored as the mark, the length of the shared start, and the rest. The
// length counts UTF-16 units, so it may end inside a character.
constexpr char16_t kSharedStartMark = u'*';
constexpr size_t kShortestSharedStart = 5;

bool isSupported(uint16_t version)
{
    return version == kMetaVersion10 || version == kMetaVersion11;
}

std::u16string abbreviate(const std::u16string& name, std::u16string_view previous)
{
    const size_t shared = std::ranges::mismatch(name, previous).in1 - name.begin();
    if (shared < kShortestSharedStart)
        return name;
    // "/data/b.xml" after "/data/a.xml" shares 6 units and becomes the mark, 6 and "b.xml": 7
    // units instead of 11.
    return std::u16string{kSharedStartMark, static_cast<char16_t>(shared)} + name.substr(shared);
}

/// Turns the previous record's name into the next one's.
void readName(const CFileStream& stream, std::u16string& name)
{
    // Checked first: a few deflated bytes can stand for gigabytes.
    const uint32_t size = stream.pop_size();
    if (size > 2 * kLongestName)
        throw CFileStreamException();
    // An odd size needs room for its last byte, which is then dropped: 5 bytes are read into 3
    // units, of which 2 stay.
    std::u16string stored((size + 1) / 2, u'\0');
    stream.pop_byte(stored.data(), size);
    stored.resize(size / 2);

    if (!stored.starts_with(kSharedStartMark)) {
        name = std::move(stored);
        return;
    }
    // The shared start can't be longer than the name it is taken from; `resize` would pad it with
    // null characters.
    if (stored.size() < 2 || static_cast<size_t>(stored[1]) > name.size())
        throw CFileStreamException();
    name.resize(stored[1]);
    name.append(stored, 2);
    if (name.size() > kLongestName)
        throw CFileStreamException();
}

void writeRecord(CFileStream& stream, const CMetaInfo& meta, uint16_t version)
{
    stream.push_byte_8(meta.method);
    stream.push_byte_64(meta.fileHash);
    stream.push_byte_64(meta.GetFilePfsxAttributes());
    stream.push_size(meta.fileSize);
    // The reader makes the same test on the `tsid` it has just read, so the attributes must come
    // before these two fields.
    if (version == kMetaVersion11 && needsDecoding(meta.tsid)) {
        stream.push_size(meta.fileSize2);
        stream.push_byte_64(meta.fileHash2);
    }
}

CMetaInfo readRecord(const CFileStream& stream, uint16_t version)
{
    CMetaInfo meta;
    meta.method = stream.pop_byte_8();
    meta.fileHash = stream.pop_byte_64();
    meta.SetFilePfsxAttributes(stream.pop_byte_64());
    meta.fileSize = stream.pop_size();
    if (version == kMetaVersion11) {
        const bool isStored = needsDecoding(meta.tsid);
        // A file stored as is has only one form, so its size and hash are repeated instead of
        // being read. Under version 1.0 both fields stay 0, which is what `IsV10` looks for.
        meta.fileSize2 = isStored ? stream.pop_size() : meta.fileSize;
        meta.fileHash2 = isStored ? stream.pop_byte_64() : meta.fileHash;
    }
    return meta;
}

} // namespace

bool CMetaFileWrite::DoWriteByVersion(CBaseFile& file, const MetaMap& records, uint16_t version)
{
    if (!isSupported(version))
        return report(EC_META_VERSION);
    try {
        const Header header{.version = version, .recordCount = static_cast<uint32_t>(records.size())};
        CFileStream(file).push_byte(&header, sizeof header);

        PFSX::CZipWriteFile body(file, kBestCompression);
        CFileStream stream(body);
        std::u16string previous;
        for (const auto& [path, meta] : records) {
            std::u16string name = base::toUtf16(path);
            stream << base::fromUtf16(abbreviate(name, previous));
            writeRecord(stream, meta, version);
            previous = std::move(name);
        }
        if (body.SetEnd())
            return true;
    } catch (const CFileStreamException&) {
    }
    return report(lastErrorOr(EIO));
}

bool CMetaDataWrite::DoWriteByVersion(CDataBlock& block, const MetaMap& records, uint16_t version)
{
    // Written apart first, so a failure leaves the caller's block unchanged.
    CDataFile file;
    if (!CMetaFileWrite::DoWriteByVersion(file, records, version))
        return false;
    block.Append(file.block());
    return true;
}

bool CMetaFileRead::DoRead(CBaseFile& file, MetaMap& records)
{
    Header header;
    if (file.Read(&header, sizeof header) != sizeof header || !header.isValid())
        return report(EC_META_DAMAGED);
    if (!isSupported(header.version))
        return report(EC_META_VERSION);
    if (header.recordCount == 0)
        return report(EC_SUCCESS);
    const uint64_t fileSize = file.GetSize();
    try {
        PFSX::CZipReadFile body(file, CBaseFile::kNoSize, true);
        const CFileStream stream(body);
        std::u16string name;
        uint64_t characters = 0;
        for (uint32_t i = 0; i < header.recordCount; ++i) {
            readName(stream, name);
            characters += name.size();
            // Tested before the record is stored. A file of 4,096 bytes may hold up to 4,096,999
            // characters, while one of 20,000 bytes already meets the fixed limit of 16,777,216.
            // The 500,001st record is refused.
            if (characters / kMostCharactersPerByte > fileSize || characters > kMostCharacters || i == kMostRecords)
                return report(EC_META_DAMAGED);
            records.try_emplace(records.end(), base::fromUtf16(name), readRecord(stream, header.version));
        }
    } catch (const CFileStreamException&) {
        return report(EC_META_DAMAGED);
    }
    // A repeated name adds nothing to the map, so the count then falls short.
    return report(records.size() == header.recordCount ? EC_SUCCESS : EC_META_DAMAGED);
}

bool CMetaDataRead::DoRead(const CDataBlock& block, MetaMap& records)
{
    CImageFile file{CImageData(block)};
    return CMetaFileRead::DoRead(file, records);
}

} // namespace PFS
