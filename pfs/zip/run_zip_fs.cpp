/*
 * Indexes a package when it is attached and then finds entries by the hashes of their names.
 * buildIndex walks the directory once and sorts the hashes of files and folders, so that each
 * lookup is a binary search. Opening a file only reads these tables and needs no lock for them;
 * the cache of whole contents is filled by opening threads and has a mutex.
 */
#include "pfs/zip/run_zip_fs.h"

#include "pfs/out_log.h"
#include "pfs/path.h"
#include "pfs/zip/directory.h"
#include "pfs/zip/name_hash.h"

namespace PFS {
namespace {

using namespace ZIPFILE;

/// Hashes the names of a directory one after another and notes their folders on the way.
/// Neighbours mostly lie in one folder, whose part of the hash is then taken over.
class NameHasher {
public:
    explicit NameHasher(std::vector<uint64_t>& folders) : m_folders(folders) {}

    uint64_t operator()(std::string_view name)
    {
        // Lookups hash wide characters, so a name beyond ASCII is decoded first and does without
        // the folder shortcut.
        if (std::ranges::any_of(name, [](char c) { return c < 0; }))
            return continued(NameHash(), std::wstring_view(decodeName(name))).pair();

        // Includes the slash: "lib/a.so" gives "lib/". Without a slash, npos + 1 wraps to 0 and
        // the folder is empty.
        const std::string_view folder = name.substr(0, name.rfind('/') + 1);
        if (folder != m_folder) {
            m_folder = folder;
            m_folderHash = continued(NameHash(), folder);
        }
        return continued(m_folderHash, name.substr(folder.size())).pair();
    }

private:
    template <class Text>
    NameHash continued(NameHash hash, Text text)
    {
        for (const wchar_t c : text) {
            hash.add(c);
            // Each slash completes a folder, so "lib/x86/a.so" notes "lib/" and "lib/x86/" even if
            // neither has an entry.
            if (c == L'/')
                m_folders.push_back(hash.pair());
        }
        return hash;
    }

    std::vector<uint64_t>& m_folders;
    // A view into the name of an earlier call, whose text must therefore still exist at the next
    // one.
    std::string_view m_folder;
    NameHash m_folderHash;
};

} // namespace

int CRunZipFS::attach()
{
    if (isWritable())
        return EC_READ_ONLY;
    if (const int code = openDevice(FM_EXISTING, FA_READ, m_packageFile))
        return code;
    auto archive = wholeImage(*m_packageFile);
    if (!archive)
        return lastError();
    m_archive = std::move(*archive);
    return buildIndex() ? EC_SUCCESS : EC_BAD_PACKAGE;
}

bool CRunZipFS::buildIndex()
{
    const auto end = findEndRecord(m_archive.bytes());
    if (!end)
        return false;
    // The count is only a claim, so it is capped by what could fit: an archive of 4,600 bytes
    // reserves at most 4,600 / 46 = 100 places.
    m_index.reserve(std::min<size_t>(end->totalEntries, m_archive.GetSize() / sizeof(CentralHeader)));
    NameHasher hashOf(m_folders);
    const auto add = [&](const DirectoryRecord& record) {
        m_index.push_back({hashOf(record.name), EntryPlace::of(record.header)});
    };
    if (!ParseFileCentral(m_archive.bytes(), *end, add))
        return false;

    std::ranges::stable_sort(m_index, {}, &CRunFileCentral::hash); // of two equal names the first wins
    if (const auto repeats = std::ranges::unique(m_index, {}, &CRunFileCentral::hash); !repeats.empty()) {
        outLog().Print(L"WARN: %zu entries of %ls are hidden by others of equal name hashes.\n", repeats.size(),
                       device().c_str());
        m_index.erase(repeats.begin(), repeats.end());
    }
    // A folder is noted again whenever the directory comes back to it. Sorting brings the repeats
    // together for unique and gives binary_search the order it needs.
    std::ranges::sort(m_folders);
    m_folders = {m_folders.begin(), std::ranges::unique(m_folders).begin()};
    return true;
}

const CRunZipFS::CRunFileCentral* CRunZipFS::GetFileCentral(std::wstring_view name) const
{
    const uint64_t hash = NameHash(name).pair();
    const auto found = std::ranges::lower_bound(m_index, hash, {}, &CRunFileCentral::hash);
    return found != m_index.end() && found->hash == hash ? &*found : nullptr;
}

bool CRunZipFS::IsDirectoryExisting(Path path)
{
    if (path.empty())
        return false;
    // "/lib/x86" is looked up as "lib/x86/", the form in which NameHasher noted it.
    NameHash hash(path.substr(1));
    hash.add(L'/');
    return isAssetsFolder(path) || std::ranges::binary_search(m_folders, hash.pair());
}

int CRunZipFS::open(Path path, unsigned, FILE_ACCESS, FilePtr& file)
{
    const CRunFileCentral* entry = GetFileCentral(withoutLeadingSlashes(path));
    if (!entry)
        return EC_NO_SUCH_FILE;
    file = CZipSystemReadFile::open(storedBytes(m_archive, entry->place), entry->place);
    if (!file)
        return EC_DAMAGED_DATA;
    if (!hasFlags(MT_CACHE_ENTRIES))
        return EC_SUCCESS;

    // The cache is only a shortcut: if it can't be filled, the file opened above is handed out and
    // the call still succeeds.
    if (auto content = cachedContent(entry->hash, *file))
        file = std::make_unique<CImageFile>(std::move(*content));
    else
        outLog().Print(L"CRunZipFS::OpenFile(%ls) exception occurred(%d).\n", std::wstring(path).c_str(), lastError());
    return EC_SUCCESS;
}

std::optional<CImageData> CRunZipFS::cachedContent(uint64_t hash, CBaseFile& entry)
{
    std::unique_lock lock(m_cacheMutex);
    if (const auto found = m_cache.find(hash); found != m_cache.end())
        return found->second;
    lock.unlock();
    const auto content = wholeImage(entry);
    if (!content)
        return std::nullopt;
    lock.lock();
    // The lock was released while inflating, so two threads may have decoded the same entry. The
    // first result stays, and both get that one.
    return m_cache.try_emplace(hash, *content).first->second;
}

} // namespace PFS
