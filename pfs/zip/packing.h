#pragma once

#include "pfs/meta/meta_info.h"
#include "pfs/zip/writer.h"

// How an entry's content becomes the data that the archive stores. No file is ever held whole.
namespace ZIPFILE {

/// Whether the entry's new content is the deflated form of the file that the "ZPD " record describes; a record
/// without size and hash takes any whole stream. If so, answers the record with size, hash and CRC of that file.
std::optional<PFS::CMetaInfo> describeDeflated(const EditableEntry& entry, const PFS::CMetaInfo& record);

// These throw `CZipWriteError`.

uint64_t newSizeOf(const EditableEntry& entry);
/// With the entry's present method, as a ZIP has it.
PackedEntry packByMethod(const EditableEntry& entry);
/// As it comes, deflated beforehand or not, as our own format has it.
PackedEntry packAsIs(const EditableEntry& entry, const PFS::CMetaInfo& record);
PackedEntry packUnchanged(const PFS::CImageData& archive, const CFileCentral& record);

} // namespace ZIPFILE
