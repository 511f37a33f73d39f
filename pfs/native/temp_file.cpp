#include "pfs/native/temp_file.h"

#include "base/paths.h"
#include "base/utf8.h"
#include "pfs/native/folders.h"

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

bool CTempFile::Open()
{
    Close();
    const std::wstring folder = base::toWide(CFileUtil::GetTempDir());
    createFolders(folder);
    do {
        std::wstring name = folder + L'/' + nextName();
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
    if (const int code = removeNativeFile(m_name))
        setLastError(code);
    m_name.clear();
}

} // namespace PFS
