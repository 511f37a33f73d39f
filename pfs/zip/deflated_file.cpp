#include "pfs/zip/deflated_file.h"

namespace PFSX {
namespace {

using namespace PFS;

constexpr size_t kChunkSize = 1024;

} // namespace

int64_t CZipReadFile::refill()
{
    uint8_t packed[kChunkSize];
    const int64_t count = m_source.Read(packed, sizeof packed);
    if (count <= 0)
        return count;
    if (!m_inflater.Inflate(base::ByteView(packed, count), m_inflated)) {
        setLastError(EC_DAMAGED_DATA);
        return -1;
    }
    m_unread = m_inflated.bytes();
    return count;
}

int64_t CZipReadFile::Read(void* buffer, size_t length)
{
    size_t done = 0;
    while (done < length) {
        if (m_unread.empty()) {
            const int64_t used = refill();
            if (used < 0)
                return -1;
            if (used == 0)
                break;
        }
        const size_t count = std::min(length - done, m_unread.size());
        std::copy_n(m_unread.data(), count, static_cast<uint8_t*>(buffer) + done);
        m_unread = m_unread.subspan(count);
        done += count;
    }
    m_position += done;
    return done;
}

int64_t CZipReadFile::Seek(int64_t offset, FILE_SEEK_METHOD origin)
{
    if (offset != 0 || origin != FSM_SET)
        return -1;
    m_position = 0;
    m_unread = {};
    m_inflater.Reset(m_raw);
    return m_source.Seek(0, FSM_SET);
}

bool CZipReadFile::ReadAll(void* buffer, uint64_t bufferSize)
{
    if (!fitsInto(bufferSize))
        return false;
    if (m_source.GetSize() > CDataBlock::kMaxSize)
        return report(EC_FILE_TOO_LARGE);
    const auto packed = wholeImage(m_source);
    return packed && (ZIPFILE::helper::InflateAll(
                          packed->bytes(), {static_cast<uint8_t*>(buffer), static_cast<size_t>(m_size)}, m_raw) ||
                      report(EC_DAMAGED_DATA));
}

int64_t CZipWriteFile::Read(void*, size_t)
{
    setLastError(EC_NOT_READABLE);
    return -1;
}

CImageData CZipWriteFile::GetImage()
{
    setLastError(EC_NOT_READABLE);
    return {};
}

bool CZipWriteFile::flush()
{
    m_deflater.Deflate(m_pending.bytes(), m_deflated);
    m_pending.Clear();
    m_failed = m_failed || !writeAll(m_target, m_deflated.bytes());
    return !m_failed;
}

int64_t CZipWriteFile::Write(const void* data, size_t length)
{
    if (m_finished || (m_pending.GetSize() + length > kChunkSize && !flush()))
        return -1;
    m_pending.Append(data, length);
    m_size += length;
    return length;
}

bool CZipWriteFile::SetEnd()
{
    if (m_finished)
        return !m_failed;
    m_finished = true;
    if (m_size > 0 && flush()) {
        m_deflater.End(m_deflated);
        m_failed = !writeAll(m_target, m_deflated.bytes());
    }
    m_failed = m_failed || !m_target.SetEnd();
    return !m_failed;
}

} // namespace PFSX
