#pragma once

#include "pfs/base_file.h"
#include "pfs/meta/meta_info.h"

// The file that keeps a file system's meta records: a 16-byte header, then the records as one raw deflate stream.
namespace PFS {

constexpr std::wstring_view kMetaFileName = L"/.files.meta";

constexpr uint16_t kMetaVersion10 = 0x0100;
constexpr uint16_t kMetaVersion11 = 0x0101; ///< adds the size and hash of a translated file's stored form

// All answer false with the last error.

/// Into an empty file.
struct CMetaFileWrite {
    static bool DoWriteByVersion(CBaseFile& file, const MetaMap& records, uint16_t version);
    static bool DoWrite(CBaseFile& file, const MetaMap& records)
    {
        return DoWriteByVersion(file, records, kMetaVersion10);
    }
};

/// To the end of a block.
struct CMetaDataWrite {
    static bool DoWriteByVersion(CDataBlock& block, const MetaMap& records, uint16_t version);
    static bool DoWrite(CDataBlock& block, const MetaMap& records)
    {
        return DoWriteByVersion(block, records, kMetaVersion10);
    }
};

/// Into an empty map. After a failure the records read until then stay.
struct CMetaFileRead {
    static bool DoRead(CBaseFile& file, MetaMap& records);
};

struct CMetaDataRead {
    static bool DoRead(const CDataBlock& block, MetaMap& records);
};

} // namespace PFS
