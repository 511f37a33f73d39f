/*
 * Presents a zip package as a file system that can be changed. Mounting reads the archive into
 * `m_archive` and its directory into `m_entries`, the map from name to entry that lookups, opens
 * and removals work on. Changes go to that map and to temporary files, and an entry's
 * `newContent`, where set, takes precedence over its stored bytes. A commit writes the changes,
 * reads the result back and only then swaps it in for the old image and map. `setContent` and
 * `AddFile` take no lock, so their callers must hold `m_mutex`.
 */
#include "pfs/zip/zip_fs.h"

#include "base/utf8.h"
#include "pfs/native/file_io.h"
#include "pfs/native/mapping.h"
#include "pfs/native/native_fs.h"
#include "pfs/out_log.h"
#include "pfs/path.h"
#include "pfs/zip/commit.h"
#include "pfs/zip/directory.h"
#include "pfs/zip/editable_file.h"
#include "pfs/zip/packing.h"

namespace PFS {
namespace {

using namespace ZIPFILE;

constexpr size_t kLongestName = 0xFFFF;

bool isFileName(std::wstring_view name)
{
    // The limit counts UTF-8 bytes, not characters: 30,000 characters of three bytes each make
    // 90,000 bytes and are refused. A trailing slash marks a folder.
    return !name.empty() && !name.ends_with(L'/') && base::toUtf8(name).size() <= kLongestName;
}

bool isOpen(const EntryMap::value_type& entry)
{
    // The map holds one reference and an open file shares the entry, so a second reference means
    // open. Keeping another copy of the pointer anywhere would make the entry look busy.
    return entry.second.use_count() > 1;
}

std::wstring folderName(std::wstring_view path)
{
    return std::wstring(withoutLeadingSlashes(path)) + L'/';
}

/// The folder's own entry, if it has one, and everything under it.
std::ranges::subrange<EntryMap::iterator> entriesOf(EntryMap& entries, std::wstring folder)
{
    const auto first = entries.lower_bound(folder);
    // The name must end in a slash, and the character after `/` is `0`. For `a/` the range runs up
    // to `a0`, so `a/` and `a/b` fall inside while `a.txt` sorts before it.
    ++folder.back();
    return {first, entries.lower_bound(folder)};
}

// `archive` is assigned only on success, but `entries` may be partly filled when the directory
// turns out to be bad.
int readArchive(CBaseFile& file, CImageData& archive, EntryMap& entries)
{
    auto image = wholeImage(file);
    if (!image)
        return lastError();

    const auto add = [&](const DirectoryRecord& stored) {
        auto entry = std::make_shared<EditableEntry>();
        entry->record = {stored.header, std::string(stored.name), std::string(stored.extra),
                         std::string(stored.comment)};
        entry->isInArchive = true;
        // The hint makes insertion cheap when the directory is in name order. If two records
        // decode to the same name, the first one stays.
        entries.try_emplace(entries.end(), decodeName(stored.name), std::move(entry));
    };
    const auto end = findEndRecord(image->bytes());
    if (!end || !ParseFileCentral(image->bytes(), *end, add))
        return EC_BAD_PACKAGE;
    archive = std::move(*image);
    return EC_SUCCESS;
}

} // namespace

std::optional<std::wstring> CZipFS::nativeArchiveName() const
{
    // A package inside another mount has a native name only if the system holding it can give one.
    return holder() ? holder()->system->nativeNameOf(holder()->path) : nativeDevicePath();
}

int CZipFS::attach()
{
    if (!isWritable())
        return openArchive(FM_EXISTING);
    if (const auto name = nativeArchiveName()) {
        CFileIO::removeUnfinishedReplacements(*name);
        CTempFile::removeAbandoned();
    }
    return openArchive(hasFlags(MT_RECREATE) ? FM_ANEW : FM_CREATE);
}

int CZipFS::lockArchive(std::unique_ptr<FileLock>& lock) const
{
    // A read-only mount takes no lock either. A null lock counts as success, so callers test the
    // pointer before they ask it for an id.
    if (const auto name = isWritable() ? nativeArchiveName() : std::nullopt)
        lock = std::make_unique<FileLock>(*name);
    return lock ? lock->error() : EC_SUCCESS;
}

int CZipFS::openArchive(unsigned mode)
{
    // Taken before the archive is opened, so that the id and the contents read below belong to the
    // same file. It is let go on return; `m_archiveId` is what later tells a commit whether the
    // file has been replaced.
    std::unique_ptr<FileLock> lock;
    if (const int code = lockArchive(lock))
        return code;
    if (const int code = openDevice(mode, isWritable() ? FA_READ_WRITE : FA_READ, m_archiveFile))
        return code;
    if (lock)
        m_archiveId = lock->fileId();
    return readArchive(*m_archiveFile, m_archive, m_entries);
}

bool CZipFS::IsFileExisting(Path path)
{
    const std::lock_guard lock(m_mutex);
    return m_entries.contains(withoutLeadingSlashes(path));
}

bool CZipFS::IsDirectoryExisting(Path path)
{
    const std::lock_guard lock(m_mutex);
    // A folder needs no entry of its own: `a/b.txt` alone makes `a` exist.
    return isAssetsFolder(path) || !entriesOf(m_entries, folderName(path)).empty();
}

EntryMap::iterator CZipFS::AddFile(std::wstring_view name)
{
    EntryMap::iterator position;
    for (size_t length = 0; length < name.size();) {
        // Each turn extends the name to just past the next slash, or to its end: `a/b/c.txt` gives
        // lengths 2, 4 and 9, thus `a/`, `a/b/` and the file. An empty name would skip the loop
        // and return an iterator that points nowhere, so callers must rule it out.
        length = std::min(name.find(L'/', length), name.size() - 1) + 1;
        position = m_entries.try_emplace(std::wstring(name.substr(0, length))).first;
        // A null pointer tells an entry just made from one that was there, which is left as it is.
        if (position->second)
            continue;
        position->second = std::make_shared<EditableEntry>();
        CFileCentral& record = position->second->record;
        record.name = base::toUtf8(position->first);
        // UTF-8 takes one byte for each character only if all are ASCII. `é.txt` has 5 characters
        // but 6 bytes, so it gets the flag.
        record.header.fields.flags = record.name.size() == length ? 0 : kNameIsUtf8;
    }
    return position;
}

int CZipFS::setContent(std::wstring_view name, CBaseFile& content)
{
    if (!isFileName(name))
        return EC_BAD_FILE_PATH;
    // Copied before the map is touched, so that a failed copy adds neither the entry nor its
    // folders.
    auto file = CreateTempFile(content);
    if (!file)
        return lastError();
    AddFile(name)->second->newContent = std::move(file);
    return EC_SUCCESS;
}

int CZipFS::replace(Path path, CBaseFile& content)
{
    const std::wstring_view name = withoutLeadingSlashes(path);
    const std::lock_guard lock(m_mutex);
    const auto found = m_entries.find(name);
    return found != m_entries.end() && isOpen(*found) ? EC_ENTRY_IN_USE : setContent(name, content);
}

int CZipFS::open(Path path, unsigned mode, FILE_ACCESS access, FilePtr& file)
{
    const std::wstring_view name = withoutLeadingSlashes(path);
    // Truncating replaces the content, so it counts as writing even when only read access is asked
    // for.
    const bool writes = (access & FA_WRITE) || truncates(mode);

    const std::lock_guard lock(m_mutex);
    auto found = m_entries.find(name);
    const bool isNew = found == m_entries.end();
    if (isNew && !creates(mode))
        return EC_NO_SUCH_FILE;
    // Readers may share an entry, but a writer tolerates nobody beside it. `isOpenForWriting`
    // means something only while the entry is open, which is why it needn't be cleared on closing:
    // the next open sets it afresh.
    if (!isNew && isOpen(*found) && (writes || found->second->isOpenForWriting))
        return EC_ENTRY_IN_USE;
    if (isNew || truncates(mode)) {
        CImageFile nothing;
        if (const int code = setContent(name, nothing))
            return code;
        // For a new entry `found` was still the end of the map.
        found = m_entries.find(name);
    }

    FilePtr content;
    if (const int code = openEntry(*found->second, access, content))
        return code;
    found->second->isOpenForWriting = writes;
    file = std::make_unique<CZipBaseFile>(std::move(content), found->second, mode, access);
    return EC_SUCCESS;
}

int CZipFS::openEntry(const EditableEntry& entry, FILE_ACCESS access, FilePtr& file) const
{
    if (entry.newContent)
        return openNativeFile(entry.newContent->GetFileName(), FM_EXISTING, access & FA_WRITE ? FA_READ_WRITE : FA_READ,
                              file);

    // A read-only mount never gets to `writeChanges`, so its files can do without the copy made
    // below.
    auto stored = storedBytes(m_archive, entry.record.place());
    // Images may be held for long, and a later commit may put other data where this entry lies now.
    if (stored && isWritable() && entry.record.place().IsRawData())
        stored = CImageData(CDataBlock(stored->bytes()));
    file = CZipSystemReadFile::open(stored, entry.record.place());
    return file ? EC_SUCCESS : EC_DAMAGED_DATA;
}

int CZipFS::removeFile(Path path)
{
    const std::lock_guard lock(m_mutex);
    const auto found = m_entries.find(withoutLeadingSlashes(path));
    if (found == m_entries.end())
        return EC_NO_SUCH_FILE;
    if (isOpen(*found))
        return EC_CANNOT_REMOVE_FILE;
    m_entries.erase(found);
    // An erased entry leaves no trace in the map, so without this flag `IsZipFileModified` would
    // miss the removal.
    m_hasRemovals = true;
    return EC_SUCCESS;
}

int CZipFS::createDirectory(Path path)
{
    const std::wstring name = folderName(path);
    if (base::toUtf8(name).size() > kLongestName)
        return EC_BAD_DIRECTORY_PATH;
    const std::lock_guard lock(m_mutex);
    // The root comes out of `folderName` as a lone slash; it has no entry and always succeeds.
    if (name != L"/")
        AddFile(name);
    return EC_SUCCESS;
}

int CZipFS::removeDirectory(Path path, bool onlyIfEmpty)
{
    const std::wstring name = folderName(path);
    const std::lock_guard lock(m_mutex);
    // Names in the map have no leading slash, so a search for `/` would find nothing; the root
    // stands for the whole map.
    const auto inside =
        name == L"/" ? std::ranges::subrange(m_entries.begin(), m_entries.end()) : entriesOf(m_entries, name);
    if (inside.empty())
        return EC_CANNOT_REMOVE_DIRECTORY;
    // The folder's own entry sorts first in its range. If it is also the last, nothing else is
    // inside: `a/` alone passes, `a/` with `a/b` doesn't.
    if (onlyIfEmpty && std::prev(inside.end())->first != name)
        return EC_DIRECTORY_NOT_EMPTY;
    // Checked for the whole range before anything is erased, so a single open file keeps the
    // entire folder.
    if (std::ranges::any_of(inside, isOpen))
        return EC_BUSY;
    m_entries.erase(inside.begin(), inside.end());
    m_hasRemovals = true;
    return EC_SUCCESS;
}

std::optional<CMetaInfo> CZipFS::describeIfDeflated(Path path) const
{
    // The two maps are keyed differently: entries without the leading slash, meta records by the
    // path as given.
    const auto entry = m_entries.find(withoutLeadingSlashes(path));
    const auto record = m_meta.find(path);
    if (!hasFlags(MT_OWN_FORMAT) || entry == m_entries.end() || record == m_meta.end())
        return std::nullopt;
    return describeDeflated(*entry->second, record->second);
}

CMetaInfo CZipFS::describe(Path path)
{
    const auto deflated = describeIfDeflated(path);
    return deflated ? *deflated : CPFSBase::describe(path);
}

MetaMap CZipFS::MakeZipMetaInfo()
{
    MetaMap fresh;
    for (const auto& [name, entry] : m_entries) {
        // Only the start of the whole name counts: `.x/a` is left out, `a/.x` is not.
        if (!entry->record.IsDirectory() && !name.starts_with(L'.'))
            fresh.emplace(L'/' + name, describe(L'/' + name));
    }
    return fresh;
}

void CZipFS::CheckMetaInfo()
{
    // `describe` looks up the present records in `m_meta`, so the new table must be complete
    // before it is swapped in.
    MetaMap fresh = MakeZipMetaInfo();
    swapMetaInfos(fresh);
    RefreshMetaFile();
}

bool CZipFS::IsZipFileModified() const
{
    return m_hasRemovals || !std::ranges::all_of(m_entries, [](auto& entry) { return entry.second->isUnchanged(); });
}

bool CZipFS::Commit()
{
    if (!isWritable())
        return CPFSBase::Commit();
    if (IsFSBusy())
        return report(EC_BUSY);
    outLog().Print(L"INFO: PFS Commit BEGIN\n");
    // From now on such a file reads as plain, and a copy of it must not be taken for deflated.
    for (auto& [path, record] : m_meta) {
        if (record.tsid == kTsidPackageDeflated && record.fileSize == 0 && record.fileHash == 0)
            SetFileMetaInfo(path, describe(path));
    }
    // Comes before the test for changes, so that whatever the base alters in the package is still
    // written by this commit.
    if (!CPFSBase::Commit())
        return false;
    // An archive without any bytes is written even if nothing has changed.
    if (const int code = IsZipFileModified() || m_archive.GetSize() == 0 ? writeChanges() : EC_SUCCESS) {
        outLog().Print(L"ERROR: - CFileIOException occurred(%d).\n", code);
        return report(code);
    }
    outLog().Print(L"INFO: PFS Commit END\n");
    return true;
}

int CZipFS::writeChanges()
{
    // Held until this method returns, over the checks as well as the writing; otherwise another
    // process could commit in between.
    std::unique_ptr<FileLock> processLock;
    if (const int code = lockArchive(processLock))
        return code;
    // The commit of another process replaces the file or adds to it, and what waits here was made for the old one.
    if (processLock && processLock->fileId() != m_archiveId)
        return EC_BUSY;
    if (const int code = m_archiveFile ? EC_SUCCESS : openDevice(kKeepMappings, FA_READ_WRITE, m_archiveFile))
        return code;
    // An update in place keeps the file's id, so only the size gives it away.
    if (processLock && m_archiveFile->GetSize() != m_archive.GetSize())
        return EC_BUSY;

    const std::lock_guard lock(m_mutex);
    const Changes changes{m_archive, m_entries, hasFlags(MT_OWN_FORMAT), m_meta};
    const auto nativeName = nativeArchiveName();
    CImageData newArchive;
    EntryMap newEntries;
    auto newId = m_archiveId;
    // Reads the written archive back into locals. If that fails, the members still describe the
    // old archive and the waiting changes.
    const auto accept = [&](CBaseFile& written) {
        if (const auto* file = dynamic_cast<PFSX::CNativeFile*>(&written))
            newId = file->fileId();
        return readArchive(written, newArchive, newEntries);
    };

    outLog().Print(L"INFO: Committing pfs - %ls BEGIN.\n", nativeDevicePath().c_str());
    const bool isWrittenAnew = nativeName && deservesCompaction(changes);
    // A new archive comes in behind the back of the mounts that hold it. Cutting nothing off lets them know.
    if (isWrittenAnew && holder() && (m_archiveFile->Seek(0, FSM_END) < 0 || !m_archiveFile->SetEnd()))
        return lastError();
    if (const int code =
            isWrittenAnew ? compact(changes, *nativeName, accept) : updateInPlace(changes, *m_archiveFile, accept))
        return code;

    // The changes are in the archive, so from here on nothing may fail.
    if (isWrittenAnew)
        m_archiveFile.reset();
    // A rewritten archive is a different file. With the old id, the next commit would take it for
    // another process's work and answer `EC_BUSY`.
    m_archiveId = newId;
    m_archive = std::move(newArchive);
    m_entries = std::move(newEntries);
    m_hasRemovals = false;
    outLog().Print(L"INFO: Committing pfs - %ls END.\n", nativeDevicePath().c_str());
    return EC_SUCCESS;
}

bool CZipFS::Destroy(bool commit)
{
    outLog().Print(L"INFO: PFS Destroy BEGIN - commit(%d)\n", commit);
    if (commit)
        return Commit();
    // Without a commit the waiting changes are not written, and the archive stays as it was.
    outLog().Print(L"INFO: PFS Destroy END\n");
    return true;
}

} // namespace PFS
