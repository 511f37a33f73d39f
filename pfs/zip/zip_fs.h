#pragma once

#include "pfs/mount/file_system.h"
#include "pfs/native/file_lock.h"
#include "pfs/zip/editable_entry.h"

#include <mutex>

namespace PFS {

/// A package that can be changed. Changes wait in temporary files; the archive is touched only by `Commit`, which
/// either takes over all of them or leaves archive and changes as they were. Several processes may have it mounted, but
/// once one has committed the others can't.
///
/// Any number of threads may read; a file that is open for writing is open to nobody else.
class CZipFS final : public CPFSBase {
public:
    FS_TYPE GetFSType() const override { return FST_ZIP; }
    bool IsFileExisting(Path path) override;
    bool IsDirectoryExisting(Path path) override;
    void CheckMetaInfo() override;
    /// Refused while files are open.
    bool Commit() override;
    bool Destroy(bool commit) override;

private:
    int attach() override;
    int open(Path path, unsigned mode, FILE_ACCESS access, FilePtr& file) override;
    int replace(Path path, CBaseFile& content) override;
    int removeFile(Path path) override;
    int createDirectory(Path path) override;
    int removeDirectory(Path path, bool onlyIfEmpty) override;
    CMetaInfo describe(Path path) override;

    /// Keeps the archive to this process. The lock stays null where only a mount of this process leads to it.
    int lockArchive(std::unique_ptr<FileLock>& lock) const;
    int openArchive(unsigned mode);
    /// The entry of that name, which is made if it is missing, as are those of the folders on the way.
    ZIPFILE::EntryMap::iterator AddFile(std::wstring_view name);
    int setContent(std::wstring_view name, CBaseFile& content);
    int openEntry(const ZIPFILE::EditableEntry& entry, FILE_ACCESS access, FilePtr& file) const;
    /// The whole record of a changed file that was deflated beforehand; nothing for any other file.
    std::optional<CMetaInfo> describeIfDeflated(Path path) const;
    std::optional<std::wstring> nativeArchiveName() const;
    MetaMap MakeZipMetaInfo();
    bool IsZipFileModified() const;
    int writeChanges();

    FilePtr m_archiveFile; ///< Null from a commit that has written the archive anew to the next.
    std::pair<dev_t, ino_t> m_archiveId;
    CImageData m_archive;
    std::mutex m_mutex;
    ZIPFILE::EntryMap m_entries;
    bool m_hasRemovals = false;
};

} // namespace PFS
