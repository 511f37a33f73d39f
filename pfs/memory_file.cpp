/*
 * Gives blocks of memory the behaviour of files. `CImageFile` and `CMemFile` both read through
 * `readFrom`, which copies what is there and moves the position, while `CDataFile` overwrites in
 * place or grows its block. The position is kept apart from the block's size, so a seek alone
 * changes no content. `CSyncFile` loads a whole file first and then works as an image.
 */
#include "pfs/memory_file.h"

#include "pfs/file.h"

namespace PFS {
namespace {

int64_t readFrom(base::ByteView content, uint64_t& position, void* buffer, size_t length)
{
    // A data file's position may lie past the end, where the subtraction below would wrap round.
    if (position >= content.size() || length == 0)
        return 0;
    const size_t count = std::min<uint64_t>(length, content.size() - position);
    std::memcpy(buffer, content.data() + position, count);
    position += count;
    return count;
}

} // namespace

bool CImageFile::Open(CImageData image)
{
    m_image = std::move(image);
    m_position = 0;
    return true;
}

int64_t CImageFile::Read(void* buffer, size_t length)
{
    return readFrom(m_image.bytes(), m_position, buffer, length);
}

int64_t CImageFile::Seek(int64_t offset, FILE_SEEK_METHOD origin)
{
    const int64_t target = seekTarget(offset, origin);
    if (target < 0 || static_cast<uint64_t>(target) > GetSize())
        return -1;
    return m_position = target;
}

int64_t CDataFile::Read(void*, size_t)
{
    setLastError(EC_NOT_READABLE);
    return -1;
}

int64_t CDataFile::Write(const void* data, size_t length)
{
    if (m_position + length <= m_block.GetSize()) {
        std::copy_n(static_cast<const uint8_t*>(data), length, m_block.GetData() + m_position);
    } else {
        // Cut or zero-filled to the position, the block takes the data at its end: with 6 bytes,
        // position 4 and 5 bytes to write, it is cut to 4 and grows to 9.
        SetEnd();
        m_block.Append(data, length);
    }
    m_position += length;
    return length;
}

int64_t CDataFile::Seek(int64_t offset, FILE_SEEK_METHOD origin)
{
    if (origin > FSM_END)
        return m_position;
    const int64_t target = seekTarget(offset, origin);
    if (target < 0)
        return -1;
    return m_position = target;
}

bool CDataFile::SetEnd()
{
    const size_t oldSize = m_block.GetSize();
    m_block.Resize(m_position);
    if (m_position > oldSize)
        std::fill_n(m_block.GetData() + oldSize, m_position - oldSize, 0);
    return true;
}

int64_t CMemFile::Read(void* buffer, size_t length)
{
    return readFrom(m_block.bytes(), m_position, buffer, length);
}

} // namespace PFS

namespace PFSX {

bool CSyncFile::Open(std::wstring_view path)
{
    auto image = PFS::readFile(path);
    return image && Open(std::move(*image));
}

} // namespace PFSX
