/*
 * Writes an archive entry by entry and closes it with the directory and the end record.
 * WriteNextCentral puts an entry at the offset it is given and keeps its record for WriteEnd,
 * which therefore has to come last. The caller picks the offsets and must keep the ranges apart.
 * Failures are thrown as CZipWriteError.
 */
#include "pfs/zip/writer.h"

#include <cerrno>
#include <ctime>

namespace ZIPFILE {
namespace {

constexpr uint64_t kLargestArchive = 0xFFFFFFFF;
constexpr uint32_t kFolderAttributes = 0x41FD0000;
constexpr uint32_t kFileAttributes = 0x81B40000;

} // namespace

void require(bool succeeded)
{
    if (!succeeded)
        throw CZipWriteError{PFS::lastErrorOr(EIO)};
}

CFileWriter::CFileWriter(PFS::CBaseFile& target, const Signatures& signatures)
    : m_target(target), m_signatures(signatures)
{
    const time_t now = time(nullptr);
    tm local = {};
    localtime_r(&now, &local);
    m_time = local.tm_hour << 11 | local.tm_min << 5 | local.tm_sec / 2;
    // Years count from 1980, and earlier ones become 0. 15 March 2024 gives 44 << 9 | 3 << 5 | 15
    // = 22639; seconds above are halved to fit five bits.
    m_date = std::max(local.tm_year - 80, 0) << 9 | (local.tm_mon + 1) << 5 | local.tm_mday;
}

void CFileWriter::writeAt(uint64_t offset, base::ByteView bytes)
{
    if (offset + bytes.size() > kLargestArchive)
        throw CZipWriteError{PFS::EC_FILE_TOO_LARGE};
    require(m_target.Seek(offset, PFS::FSM_SET) >= 0 && writeAll(m_target, bytes));
}

void CFileWriter::WriteNextCentral(PackedEntry entry, uint64_t offset)
{
    CFileCentral& record = entry.record;
    EntryFields& fields = record.header.fields;
    fields.flags &= ~kHasDescriptor; // the header has the sizes, and no descriptor follows
    fields.time = m_time;
    fields.date = m_date;
    fields.nameLength = record.name.size();
    record.header.externalAttributes = record.IsDirectory() ? kFolderAttributes : kFileAttributes;
    record.header.headerOffset = offset;

    CFileHeader header{m_signatures.localHeader, fields};
    // Only this copy gets the local length, as the directory's extra field may have another.
    header.fields.extraLength = entry.localExtra.size();
    PFS::CDataBlock head(bytesOfRecord(header));
    head.Append(base::bytesOf(record.name));
    head.Append(base::bytesOf(entry.localExtra));
    // Measures the whole entry before its first byte is written; writeAt would only check the
    // head.
    if (offset + entry.sizeInArchive() > kLargestArchive)
        throw CZipWriteError{PFS::EC_FILE_TOO_LARGE};
    writeAt(offset, head.bytes());
    if (entry.file)
        require(entry.file->Seek(0, PFS::FSM_SET) == 0 && copyRest(*entry.file, m_target));
    else
        require(writeAll(m_target, entry.data.bytes()));
    // Kept only after the data is written, so an entry that failed never gets into the directory.
    m_records.push_back(std::move(record));
}

void CFileWriter::WriteEnd(uint64_t offset)
{
    std::ranges::sort(m_records, {}, &CFileCentral::name);
    PFS::CDataBlock directory;
    for (CFileCentral& record : m_records) {
        record.header.signature = m_signatures.central;
        directory.Append(bytesOfRecord(record.header));
        for (const std::string* text : {&record.name, &record.extra, &record.comment})
            directory.Append(base::bytesOf(*text));
    }
    // Wraps for large archives: 65,537 entries are counted as 1. ParseFileCentral goes by
    // signatures and still finds them all.
    const auto count = static_cast<uint16_t>(m_records.size());
    const CDirCentral end{.signature = m_signatures.end,
                          .entriesOnDisk = count,
                          .totalEntries = count,
                          .directorySize = static_cast<uint32_t>(directory.GetSize()),
                          .directoryOffset = static_cast<uint32_t>(offset)};
    // Joins the block after directorySize was taken, which must cover the directory alone.
    directory.Append(bytesOfRecord(end));
    writeAt(offset, directory.bytes());
}

} // namespace ZIPFILE
