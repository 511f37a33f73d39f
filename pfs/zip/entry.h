#pragma once

#include "pfs/memory_file.h"
#include "pfs/zip/records.h"

namespace ZIPFILE {

/// What the directory claims about an entry's data.
struct EntryPlace {
    static EntryPlace of(const CentralHeader& header)
    {
        return {header.headerOffset, header.fields.compressedSize, header.fields.originalSize, header.fields.method};
    }

    bool IsRawData() const { return method == kStored && compressedSize == originalSize; }

    uint32_t headerOffset = 0;
    uint32_t compressedSize = 0;
    uint32_t originalSize = 0;
    uint16_t method = kStored;
};

/// The entry's bytes as they are stored, a slice of the archive. Nothing when they would lie outside it.
std::optional<PFS::CImageData> storedBytes(const PFS::CImageData& archive, const EntryPlace& place);

/// An entry as a read-only file. A stored one is a slice of the archive; a deflated one is inflated in one go when its
/// content is first needed. Open entries share nothing that changes, so each may be read on its own thread.
class CZipSystemReadFile final : public PFS::CImageFile {
public:
    /// Null when the directory's claims can't be true.
    static PFS::FilePtr open(const std::optional<PFS::CImageData>& stored, const EntryPlace& place);

    int64_t Read(void* buffer, size_t length) override { return decode() ? CImageFile::Read(buffer, length) : -1; }
    uint64_t GetSize() override { return m_size; }
    PFS::CImageData GetImage() override { return decode() ? CImageFile::GetImage() : PFS::CImageData(); }
    /// The buffer must have exactly the entry's size.
    bool ReadAll(void* buffer, uint64_t bufferSize) override;

private:
    bool decode();
    bool inflateInto(void* buffer) const;

    std::optional<PFS::CImageData> m_deflated; ///< until it is decoded
    uint32_t m_size = 0;
};

} // namespace ZIPFILE
