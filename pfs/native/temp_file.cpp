#include "pfs/native/temp_file.h"

#include "base/paths.h"
#include "base/utf8.h"
#include "pfs/native/file_io.h"

#include <atomic>
#include <cerrno>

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

} // namespace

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
