/*
 * Carries out a mount description: its root's children are handled in document order, as options
 * or as mounts. Each mount that succeeds is remembered in m_mountPoints, and Unmount works through
 * that list from the back. The order matters because a later mount may have its device inside an
 * earlier one.
 */
#include "pfs/mount_manager.h"

#include "pfs/env.h"
#include "pfs/path.h"
#include "xmlio/file_reader.h"

namespace PFSX {
namespace {

using namespace PFS;

int setOption(const XMLIO::CINode& element)
{
    const std::wstring name = element.GetAttribute(L"name");
    const std::wstring value = element.GetAttribute(L"value");
    if (CEnv::SetOption(element.GetAttributeInteger(L"group"), name, value))
        return EC_SUCCESS;
    // A failed option that is marked ignorable is only logged and counts as success.
    const std::wstring_view ignorable = element.attribute(L"ignorable");
    if (!equalsNoCase(ignorable, L"true") && ignorable != L"1")
        return lastError();
    outLog().Print(L"WARN: invalid option: group=\"%ls\" name=\"%ls\" value=\"%ls\".\n",
                   element.GetAttribute(L"group").c_str(), name.c_str(), value.c_str());
    return EC_SUCCESS;
}

bool mountPackageOrFolder(const std::wstring& mountPoint, const std::wstring& device, unsigned flags)
{
    // Build tools leave a file that ends in ".mp4" uncompressed inside the application package.
    for (const wchar_t* extension : {L".pfs", L".mp4"}) {
        // For the device "x" the order is "x.pfs", "x.mp4", then the folder "x". The first package
        // that exists decides: if mounting it fails, the folder isn't tried.
        if (CEnv::IsFileExisting(device + extension))
            return CEnv::Mount(mountPoint, device + extension, flags & MT_WRITABLE ? FST_ZIP : FST_RUN_ZIP, flags);
    }
    return CEnv::Mount(mountPoint, device, FST_NATIVE, flags);
}

} // namespace

int CMountManager::MountDevicesFromXML(std::wstring_view path)
{
    XMLIO::CFileReader reader;
    if (const int code = path.starts_with(L'/') ? reader.OpenFile(path) : reader.OpenNativeFile(path)) {
        outLog().Print(L"ERROR: the mount list %ls can't be read (%d)!\n", std::wstring(path).c_str(), code);
        return code;
    }

    int result = EC_SUCCESS;
    for (const XMLIO::CINode child : reader.GetRootNode().children()) {
        const auto is = [&](auto name) { return child.isElement() && equalsNoCase(child.name(), name); };
        // Elements with other names, and nodes that aren't elements, are passed over as successes.
        if (const int code = is(L"option") ? setOption(child) : is(L"mount") ? mount(child) : EC_SUCCESS)
            result = code;
    }
    return result;
}

int CMountManager::mount(const XMLIO::CINode& element)
{
    const std::wstring device = element.GetAttribute(L"device");
    const std::wstring mountPoint = element.GetAttribute(L"dir");
    const std::wstring filter = element.GetAttribute(L"filter");
    const unsigned flags = element.GetAttributeInteger(L"mt");

    if (!mountPackageOrFolder(mountPoint, device, flags)) {
        // An optional mount that fails is not remembered, so Unmount won't touch its mount point.
        if (flags & MT_OPTIONAL)
            return EC_SUCCESS;
        outLog().Print(L"ERROR: Mount %ls to %ls failed!\n", device.c_str(), mountPoint.c_str());
        return lastError();
    }
    // Remembered before the filter is set: a filter that fails leaves a working mount, which still
    // has to be unmounted.
    m_mountPoints.push_back(mountPoint);
    if (!filter.empty() && !CEnv::SetBaseFilter(mountPoint, filter))
        outLog().Print(L"WARN: set base filter for %ls as %ls failed!\n", mountPoint.c_str(), filter.c_str());
    return EC_SUCCESS;
}

bool CMountManager::Unmount(bool commit)
{
    // Going backwards frees inner mounts before those they rest on, which would otherwise be busy.
    // Erasing at i moves only entries already visited.
    for (size_t i = m_mountPoints.size(); i-- > 0;) {
        // What someone else has unmounted is forgotten too: a later mount at that point isn't ours.
        if (CEnv::Unmount(m_mountPoints[i], commit) || lastError() == EC_NOT_MOUNTED)
            m_mountPoints.erase(m_mountPoints.begin() + i);
    }
    return m_mountPoints.empty();
}

} // namespace PFSX
