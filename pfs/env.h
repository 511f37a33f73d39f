#pragma once

#include "pfs/base_file.h"
#include "pfs/meta/meta_info.h"
#include "pfs/mount_flags.h"
#include "pfs/out_log.h"

namespace PFS {

class CFileHashMethod;

/// The one tree of package paths. A package path starts with "/"; files are looked up in lower case, and mount points
/// must be written in lower case. Failures answer false or null and leave a code as this thread's last error.
///
/// Files may be opened and read from any thread. Mounts, filters, options and meta records (which creating a file
/// adds) are changed only while no other thread uses the tree.
class CEnv {
public:
    using Path = std::wstring_view;

    CEnv() = delete;

    /// `device` is a package path if a mount holds it, else a native path. `flags` are `MountFlags`.
    static bool Mount(Path mountPoint, Path device, FS_TYPE type, unsigned flags);
    /// Refused while files are open or another mount lies inside. Without `commit` pending changes are dropped.
    static bool Unmount(Path mountPoint, bool commit);
    /// Saves the meta file and, in a writable package, the pending changes.
    static bool Commit(Path mountPoint);
    /// Back to the state of a new process: drops every mount (without commit), filter and option.
    static void Reset();

    static FilePtr OpenFile(Path path, unsigned mode = FM_EXISTING, FILE_ACCESS access = FA_READ);
    static bool CloseFile(FilePtr file) { return file != nullptr; }
    static bool IsFileExisting(Path path);
    /// Gives `path` the rest of `content`. Unlike an open for writing it keeps the old content if that fails.
    static bool replaceFile(Path path, CBaseFile& content);
    static bool RemoveFile(Path path);
    /// Whether both paths lead to one place, also through different mounts.
    static bool isSameFile(Path first, Path second);
    static bool FileCopy(Path source, Path target, bool failIfExists);
    static bool FileCopyWithoutWMeta(Path source, Path target, bool failIfExists);

    static bool PFSFileNameToNativeFileName(Path path, std::wstring& nativeName);
    static bool NativeFileNameToPFSFileName(Path nativeName, std::wstring& path);

    /// While filters are enabled, a file under `mountPoint` is looked for in the folder `filter` first.
    static bool SetBaseFilter(Path mountPoint, Path filter);
    static bool GetBaseFilter(Path mountPoint, std::wstring& filter);
    static void EnableBaseFilter(bool enable);
    static bool IsBaseFilterEnabled();

    static bool SetOption(int group, std::wstring_view name, std::wstring_view value);
    static bool GetOption(int group, std::wstring_view name, std::wstring& value);

    /// Both replace a record that is already there.
    static bool AddFileMetaInfo(Path path, const CMetaInfo& meta);
    static bool SetFileMetaInfo(Path path, const CMetaInfo& meta);
    static bool GetFileMetaInfo(Path path, CMetaInfo& meta);
    /// Swaps `records` with the mount's.
    static bool SetMetaInfos(Path mountPoint, MetaMap& records);
    /// A native folder without records hashes every file in it first.
    static bool GetMetaInfos(Path mountPoint, MetaMap& records);
    /// The records below `folder` from every mount, named relative to it.
    static bool GetMetaInfosEx(Path folder, MetaMap& records);
    /// Makes the mount's records anew from its files.
    static bool CheckMetaInfo(Path mountPoint);
    static bool RefreshMetaFile(Path mountPoint);
    static bool GetMetaFileHash(Path mountPoint, uint64_t& hash);

    static uint64_t MakeStringHash(std::wstring_view text);
    static void SetFileHashMethod(const CFileHashMethod& method);
    static const CFileHashMethod& GetFileHashMethod();
    static void SetDefaultFileHashMethod();

    static void SetLastError(int code) { setLastError(code); }
    static int GetLastError() { return lastError(); }
    static void SetOutLogInstance(COutLog* sink) { setOutLog(sink); }
    static COutLog* GetOutLogInstance() { return &outLog(); }
};

} // namespace PFS
