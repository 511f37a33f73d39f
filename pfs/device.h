#pragma once

#include "pfs/file.h"
#include "pfs/mount_flags.h"

namespace PFS {

class CPFSBase;

struct CDeviceFactory {
    /// The file system for what `CDevice::Mount` is given. Null with the last error.
    static std::unique_ptr<CPFSBase> CreateDeviceObject(std::wstring_view name, unsigned flags);
};

/// A folder or package used on its own, without a place in the tree. Paths are taken with the case they have.
/// Failures leave the last error.
class CDevice {
public:
    /// Flags that name the file system's type outright.
    static constexpr unsigned ofType(FS_TYPE type) { return 1u << 31 | type << 24; }

    CDevice();
    /// Unmounts.
    ~CDevice();

    /// `name` is a package path or a relative native one. `flags` are `MountFlags`; without `ofType` the kind of device
    /// is told from what exists under that name.
    bool Mount(std::wstring_view name, unsigned flags);
    /// Commits. If that fails, the device stays mounted with its changes.
    bool Unmount();

    FilePtr OpenFile(std::wstring_view path, unsigned mode = FM_EXISTING, FILE_ACCESS access = FA_READ);
    bool CloseFile(FilePtr file) { return isMounted() && file != nullptr; }
    bool IsFileExisting(std::wstring_view path);
    bool IsDirectoryExisting(std::wstring_view path);
    bool RemoveFile(std::wstring_view path);

private:
    bool isMounted() const { return m_system || report(EC_DEVICE_NOT_MOUNTED); }

    std::unique_ptr<CPFSBase> m_system;
};

/// A file that can also be opened on a device.
class CDeviceFile : public CFile {
public:
    using CFile::Open;
    bool Open(CDevice* device, std::wstring_view path, unsigned mode = FM_EXISTING, FILE_ACCESS access = FA_READ);
};

} // namespace PFS
