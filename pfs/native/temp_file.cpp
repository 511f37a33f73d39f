#include "pfs/native/temp_file.h"

#include "base/paths.h"
#include "base/utf8.h"
#include "pfs/native/file_io.h"

#include <atomic>
#include <cerrno>
#include <fcntl.h>
#include <mutex>
#include <sys/file.h>
#include <unistd.h>

namespace PFS {
namespace {

/// "pfs1" to "pfs65535", then "qfs1" and so on.
std::wstring nextName()
{
    constexpr unsigned kNamesPerPrefix = 65535;
    constexpr unsigned kPrefixes = 'z' - 'p' + 1;
    static std::atomic<unsigned> used = 0;
    const unsigned index = used++;
    const wchar_t initial = L'p' + index / kNamesPerPrefix % kPrefixes;
    return initial + (L"fs" + std::to_wstring(index % kNamesPerPrefix + 1));
}

bool isOurName(std::string_view name)
{
    constexpr size_t kNumberAt = 3;
    return name.size() > kNumberAt && name[0] >= 'p' && name[0] <= 'z' && name.substr(1).starts_with("fs") &&
           name.find_first_not_of("0123456789", kNumberAt) == name.npos;
}

} // namespace

void CTempFile::removeAbandoned()
{
    // Each process holds a shared lock on the folder that it uses; the system lifts it when the process dies.
    static std::mutex mutex;
    static std::string& lockedFolder = *new std::string; // outlives all threads
    static int descriptor = -1;

    const std::string folder = CFileUtil::GetTempDir();
    const std::lock_guard lock(mutex);
    if (folder == lockedFolder)
        return;
    const int opened = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (opened < 0)
        return;
    if (descriptor >= 0)
        close(descriptor);
    descriptor = opened;
    lockedFolder = folder;
    if (flock(descriptor, LOCK_EX | LOCK_NB) == 0)
        CFileIO::removeFilesIf(base::toWide(folder), isOurName);
    flock(descriptor, LOCK_SH);
}

std::wstring CTempFile::MakeTempFileName()
{
    const std::wstring folder = base::toWide(CFileUtil::GetTempDir()) + L'/';
    std::wstring name;
    do
        name = folder + nextName();
    while (CFileIO::IsFileExisting(name));
    return name;
}

bool CTempFile::Open()
{
    Close();
    do {
        std::wstring name = MakeTempFileName();
        CFileIO::CheckCreateParentDirectory(name);
        removeAbandoned();
        if (createExclusively(name)) {
            m_name = std::move(name);
            return true;
        }
    } while (lastError() == EEXIST);
    return false;
}

void CTempFile::Close()
{
    releaseDescriptor();
    if (m_name.empty())
        return;
    if (const int code = CFileIO::DeleteFile(m_name))
        setLastError(code);
    m_name.clear();
}

} // namespace PFS
