#pragma once

#include "pfs/base_file.h"

#include <string_view>

namespace PFS {

/// The everyday file: opens a package path and forwards to what it opened. With nothing open every operation fails.
class CFile : public CBaseFile {
public:
    CFile() = default;
    explicit CFile(FilePtr file) : m_file(std::move(file)) {}

    /// Closes what was open before.
    virtual bool Open(std::wstring_view path, unsigned mode = FM_EXISTING, FILE_ACCESS access = FA_READ);
    /// False when nothing was open.
    bool Close();

    void AttackBaseFile(FilePtr file) { m_file = std::move(file); }
    FilePtr DetackBaseFile() { return std::move(m_file); }

    int64_t Read(void* buffer, size_t length) override { return isOpen() ? m_file->Read(buffer, length) : -1; }
    int64_t Write(const void* data, size_t length) override { return isOpen() ? m_file->Write(data, length) : -1; }
    uint64_t GetSize() override { return isOpen() ? m_file->GetSize() : kNoSize; }
    int64_t Seek(int64_t offset, FILE_SEEK_METHOD from) override { return isOpen() ? m_file->Seek(offset, from) : -1; }
    int64_t GetPos() override { return isOpen() ? m_file->GetPos() : -1; }
    bool SetEnd() override { return isOpen() && m_file->SetEnd(); }
    bool sync() override { return isOpen() && m_file->sync(); }
    using CBaseFile::GetImage;
    CImageData GetImage() override { return isOpen() ? m_file->GetImage() : CImageData(); }
    bool ReadAll(void* buffer, uint64_t size) override { return isOpen() && m_file->ReadAll(buffer, size); }

    static bool IsFileExisting(std::wstring_view path);
    static bool RemoveFile(std::wstring_view path);
    static bool CopyFile(std::wstring_view source, std::wstring_view target, bool failIfExists);
    static constexpr auto CopyFileW = CopyFile;

private:
    bool isOpen() const { return m_file || report(EC_BAD_FILE_PATH); }

    FilePtr m_file;
};

/// The whole content of a package path, shared with its package where it is stored as is. Nothing when the file is
/// missing or damaged; the last error then tells which, and is never 0. Any thread.
std::optional<CImageData> readFile(std::wstring_view path);

} // namespace PFS
