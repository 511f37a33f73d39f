/*
 * Holds the two paths that the host supplies behind one mutex and derives the other folders from
 * them. The narrow functions answer copies, and the wide ones convert what those answer.
 */
#include "base/paths.h"

#include "base/string_cover.h"

#include <mutex>

namespace {

struct HostPaths {
    std::mutex mutex;
    std::string storageFolder;
    std::string installedPackage;
};

HostPaths& hostPaths()
{
    static auto& paths = *new HostPaths; // never destroyed: other threads may ask while the process ends
    return paths;
}

} // namespace

namespace CFileUtil {

void SetHostPaths(std::string storageFolder, std::string installedPackage)
{
    const std::lock_guard lock(hostPaths().mutex);
    hostPaths().storageFolder = std::move(storageFolder);
    hostPaths().installedPackage = std::move(installedPackage);
}

std::string GetRootDir()
{
    // The answer is copied before the lock is released, so a later SetHostPaths can't change it
    // under the caller.
    const std::lock_guard lock(hostPaths().mutex);
    return hostPaths().storageFolder;
}

std::string GetDocDir()
{
    return GetRootDir();
}

std::string GetCacheDir()
{
    return GetRootDir();
}

std::string GetTempDir()
{
    // Takes no lock of its own: GetRootDir does, and one thread can't lock a std::mutex twice.
    return GetRootDir() + "/temp";
}

std::string GetApkDir()
{
    const std::lock_guard lock(hostPaths().mutex);
    return hostPaths().installedPackage;
}

std::string MakePath(const std::string& dir, const std::string& name)
{
    if (dir.empty())
        return {};
    // Drops one leading slash of the name and adds one where the folder has none at its end: "a/"
    // and "/b" give "a/b", as do "a" and "b".
    return dir + (dir.ends_with('/') ? "" : "/") + name.substr(name.starts_with('/') ? 1 : 0);
}

} // namespace CFileUtil

namespace VARQ_UTILS {

std::wstring GetRootDir()
{
    return s2ws(CFileUtil::GetRootDir());
}

std::wstring GetDocDir()
{
    return s2ws(CFileUtil::GetDocDir());
}

std::wstring GetRunDir()
{
    return s2ws(CFileUtil::GetCacheDir()) + L"/artres";
}

} // namespace VARQ_UTILS
