#pragma once

#include "base/bytes.h"

#include <map>
#include <string>

namespace PFS {

/// Four characters that name how a file is packed, the first in the lowest byte; 0 for a file stored as is.
using TSID = uint32_t;

consteval TSID makeTsid(const char (&name)[5])
{
    return name[0] | name[1] << 8 | name[2] << 16 | name[3] << 24;
}

constexpr TSID kTsidBinaryXml = makeTsid("X2O ");
constexpr TSID kTsidPackageDeflated = makeTsid("ZPD "); ///< deflated data that a package takes as its entry's own
constexpr TSID kTsidPatch = makeTsid("BDF ");

/// Binary XML is read as it is, so it needs no decoding either.
constexpr bool needsDecoding(TSID tsid)
{
    return tsid != 0 && tsid != kTsidBinaryXml;
}

/// What a file system knows about one file.
struct CMetaInfo {
    uint64_t fileHash = 0; ///< of the original content
    uint64_t filePathHash = 0;
    std::wstring fileDownloadURI;
    uint64_t fileSize = 0;
    int method = 0;
    TSID tsid = 0;
    uint32_t crc32 = 0;
    uint64_t fileSize2 = 0; ///< of the stored form
    uint64_t fileHash2 = 0;

    uint64_t GetFilePfsxAttributes() const { return uint64_t{crc32} << 32 | tsid; }
    void SetFilePfsxAttributes(uint64_t attributes)
    {
        tsid = static_cast<TSID>(attributes);
        crc32 = attributes >> 32;
    }

    /// Whether the record says nothing about the stored form.
    bool IsV10() const { return fileSize2 == 0 && fileHash2 == 0; }

    bool operator==(const CMetaInfo&) const = default;
};

/// By path inside the file system, starting with "/".
using MetaMap = std::map<std::wstring, CMetaInfo, std::less<>>;

} // namespace PFS
