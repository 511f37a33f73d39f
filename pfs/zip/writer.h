#pragma once

#include "pfs/zip/editable_entry.h"

#include <vector>

namespace ZIPFILE {

/// Ends a commit; carries its error code.
struct CZipWriteError {
    int code;
};

/// Throws the last error as a `CZipWriteError` unless `succeeded`.
void require(bool succeeded);

/// An entry ready to be written: its record tells the method, the CRC and the sizes of its data.
struct PackedEntry {
    uint64_t sizeInArchive() const
    {
        return sizeof(CFileHeader) + record.name.size() + localExtra.size() + record.header.fields.compressedSize;
    }

    CFileCentral record;
    std::string localExtra;
    PFS::CImageData data;
    std::shared_ptr<PFS::CBaseFile> file; ///< holds the data instead, and is copied in pieces
};

/// Writes entries where it is told to, and then their directory. Every failure throws `CZipWriteError`.
class CFileWriter {
public:
    CFileWriter(PFS::CBaseFile& target, const Signatures& signatures);

    /// Stamps the entry with the time at which this writer was made.
    void WriteNextCentral(PackedEntry entry, uint64_t offset);
    /// For an entry that already lies in the target.
    void AddFileCentral(const CFileCentral& record) { m_records.push_back(record); }
    /// Writes the directory, in name order, and the end record. The target then stands behind them.
    void WriteEnd(uint64_t offset);

    void writeAt(uint64_t offset, base::ByteView bytes);

private:
    PFS::CBaseFile& m_target;
    Signatures m_signatures;
    uint16_t m_time;
    uint16_t m_date;
    std::vector<CFileCentral> m_records;
};

} // namespace ZIPFILE
