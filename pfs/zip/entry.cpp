/*
 * Turns the directory's claims about an entry into a readable file. storedBytes finds the data
 * behind the local header, and open checks the claimed sizes before it wraps a stored slice or
 * sets a deflated one aside. The first Read or GetImage swaps that slice for the inflated content.
 */
#include "pfs/zip/entry.h"

#include "pfs/zip/deflate.h"

#include <cerrno>

namespace ZIPFILE {
namespace {

using namespace PFS;

/// Deflate can't do better, so a larger claim is a lie and gets no memory.
constexpr uint64_t kBestDeflateRatio = 1032;

} // namespace

std::optional<CImageData> storedBytes(const CImageData& archive, const EntryPlace& place)
{
    const auto header = recordAt<CFileHeader>(archive.bytes(), place.headerOffset);
    if (!header)
        return std::nullopt;
    // The lengths come from the local header, whose extra field may differ from the directory's.
    // With the header at 100, a name of 5 and an extra field of 4, the data starts at 100 + 30 + 5
    // + 4 = 139.
    const uint64_t offset =
        place.headerOffset + sizeof(CFileHeader) + header->fields.nameLength + header->fields.extraLength;
    if (!archive.contains(offset, place.compressedSize))
        return std::nullopt;
    return archive.slice(offset, place.compressedSize);
}

FilePtr CZipSystemReadFile::open(const std::optional<CImageData>& stored, const EntryPlace& place)
{
    if (!stored ||
        place.originalSize > std::min<uint64_t>(place.compressedSize * kBestDeflateRatio, CDataBlock::kMaxSize))
        return nullptr;
    auto file = std::make_unique<CZipSystemReadFile>();
    file->m_size = place.originalSize;
    if (place.IsRawData())
        file->Open(*stored);
    else
        file->m_deflated = stored;
    // The image of an entry that fails is empty too, so a claim to be empty is checked at once.
    return file->m_size > 0 || file->decode() ? std::move(file) : nullptr;
}

bool CZipSystemReadFile::inflateInto(void* buffer) const
{
    return helper::InflateAll(m_deflated->bytes(), {static_cast<uint8_t*>(buffer), m_size}) || report(EC_DAMAGED_DATA);
}

bool CZipSystemReadFile::decode()
{
    if (!m_deflated)
        return true;
    CDataBlock content;
    try {
        content.Resize(m_size);
    } catch (const std::bad_alloc&) {
        return report(ENOMEM);
    }
    if (!inflateInto(content.GetData()))
        return false;
    // Having no deflated slice is what marks the file as decoded. The position is carried over by
    // hand, since a Seek may come before the first Read.
    m_deflated.reset();
    const int64_t position = GetPos();
    Open(content);
    Seek(position, FSM_SET);
    return true;
}

bool CZipSystemReadFile::ReadAll(void* buffer, uint64_t bufferSize)
{
    if (!fitsInto(bufferSize) || bufferSize != m_size)
        return false;
    // Inflates straight into the caller's buffer and keeps nothing, so a later Read still has to
    // decode.
    return m_deflated ? inflateInto(buffer) : CImageFile::ReadAll(buffer, bufferSize);
}

} // namespace ZIPFILE
