#pragma once

#include "pfs/base_file.h"

#include <functional>
#include <string>

/// Operations on native paths. Where an `int` is answered it is 0 or an `errno` number.
namespace PFS::CFileIO {

// Neither looks at the kind of what exists.
bool IsFileExisting(std::wstring_view path);
inline bool IsDirectoryExisting(std::wstring_view path)
{
    return IsFileExisting(path);
}

bool isFolder(std::wstring_view path);
/// Whether both names lead to one existing file.
bool isSameFile(std::wstring_view first, std::wstring_view second);

/// With every missing parent.
int CheckCreateDirectory(std::wstring_view path);
int CheckCreateParentDirectory(std::wstring_view path);

int DeleteFile(std::wstring_view path);
/// Those right in the folder that nobody is making just now, as far as they can be removed.
void removeFilesIf(std::wstring_view folder, const std::function<bool(std::string_view name)>& isDoomed);
/// Symbolic links inside are removed, never followed.
int RemoveDirectory(std::wstring_view path, bool onlyIfEmpty);
inline constexpr auto DeleteFileW = DeleteFile;
inline constexpr auto RemoveDirectoryW = RemoveDirectory;

/// Lets `fill(file) -> code` write a new file beside `path`, which then takes its place in one step. However
/// that ends, `path` holds either all of the old content or all of the new.
int replaceFile(const std::wstring& path, const std::function<int(CBaseFile&)>& fill);
/// Removes what processes killed in `replaceFile` have left in the folder of `path`. Once for each folder: later ones
/// are being written.
void removeUnfinishedReplacements(std::wstring_view path);

} // namespace PFS::CFileIO
