#include "pfs/native/native_fs.h"

#include "pfs/native/file_io.h"
#include "pfs/native/find_files.h"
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

int replaceNativeFile(const std::wstring& path, CBaseFile& content)
{
    return CFileIO::replaceFile(path, [&](CBaseFile& file) { return codeOf(copyRest(content, file)); });
}

int CNativeDirectoryFileSystem::attach()
{
    if (isWritable() && !hasFlags(MT_NO_META))
        CFileIO::removeUnfinishedReplacements(GetNativeFilePath(kMetaFileName));
    if (!hasFlags(MT_WRITABLE | MT_RECREATE))
        return EC_SUCCESS;
    if (const int code = CFileIO::RemoveDirectory(nativeDevicePath(), false))
        return code;
    return CFileIO::CheckCreateDirectory(nativeDevicePath());
}

std::wstring CNativeDirectoryFileSystem::GetNativeFilePath(Path path) const
{
    return nativeDevicePath() + canonicalPath(path);
}

int CNativeDirectoryFileSystem::open(Path path, unsigned mode, FILE_ACCESS access, FilePtr& file)
{
    return openNativeFile(GetNativeFilePath(path), mode, access, file);
}

bool CNativeDirectoryFileSystem::IsDirectoryExisting(Path path)
{
    return CFileIO::IsDirectoryExisting(GetNativeFilePath(path));
}

bool CNativeDirectoryFileSystem::IsFileExisting(Path path)
{
    return CFileIO::IsFileExisting(GetNativeFilePath(path));
}

int CNativeDirectoryFileSystem::replace(Path path, CBaseFile& content)
{
    // The new file is made beside the old one, which for the folder itself would be outside.
    return canonicalPath(path).empty() ? EC_BAD_FILE_PATH : replaceNativeFile(GetNativeFilePath(path), content);
}

int CNativeDirectoryFileSystem::removeFile(Path path)
{
    return CFileIO::DeleteFile(GetNativeFilePath(path));
}

int CNativeDirectoryFileSystem::createDirectory(Path path)
{
    return CFileIO::CheckCreateDirectory(GetNativeFilePath(path));
}

int CNativeDirectoryFileSystem::removeDirectory(Path path, bool onlyIfEmpty)
{
    return CFileIO::RemoveDirectory(GetNativeFilePath(path), onlyIfEmpty);
}

void CNativeDirectoryFileSystem::MakeMetaInfo(MetaMap& records)
{
    CFindFiles(nativeDevicePath()).DoFind([&](const std::wstring& path) {
        std::wstring key = lowerCased(path);
        if (!records.contains(key))
            records.emplace(std::move(key), describe(path));
    });
}

const MetaMap& CNativeDirectoryFileSystem::GetMetaInfoMap()
{
    if (m_meta.empty()) {
        InitMetaInfoFromMetaFile();
        MakeMetaInfo(m_meta);
    }
    return m_meta;
}

void CNativeDirectoryFileSystem::CheckMetaInfo()
{
    MetaMap fresh;
    MakeMetaInfo(fresh);
    swapMetaInfos(fresh);
    saveMetaFile(kMetaVersion10);
}

std::wstring CNativeMountFileSystem::GetRealFileName(Path path) const
{
    return holder()->path + canonicalPath(path);
}

int CNativeMountFileSystem::attach()
{
    if (!checkDirectoryPath(device()))
        return EC_BAD_DEVICE;
    const std::wstring& folder = holder()->path;
    if (folder.empty() || GetBasePFS().IsDirectoryExisting(folder)) {
        if (!hasFlags(MT_WRITABLE | MT_RECREATE))
            return EC_SUCCESS;
        // A package's "/assets" folders count as existing without an entry that could be removed.
        if (const int code = GetBasePFS().RemoveDirectory(folder, false); code && code != EC_CANNOT_REMOVE_DIRECTORY)
            return code;
    }
    return isWritable() ? GetBasePFS().CreateDirectory(folder, false) : EC_NO_SUCH_DIRECTORY;
}

void CNativeMountFileSystem::InitMetaInfoFromMetaFile()
{
    // Otherwise the holder's records serve, but what will be written over must have been read.
    if (isWritable())
        CPFSBase::InitMetaInfoFromMetaFile();
}

int CNativeMountFileSystem::open(Path path, unsigned mode, FILE_ACCESS access, FilePtr& file)
{
    return GetBasePFS().OpenFile(GetRealFileName(path), mode, access, file);
}

int CNativeMountFileSystem::replace(Path path, CBaseFile& content)
{
    return GetBasePFS().replaceFile(GetRealFileName(path), content);
}

int CNativeMountFileSystem::removeDirectory(Path path, bool onlyIfEmpty)
{
    return GetBasePFS().RemoveDirectory(GetRealFileName(path), onlyIfEmpty);
}

std::optional<std::wstring> CNativeMountFileSystem::nativeNameOf(Path path) const
{
    return path.empty() ? nativeDevicePath() : GetBasePFS().nativeNameOf(GetRealFileName(path));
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
    copyRecordsBelow(holder()->path, GetBasePFS().GetMetaInfoMap(), m_meta);
}

} // namespace PFS
