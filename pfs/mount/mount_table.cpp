/*
 * Keeps the mounts and base filters of the process and turns paths into a file system plus a path
 * inside it. Mount adds an entry that lookups then walk, and Unmount drops it once its file system
 * has been destroyed. Both maps sort longer keys first, so the first mount point that matches is
 * also the deepest one. FindPFSBase is the way in for package paths; native names go the other way
 * through the folders that are mounted.
 */
#include "pfs/mount/mount_table.h"

#include "pfs/native/file_io.h"
#include "pfs/path.h"

namespace PFS {

CPacketFileSystem& CPacketFileSystem::GetInstance()
{
    static CPacketFileSystem& table = *new CPacketFileSystem; // never destroyed: the worker thread still reads at exit
    return table;
}

int CPacketFileSystem::Mount(Path mountPoint, Path device, FS_TYPE type, unsigned flags)
{
    // Both refusals come before Create, so a refused mount has not touched the device.
    if (m_mounts.contains(mountPoint))
        return EC_ALREADY_MOUNTED;
    if ((type == FST_ZIP || type == FST_RUN_ZIP) && IsRepeatMountZipFile(device, flags))
        return EC_BUSY;
    auto system = CPFSBase::Create(type, device, flags);
    if (!system)
        return lastError();
    // The version is copied into the new file system, so a later change of the default leaves it
    // as it is.
    system->SetFilesMetaVersion(m_defaultMetaVersion);
    m_mounts.emplace(mountPoint, std::move(system));
    return EC_SUCCESS;
}

bool CPacketFileSystem::IsRepeatMountZipFile(Path device, unsigned flags) const
{
    // The device may itself lie in a mount, so its native path is worked out first. Two read-only
    // mounts of one package pass; a match counts only if either side is writable.
    const std::wstring name = CPFSBase::CalcNativeDevicePath(device, FindPFSBase(device));
    return std::ranges::any_of(m_mounts, [&](const auto& mount) {
        const CPFSBase& system = *mount.second;
        // One file may have many names: "a//b", "./a/b", a link.
        return ((flags & MT_WRITABLE) || system.isWritable()) &&
               (equalsNoCase(system.nativeDevicePath(), name) || CFileIO::isSameFile(system.nativeDevicePath(), name));
    });
}

int CPacketFileSystem::Unmount(Path mountPoint, bool commit)
{
    const auto found = m_mounts.find(mountPoint);
    if (found == m_mounts.end())
        return EC_NOT_MOUNTED;
    // The table holds one reference, so a count above one means that something else still shares
    // this file system.
    const bool holdsOtherMounts = found->second.use_count() > 1;
    if (holdsOtherMounts || found->second->IsFSBusy())
        return EC_BUSY;
    // If Destroy fails the entry stays, and the caller can try again.
    if (!found->second->Destroy(commit))
        return EC_DESTROY_FAILED;
    m_mounts.erase(found);
    return EC_SUCCESS;
}

// The pointer is borrowed from the table: don't keep it across an Unmount of this mount point.
CPFSBase* CPacketFileSystem::mountedAt(Path mountPoint) const
{
    const auto found = m_mounts.find(mountPoint);
    return found == m_mounts.end() ? nullptr : found->second.get();
}

std::optional<CPFSBase::Location> CPacketFileSystem::FindPFSBase(Path path) const
{
    if (!path.starts_with(L'/') && !path.starts_with(L'\\'))
        return std::nullopt;
    std::wstring canonical = canonicalPath(path);
    // A filter only gets the first try. Without an answer from it the path goes to the plain
    // mounts.
    if (baseFiltersEnabled) {
        if (auto filtered = findInFilter(canonical))
            return filtered;
    }
    return findMount(std::move(canonical));
}

std::optional<CPFSBase::Location> CPacketFileSystem::findMount(std::wstring canonical) const
{
    for (const auto& [mountPoint, system] : m_mounts) {
        // With "/a" and "/a/b" mounted, "/a/b/c" meets "/a/b" first and leaves "/c".
        if (pathBelow(mountPoint, canonical))
            return Location{system, std::move(canonical.erase(0, mountPoint.size()))};
    }
    return std::nullopt;
}

std::optional<CPFSBase::Location> CPacketFileSystem::findInFilter(Path canonical) const
{
    for (const auto& [mountPoint, filter] : m_filters) {
        const auto rest = pathBelow(mountPoint, canonical);
        if (!rest)
            continue;
        // With the filter "/patch" on "/app", "/app/x" is looked for as "/patch/x". If it doesn't
        // exist there, the empty answer sends the caller on to findMount.
        if (auto candidate = findMount(filter)) {
            candidate->path += *rest;
            return candidate->system->IsFileExisting(candidate->path) ? candidate : std::nullopt;
        }
        // The filter lies in no mount, so the mount that owns it answers, without a check that the
        // file exists.
        if (const auto own = m_mounts.find(mountPoint); own != m_mounts.end())
            return Location{own->second, std::wstring(*rest)};
        // Only the longest matching mount point counts; filters on shorter ones are not tried.
        break;
    }
    return std::nullopt;
}

std::optional<std::wstring> CPacketFileSystem::PFSFileNameToNativeFileName(Path path) const
{
    const auto location = FindPFSBase(path);
    return location ? location->system->nativeNameOf(location->path) : std::nullopt;
}

std::optional<std::wstring> CPacketFileSystem::throughFolderMount(Path name) const
{
    for (const auto& [mountPoint, system] : m_mounts) {
        const auto folder = system->GetBasePath();
        if (!folder)
            continue;
        // The folder itself has no answer, only what is below it. Both sides are in lower case,
        // and so is the part of the result after the mount point.
        if (const auto rest = pathBelow(lowerCased(*folder), name); rest && !rest->empty())
            return mountPoint + std::wstring(*rest);
    }
    return std::nullopt;
}

std::optional<std::wstring> CPacketFileSystem::NativeFileNameToPFSFileName(Path nativeName) const
{
    auto path = throughFolderMount(lowerCased(withForwardSlashes(nativeName)));
    // Folders may be mounted again from inside a mount; a folder mounted at its own name must not loop.
    for (size_t step = 1; path && step < m_mounts.size(); ++step) {
        auto inner = throughFolderMount(*path);
        if (!inner)
            break;
        path = std::move(inner);
    }
    return path;
}

void CPacketFileSystem::GetMetaInfosEx(Path folder, MetaMap& records) const
{
    for (const auto& [mountPoint, system] : m_mounts) {
        // For the folder "/a", the record "/f" of a mount at "/a/b" becomes "/b/f". Records
        // already present win, so deeper mounts hide shallower ones.
        if (const auto prefix = pathBelow(folder, mountPoint)) {
            for (const auto& [path, meta] : system->GetMetaInfoMap())
                records.try_emplace(std::wstring(*prefix) + path, meta);
        } else if (const auto inside = pathBelow(mountPoint, folder)) {
            copyRecordsBelow(*inside, system->GetMetaInfoMap(), records);
        }
    }
}

int CPacketFileSystem::SetBaseFilter(Path mountPoint, Path filter)
{
    if (!m_mounts.contains(mountPoint))
        return EC_BAD_FILTER_MOUNT;
    // A filter equal to its own mount point would only lead back to the same mount.
    if (filter == mountPoint)
        return EC_BAD_FILTER;
    m_filters.insert_or_assign(std::wstring(mountPoint), filter);
    return EC_SUCCESS;
}

int CPacketFileSystem::GetBaseFilter(Path mountPoint, std::wstring& filter) const
{
    const auto found = m_filters.find(mountPoint);
    if (found == m_filters.end())
        return EC_NO_FILTER;
    filter = found->second;
    return EC_SUCCESS;
}

} // namespace PFS
