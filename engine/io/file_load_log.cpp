/*
 * Writes a line for each reported read, with its time and outcome, under a lock that keeps threads
 * from mixing their lines.
 */
#include "engine/io/file_load_log.h"

#include "base/paths.h"
#include "base/time_text.h"
#include "base/utf8.h"

#include <iomanip>
#include <unistd.h>

namespace Lorivane {

FileLoadLog::FileLoadLog()
{
    const std::string path = CFileUtil::MakePath(CFileUtil::GetCacheDir(), "fileload.log");
    // A missing file fails this test and isn't created; an existing one loses its old lines.
    if (access(path.c_str(), W_OK) == 0)
        m_file.open(path, std::ios::trunc);
}

void FileLoadLog::write(const std::wstring& path, bool success, bool async)
{
    std::lock_guard lock(m_mutex);
    // Paths that contain "sound" are left out.
    if (!m_file.is_open() || path.find(L"sound") != path.npos)
        return;
    const std::tm now = StringCover::getTimeStruct(std::time(nullptr));
    m_file << std::put_time(&now, "%Y-%m-%d %H:%M:%S : ") << (success ? "Success" : "Failed ") << "     "
           << (async ? "AsyncRead" : "SyncRead ") << "      " << base::toUtf8(path) << " \n"
           << std::endl;
}

} // namespace Lorivane
