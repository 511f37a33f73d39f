/*
 * Offers free functions to test, create, remove, rename and list native files and folders. Each
 * call first converts its path to UTF-8 with forward slashes, and no state is kept between calls.
 * Failures come back as codes or as false, except that filesBelow just returns what it has found
 * so far.
 */
#include "pfs/native/folders.h"

#include "base/utf8.h"
#include "pfs/out_log.h"
#include "pfs/path.h"

#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <sys/stat.h>
#include <unistd.h>

namespace PFS {
namespace {

namespace fs = std::filesystem;

std::string narrow(std::wstring_view path)
{
    return base::toUtf8(withForwardSlashes(path));
}

int codeOf(int result)
{
    // errno is meaningful only after a failure, so a zero result never reads it.
    return result == 0 ? 0 : errno;
}

int makeEachFolder(const std::string& path)
{
    // Whatever exists at the path counts as done, even a file. An empty path, the parent of a bare
    // file name, needs nothing.
    if (path.empty() || access(path.c_str(), F_OK) == 0)
        return 0;
    for (size_t end = 0; end != path.npos;) {
        end = path.find('/', end + 1);
        const std::string folder = path.substr(0, end);
        // Losing a race to create a folder is fine, as long as it is there afterwards.
        if (access(folder.c_str(), F_OK) != 0 && mkdir(folder.c_str(), 0755) != 0 && errno != EEXIST)
            return errno;
    }
    return 0;
}

} // namespace

bool nativeExists(std::wstring_view path)
{
    return access(narrow(path).c_str(), F_OK) == 0;
}

bool isNativeFolder(std::wstring_view path)
{
    std::error_code ignored;
    return fs::is_directory(narrow(path), ignored);
}

bool isSameNativeFile(std::wstring_view first, std::wstring_view second)
{
    std::error_code ignored;
    // On an error, such as a missing file, the answer is false.
    return fs::equivalent(narrow(first), narrow(second), ignored);
}

int createFolders(std::wstring_view path)
{
    const int code = makeEachFolder(narrow(path));
    if (code != 0)
        outLog().Print(L"ERROR: CheckCreateDirectory(path:%ls)(%d)\n", std::wstring(path).c_str(), code);
    return code;
}

int createParentFolders(std::wstring_view path)
{
    const int code = makeEachFolder(fs::path(narrow(path)).parent_path());
    if (code != 0)
        outLog().Print(L"ERROR: CheckCreateParentDirectory(path:%ls)(%d)\n", std::wstring(path).c_str(), code);
    return code;
}

int removeNativeFile(std::wstring_view path)
{
    return codeOf(unlink(narrow(path).c_str()));
}

int removeFolder(std::wstring_view path, bool onlyIfEmpty)
{
    if (onlyIfEmpty)
        return codeOf(rmdir(narrow(path).c_str()));
    std::error_code error;
    // Removes the whole tree and reports no error if nothing was there.
    fs::remove_all(narrow(path), error);
    return error.value();
}

int renameNativeFile(std::wstring_view source, std::wstring_view target)
{
    // Both names must be on one file system, else rename fails with EXDEV.
    return codeOf(std::rename(narrow(source).c_str(), narrow(target).c_str()));
}

std::vector<std::wstring> filesBelow(std::wstring_view folder)
{
    const fs::path root = narrow(folder);
    std::vector<std::wstring> files;
    std::error_code error;
    fs::recursive_directory_iterator entry(root, fs::directory_options::skip_permission_denied, error);
    // An error ends the walk, so the list may be incomplete; folders that deny access are skipped.
    for (; !error && entry != end(entry); entry.increment(error)) {
        std::error_code ignored;
        if (fs::is_regular_file(entry->symlink_status(ignored)))
            files.push_back(L'/' + base::toWide(entry->path().lexically_relative(root).native()));
    }
    return files;
}

} // namespace PFS
