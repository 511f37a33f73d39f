#include "pfs/zip/deflate.h"

#include "base/memory.h"
#include "pfs/out_log.h"

#include <libdeflate.h>
#include <stdexcept>

#define ZLIB_CONST
#include <zlib.h>

namespace ZIPFILE::helper {
namespace {

constexpr int kRawWindow = -MAX_WBITS;
constexpr int kMemoryLevel = 8;

int windowBits(bool raw)
{
    return raw ? kRawWindow : MAX_WBITS;
}

void checkSetUp(int result)
{
    if (result == Z_MEM_ERROR)
        base::runOutOfMemory();
    if (result != Z_OK)
        throw std::invalid_argument(zError(result));
}

/// Calls `step` until it has no more output for `input`; answers its last result.
int pump(z_stream& stream, int (*step)(z_streamp, int), int flush, base::ByteView input, PFS::CDataBlock& out)
{
    out.Clear();
    stream.next_in = input.data();
    stream.avail_in = input.size();
    uint8_t piece[32768];
    int result;
    do {
        stream.next_out = piece;
        stream.avail_out = sizeof piece;
        result = step(&stream, flush);
        out.Append(piece, sizeof piece - stream.avail_out);
    } while (result == Z_OK && stream.avail_out == 0);
    return result;
}

} // namespace

bool InflateAll(base::ByteView packed, std::span<uint8_t> result, bool raw)
{
    if (packed.empty())
        return result.empty();
    const std::unique_ptr<libdeflate_decompressor, void (*)(libdeflate_decompressor*)> inflater(
        libdeflate_alloc_decompressor(), libdeflate_free_decompressor);
    if (!inflater)
        base::runOutOfMemory();
    uint8_t nowhere; // a null target is not allowed, even without room
    const auto decompress = raw ? libdeflate_deflate_decompress : libdeflate_zlib_decompress;
    const libdeflate_result code = decompress(inflater.get(), packed.data(), packed.size(),
                                              result.empty() ? &nowhere : result.data(), result.size(), nullptr);
    if (code != LIBDEFLATE_SUCCESS)
        PFS::outLog().Print(L" CZipStreamException: %d\n", code == LIBDEFLATE_BAD_DATA ? Z_DATA_ERROR : Z_BUF_ERROR);
    return code == LIBDEFLATE_SUCCESS;
}

PFS::CDataBlock deflateAll(base::ByteView plain, int level)
{
    PFS::CDataBlock packed;
    CZipStreamDeflate(level).End(packed, plain);
    return packed;
}

uint64_t CZipStreamDeflate::Bound(uint64_t plainSize)
{
    return compressBound(plainSize);
}

CZipStreamInflate::CZipStreamInflate(bool raw) : m_stream(std::make_unique<z_stream>())
{
    checkSetUp(inflateInit2(m_stream.get(), windowBits(raw)));
}

CZipStreamInflate::~CZipStreamInflate()
{
    inflateEnd(m_stream.get());
}

void CZipStreamInflate::Reset(bool raw)
{
    checkSetUp(inflateReset2(m_stream.get(), windowBits(raw)));
    m_ended = false;
}

bool CZipStreamInflate::Inflate(base::ByteView packed, PFS::CDataBlock& out)
{
    const int result = pump(*m_stream, inflate, Z_SYNC_FLUSH, packed, out);
    m_ended = result == Z_STREAM_END;
    return m_ended || result == Z_OK || result == Z_BUF_ERROR;
}

CZipStreamDeflate::CZipStreamDeflate(int level) : m_stream(std::make_unique<z_stream>())
{
    SetLevel(level);
}

void CZipStreamDeflate::SetLevel(int level)
{
    deflateEnd(m_stream.get()); // does nothing to a stream that was never set up
    checkSetUp(deflateInit2(m_stream.get(), level, Z_DEFLATED, kRawWindow, kMemoryLevel, Z_DEFAULT_STRATEGY));
}

CZipStreamDeflate::~CZipStreamDeflate()
{
    deflateEnd(m_stream.get());
}

void CZipStreamDeflate::Deflate(base::ByteView plain, PFS::CDataBlock& out)
{
    if (plain.empty())
        out.Clear();
    else
        pump(*m_stream, deflate, Z_SYNC_FLUSH, plain, out);
}

void CZipStreamDeflate::feed(base::ByteView plain, PFS::CDataBlock& out)
{
    pump(*m_stream, deflate, Z_NO_FLUSH, plain, out);
}

void CZipStreamDeflate::End(PFS::CDataBlock& out, base::ByteView plain)
{
    pump(*m_stream, deflate, Z_FINISH, plain, out);
    deflateReset(m_stream.get());
}

} // namespace ZIPFILE::helper
