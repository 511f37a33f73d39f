#pragma once

#include "pfs/base_file.h"
#include "pfs/meta/meta_info.h"

// The file that keeps a file system's meta records: a 16-byte header, then the records as one raw deflate stream.
namespace PFS {

constexpr std::wstring_view kMetaFileName = L"/.files.meta";

constexpr uint16_t kMetaVersion10 = 0x0100;
constexpr uint16_t kMetaVersion11 = 0x0101; ///< adds the size and hash of a translated file's stored form

/// Into an empty file, or to the end of a block. False with the last error.
bool writeMetaFile(CBaseFile& file, const MetaMap& records, uint16_t version = kMetaVersion10);
bool writeMetaFile(CDataBlock& block, const MetaMap& records, uint16_t version = kMetaVersion10);

/// Into an empty map. False with the last error; the records read until then stay.
bool readMetaFile(CBaseFile& file, MetaMap& records);
bool readMetaFile(const CDataBlock& block, MetaMap& records);

} // namespace PFS
