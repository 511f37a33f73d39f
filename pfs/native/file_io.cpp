/*
 * Wraps file operations on native paths, which are turned into UTF-8 with forward slashes first.
 * Its core is replaceFile: it clears leftovers from the folder, creates a marked file beside the
 * target, lets the caller fill it, syncs it and renames it over the target. The mark and the lock
 * on the open file work together, so that cleaning up can tell an abandoned file from one still
 * being written.
 */
#include "pfs/native/file_io.h"

#include "base/utf8.h"
#include "pfs/native_file.h"
#include "pfs/out_log.h"
#include "pfs/path.h"

#include <atomic>
#include <cerrno>
#include <cstdio>
#include <ctime>
#include <fcntl.h>
#include <filesystem>
#include <mutex>
#include <set>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace PFS::CFileIO {
namespace {

namespace fs = std::filesystem;

/// Tells our files from somebody's "name.20240101".
constexpr std::string_view kUnfinishedMark = ".unfinished-";

std::string narrow(std::wstring_view path)
{
    return base::toUtf8(withForwardSlashes(path));
}

int errnoOf(int result)
{
    // Call it directly on the result of a system call, before anything else can change errno.
    return result == 0 ? 0 : errno;
}

int makeEachFolder(const std::string& path)
{
    if (path.empty() || access(path.c_str(), F_OK) == 0)
        return 0;
    for (size_t end = 0; end != path.npos;) {
        // For "/a/b/c" this tries "/a", "/a/b" and "/a/b/c"; starting at end + 1 skips the leading
        // slash.
        end = path.find('/', end + 1);
        const std::string folder = path.substr(0, end);
        // EEXIST is no failure: another thread or process may have made the folder since the
        // check.
        if (access(folder.c_str(), F_OK) != 0 && mkdir(folder.c_str(), 0755) != 0 && errno != EEXIST)
            return errno;
    }
    return 0;
}

/// `path` with the mark and a hexadecimal number after it.
std::wstring nameBeside(const std::wstring& path)
{
    // Starting from the time makes it unlikely that a new process meets names left by an earlier
    // one. If it does, replaceFile takes the next number.
    static std::atomic<unsigned> counter = std::time(nullptr);
    wchar_t suffix[16];
    std::swprintf(suffix, std::size(suffix), L"%x", counter++);
    return path + base::toWide(kUnfinishedMark) + suffix;
}

bool isUnfinishedReplacement(std::string_view name)
{
    const size_t mark = name.rfind(kUnfinishedMark);
    // Must match what nameBeside writes, lower-case hexadecimal: "a.unfinished-1f" is ours,
    // "a.unfinished-1z" isn't.
    return mark != name.npos && name.find_first_not_of("0123456789abcdef", mark + kUnfinishedMark.size()) == name.npos;
}

/// Leaves a file that its maker still has open. It holds a lock since `createExclusively`.
void removeIfAbandoned(const fs::path& path)
{
    const int descriptor = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    // Only a lock held elsewhere spares the file. If it couldn't be opened, flock fails with EBADF
    // and removal is still tried.
    if (flock(descriptor, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK)
        unlink(path.c_str());
    if (descriptor >= 0)
        close(descriptor);
}

} // namespace

bool IsFileExisting(std::wstring_view path)
{
    return access(narrow(path).c_str(), F_OK) == 0;
}

bool isFolder(std::wstring_view path)
{
    std::error_code ignored;
    return fs::is_directory(narrow(path), ignored);
}

bool isSameFile(std::wstring_view first, std::wstring_view second)
{
    std::error_code ignored;
    // A name that doesn't exist gives an error, which counts as not the same file.
    return fs::equivalent(narrow(first), narrow(second), ignored);
}

int CheckCreateDirectory(std::wstring_view path)
{
    const int code = makeEachFolder(narrow(path));
    if (code != 0)
        outLog().Print(L"ERROR: CheckCreateDirectory(path:%ls)(%d)\n", std::wstring(path).c_str(), code);
    return code;
}

int CheckCreateParentDirectory(std::wstring_view path)
{
    const int code = makeEachFolder(fs::path(narrow(path)).parent_path());
    if (code != 0)
        outLog().Print(L"ERROR: CheckCreateParentDirectory(path:%ls)(%d)\n", std::wstring(path).c_str(), code);
    return code;
}

int DeleteFile(std::wstring_view path)
{
    return errnoOf(unlink(narrow(path).c_str()));
}

int RemoveDirectory(std::wstring_view path, bool onlyIfEmpty)
{
    if (onlyIfEmpty)
        return errnoOf(rmdir(narrow(path).c_str()));
    std::error_code error;
    // A folder that is already missing counts as success here, whereas rmdir above reports ENOENT.
    fs::remove_all(narrow(path), error);
    return error.value();
}

void removeFilesIf(std::wstring_view folder, const std::function<bool(std::string_view name)>& isDoomed)
{
    std::error_code error;
    for (fs::directory_iterator next(narrow(folder), error); !error && next != fs::directory_iterator();
         next.increment(error)) {
        if (isDoomed(next->path().filename().native()))
            removeIfAbandoned(next->path());
    }
}

void removeUnfinishedReplacements(std::wstring_view path)
{
    static std::mutex mutex;
    static auto& cleanFolders = *new std::set<fs::path>; // outlives all threads
    // The "." gives a bare file name a folder to search; an absolute path replaces it.
    const fs::path folder = (fs::path(".") / narrow(path)).parent_path();
    const std::lock_guard lock(mutex);
    // The mutex stays held during the removal, so other threads wait here until the folder has
    // been cleaned.
    if (cleanFolders.insert(folder).second)
        removeFilesIf(base::toWide(folder.native()), isUnfinishedReplacement);
}

int replaceFile(const std::wstring& path, const std::function<int(CBaseFile&)>& fill)
{
    CheckCreateParentDirectory(path);
    removeUnfinishedReplacements(path);
    PFSX::CNativeFile file;
    std::wstring newPath = nameBeside(path);
    // Only a name already taken is worth another try; any other error would come back.
    while (!file.createExclusively(withForwardSlashes(newPath))) {
        if (const int code = lastError(); code != EEXIST) {
            outLog().Print(L"ERROR: - create tempfile %ls failed(%d).\n", newPath.c_str(), code);
            return code;
        }
        newPath = nameBeside(path);
    }
    outLog().Print(L"ERROR: - create tempfile %ls for %ls done.\n", newPath.c_str(), path.c_str());

    // The new file takes over the permission bits of the one it replaces, since the rename would
    // otherwise lose them.
    if (struct stat old; stat(narrow(path).c_str(), &old) == 0)
        chmod(narrow(newPath).c_str(), old.st_mode & ACCESSPERMS);
    int code = fill(file);
    // The sync comes before the rename, so that after a crash the name can't lead to content that
    // never reached the disk.
    if (code == EC_SUCCESS)
        code = file.sync() ? errnoOf(std::rename(narrow(newPath).c_str(), narrow(path).c_str())) : lastError();
    if (code != EC_SUCCESS)
        DeleteFile(newPath);
    return code;
}

} // namespace PFS::CFileIO
