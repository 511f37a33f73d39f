#pragma once

#include "pfs/native/temp_file.h"
#include "pfs/zip/entry.h"

#include <map>

namespace ZIPFILE {

/// An entry's directory record with everything that is needed to write it again.
struct CFileCentral {
    bool IsDirectory() const { return name.ends_with('/'); }
    EntryPlace place() const { return EntryPlace::of(header); }

    CentralHeader header;
    std::string name; ///< as stored
    std::string extra;
    std::string comment;
};

/// An entry of a package that can be changed.
struct EditableEntry {
    /// Whether the archive file holds it as it is now.
    bool isUnchanged() const { return isInArchive && !newContent; }

    CFileCentral record;
    bool isInArchive = false;
    /// Where a changed file waits for the commit. It holds no descriptor: there may be thousands.
    std::unique_ptr<PFS::CTempFile> newContent;
    bool isOpenForWriting = false; ///< has a meaning only while it is open
};

/// By name without a leading "/"; folders end with "/". An open file shares its entry.
using EntryMap = std::map<std::wstring, std::shared_ptr<EditableEntry>, std::less<>>;

} // namespace ZIPFILE
