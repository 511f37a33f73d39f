#pragma once

#include "pfs/image_data.h"

#include <optional>
#include <string>

// The records of a ZIP archive without the 64-bit extension, as they lie in the file.
namespace ZIPFILE {

struct Signatures {
    uint32_t localHeader;
    uint32_t central;
    uint32_t end;
};

constexpr Signatures kZipSignatures = {0x04034B50, 0x02014B50, 0x06054B50};
/// Our own packages differ in nothing else: "PFSH", "PFSF", "PFSD".
constexpr Signatures kOwnSignatures = {0x48534650, 0x46534650, 0x44534650};

/// Comes between the directory and the end record where there are more entries than that can count.
constexpr uint32_t k64BitEndSignature = 0x06064B50;
constexpr uint32_t kToldBy64BitRecord = 0xFFFFFFFF;

constexpr uint16_t kStored = 0;
constexpr uint16_t kDeflated = 8;

constexpr uint16_t kHasDescriptor = 0x0008; ///< CRC and sizes follow the data
constexpr uint16_t kNameIsUtf8 = 0x0800;

/// What the local header and the central record both say.
struct [[gnu::packed]] EntryFields {
    uint16_t versionNeeded = 20;
    uint16_t flags = 0;
    uint16_t method = kDeflated;
    uint16_t time = 0;
    uint16_t date = 0;
    uint32_t crc32 = 0;
    uint32_t compressedSize = 0;
    uint32_t originalSize = 0;
    uint16_t nameLength = 0;
    uint16_t extraLength = 0;
};

/// Followed by the name, the extra field and the entry's data.
struct [[gnu::packed]] CFileHeader {
    uint32_t signature = 0;
    EntryFields fields;
};

/// Followed by the name, the extra field and the comment.
struct [[gnu::packed]] CentralHeader {
    uint32_t signature = 0;
    uint16_t versionMadeBy = 0x0B14;
    EntryFields fields;
    uint16_t commentLength = 0;
    uint16_t diskNumber = 0;
    uint16_t internalAttributes = 0;
    uint32_t externalAttributes = 0;
    uint32_t headerOffset = 0;
};

/// Followed by the archive's comment.
struct [[gnu::packed]] CDirCentral {
    uint32_t signature = 0;
    uint16_t diskNumber = 0;
    uint16_t directoryDisk = 0;
    uint16_t entriesOnDisk = 0;
    uint16_t totalEntries = 0;
    uint32_t directorySize = 0;
    uint32_t directoryOffset = 0;
    uint16_t commentLength = 0;
};

static_assert(sizeof(CFileHeader) == 30 && sizeof(CentralHeader) == 46 && sizeof(CDirCentral) == 22);

/// Nothing when the record would reach past the end.
template <class Record>
std::optional<Record> recordAt(base::ByteView archive, uint64_t offset)
{
    if (offset + sizeof(Record) > archive.size())
        return std::nullopt;
    Record record;
    std::memcpy(&record, archive.data() + offset, sizeof record);
    return record;
}

template <class Record>
base::ByteView bytesOfRecord(const Record& record)
{
    return {reinterpret_cast<const uint8_t*>(&record), sizeof record};
}

} // namespace ZIPFILE
