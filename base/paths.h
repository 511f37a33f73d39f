#pragma once

#include <string>

// Where the client's files lie on the device, as native paths. Any thread.
namespace CFileUtil {

/// The host tells both before the engine starts; until then they are empty.
void SetHostPaths(std::string storageFolder, std::string installedPackage);

std::string GetRootDir();
std::string GetDocDir();
std::string GetCacheDir();
std::string GetTempDir();
std::string GetApkDir();

/// Joins with one "/"; empty when `dir` is.
std::string MakePath(const std::string& dir, const std::string& name);

} // namespace CFileUtil

namespace VARQ_UTILS {

std::wstring GetRootDir();
std::wstring GetDocDir();
/// The folder of the game's resources.
std::wstring GetRunDir();

} // namespace VARQ_UTILS
