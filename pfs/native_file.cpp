#include "pfs/native_file.h"

#include "base/utf8.h"
#include "pfs/native/file_io.h"
#include "pfs/native/mapping.h"
#include "pfs/out_log.h"
#include "pfs/path.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

namespace PFSX {
namespace {

using namespace PFS;

/// Below this a read is faster than a mapping's system calls and page faults.
constexpr uint64_t kSmallestMapping = 128 * 1024;

int openFlags(unsigned mode, FILE_ACCESS access)
{
    const int direction = access == FA_WRITE ? O_WRONLY : access == FA_READ_WRITE ? O_RDWR : O_RDONLY;
    return direction | (creates(mode) ? O_CREAT : 0) | (truncates(mode) ? O_TRUNC : 0);
}

int64_t orErrno(int64_t result)
{
    if (result < 0)
        setLastError(errno);
    return result;
}

/// Repeats `step(done)` until `length` bytes are moved or it answers 0.
template <class Step>
int64_t transfer(size_t length, Step step)
{
    size_t done = 0;
    while (done < length) {
        const ssize_t count = step(done);
        if (count == 0)
            break;
        if (count > 0)
            done += count;
        else if (errno != EINTR)
            return orErrno(-1);
    }
    return done;
}

/// Answers 0 or an `errno` number. Images that were taken from the file keep what it held until now.
int openKeepingImages(const std::string& path, int flags, bool mayOverwrite, int& descriptor)
{
    const auto openIt = [&] {
        descriptor = open(path.c_str(), flags | O_CLOEXEC, 0600);
        return descriptor < 0 ? errno : 0;
    };
    struct stat present;
    const bool mayChangeIt =
        mayOverwrite && flags != O_RDONLY && stat(path.c_str(), &present) == 0 && S_ISREG(present.st_mode);
    return mayChangeIt ? changeMappedFile(present, 0, openIt) : openIt();
}

} // namespace

bool CNativeFile::Open(std::wstring_view path, unsigned mode, FILE_ACCESS access)
{
    const std::wstring name = withForwardSlashes(path);
    if (creates(mode))
        CFileIO::CheckCreateParentDirectory(name);
    const int code = openDescriptor(base::toUtf8(name), openFlags(mode, access), mode != kKeepMappings);
    if (code == EC_SUCCESS)
        return true;
    outLog().Print(L"ERROR: CNativeFile::Open(name:%ls, mode:%d,access:%d)(%d)\n", name.c_str(), mode, access, code);
    return report(code);
}

bool CNativeFile::createExclusively(std::wstring_view path)
{
    if (!report(openDescriptor(base::toUtf8(path), O_RDWR | O_CREAT | O_EXCL)))
        return false;
    // Tells those who clear up after killed processes that this one lives. One may have been quicker.
    flock(m_descriptor, LOCK_EX);
    struct stat status = {};
    return orErrno(fstat(m_descriptor, &status)) == 0 && (status.st_nlink > 0 || report(EEXIST));
}

int CNativeFile::openDescriptor(const std::string& path, int flags, bool mayOverwrite)
{
    CNativeFile::Close();
    int code = openKeepingImages(path, flags, mayOverwrite, m_descriptor);
    struct stat status = {};
    if (code == EC_SUCCESS)
        code = fstat(m_descriptor, &status) != 0 ? errno : S_ISDIR(status.st_mode) ? EISDIR : 0;
    logToSystem("fileio:open filename " + path + " , handle:" + std::to_string(m_descriptor) +
                " size: " + std::to_string(status.st_size) + "\n");
    m_fileId = {status.st_dev, status.st_ino};
    if (code != EC_SUCCESS)
        CNativeFile::Close();
    return code;
}

void CNativeFile::Close()
{
    if (m_descriptor < 0)
        return;
    flock(m_descriptor, LOCK_UN); // a mapped image would hold it further
    close(std::exchange(m_descriptor, -1));
}

int64_t CNativeFile::Read(void* buffer, size_t length)
{
    if (!isOpen())
        return -1;
    return transfer(length,
                    [&](size_t done) { return read(m_descriptor, static_cast<char*>(buffer) + done, length - done); });
}

int64_t CNativeFile::Write(const void* data, size_t length)
{
    if (!isOpen())
        return -1;
    const int64_t written = transfer(
        length, [&](size_t done) { return write(m_descriptor, static_cast<const char*>(data) + done, length - done); });
    if (written < 0 || static_cast<size_t>(written) == length)
        return written;
    setLastError(ENOSPC);
    return -1;
}

uint64_t CNativeFile::GetSize()
{
    struct stat status;
    return isOpen() && orErrno(fstat(m_descriptor, &status)) == 0 ? status.st_size : kNoSize;
}

int64_t CNativeFile::Seek(int64_t offset, FILE_SEEK_METHOD origin)
{
    constexpr int kOrigins[] = {SEEK_SET, SEEK_CUR, SEEK_END};
    if (!isOpen())
        return -1;
    return origin <= FSM_END ? orErrno(lseek(m_descriptor, offset, kOrigins[origin])) : 0;
}

bool CNativeFile::SetEnd()
{
    const int64_t position = GetPos();
    struct stat status;
    if (position < 0 || orErrno(fstat(m_descriptor, &status)) != 0)
        return false;
    return report(
        changeMappedFile(status, position, [&] { return ftruncate(m_descriptor, position) == 0 ? 0 : errno; }));
}

bool CNativeFile::sync()
{
    return isOpen() && orErrno(fdatasync(m_descriptor)) == 0;
}

bool CNativeFile::readFromStart(void* buffer, uint64_t size)
{
    const int64_t count = transfer(
        size, [&](size_t done) { return pread(m_descriptor, static_cast<char*>(buffer) + done, size - done, done); });
    return count >= 0 && (static_cast<uint64_t>(count) == size || report(EIO));
}

bool CNativeFile::ReadAll(void* buffer, uint64_t bufferSize)
{
    return fitsInto(bufferSize) && readFromStart(buffer, std::min(GetSize(), bufferSize));
}

CImageData CNativeFile::GetImage()
{
    const uint64_t size = GetSize();
    if (size == kNoSize)
        return {};
    if (size >= kSmallestMapping) {
        auto mapped = mapWholeFile(m_descriptor);
        return mapped ? *mapped : BaseFileToImageData(*this);
    }
    CDataBlock block;
    block.Resize(size);
    return readFromStart(block.GetData(), size) ? CImageData(block) : CImageData();
}

} // namespace PFSX
