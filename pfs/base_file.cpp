/*
 * Holds the parts of reading and seeking that do not depend on the kind of file. They build on the
 * virtual GetSize, GetImage, Seek and Read, and tell real failures from empty files by comparing
 * sizes.
 */
#include "pfs/base_file.h"

namespace PFS {

bool CBaseFile::fitsInto(uint64_t bufferSize)
{
    const uint64_t size = GetSize();
    // kNoSize is the largest number, so it must be caught before the comparison below, which would
    // blame the buffer.
    if (size == kNoSize)
        return report(EC_NOT_OPEN);
    if (bufferSize < size)
        return report(EC_BUFFER_TOO_SMALL);
    return size <= CDataBlock::kMaxSize || report(EC_FILE_TOO_LARGE);
}

bool CBaseFile::ReadAll(void* buffer, uint64_t bufferSize)
{
    if (!fitsInto(bufferSize))
        return false;
    const auto image = wholeImage(*this);
    if (!image)
        return false;
    // The file may have grown since its size was checked; the minimum keeps the copy inside the
    // buffer.
    std::copy_n(image->GetData(), std::min(image->GetSize(), bufferSize), static_cast<uint8_t*>(buffer));
    return true;
}

int64_t CBaseFile::seekTarget(int64_t offset, FILE_SEEK_METHOD origin)
{
    // Unsigned sums: a wild offset wraps to a negative position, which every file refuses.
    switch (origin) {
    case FSM_SET: return offset;
    case FSM_CUR: return static_cast<int64_t>(GetPos() + static_cast<uint64_t>(offset));
    case FSM_END: return static_cast<int64_t>(GetSize() + offset);
    }
    return -1;
}

std::optional<CImageData> wholeImage(CBaseFile& file)
{
    // Cleared first, so that an error from an earlier call isn't taken for the reason of this
    // failure.
    setLastError(EC_SUCCESS);
    CImageData image = file.GetImage();
    if (image.GetSize() == file.GetSize())
        return image;
    setLastError(lastErrorOr(EC_DAMAGED_DATA));
    return std::nullopt;
}

CImageData BaseFileToImageData(CBaseFile& file)
{
    const uint64_t size = file.GetSize();
    if (size == CBaseFile::kNoSize || file.Seek(0, FSM_SET) < 0)
        return {};
    if (size > CDataBlock::kMaxSize) {
        setLastError(EC_FILE_TOO_LARGE);
        return {};
    }
    CDataBlock block;
    block.Resize(size);
    const int64_t count = file.Read(block.GetData(), size);
    if (count < 0)
        return {};
    // A read can end short, so the block is cut to what arrived.
    block.Resize(count);
    return CImageData(block);
}

bool copyRest(CBaseFile& source, CBaseFile& target)
{
    return readInChunks(source, [&](base::ByteView chunk) { return writeAll(target, chunk); });
}

} // namespace PFS
