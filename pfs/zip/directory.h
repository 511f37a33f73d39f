#pragma once

#include "pfs/zip/records.h"

#include <functional>

namespace ZIPFILE {

/// One record of the central directory; the views point into the archive.
struct DirectoryRecord {
    CentralHeader header;
    std::string_view name;
    std::string_view extra;
    std::string_view comment;
};

/// Finds the archive's end record. An empty file counts as an empty archive; nothing means it is no archive.
std::optional<CDirCentral> findEndRecord(base::ByteView archive);

/// Visits the directory that `end` points to, in stored order; false when it is damaged. Only the directory is read,
/// and what its records say about their entries isn't checked here.
bool ParseFileCentral(base::ByteView archive, const CDirCentral& end,
                      const std::function<void(const DirectoryRecord&)>& visit);

/// UTF-8 wherever the bytes are valid as such, for not every tool sets the flag that says so.
std::wstring decodeName(std::string_view stored);

/// Installed application packages have no folder entries, so everything named like their resource folder exists.
inline bool isAssetsFolder(std::wstring_view path)
{
    return path.starts_with(L"/assets");
}

} // namespace ZIPFILE
