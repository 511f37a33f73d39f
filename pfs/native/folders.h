#pragma once

#include <string>
#include <vector>

// Native paths throughout. Where an `int` is answered it is 0 or an `errno` number.
namespace PFS {

bool nativeExists(std::wstring_view path);
bool isNativeFolder(std::wstring_view path);
/// Whether both names lead to one existing file.
bool isSameNativeFile(std::wstring_view first, std::wstring_view second);

/// With every missing parent.
int createFolders(std::wstring_view path);
int createParentFolders(std::wstring_view path);

int removeNativeFile(std::wstring_view path);
/// Symbolic links inside are removed, never followed.
int removeFolder(std::wstring_view path, bool onlyIfEmpty);
/// Replaces `target` in one step.
int renameNativeFile(std::wstring_view source, std::wstring_view target);

/// The regular files below `folder`, relative to it and starting with "/". Symbolic links are left out.
std::vector<std::wstring> filesBelow(std::wstring_view folder);

} // namespace PFS
