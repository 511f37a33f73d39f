#include "pfs/path.h"

#include "base/wide_string.h"
#include "pfs/out_log.h"

#include <algorithm>

namespace PFS {
namespace {

bool isSeparator(wchar_t c)
{
    return c == L'/' || c == L'\\';
}

/// Cuts the first segment, and the separator after it, off `path`.
std::wstring_view takeSegment(std::wstring_view& path)
{
    const size_t length = std::ranges::find_if(path, isSeparator) - path.begin();
    const std::wstring_view segment = path.substr(0, length);
    path.remove_prefix(std::min(length + 1, path.size()));
    return segment;
}

/// The system's calls stop at a zero, so what follows one must not count here either.
std::wstring_view upToZero(std::wstring_view path)
{
    return path.substr(0, path.find(L'\0'));
}

bool hasPathShape(std::wstring_view path)
{
    return path.size() > 1 && path.front() == L'/' && path.back() != L'/';
}

bool refuse(std::wstring_view path)
{
    outLog().Print(L" error : %ls\n", std::wstring(path).c_str());
    return false;
}

} // namespace

bool checkDirectoryPath(std::wstring_view path)
{
    const auto isForbidden = [](wchar_t c) { return c == L'\\' || (c >= L'A' && c <= L'Z'); };
    return (hasPathShape(path) && std::ranges::none_of(path, isForbidden)) || refuse(path);
}

bool checkFilePath(std::wstring_view path)
{
    return hasPathShape(path) || refuse(path);
}

bool checkDevice(std::wstring_view device)
{
    if (device.empty() || device.front() == L'.')
        return false;
    if (device.front() == L'/' && device.find(L'\\') != device.npos)
        return false;
    for (device = upToZero(device); !device.empty();) {
        if (takeSegment(device) == L"..")
            return false;
    }
    return true;
}

std::wstring canonicalPath(std::wstring_view path)
{
    std::wstring result;
    result.reserve(path.size() + 1);
    for (path = upToZero(path); !path.empty();) {
        const std::wstring_view segment = takeSegment(path);
        if (segment == L"..")
            result.resize(result.empty() ? 0 : result.rfind(L'/'));
        else if (!segment.empty() && segment != L".")
            result.append(1, L'/').append(segment);
    }
    return result;
}

std::wstring lowerCased(std::wstring_view path)
{
    return base::lowerAscii(std::wstring(path));
}

bool equalsNoCase(std::wstring_view first, std::wstring_view second)
{
    return std::ranges::equal(first, second,
                              [](wchar_t a, wchar_t b) { return base::lowerAscii(a) == base::lowerAscii(b); });
}

std::wstring withForwardSlashes(std::wstring_view path)
{
    std::wstring result(path);
    std::ranges::replace(result, L'\\', L'/');
    return result;
}

std::wstring_view withoutLeadingSlashes(std::wstring_view path)
{
    return path.substr(std::min(path.find_first_not_of(L'/'), path.size()));
}

std::optional<std::wstring_view> pathBelow(std::wstring_view folder, std::wstring_view path)
{
    if (!path.starts_with(folder))
        return std::nullopt;
    path.remove_prefix(folder.size());
    if (!path.empty() && path.front() != L'/')
        return std::nullopt;
    return path;
}

} // namespace PFS
