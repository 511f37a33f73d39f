#pragma once

#include "pfs/file.h"
#include "pfs/zip/editable_entry.h"

namespace PFS {

/// An open entry of a package that can be changed. One that is unchanged is read from the archive until its first
/// write.
class CZipBaseFile final : public CFile {
public:
    /// `file` shows the entry's present content.
    CZipBaseFile(FilePtr file, std::shared_ptr<ZIPFILE::EditableEntry> entry, unsigned mode, FILE_ACCESS access);

    int64_t Write(const void* data, size_t length) override;
    int64_t Seek(int64_t offset, FILE_SEEK_METHOD origin) override;
    /// An unchanged entry is cut only if it was opened for creating, or after a seek.
    bool SetEnd() override;
    CImageData GetImage() override;

private:
    bool isChanged() const { return m_entry->newContent != nullptr; }
    bool switchToCopy();

    std::shared_ptr<ZIPFILE::EditableEntry> m_entry;
    bool m_mayWrite;
    bool m_mayCut;
};

/// Where a changed entry waits: a temporary file with the rest of `content`. Null with the last error.
std::unique_ptr<CTempFile> CreateTempFile(CBaseFile& content);

} // namespace PFS
