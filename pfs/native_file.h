#pragma once

#include "pfs/base_file.h"

#include <string>
#include <sys/types.h>
#include <utility>

namespace PFSX {

/// A file of the device's own file system, by its native path. Failures leave an `errno` number as the last error.
class CNativeFile : public PFS::CBaseFile {
public:
    ~CNativeFile() override { CNativeFile::Close(); }

    /// Closes what was open before. A folder doesn't open.
    bool Open(std::wstring_view path, unsigned mode = PFS::FM_EXISTING, PFS::FILE_ACCESS access = PFS::FA_READ);
    /// Creates the file for reading and writing; fails with EEXIST if anything has that name already.
    bool createExclusively(std::wstring_view path);
    virtual void Close();

    int64_t Read(void* buffer, size_t length) override;
    int64_t Write(const void* data, size_t length) override;
    uint64_t GetSize() override;
    int64_t Seek(int64_t offset, PFS::FILE_SEEK_METHOD origin) override;
    int64_t GetPos() override { return Seek(0, PFS::FSM_CUR); }
    bool SetEnd() override;
    using CBaseFile::GetImage;
    /// A large file is mapped. The image keeps its bytes when the file is cut or opened for writing later, but shows
    /// what is written through a file that was open already. No other process may cut the file.
    PFS::CImageData GetImage() override;
    bool ReadAll(void* buffer, uint64_t bufferSize) override;
    bool sync() override;

    /// Device and number of the file, also once it has another name.
    std::pair<dev_t, ino_t> fileId() const { return m_fileId; }

private:
    int openDescriptor(const std::string& path, int flags, bool mayOverwrite = true);
    bool isOpen() const { return m_descriptor >= 0 || PFS::report(PFS::EC_NOT_OPEN); }
    bool readFromStart(void* buffer, uint64_t size);

    int m_descriptor = -1;
    std::pair<dev_t, ino_t> m_fileId;
};

} // namespace PFSX
