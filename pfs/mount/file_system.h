#pragma once

#include "pfs/base_file.h"
#include "pfs/meta/meta_file.h"
#include "pfs/mount_flags.h"

#include <set>

namespace PFS {

class WrittenPaths;

/// One storage place seen as a tree of paths that start with "/". This base keeps what all kinds share: the rules of a
/// read-only mount, the count of open files and the meta records. An `int` result is 0 or an error code.
class CPFSBase {
public:
    using Path = std::wstring_view;

    /// A path together with the file system that holds it.
    struct Location {
        std::shared_ptr<CPFSBase> system;
        std::wstring path;
    };

    /// The file system of `type` over `device`, ready for use. Null on failure, with the last error.
    static std::unique_ptr<CPFSBase> Create(FS_TYPE type, Path device, unsigned flags);

    /// How the operating system, or a package, knows `device`, which `holder` holds if any mount does.
    static std::wstring CalcNativeDevicePath(Path device, const std::optional<Location>& holder);

    CPFSBase();
    CPFSBase(const CPFSBase&) = delete;
    virtual ~CPFSBase() = default;

    virtual FS_TYPE GetFSType() const = 0;
    bool isWritable() const { return m_flags & MT_WRITABLE; }
    bool IsFSBusy() const { return m_written.use_count() > 1; }

    int OpenFile(Path path, unsigned mode, FILE_ACCESS access, FilePtr& file);
    /// Gives `path` the rest of `content`. Unlike an open for writing it keeps the old content if that fails.
    int replaceFile(Path path, CBaseFile& content);
    int RemoveFile(Path path);
    int CreateDirectory(Path path, bool failIfExists);
    int RemoveDirectory(Path path, bool onlyIfEmpty);
    virtual bool IsFileExisting(Path path) = 0;
    virtual bool IsDirectoryExisting(Path path) = 0;

    /// Saves what has changed; false with the last error.
    virtual bool Commit();
    /// The last step before it is unmounted; false keeps it mounted.
    virtual bool Destroy(bool commit) { return !commit || Commit(); }

    /// Names a place uniquely, also inside a package: "/data/ui.pfs$/a.xml".
    virtual std::wstring GetNativeFilePath(Path path) const;
    /// The name under which the operating system knows `path`, if it does.
    virtual std::optional<std::wstring> nativeNameOf(Path path) const;
    /// For a folder: the native or package path that it shows.
    virtual std::optional<std::wstring> GetBasePath() const { return std::nullopt; }
    const std::wstring& nativeDevicePath() const { return m_nativeDevicePath; }

    int GetFileMetaInfo(Path path, CMetaInfo& meta) const;
    void SetFileMetaInfo(Path path, const CMetaInfo& meta);
    /// Gives the copy at `path` the record of its source, if that has one.
    void copyMetaInfo(Path path, const Location& source);
    void RemoveFileMetaInfo(Path path);
    virtual const MetaMap& GetMetaInfoMap() { return m_meta; }
    /// Swaps `records` with the present ones.
    void SetMetaInfos(MetaMap& records);
    /// Makes the records anew from the files.
    virtual void CheckMetaInfo() = 0;
    bool RefreshMetaFile() { return saveMetaFile(m_metaVersion); }
    bool GetMetaFileHash(uint64_t& hash);
    uint16_t GetFilesMetaVersion() const { return m_metaVersion; }
    void SetFilesMetaVersion(uint16_t version);

protected:
    bool hasFlags(unsigned flags) const { return (m_flags & flags) == flags; }
    const std::wstring& device() const { return m_device; }
    /// Where the device lies if another mount holds it, which then stays mounted as long as this one lives.
    const std::optional<Location>& holder() const { return m_holder; }
    /// Opens the device as a file, in its holder or natively.
    int openDevice(unsigned mode, FILE_ACCESS access, FilePtr& file);

    virtual void InitMetaInfoFromMetaFile();
    /// For records made from the files; those of a caller come by `SetMetaInfos`.
    void swapMetaInfos(MetaMap& records);
    bool saveMetaFile(uint16_t version);
    /// A record made from the file's content, with the translator of the present record; empty if it can't be read.
    virtual CMetaInfo describe(Path path);

    MetaMap m_meta;

private:
    /// Takes the device into use.
    virtual int attach() = 0;
    virtual int open(Path path, unsigned mode, FILE_ACCESS access, FilePtr& file) = 0;
    /// What a read-only mount answers to an open for writing.
    virtual int writeRefusal() const { return EC_READ_ONLY; }
    // Only called on a writable mount.
    virtual int replace(Path, CBaseFile&) { return EC_READ_ONLY; }
    virtual int removeFile(Path) { return EC_READ_ONLY; }
    virtual int createDirectory(Path) { return EC_READ_ONLY; }
    virtual int removeDirectory(Path, bool) { return EC_READ_ONLY; }

    int Initialize(Path device, unsigned flags);
    /// Gives a new file an empty record, which is filled when the records are saved.
    void noteCreated(Path path);
    /// Reads the file's records if that has failed so far, perhaps only for a moment.
    void readMissedRecords();
    bool isOutdated(Path path) const;
    void renewOutdatedRecords();

    std::wstring m_device;
    std::wstring m_nativeDevicePath;
    std::optional<Location> m_holder;
    unsigned m_flags = 0;
    uint16_t m_metaVersion = kMetaVersion10;
    bool m_metaDirty = false;
    /// Why the file's records can't be read. It isn't replaced then, until there are new ones for all files.
    int m_metaFailure = EC_SUCCESS;
    /// Records that callers have set since the last save. They hold even if the file is written afterwards.
    std::set<std::wstring, std::less<>> m_givenRecords;
    /// Since the last save. Every open file holds a copy of the pointer.
    std::shared_ptr<WrittenPaths> m_written;
};

/// Adds to `target` the records of `source` that lie below `folder`, named relative to it.
void copyRecordsBelow(std::wstring_view folder, const MetaMap& source, MetaMap& target);

} // namespace PFS
