/*
 * Takes an exclusive flock on the file at a path and then checks that the path still leads to that
 * file, starting over if not.
 */
#include "pfs/native/file_lock.h"

#include "base/utf8.h"
#include "pfs/native/file_io.h"
#include "pfs/path.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace PFS {

FileLock::FileLock(std::wstring_view path)
{
    CFileIO::CheckCreateParentDirectory(path);
    const std::string name = base::toUtf8(withForwardSlashes(path));
    for (;;) {
        m_descriptor = open(name.c_str(), O_RDONLY | O_CREAT | O_CLOEXEC, 0600);
        if (m_descriptor < 0) {
            m_error = errno;
            return;
        }
        // A signal can interrupt the wait, which then simply goes on.
        while (flock(m_descriptor, LOCK_EX) != 0 && errno == EINTR) {
        }
        struct stat locked = {}, present = {};
        fstat(m_descriptor, &locked);
        stat(name.c_str(), &present);
        m_fileId = {locked.st_dev, locked.st_ino};
        // If the file was deleted, present stays zero and doesn't match, so the next round creates
        // it anew.
        if (m_fileId == std::pair(present.st_dev, present.st_ino))
            return;
        close(m_descriptor); // whoever had it before has replaced the file
    }
}

FileLock::~FileLock()
{
    // Closing the descriptor also gives up the lock.
    if (m_descriptor >= 0)
        close(m_descriptor);
}

} // namespace PFS
