#pragma once

#include "pfs/mount/file_system.h"

namespace PFS {

/// Answers 0 and the open file, or an `errno` number.
int openNativeFile(std::wstring_view path, unsigned mode, FILE_ACCESS access, FilePtr& file);

/// Gives a native file the rest of `content`, or leaves it as it was. Answers 0 or an error code.
int replaceNativeFile(const std::wstring& path, CBaseFile& content);

/// A folder of the device. It needn't exist. No path leads out of it by "..".
class CNativeDirectoryFileSystem final : public CPFSBase {
public:
    FS_TYPE GetFSType() const override { return FST_NATIVE; }
    bool IsFileExisting(Path path) override;
    bool IsDirectoryExisting(Path path) override;

    std::wstring GetNativeFilePath(Path path) const override;
    std::optional<std::wstring> nativeNameOf(Path path) const override { return GetNativeFilePath(path); }
    std::optional<std::wstring> GetBasePath() const override { return nativeDevicePath(); }

    const MetaMap& GetMetaInfoMap() override;
    void CheckMetaInfo() override;

private:
    int attach() override;
    int open(Path path, unsigned mode, FILE_ACCESS access, FilePtr& file) override;
    int replace(Path path, CBaseFile& content) override;
    int removeFile(Path path) override;
    int createDirectory(Path path) override;
    int removeDirectory(Path path, bool onlyIfEmpty) override;

    void MakeMetaInfo(MetaMap& records);
};

/// A folder inside another mount, which does the work.
class CNativeMountFileSystem final : public CPFSBase {
public:
    FS_TYPE GetFSType() const override { return FST_NATIVE; }
    bool IsFileExisting(Path path) override { return GetBasePFS().IsFileExisting(GetRealFileName(path)); }
    bool IsDirectoryExisting(Path path) override { return GetBasePFS().IsDirectoryExisting(GetRealFileName(path)); }

    std::wstring GetNativeFilePath(Path path) const override
    {
        return GetBasePFS().GetNativeFilePath(GetRealFileName(path));
    }
    std::optional<std::wstring> nativeNameOf(Path path) const override;
    std::optional<std::wstring> GetBasePath() const override;

    const MetaMap& GetMetaInfoMap() override;
    void CheckMetaInfo() override;

private:
    int attach() override;
    void InitMetaInfoFromMetaFile() override;
    int open(Path path, unsigned mode, FILE_ACCESS access, FilePtr& file) override;
    int replace(Path path, CBaseFile& content) override;
    int removeFile(Path path) override { return GetBasePFS().RemoveFile(GetRealFileName(path)); }
    int createDirectory(Path path) override { return GetBasePFS().CreateDirectory(GetRealFileName(path), false); }
    int removeDirectory(Path path, bool onlyIfEmpty) override;

    CPFSBase& GetBasePFS() const { return *holder()->system; }
    std::wstring GetRealFileName(Path path) const;
};

} // namespace PFS
