/*
 * Sets and reads options, which are addressed by a group number and a name. In the general group
 * the name is a fixed word, while for base filters and metadata versions it is a mount point.
 * SetOption and GetOption choose the handler by group, and what no handler takes ends in
 * refusalFor.
 */
#include "base/numbers.h"
#include "pfs/env.h"
#include "pfs/mount/mount_table.h"
#include "pfs/path.h"

namespace PFS {
namespace {

enum OptionGroup { General = 0, LastNamedGroup = 2, BaseFilters = 10, MetaVersions = 11 };

constexpr std::wstring_view kBaseFilterOption = L"base-filter";

int refusalFor(int group)
{
    // Group 1 has no options here and gives EC_UNKNOWN_OPTION; group 5 lies outside the named
    // range and gives EC_UNKNOWN_OPTION_GROUP.
    return group >= General && group <= LastNamedGroup ? EC_UNKNOWN_OPTION : EC_UNKNOWN_OPTION_GROUP;
}

int switchBaseFilters(std::wstring_view value)
{
    // The comparison is exact, so "True" is refused, and a refused value leaves the switch as it
    // was.
    const bool enable = value == L"true" || value == L"1";
    if (!enable && value != L"false" && value != L"0")
        return EC_BAD_OPTION_VALUE;
    CEnv::EnableBaseFilter(enable);
    return EC_SUCCESS;
}

bool meansDefault(std::wstring_view mountPoint)
{
    return mountPoint.empty() || mountPoint == L"/";
}

std::optional<uint16_t> parseMetaVersion(std::wstring_view text)
{
    const size_t dot = text.find(L'.');
    if (dot == text.npos || _wtoi(text.substr(0, dot)) != 1)
        return std::nullopt;
    const std::wstring_view minor = text.substr(dot + 1);
    // A digit must follow the dot at once, which refuses "1." and "1.x" before the number is
    // looked at.
    if (minor.find_first_of(L"0123456789") != 0 || _wtoi(minor) < 0 || _wtoi(minor) > 1)
        return std::nullopt;
    return kMetaVersion10 | _wtoi(minor);
}

} // namespace

int CPacketFileSystem::SetBaseFilesMetaVersion(Path mountPoint, std::wstring_view text)
{
    // A mount point other than the default must be a valid folder path and, further down, have
    // something mounted exactly there.
    if (!meansDefault(mountPoint) && !checkDirectoryPath(mountPoint))
        return EC_UNKNOWN_OPTION;
    const auto version = parseMetaVersion(text);
    if (!version)
        return EC_BAD_OPTION_VALUE;
    // The default reaches only later mounts, because Mount copies it; a named mount changes at
    // once.
    if (meansDefault(mountPoint))
        m_defaultMetaVersion = *version;
    else if (CPFSBase* system = mountedAt(mountPoint))
        system->SetFilesMetaVersion(*version);
    else
        return EC_UNKNOWN_OPTION;
    return EC_SUCCESS;
}

int CPacketFileSystem::GetBaseFilesMetaVersion(Path mountPoint, std::wstring& text) const
{
    const CPFSBase* system = mountedAt(mountPoint);
    if (!system && !meansDefault(mountPoint))
        return EC_UNKNOWN_OPTION;
    const uint16_t version = system ? system->GetFilesMetaVersion() : m_defaultMetaVersion;
    // The high byte is the major number and the low byte the minor one: 0x0101 becomes "1.1".
    text = std::to_wstring(version >> 8) + L'.' + std::to_wstring(version & 0xFF);
    return EC_SUCCESS;
}

bool CEnv::SetOption(int group, std::wstring_view name, std::wstring_view value)
{
    if (group == General && name == kBaseFilterOption)
        return report(switchBaseFilters(value));
    if (group == BaseFilters)
        return SetBaseFilter(name, value);
    if (group == MetaVersions)
        return report(CPacketFileSystem::GetInstance().SetBaseFilesMetaVersion(name, value));
    return report(refusalFor(group));
}

bool CEnv::GetOption(int group, std::wstring_view name, std::wstring& value)
{
    if (group == General && name == kBaseFilterOption) {
        value = IsBaseFilterEnabled() ? L"true" : L"false";
        return report(EC_SUCCESS);
    }
    if (group == BaseFilters)
        return GetBaseFilter(name, value);
    if (group == MetaVersions)
        return report(CPacketFileSystem::GetInstance().GetBaseFilesMetaVersion(name, value));
    return report(refusalFor(group));
}

} // namespace PFS
