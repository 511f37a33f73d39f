#pragma once

#include "pfs/base_file.h"
#include "pfs/zip/deflate.h"

namespace PFSX {

/// Inflates another file, from its position on, while being read. The only seek is to the start.
class CZipReadFile final : public PFS::CBaseFile {
public:
    /// `source` isn't owned. `size` is what it inflates to, if that is known.
    CZipReadFile(PFS::CBaseFile& source, uint64_t size, bool raw)
        : m_source(source), m_size(size), m_raw(raw), m_inflater(raw)
    {
    }

    int64_t Read(void* buffer, size_t length) override;
    int64_t Write(const void*, size_t) override { return -1; }
    uint64_t GetSize() override { return m_size; }
    int64_t Seek(int64_t offset, PFS::FILE_SEEK_METHOD origin) override;
    int64_t GetPos() override { return m_position; }
    bool SetEnd() override { return false; }
    PFS::CImageData GetImage() override { return PFS::BaseFileToImageData(*this); }
    bool ReadAll(void* buffer, uint64_t bufferSize) override;

    /// After reading to the end: false if the source was cut short.
    bool hasEnded() const { return m_inflater.hasEnded(); }

private:
    /// The count of source bytes used, or -1.
    int64_t refill();

    PFS::CBaseFile& m_source;
    uint64_t m_size;
    bool m_raw;
    uint64_t m_position = 0;
    ZIPFILE::helper::CZipStreamInflate m_inflater;
    PFS::CDataBlock m_inflated;
    base::ByteView m_unread;
};

/// Deflates (raw) into another file while being written. `SetEnd`, or else the destructor, ends the stream.
class CZipWriteFile final : public PFS::CBaseFile {
public:
    /// `target` isn't owned.
    CZipWriteFile(PFS::CBaseFile& target, int level) : m_target(target), m_deflater(level) {}
    ~CZipWriteFile() override { SetEnd(); }

    int64_t Read(void*, size_t) override;
    int64_t Write(const void* data, size_t length) override;
    uint64_t GetSize() override { return m_size; }
    int64_t Seek(int64_t, PFS::FILE_SEEK_METHOD) override { return -1; }
    int64_t GetPos() override { return m_size; }
    /// Also cuts the target. If nothing was written, the target gets no bytes.
    bool SetEnd() override;
    PFS::CImageData GetImage() override;
    bool ReadAll(void*, uint64_t) override { return PFS::report(PFS::EC_NOT_READABLE); }

private:
    bool flush();

    PFS::CBaseFile& m_target;
    ZIPFILE::helper::CZipStreamDeflate m_deflater;
    PFS::CDataBlock m_pending;
    PFS::CDataBlock m_deflated;
    uint64_t m_size = 0;
    bool m_finished = false;
    bool m_failed = false;
};

} // namespace PFSX
