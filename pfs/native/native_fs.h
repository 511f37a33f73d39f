#pragma once

#include "pfs/mount/file_system.h"

namespace PFS {

/// Answers 0 and the open file, or an `errno` number.
int openNativeFile(std::wstring_view path, unsigned mode, FILE_ACCESS access, FilePtr& file);

/// A folder of the device. It needn't exist. No path leads out of it by "..".
class CNativeDirectoryFileSystem final : public CPFSBase {
public:
    FS_TYPE GetFSType() const override { return FST_NATIVE; }
    bool IsFileExisting(Path path) override;
    bool IsDirectoryExisting(Path path) override { return IsFileExisting(path); }

    std::wstring GetNativeFilePath(Path path) const override;
    std::optional<std::wstring> nativeNameOf(Path path) const override { return GetNativeFilePath(path); }
    std::optional<std::wstring> GetBasePath() const override { return nativeDevicePath(); }

    const MetaMap& GetMetaInfoMap() override;
    void CheckMetaInfo() override;

private:
    int attach() override;
    int open(Path path, unsigned mode, FILE_ACCESS access, FilePtr& file) override;
    int removeFile(Path path) override;
    int createDirectory(Path path) override;
    int removeDirectory(Path path, bool onlyIfEmpty) override;

    void describeMissingFiles(MetaMap& records);
};

/// A folder inside another mount, which does the work.
class CNativeMountFileSystem final : public CPFSBase {
public:
    FS_TYPE GetFSType() const override { return FST_NATIVE; }
    bool IsFileExisting(Path path) override { return base().IsFileExisting(inBase(path)); }
    bool IsDirectoryExisting(Path path) override { return base().IsDirectoryExisting(inBase(path)); }

    std::wstring GetNativeFilePath(Path path) const override { return base().GetNativeFilePath(inBase(path)); }
    std::optional<std::wstring> nativeNameOf(Path path) const override;
    std::optional<std::wstring> GetBasePath() const override;

    const MetaMap& GetMetaInfoMap() override;
    void CheckMetaInfo() override;

private:
    int attach() override;
    void loadMetaFile() override {}
    int open(Path path, unsigned mode, FILE_ACCESS access, FilePtr& file) override;
    int removeFile(Path path) override { return base().RemoveFile(inBase(path)); }
    int createDirectory(Path path) override { return base().CreateDirectory(inBase(path), false); }
    int removeDirectory(Path path, bool onlyIfEmpty) override;

    CPFSBase& base() const { return *holder()->system; }
    std::wstring inBase(Path path) const;
};

} // namespace PFS
