/*
 * Connects `CFile` and `readFile` to `CEnv`; the `CFile` calls first pass the gate
 * `isPackagePath`, which wants a leading slash.
 */
#include "pfs/file.h"

#include "pfs/env.h"

namespace PFS {
namespace {

bool isPackagePath(std::wstring_view path)
{
    // Emptiness is tested first, as `front` on an empty view is undefined.
    return path.empty() ? report(EC_BAD_FILE_PATH) : path.front() == L'/';
}

} // namespace

bool CFile::Open(std::wstring_view path, unsigned mode, FILE_ACCESS access)
{
    // Closing first makes `m_file` null, so a rejected path can't leave the former file looking
    // like a successful open.
    Close();
    if (isPackagePath(path))
        m_file = CEnv::OpenFile(path, mode, access);
    return m_file != nullptr;
}

bool CFile::Close()
{
    return CEnv::CloseFile(std::move(m_file));
}

bool CFile::IsFileExisting(std::wstring_view path)
{
    return isPackagePath(path) && CEnv::IsFileExisting(path);
}

bool CFile::RemoveFile(std::wstring_view path)
{
    return isPackagePath(path) && CEnv::RemoveFile(path);
}

bool CFile::CopyFile(std::wstring_view source, std::wstring_view target, bool failIfExists)
{
    // Tested up front because the chain below reaches the target only after the source has passed.
    if (target.empty())
        return report(EC_BAD_FILE_PATH);
    return isPackagePath(source) && isPackagePath(target) && CEnv::FileCopy(source, target, failIfExists);
}

std::optional<CImageData> readFile(std::wstring_view path)
{
    const FilePtr file = CEnv::OpenFile(path);
    return file ? wholeImage(*file) : std::nullopt;
}

} // namespace PFS
