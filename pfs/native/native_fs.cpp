#include "pfs/native/native_fs.h"

#include "pfs/native/folders.h"
#include "pfs/native_file.h"
#include "pfs/path.h"

namespace PFS {

int openNativeFile(std::wstring_view path, unsigned mode, FILE_ACCESS access, FilePtr& file)
{
    auto native = std::make_unique<PFSX::CNativeFile>();
    if (!native->Open(path, mode, access))
        return lastError();
    file = std::move(native);
    return EC_SUCCESS;
}

int CNativeDirectoryFileSystem::attach()
{
    if (!hasFlags(MT_WRITABLE | MT_RECREATE))
        return EC_SUCCESS;
    if (const int code = removeFolder(nativeDevicePath(), false))
        return code;
    return createFolders(nativeDevicePath());
}

std::wstring CNativeDirectoryFileSystem::GetNativeFilePath(Path path) const
{
    return nativeDevicePath() + canonicalPath(path);
}

int CNativeDirectoryFileSystem::open(Path path, unsigned mode, FILE_ACCESS access, FilePtr& file)
{
    return openNativeFile(GetNativeFilePath(path), mode, access, file);
}

bool CNativeDirectoryFileSystem::IsFileExisting(Path path)
{
    return nativeExists(GetNativeFilePath(path));
}

int CNativeDirectoryFileSystem::removeFile(Path path)
{
    return removeNativeFile(GetNativeFilePath(path));
}

int CNativeDirectoryFileSystem::createDirectory(Path path)
{
    return createFolders(GetNativeFilePath(path));
}

int CNativeDirectoryFileSystem::removeDirectory(Path path, bool onlyIfEmpty)
{
    return removeFolder(GetNativeFilePath(path), onlyIfEmpty);
}

void CNativeDirectoryFileSystem::describeMissingFiles(MetaMap& records)
{
    for (const std::wstring& path : filesBelow(nativeDevicePath())) {
        std::wstring key = lowerCased(path);
        if (!records.contains(key))
            records.emplace(std::move(key), describe(path));
    }
}

const MetaMap& CNativeDirectoryFileSystem::GetMetaInfoMap()
{
    if (m_meta.empty()) {
        if (!hasFlags(MT_NO_META))
            loadMetaFile();
        describeMissingFiles(m_meta);
    }
    return m_meta;
}

void CNativeDirectoryFileSystem::CheckMetaInfo()
{
    MetaMap fresh;
    describeMissingFiles(fresh);
    swapMetaInfos(fresh);
    saveMetaFile(kMetaVersion10);
}

std::wstring CNativeMountFileSystem::inBase(Path path) const
{
    return holder()->path + canonicalPath(path);
}

int CNativeMountFileSystem::attach()
{
    if (!checkDirectoryPath(device()))
        return EC_BAD_DEVICE;
    const std::wstring& folder = holder()->path;
    if (folder.empty() || base().IsDirectoryExisting(folder)) {
        if (!hasFlags(MT_WRITABLE | MT_RECREATE))
            return EC_SUCCESS;
        // A package's "/assets" folders count as existing without an entry that could be removed.
        if (const int code = base().RemoveDirectory(folder, false); code && code != EC_CANNOT_REMOVE_DIRECTORY)
            return code;
    }
    return isWritable() ? base().CreateDirectory(folder, false) : EC_NO_SUCH_DIRECTORY;
}

int CNativeMountFileSystem::open(Path path, unsigned mode, FILE_ACCESS access, FilePtr& file)
{
    return base().OpenFile(inBase(path), mode, access, file);
}

int CNativeMountFileSystem::removeDirectory(Path path, bool onlyIfEmpty)
{
    return base().RemoveDirectory(inBase(path), onlyIfEmpty);
}

std::optional<std::wstring> CNativeMountFileSystem::nativeNameOf(Path path) const
{
    return path.empty() ? nativeDevicePath() : base().nativeNameOf(inBase(path));
}

std::optional<std::wstring> CNativeMountFileSystem::GetBasePath() const
{
    return canonicalPath(device());
}

const MetaMap& CNativeMountFileSystem::GetMetaInfoMap()
{
    if (m_meta.empty())
        CheckMetaInfo();
    return m_meta;
}

void CNativeMountFileSystem::CheckMetaInfo()
{
    m_meta.clear();
    copyRecordsBelow(holder()->path, base().GetMetaInfoMap(), m_meta);
}

} // namespace PFS
