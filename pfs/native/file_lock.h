#pragma once

#include <string_view>
#include <sys/types.h>
#include <utility>

namespace PFS {

/// While it lives, no other thread or process gets a lock on the same native path, even if the file there is replaced.
/// Whoever reads a file, changes what it read and writes it back holds one. A file system that knows no locks gives it
/// to everybody.
class FileLock {
public:
    /// Waits for its turn. Makes an empty file if there is none.
    explicit FileLock(std::wstring_view path);
    FileLock(const FileLock&) = delete;
    ~FileLock();

    /// Device and number of the file that stood there when the lock was given.
    std::pair<dev_t, ino_t> fileId() const { return m_fileId; }
    /// Why the file couldn't be opened, and so isn't locked; 0 if it could.
    int error() const { return m_error; }

private:
    int m_descriptor = -1;
    int m_error = 0;
    std::pair<dev_t, ino_t> m_fileId;
};

} // namespace PFS
