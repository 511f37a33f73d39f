#pragma once

#include "pfs/mount/file_system.h"

namespace PFS {

/// The process's mounts and base filters. It takes paths that `CEnv` has checked; an `int` is 0 or an error code.
class CPacketFileSystem {
public:
    using Path = std::wstring_view;
    using Location = CPFSBase::Location;

    static CPacketFileSystem& GetInstance();

    int Mount(Path mountPoint, Path device, FS_TYPE type, unsigned flags);
    int Unmount(Path mountPoint, bool commit);
    /// Null when nothing is mounted exactly there.
    CPFSBase* mountedAt(Path mountPoint) const;

    /// The mount that holds `path`: its base filter if that has the file, else the longest mount point.
    std::optional<Location> FindPFSBase(Path path) const;

    std::optional<std::wstring> PFSFileNameToNativeFileName(Path path) const;
    std::optional<std::wstring> NativeFileNameToPFSFileName(Path nativeName) const;
    void GetMetaInfosEx(Path folder, MetaMap& records) const;

    int SetBaseFilter(Path mountPoint, Path filter);
    int GetBaseFilter(Path mountPoint, std::wstring& filter) const;

    /// `text` is "1.0" or "1.1". For the mount point "" or "/" it is the version of later mounts.
    int SetBaseFilesMetaVersion(Path mountPoint, std::wstring_view text);
    int GetBaseFilesMetaVersion(Path mountPoint, std::wstring& text) const;

    bool baseFiltersEnabled = false;

private:
    /// Makes the first match in a map the longest one.
    struct stringlengthcasecmp {
        using is_transparent = void;
        bool operator()(Path a, Path b) const { return a.size() != b.size() ? a.size() > b.size() : a < b; }
    };

    std::optional<Location> findMount(std::wstring canonical) const;
    std::optional<Location> findInFilter(Path canonical) const;
    std::optional<std::wstring> throughFolderMount(Path name) const;
    bool IsRepeatMountZipFile(Path device, unsigned flags) const;

    std::map<std::wstring, std::shared_ptr<CPFSBase>, stringlengthcasecmp> m_mounts;
    std::map<std::wstring, std::wstring, stringlengthcasecmp> m_filters;
    uint16_t m_defaultMetaVersion = kMetaVersion10;
};

} // namespace PFS
