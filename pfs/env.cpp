/*
 * Turns calls on package paths into calls on the file system that holds them. `onMount` serves
 * calls that name a mount point itself, while `onFile` finds the mount that holds a file and hands
 * on the path inside it. Both check the path's form, then pass the resulting code to `report`,
 * which stores it as the thread's last error and gives the caller a bool. The mount table is one
 * object for all threads, but the last error belongs to each thread.
 */
#include "pfs/env.h"

#include "pfs/digest.h"
#include "pfs/meta/file_hash.h"
#include "pfs/mount/mount_table.h"
#include "pfs/native/file_io.h"
#include "pfs/path.h"

namespace PFS {
namespace {

using Path = CEnv::Path;

// Must answer a reference to the one table: `Reset` assigns through it, and the filter switch is
// written through it.
CPacketFileSystem& table()
{
    return CPacketFileSystem::GetInstance();
}

/// Runs `action(system) -> code` on what is mounted at `mountPoint`.
template <class Action>
bool onMount(Path mountPoint, Action action)
{
    if (!checkDirectoryPath(mountPoint))
        return report(EC_BAD_DIRECTORY_PATH);
    // A null pointer means that nothing is mounted at exactly this path; the action then doesn't
    // run.
    CPFSBase* system = table().mountedAt(mountPoint);
    return report(system ? action(*system) : EC_NOT_MOUNTED);
}

/// Runs `action(system, path inside it) -> code` on the mount that holds a file.
template <class Action>
bool onFile(Path path, Action action)
{
    if (!checkFilePath(path)) {
        outLog().Print(L"不合法的文件名格式!%ls\n", std::wstring(path).c_str());
        return report(EC_BAD_FILE_PATH);
    }
    // Only file paths are folded to lower case here. `onMount` looks a mount point up as written,
    // so one given in upper case doesn't match its lower-case mount.
    const auto location = table().FindPFSBase(lowerCased(path));
    return report(location ? action(*location->system, location->path) : EC_NO_FILE_SYSTEM);
}

bool deliver(std::optional<std::wstring> converted, std::wstring& result)
{
    // Without a converted name `result` keeps its old text, so callers must look at the returned
    // bool before using it.
    if (converted)
        result = std::move(*converted);
    return report(converted ? EC_SUCCESS : EC_NAME_NOT_CONVERTED);
}

} // namespace

bool CEnv::Mount(Path mountPoint, Path device, FS_TYPE type, unsigned flags)
{
    if (!checkDirectoryPath(mountPoint)) {
        outLog().Print(L"不合法的目录格式!%ls\n", std::wstring(mountPoint).c_str());
        return report(EC_BAD_DIRECTORY_PATH);
    }
    if (!checkDevice(device)) {
        outLog().Print(L"不合法的设备名!%ls\n", std::wstring(device).c_str());
        return report(EC_BAD_DEVICE);
    }
    return report(table().Mount(mountPoint, device, type, flags));
}

bool CEnv::Unmount(Path mountPoint, bool commit)
{
    return report(checkDirectoryPath(mountPoint) ? table().Unmount(mountPoint, commit) : EC_BAD_DIRECTORY_PATH);
}

bool CEnv::Commit(Path mountPoint)
{
    // `Commit` answers only a bool, so `codeOf` takes the reason from the last error, or EIO if
    // that says success. A failure therefore can't be reported as code 0.
    return onMount(mountPoint, [](CPFSBase& system) { return codeOf(system.Commit()); });
}

void CEnv::Reset()
{
    // Replaces the table's content in place, which drops mounts, filters and the filter switch
    // together. The file hash method is kept by `CFileMetaInfo`, outside the table, and so needs
    // its own reset. The last error is cleared at the end, so that no code from the steps before
    // it remains.
    table() = CPacketFileSystem();
    SetDefaultFileHashMethod();
    setOutLog(nullptr);
    setLastError(EC_SUCCESS);
}

FilePtr CEnv::OpenFile(Path path, unsigned mode, FILE_ACCESS access)
{
    FilePtr file;
    // The bool isn't needed: on a malformed path or without a mount the action never runs, `file`
    // stays null, and the code waits in the last error.
    onFile(path, [&](CPFSBase& system, Path inside) { return system.OpenFile(inside, mode, access, file); });
    return file;
}

bool CEnv::IsFileExisting(Path path)
{
    // The last error is overwritten either way, with EC_NO_SUCH_FILE for a missing file. Save an
    // earlier code before asking.
    return onFile(path, [](CPFSBase& system, Path inside) {
        return system.IsFileExisting(inside) ? EC_SUCCESS : EC_NO_SUCH_FILE;
    });
}

bool CEnv::replaceFile(Path path, CBaseFile& content)
{
    return onFile(path, [&](CPFSBase& system, Path inside) { return system.replaceFile(inside, content); });
}

bool CEnv::RemoveFile(Path path)
{
    return onFile(path, [](CPFSBase& system, Path inside) { return system.RemoveFile(inside); });
}

bool CEnv::isSameFile(Path first, Path second)
{
    // Unlike `onFile`, this neither checks the paths' form nor reports a code; a path outside
    // every mount simply makes the answer false.
    const auto a = table().FindPFSBase(lowerCased(first));
    const auto b = table().FindPFSBase(lowerCased(second));
    if (!a || !b)
        return false;
    const std::wstring nameA = a->system->GetNativeFilePath(a->path);
    const std::wstring nameB = b->system->GetNativeFilePath(b->path);
    // Different mounts can reach one native file under different names, so unequal names aren't
    // proof of different files. `CFileIO` is asked only when the names differ.
    return nameA == nameB || CFileIO::isSameFile(nameA, nameB);
}

bool CEnv::PFSFileNameToNativeFileName(Path path, std::wstring& nativeName)
{
    if (!checkDirectoryPath(path))
        return report(EC_BAD_FILE_PATH);
    return deliver(table().PFSFileNameToNativeFileName(path), nativeName);
}

bool CEnv::NativeFileNameToPFSFileName(Path nativeName, std::wstring& path)
{
    return deliver(table().NativeFileNameToPFSFileName(nativeName), path);
}

bool CEnv::SetBaseFilter(Path mountPoint, Path filter)
{
    if (!checkDirectoryPath(mountPoint))
        return report(EC_BAD_FILTER_MOUNT);
    // The mount point is checked first: if both paths are malformed, the code is
    // EC_BAD_FILTER_MOUNT.
    return report(checkDirectoryPath(filter) ? table().SetBaseFilter(mountPoint, filter) : EC_BAD_FILTER);
}

bool CEnv::GetBaseFilter(Path mountPoint, std::wstring& filter)
{
    return report(checkDirectoryPath(mountPoint) ? table().GetBaseFilter(mountPoint, filter) : EC_BAD_FILTER_MOUNT);
}

void CEnv::EnableBaseFilter(bool enable)
{
    table().baseFiltersEnabled = enable;
}

bool CEnv::IsBaseFilterEnabled()
{
    return table().baseFiltersEnabled;
}

bool CEnv::AddFileMetaInfo(Path path, const CMetaInfo& meta)
{
    return SetFileMetaInfo(path, meta);
}

bool CEnv::SetFileMetaInfo(Path path, const CMetaInfo& meta)
{
    return onFile(path, [&](CPFSBase& system, Path inside) {
        // Success tells only that the path was well formed and a mount holds it; the call's own
        // outcome isn't looked at. `SetMetaInfos` and `CheckMetaInfo` work the same way.
        system.SetFileMetaInfo(inside, meta);
        return EC_SUCCESS;
    });
}

bool CEnv::GetFileMetaInfo(Path path, CMetaInfo& meta)
{
    return onFile(path, [&](CPFSBase& system, Path inside) { return system.GetFileMetaInfo(inside, meta); });
}

bool CEnv::SetMetaInfos(Path mountPoint, MetaMap& records)
{
    return onMount(mountPoint, [&](CPFSBase& system) {
        system.SetMetaInfos(records);
        return EC_SUCCESS;
    });
}

bool CEnv::GetMetaInfos(Path mountPoint, MetaMap& records)
{
    // Cleared before any check, so a failure leaves an empty map rather than old records.
    // `GetMetaInfosEx` clears later, and a malformed folder there leaves the map untouched.
    records.clear();
    return onMount(mountPoint, [&](CPFSBase& system) {
        records = system.GetMetaInfoMap();
        return EC_SUCCESS;
    });
}

bool CEnv::GetMetaInfosEx(Path folder, MetaMap& records)
{
    if (!checkDirectoryPath(folder))
        return report(EC_BAD_DIRECTORY_PATH);
    records.clear();
    // The folder may span several mounts, so the table gathers the records itself. Finding none
    // still counts as success.
    table().GetMetaInfosEx(folder, records);
    return report(EC_SUCCESS);
}

bool CEnv::CheckMetaInfo(Path mountPoint)
{
    return onMount(mountPoint, [](CPFSBase& system) {
        system.CheckMetaInfo();
        return EC_SUCCESS;
    });
}

bool CEnv::RefreshMetaFile(Path mountPoint)
{
    return onMount(mountPoint, [](CPFSBase& system) { return codeOf(system.RefreshMetaFile()); });
}

bool CEnv::GetMetaFileHash(Path mountPoint, uint64_t& hash)
{
    return onMount(mountPoint, [&](CPFSBase& system) { return codeOf(system.GetMetaFileHash(hash)); });
}

// The text is hashed as given, with no folding to lower case, so callers must settle the case
// first. For "ab" MD5 gets the 8 bytes 61 00 00 00 62 00 00 00, and the two halves of its digest
// are joined by exclusive or.
uint64_t CEnv::MakeStringHash(std::wstring_view text)
{
    helper::CMD5Hash md5;
    md5.Update(text);
    uint64_t hash;
    md5.Final(hash);
    return hash;
}

void CEnv::SetFileHashMethod(const CFileHashMethod& method)
{
    CFileMetaInfo::SetFileHashMethod(method);
}

const CFileHashMethod& CEnv::GetFileHashMethod()
{
    return CFileMetaInfo::GetFileHashMethod();
}

void CEnv::SetDefaultFileHashMethod()
{
    CFileMetaInfo::SetDefautFileHashMethod();
}

} // namespace PFS
