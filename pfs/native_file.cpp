#include "pfs/native_file.h"

#include "base/utf8.h"
#include "pfs/native/folders.h"
#include "pfs/out_log.h"
#include "pfs/path.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/mman.h>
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

std::optional<CImageData> mapWhole(int descriptor, size_t size)
{
    void* address = mmap(nullptr, size, PROT_READ, MAP_PRIVATE, descriptor, 0);
    if (address == MAP_FAILED) {
        const int code = errno;
        logToSystem("error mmap " + std::to_string(code) + " :" + std::strerror(code));
        return std::nullopt;
    }
    std::shared_ptr<void> mapping(address, [size](void* start) { munmap(start, size); });
    return CImageData(std::move(mapping), {static_cast<const uint8_t*>(address), size});
}

} // namespace

bool CNativeFile::Open(std::wstring_view path, unsigned mode, FILE_ACCESS access)
{
    const std::wstring name = withForwardSlashes(path);
    if (creates(mode))
        createParentFolders(name);
    const int code = openDescriptor(base::toUtf8(name), openFlags(mode, access));
    if (code == EC_SUCCESS)
        return true;
    outLog().Print(L"ERROR: CNativeFile::Open(name:%ls, mode:%d,access:%d)(%d)\n", name.c_str(), mode, access, code);
    return report(code);
}

bool CNativeFile::createExclusively(std::wstring_view path)
{
    return report(openDescriptor(base::toUtf8(path), O_RDWR | O_CREAT | O_EXCL));
}

int CNativeFile::openDescriptor(const std::string& path, int flags)
{
    CNativeFile::Close();
    const int descriptor = open(path.c_str(), flags | O_CLOEXEC, 0600);
    struct stat status = {};
    const int code = descriptor < 0 || fstat(descriptor, &status) != 0 ? errno : S_ISDIR(status.st_mode) ? EISDIR : 0;
    logToSystem("fileio:open filename " + path + " , handle:" + std::to_string(descriptor) +
                " size: " + std::to_string(status.st_size) + "\n");
    m_descriptor = descriptor;
    if (code != EC_SUCCESS)
        CNativeFile::Close();
    return code;
}

void CNativeFile::Close()
{
    if (m_descriptor >= 0)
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
    return position >= 0 && orErrno(ftruncate(m_descriptor, position)) == 0;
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
        auto mapped = mapWhole(m_descriptor, size);
        return mapped ? *mapped : BaseFileToImageData(*this);
    }
    CDataBlock block;
    block.Resize(size);
    return readFromStart(block.GetData(), size) ? CImageData(block) : CImageData();
}

} // namespace PFSX
