#pragma once

#include "pfs/base_file.h"

#include <string_view>

namespace PFS {

/// A read-only file over an image. A seek past the end fails.
class CImageFile : public CBaseFile {
public:
    CImageFile() = default;
    explicit CImageFile(CImageData image) : m_image(std::move(image)) {}

    bool Open(CImageData image);
    bool Open(const CDataBlock& block) { return Open(CImageData(block)); }

    int64_t Read(void* buffer, size_t length) override;
    int64_t Write(const void*, size_t) override { return -1; }
    uint64_t GetSize() override { return m_image.GetSize(); }
    int64_t Seek(int64_t offset, FILE_SEEK_METHOD origin) override;
    int64_t GetPos() override { return m_position; }
    bool SetEnd() override { return false; }
    using CBaseFile::GetImage;
    CImageData GetImage() override { return m_image; }

private:
    CImageData m_image;
    uint64_t m_position = 0;
};

/// A write-only file over a growing block; `GetImage` shares what was written.
class CDataFile : public CBaseFile {
public:
    int64_t Read(void* buffer, size_t length) override;
    int64_t Write(const void* data, size_t length) override;
    uint64_t GetSize() override { return m_block.GetSize(); }
    int64_t Seek(int64_t offset, FILE_SEEK_METHOD origin) override;
    int64_t GetPos() override { return m_position; }
    bool SetEnd() override;
    using CBaseFile::GetImage;
    CImageData GetImage() override { return CImageData(m_block); }
    bool ReadAll(void*, uint64_t) override { return report(EC_NOT_READABLE); }

    const CDataBlock& block() const { return m_block; }

protected:
    CDataBlock m_block;
    uint64_t m_position = 0;
};

/// A data file that can also be read.
class CMemFile : public CDataFile {
public:
    int64_t Read(void* buffer, size_t length) override;
    bool ReadAll(void* buffer, uint64_t bufferSize) override { return CBaseFile::ReadAll(buffer, bufferSize); }
};

} // namespace PFS

namespace PFSX {

/// A package file taken into memory whole, so that nothing stays open in its package.
class CSyncFile : public PFS::CImageFile {
public:
    using CImageFile::Open;
    /// False when the file is missing or damaged; the last error tells which.
    bool Open(std::wstring_view path);
};

} // namespace PFSX
