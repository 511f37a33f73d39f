/*
 * Carries out what all kinds of file system share and leaves the storage itself to virtual
 * functions such as `attach`, `open` and `replace`. Opens for writing and other changes to files
 * pass the read-only check, then reach the storage, and on success leave their trace in the meta
 * records. A write only notes its path, from whatever thread; size and hash are computed later,
 * when `Commit` or `saveMetaFile` renews the records. Records set by a caller take precedence over
 * computed ones until the next save. The shared set of written paths also serves as the count of
 * open files.
 */
#include "pfs/mount/file_system.h"

#include "pfs/file.h"
#include "pfs/memory_file.h"
#include "pfs/meta/file_hash.h"
#include "pfs/mount/mount_table.h"
#include "pfs/native/native_fs.h"
#include "pfs/out_log.h"
#include "pfs/path.h"
#include "pfs/zip/run_zip_fs.h"
#include "pfs/zip/zip_fs.h"

#include <cerrno>
#include <mutex>
#include <utility>

namespace PFS {

/// The files whose records no longer tell their size and hash. Any thread.
class WrittenPaths {
public:
    void add(std::wstring_view path)
    {
        const std::lock_guard lock(m_mutex);
        m_paths.emplace(path);
    }

    void remove(std::wstring_view path)
    {
        const std::lock_guard lock(m_mutex);
        m_paths.erase(std::wstring(path));
    }

    bool contains(std::wstring_view path)
    {
        const std::lock_guard lock(m_mutex);
        return m_paths.contains(std::wstring(path));
    }

    std::set<std::wstring> take()
    {
        const std::lock_guard lock(m_mutex);
        // Emptied in one step under the lock, so a write that comes while the records are being
        // renewed is noted for the next time.
        return std::exchange(m_paths, {});
    }

private:
    std::mutex m_mutex;
    std::set<std::wstring> m_paths;
};

namespace {

/// Keeps its file system busy while it is open, and tells it of changes.
class LeasedFile final : public CFile {
public:
    LeasedFile(FilePtr file, std::shared_ptr<WrittenPaths> written, std::wstring_view path)
        : CFile(std::move(file)), m_written(std::move(written)), m_path(path)
    {
    }
    // Closed while `m_written` is still held, so the file system counts as busy until this is
    // done.
    ~LeasedFile() override { Close(); }

    int64_t Write(const void* data, size_t length) override
    {
        const int64_t count = CFile::Write(data, length);
        if (count > 0)
            m_written->add(m_path);
        return count;
    }

    bool SetEnd() override
    {
        const bool isCut = CFile::SetEnd();
        if (isCut)
            m_written->add(m_path);
        return isCut;
    }

private:
    std::shared_ptr<WrittenPaths> m_written;
    std::wstring m_path;
};

std::unique_ptr<CPFSBase> makeFileSystem(FS_TYPE type, bool liesInsideMount)
{
    switch (type) {
    case FST_NATIVE:
        if (liesInsideMount)
            return std::make_unique<CNativeMountFileSystem>();
        return std::make_unique<CNativeDirectoryFileSystem>();
    case FST_ZIP: return std::make_unique<CZipFS>();
    case FST_RUN_ZIP: return std::make_unique<CRunZipFS>();
    default: return nullptr;
    }
}

} // namespace

CPFSBase::CPFSBase() : m_written(std::make_shared<WrittenPaths>()) {}

std::unique_ptr<CPFSBase> CPFSBase::Create(FS_TYPE type, Path device, unsigned flags)
{
    // Looked up before the object is made, because a native folder inside a mount needs a
    // different class.
    auto holder = CPacketFileSystem::GetInstance().FindPFSBase(device);
    auto system = makeFileSystem(type, holder.has_value());
    if (!system) {
        setLastError(EC_UNKNOWN_TYPE);
        return nullptr;
    }
    system->m_holder = std::move(holder);
    return report(system->Initialize(device, flags & ~MT_OPTIONAL)) ? std::move(system) : nullptr;
}

std::wstring CPFSBase::CalcNativeDevicePath(Path device, const std::optional<Location>& holder)
{
    return holder ? holder->system->GetNativeFilePath(holder->path) : withForwardSlashes(device);
}

// Kept out of the constructor, because `attach` and the reading of the records need the virtual
// functions of the finished object. Device, flags and holder are set first, so that these
// functions can ask for them.
int CPFSBase::Initialize(Path device, unsigned flags)
{
    if (!checkDevice(device))
        return device.empty() ? EC_BAD_PACKAGE : EC_BAD_DEVICE;
    m_device = device;
    m_flags = flags;
    m_nativeDevicePath = CalcNativeDevicePath(device, m_holder);
    if (m_holder && isWritable() && !m_holder->system->isWritable())
        return EC_READ_ONLY;
    if (const int code = attach())
        return code;
    // An unreadable meta file doesn't stop the mount; `m_metaFailure` keeps the reason.
    if (!hasFlags(MT_NO_META))
        InitMetaInfoFromMetaFile();
    return EC_SUCCESS;
}

int CPFSBase::openDevice(unsigned mode, FILE_ACCESS access, FilePtr& file)
{
    if (m_holder)
        return m_holder->system->OpenFile(m_holder->path, mode, access, file);
    return openNativeFile(m_device, mode, access, file);
}

int CPFSBase::OpenFile(Path path, unsigned mode, FILE_ACCESS access, FilePtr& file)
{
    if (!isWritable() && !onlyReads(mode, access))
        return writeRefusal();
    FilePtr opened;
    if (const int code = open(path, mode, access, opened))
        return code;
    if (creates(mode))
        noteCreated(path);
    // Truncating has already changed the content, even if nothing is written afterwards.
    if (truncates(mode))
        m_written->add(path);
    file = std::make_unique<LeasedFile>(std::move(opened), m_written, onlyReads(mode, access) ? Path() : path);
    return EC_SUCCESS;
}

int CPFSBase::replaceFile(Path path, CBaseFile& content)
{
    const int code = isWritable() ? replace(path, content) : writeRefusal();
    if (code == EC_SUCCESS) {
        noteCreated(path);
        m_written->add(path);
    }
    return code;
}

void CPFSBase::noteCreated(Path path)
{
    // A mode that creates may also find the file already there; its present record then stays as
    // it is.
    if (!hasFlags(MT_NO_META) && m_meta.try_emplace(std::wstring(path)).second)
        m_metaDirty = true;
}

void CPFSBase::readMissedRecords()
{
    // Reset before the new attempt, since a missing meta file leaves `m_metaFailure` untouched.
    if (std::exchange(m_metaFailure, EC_SUCCESS) == EC_SUCCESS)
        return;
    const MetaMap madeSince = std::exchange(m_meta, {});
    InitMetaInfoFromMetaFile();
    for (const auto& [path, record] : madeSince) {
        // A caller's record wins over the one from the file. Others, such as the empty record of a
        // file created in the meantime, only fill gaps and don't hide what the file tells.
        if (m_givenRecords.contains(path))
            m_meta.insert_or_assign(path, record);
        else
            m_meta.try_emplace(path, record);
    }
}

bool CPFSBase::isOutdated(Path path) const
{
    return m_written->contains(path) && !m_givenRecords.contains(path);
}

void CPFSBase::renewOutdatedRecords()
{
    for (const std::wstring& path : m_written->take()) {
        const auto record = m_meta.find(path);
        if (hasFlags(MT_NO_META) || record == m_meta.end() || m_givenRecords.contains(path))
            continue;
        record->second = describe(path);
        m_metaDirty = true;
    }
}

bool CPFSBase::Commit()
{
    readMissedRecords();
    // Comes before the test because it can itself set `m_metaDirty`.
    renewOutdatedRecords();
    return !m_metaDirty || RefreshMetaFile();
}

int CPFSBase::RemoveFile(Path path)
{
    if (!isWritable())
        return EC_READ_ONLY;
    const int code = removeFile(path);
    // A file that is already gone loses its record too, though the caller still gets the error.
    if (code == EC_SUCCESS || code == ENOENT || code == EC_NO_SUCH_FILE)
        RemoveFileMetaInfo(path);
    return code;
}

int CPFSBase::CreateDirectory(Path path, bool failIfExists)
{
    if (!isWritable())
        return EC_READ_ONLY;
    return failIfExists && IsDirectoryExisting(path) ? EC_DIRECTORY_EXISTS : createDirectory(path);
}

int CPFSBase::RemoveDirectory(Path path, bool onlyIfEmpty)
{
    if (!isWritable())
        return EC_READ_ONLY;
    const int code = removeDirectory(path, onlyIfEmpty);
    if (code == EC_SUCCESS && std::erase_if(m_meta, [&](const auto& record) { return pathBelow(path, record.first); }))
        m_metaDirty = true;
    return code;
}

std::wstring CPFSBase::GetNativeFilePath(Path path) const
{
    // The mark can repeat: a package "/b.pfs" inside "/data/ui.pfs" has the device path
    // "/data/ui.pfs$/b.pfs", and its file "/a.xml" adds "$/a.xml" to that.
    return path.empty() ? m_nativeDevicePath : m_nativeDevicePath + L'$' + std::wstring(path);
}

std::optional<std::wstring> CPFSBase::nativeNameOf(Path path) const
{
    return path.empty() ? std::optional(m_nativeDevicePath) : std::nullopt;
}

int CPFSBase::GetFileMetaInfo(Path path, CMetaInfo& meta) const
{
    const auto found = m_meta.find(path);
    if (found == m_meta.end())
        return EC_NO_SUCH_FILE;
    meta = found->second;
    return EC_SUCCESS;
}

void CPFSBase::SetFileMetaInfo(Path path, const CMetaInfo& meta)
{
    m_meta.insert_or_assign(std::wstring(path), meta);
    m_givenRecords.emplace(path);
    m_metaDirty = true;
}

void CPFSBase::copyMetaInfo(Path path, const Location& source)
{
    CMetaInfo meta;
    if (source.system->GetFileMetaInfo(source.path, meta) != EC_SUCCESS)
        return;
    const bool outdated = source.system->isOutdated(source.path);
    SetFileMetaInfo(path, meta);
    // `SetFileMetaInfo` has marked the record as a caller's. A copied one must not count as such,
    // or a later write to the copy would never renew it.
    m_givenRecords.erase(std::wstring(path));
    // The source's record fits its content, so the copy needn't be hashed just because it was
    // written. If the source is outdated, a mark on the copy stays and its record is renewed
    // later.
    if (!outdated)
        m_written->remove(path);
}

void CPFSBase::RemoveFileMetaInfo(Path path)
{
    if (m_meta.erase(std::wstring(path)))
        m_metaDirty = true;
}

void CPFSBase::swapMetaInfos(MetaMap& records)
{
    m_meta.swap(records);
    m_metaDirty = true;
    // The new map stands for all files, so an unreadable meta file may now be replaced.
    m_metaFailure = EC_SUCCESS;
}

void CPFSBase::SetMetaInfos(MetaMap& records)
{
    swapMetaInfos(records);
    for (const auto& [path, meta] : m_meta)
        m_givenRecords.insert(path);
}

void CPFSBase::SetFilesMetaVersion(uint16_t version)
{
    // Or-ed in, so that setting the same version again doesn't lose earlier changes.
    m_metaDirty |= version != m_metaVersion;
    m_metaVersion = version;
}

CMetaInfo CPFSBase::describe(Path path)
{
    CMetaInfo meta;
    FilePtr file;
    // This also clears the size, which is filled in before the hashing can fail.
    if (open(path, FM_EXISTING, FA_READ, file) != EC_SUCCESS || !CFileMetaInfo::MakeFileMetaInfo(*file, meta))
        meta = {};
    if (CMetaInfo present; GetFileMetaInfo(path, present) == EC_SUCCESS)
        meta.tsid = present.tsid;
    return meta;
}

void CPFSBase::InitMetaInfoFromMetaFile()
{
    FilePtr file;
    const int code = open(kMetaFileName, FM_EXISTING, FA_READ, file);
    // A missing meta file means no records yet, not a failure that would keep `saveMetaFile` from
    // writing one.
    if (code == ENOENT || code == EC_NO_SUCH_FILE)
        return;
    m_metaFailure = code == EC_SUCCESS ? codeOf(CMetaFileRead::DoRead(*file, m_meta)) : code;
}

bool CPFSBase::saveMetaFile(uint16_t version)
{
    // Without meta the file was never read, so what we hold must not replace it.
    if (!isWritable() || hasFlags(MT_NO_META)) {
        m_metaDirty = false;
        return true;
    }
    readMissedRecords();
    if (m_metaFailure) {
        outLog().Print(L"Unreadable files.meta is kept DeviceName = %ls (%d)\n", m_device.c_str(), m_metaFailure);
        return report(m_metaFailure);
    }
    // A caller may have opened the meta file itself for writing and so given it a record, which
    // could never fit: saving it would change the content it describes.
    m_meta.erase(std::wstring(kMetaFileName));
    renewOutdatedRecords();
    for (auto& [path, meta] : m_meta) {
        if (meta == CMetaInfo()) // as an open for writing left it
            meta = describe(path);
    }

    // Built in memory first, so a failure here leaves the stored file alone. It must be a
    // `CMemFile`, as `replace` has to read it back.
    CMemFile content;
    if (!CMetaFileWrite::DoWriteByVersion(content, m_meta, version)) {
        outLog().Print(L"Save files.meta error DeviceName = %ls (%d)\n", m_device.c_str(), lastError());
        return false;
    }
    // `replace` takes the content from its position, which writing has left at the end.
    content.Seek(0, FSM_SET);
    // Called directly, since `replaceFile` would note the meta file as created and written.
    if (const int code = replace(kMetaFileName, content)) {
        outLog().Print(L"Open files.meta for write error DeviceName = %ls (%d)\n", m_device.c_str(), code);
        return report(code);
    }
    // A save in another version leaves the records dirty: written as 0x0101 while 0x0100 is set,
    // they are saved again by the next `Commit`. Failures return before this point and so keep the
    // flag and the given records for another try.
    m_metaDirty = version != m_metaVersion;
    m_givenRecords.clear();
    return true;
}

bool CPFSBase::GetMetaFileHash(uint64_t& hash)
{
    FilePtr file;
    if (const int code = open(kMetaFileName, FM_EXISTING, FA_READ, file)) {
        outLog().Print(L"Open files.meta for read error DeviceName = %ls (%d)\n", m_device.c_str(), code);
        return report(code);
    }
    // Uses MD5 whatever `SetFileHashMethod` has set. Changes that haven't been saved aren't
    // covered, as the stored file is read.
    if (helper::CMD5FileHashMethod().MakeFileHash(*file, hash))
        return true;
    outLog().Print(L"MakeFileHash files.meta error DeviceName = %ls (%d)\n", m_device.c_str(), lastError());
    return false;
}

void copyRecordsBelow(std::wstring_view folder, const MetaMap& source, MetaMap& target)
{
    // The slash keeps neighbours out: for "/ui" the prefix "/ui/" matches "/ui/a.xml", which is
    // stored as "/a.xml", but not "/ui2/a.xml". Matches lie together in the sorted map, so the
    // loop can stop at the first name that differs. Records already in `target` stay.
    const std::wstring prefix = std::wstring(folder) + L'/';
    for (auto it = source.lower_bound(prefix); it != source.end() && it->first.starts_with(prefix); ++it)
        target.try_emplace(it->first.substr(folder.size()), it->second);
}

} // namespace PFS
