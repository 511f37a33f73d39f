/*
 * Serves an archive entry in place and moves it to a temporary file at its first change. Write,
 * Seek and SetEnd call switchToCopy when they need to, and from then on the base class works on
 * the copy. The shared entry owns that copy, so it remains for the commit after this file is
 * closed.
 */
#include "pfs/zip/editable_file.h"

#include "pfs/native/native_fs.h"

namespace PFS {

std::unique_ptr<CTempFile> CreateTempFile(CBaseFile& content)
{
    auto file = std::make_unique<CTempFile>();
    if (!file->Open() || !copyRest(content, *file)) {
        setLastError(lastErrorOr(EC_NO_TEMP_FILE));
        return nullptr;
    }
    file->releaseDescriptor();
    return file;
}

CZipBaseFile::CZipBaseFile(FilePtr file, std::shared_ptr<ZIPFILE::EditableEntry> entry, unsigned mode,
                           FILE_ACCESS access)
    : CFile(std::move(file)), m_entry(std::move(entry)), m_mayWrite(access & FA_WRITE), m_mayCut(creates(mode))
{
}

int64_t CZipBaseFile::Write(const void* data, size_t length)
{
    if (!m_mayWrite) {
        setLastError(EC_ACCESS_DENIED);
        return -1;
    }
    // An empty write changes nothing, so it makes no copy.
    if (length == 0)
        return 0;
    return isChanged() || switchToCopy() ? CFile::Write(data, length) : -1;
}

int64_t CZipBaseFile::Seek(int64_t offset, FILE_SEEK_METHOD origin)
{
    // Noted before the seek is tried, so even one that fails allows a later SetEnd.
    m_mayCut = true;
    // Only the copy can be sought past its end.
    const int64_t position = CFile::Seek(offset, origin);
    if (position >= 0 || !m_mayWrite || isChanged() || seekTarget(offset, origin) < 0)
        return position;
    return switchToCopy() ? CFile::Seek(offset, origin) : -1;
}

bool CZipBaseFile::SetEnd()
{
    if (isChanged())
        return m_mayWrite ? CFile::SetEnd() : report(EC_ACCESS_DENIED);
    return m_mayWrite && m_mayCut ? switchToCopy() && CFile::SetEnd() : report(EC_DAMAGED_DATA);
}

CImageData CZipBaseFile::GetImage()
{
    // A mapping would show what is written through this file afterwards.
    const CImageData image = CFile::GetImage();
    return m_mayWrite && isChanged() ? CImageData(CDataBlock(image.bytes())) : image;
}

bool CZipBaseFile::switchToCopy()
{
    // Taken before the base file is exchanged, so that the last line can put the caller back
    // there.
    const int64_t position = GetPos();
    const auto image = wholeImage(*this);
    if (!image)
        return report(EC_ENTRY_IN_USE);
    CImageFile content(*image);
    auto copy = CreateTempFile(content);
    FilePtr opened;
    if (!copy || !report(openNativeFile(copy->GetFileName(), FM_EXISTING, FA_READ_WRITE, opened)))
        return false;
    // Handed over only once the copy is filled and open: a failure before this leaves the entry
    // unchanged.
    m_entry->newContent = std::move(copy);
    AttackBaseFile(std::move(opened));
    return CFile::Seek(position, FSM_SET) == position;
}

} // namespace PFS
