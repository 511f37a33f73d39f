#pragma once

#include <optional>
#include <string>

namespace PFS {

/// A mount point or folder: "/", then at least one character; lower case, no backslash, no "/" at the end.
bool checkDirectoryPath(std::wstring_view path);
/// Like a folder's path, but capitals and backslashes are allowed.
bool checkFilePath(std::wstring_view path);
/// What may be mounted. No ".." anywhere: it would lead out of the mount that holds the device.
bool checkDevice(std::wstring_view device);

/// "/a/b" for "\a//x/../b/."; empty for the top. A ".." never leads above the top.
std::wstring canonicalPath(std::wstring_view path);
/// Only A to Z change.
std::wstring lowerCased(std::wstring_view path);
bool equalsNoCase(std::wstring_view first, std::wstring_view second);
std::wstring withForwardSlashes(std::wstring_view path);
std::wstring_view withoutLeadingSlashes(std::wstring_view path);

/// What follows `folder` in `path`: empty, or starting with "/". Nothing when `path` doesn't lie in that folder.
std::optional<std::wstring_view> pathBelow(std::wstring_view folder, std::wstring_view path);

} // namespace PFS
