#pragma once

#include "pfs/mount/file_system.h"
#include "pfs/zip/entry.h"

#include <mutex>
#include <unordered_map>
#include <vector>

namespace PFS {

/// A read-only package. It keeps no names: entries are found by their names' hashes, with the case as stored.
/// Any number of threads may open files.
class CRunZipFS final : public CPFSBase {
public:
    FS_TYPE GetFSType() const override { return FST_RUN_ZIP; }
    bool IsFileExisting(Path path) override { return !path.empty() && GetFileCentral(path.substr(1)); }
    bool IsDirectoryExisting(Path path) override;
    void CheckMetaInfo() override {}

private:
    struct CRunFileCentral {
        uint64_t hash;
        ZIPFILE::EntryPlace place;
    };
    static_assert(sizeof(CRunFileCentral) == 24);

    int attach() override;
    int open(Path path, unsigned mode, FILE_ACCESS access, FilePtr& file) override;
    int writeRefusal() const override { return EC_ACCESS_DENIED; }

    bool buildIndex();
    const CRunFileCentral* GetFileCentral(std::wstring_view name) const;
    std::optional<CImageData> cachedContent(uint64_t hash, CBaseFile& entry);

    FilePtr m_packageFile; // keeps a package that holds this one from changing
    CImageData m_archive;
    std::vector<CRunFileCentral> m_index; ///< by hash
    std::vector<uint64_t> m_folders;      ///< the hashes of all folders, also of those that only occur in names; sorted

    std::mutex m_cacheMutex;
    std::unordered_map<uint64_t, CImageData> m_cache;
};

} // namespace PFS
