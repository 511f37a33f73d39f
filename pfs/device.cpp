/*
 * Mounts a single folder or package and passes file requests on to it. The factory picks the file
 * system from the flags or from what exists under the name; the device then owns it until Unmount
 * succeeds. Paths go through canonicalPath before they reach the file system.
 */
#include "pfs/device.h"

#include "pfs/env.h"
#include "pfs/mount/file_system.h"
#include "pfs/native/file_io.h"
#include "pfs/path.h"

namespace PFS {
namespace {

// The mark that ofType sets in bit 31. FST_NATIVE has to be 0 for this to hold nothing else.
constexpr unsigned kTypeIsGiven = CDevice::ofType(FST_NATIVE);

std::optional<FS_TYPE> typeOfNative(std::wstring_view name, unsigned flags)
{
    if (CFileIO::IsFileExisting(name))
        return CFileIO::isFolder(name) ? FST_NATIVE : FST_ZIP;
    if (!(flags & MT_WRITABLE))
        return std::nullopt;
    // A missing device is judged by its name: "data/new.zip" becomes a package, but in
    // "data.d/new" the last separator comes after the dot, so it becomes a folder.
    const size_t last = name.find_last_of(L"./\\");
    const bool hasExtension = last != name.npos && name[last] == L'.';
    return hasExtension && !(flags & MT_AS_FOLDER) ? FST_ZIP : FST_NATIVE;
}

/// May turn `name` into a native one.
std::optional<FS_TYPE> chooseType(std::wstring& name, unsigned flags)
{
    // A given type wins without a look at the disk. It is read from bit 24 up, so mount flags have
    // to stay below that.
    if (flags & kTypeIsGiven)
        return static_cast<FS_TYPE>((flags & ~kTypeIsGiven) >> 24);
    const bool writable = flags & MT_WRITABLE;
    // Only a read-only mount tries to map a package path to a native name; a writable one goes on
    // to the check below.
    if (!name.starts_with(L'/') || (!writable && CEnv::PFSFileNameToNativeFileName(name, name)))
        return typeOfNative(name, flags);

    // A native folder says of its sub-folders too that they exist as files.
    const bool isPackage = CEnv::OpenFile(name) != nullptr;
    return !isPackage ? FST_NATIVE : writable ? FST_ZIP : FST_RUN_ZIP;
}

} // namespace

std::unique_ptr<CPFSBase> CDeviceFactory::CreateDeviceObject(std::wstring_view name, unsigned flags)
{
    if (!checkDevice(name)) {
        setLastError(name.empty() ? EC_EMPTY_DEVICE_NAME : EC_BAD_DEVICE);
        return nullptr;
    }
    // A copy, because chooseType may replace the name and the file system must get the new one.
    std::wstring device(name);
    if (const auto type = chooseType(device, flags))
        return CPFSBase::Create(*type, device, flags);
    setLastError(EC_NO_SUCH_DEVICE);
    return nullptr;
}

CDevice::CDevice() = default;

CDevice::~CDevice()
{
    // Without this test, Unmount would change the last error when nothing is mounted.
    if (m_system)
        Unmount();
}

bool CDevice::Mount(std::wstring_view name, unsigned flags)
{
    if (m_system)
        return report(EC_DEVICE_MOUNTED);
    m_system = CDeviceFactory::CreateDeviceObject(name, flags);
    return m_system != nullptr;
}

bool CDevice::Unmount()
{
    // The system is released only after Destroy succeeds, so a failed Unmount can be tried again.
    if (!isMounted() || !m_system->Destroy(true))
        return false;
    m_system.reset();
    return true;
}

FilePtr CDevice::OpenFile(std::wstring_view path, unsigned mode, FILE_ACCESS access)
{
    FilePtr file;
    if (isMounted())
        setLastError(m_system->OpenFile(canonicalPath(path), mode, access, file));
    return file;
}

bool CDevice::IsFileExisting(std::wstring_view path)
{
    return isMounted() && m_system->IsFileExisting(canonicalPath(path));
}

bool CDevice::IsDirectoryExisting(std::wstring_view path)
{
    return isMounted() && m_system->IsDirectoryExisting(canonicalPath(path));
}

bool CDevice::RemoveFile(std::wstring_view path)
{
    return isMounted() && report(m_system->RemoveFile(canonicalPath(path)));
}

bool CDeviceFile::Open(CDevice* device, std::wstring_view path, unsigned mode, FILE_ACCESS access)
{
    // The old file is closed first, so it is gone even if the new one can't be opened.
    Close();
    if (!device)
        return report(EC_NO_DEVICE);
    FilePtr file = device->OpenFile(path, mode, access);
    // Noted before the move, which leaves `file` null.
    const bool opened = file != nullptr;
    AttackBaseFile(std::move(file));
    return opened;
}

} // namespace PFS
