#pragma once

#include "pfs/meta/meta_info.h"
#include "pfs/zip/editable_entry.h"

#include <functional>

// The two ways to bring changes into an archive. Both answer 0 or an error code, and with both the archive reads
// as before until one last step switches to the new state, however the writing ends. `accept(archive) -> code` looks at
// what was written; if it fails, the archive stays as it was.
namespace ZIPFILE {

struct Changes {
    const PFS::CImageData& archive; ///< as it is now
    const EntryMap& entries;        ///< what it shall hold
    bool ownFormat;
    const PFS::MetaMap& meta;
};

using Accept = std::function<int(PFS::CBaseFile&)>;

/// True for a small archive, and for one with much dead space. Also for a ZIP with a long directory, which can't be
/// moved in one step: other programs would refuse the archive if an update in place were killed.
bool deservesCompaction(const Changes& changes);

/// Writes a new archive beside the old one and renames it over that.
int compact(const Changes& changes, const std::wstring& nativePath, const Accept& accept);

/// Leaves the unchanged entries where they are; the others go into gaps or to the end.
int updateInPlace(const Changes& changes, PFS::CBaseFile& archive, const Accept& accept);

} // namespace ZIPFILE
