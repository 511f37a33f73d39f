#pragma once

#include "pfs/digest.h"

struct z_stream_s;

// Deflate on blocks: libdeflate inflates whole files, zlib does the rest.
// "Raw" is deflate data without zlib's header, as ZIP entries hold it.
namespace ZIPFILE::helper {

/// Inflates in one call; true only when the stream is whole and fills `result` exactly. No bytes make no bytes.
bool InflateAll(base::ByteView packed, std::span<uint8_t> result, bool raw = true);

/// Raw, in one call and without flushes, so never longer than `CZipStreamDeflate::Bound`.
PFS::CDataBlock deflateAll(base::ByteView plain, int level);

/// The running CRC of an entry's content; each call answers its value.
class CCRC32 {
public:
    uint32_t Reset() { return m_value = 0; }
    uint32_t Update(base::ByteView bytes) { return m_value = crc32_nn(m_value, bytes.data(), bytes.size()); }
    uint32_t value() const { return m_value; }

private:
    uint32_t m_value = 0;
};

/// One stream, inflated piece by piece.
class CZipStreamInflate {
public:
    explicit CZipStreamInflate(bool raw);
    ~CZipStreamInflate();

    /// Starts a new stream.
    void Reset(bool raw);
    /// Replaces `out` by everything that `packed` yields: up to a thousand times its size. False for damaged data.
    /// What follows the stream's end is ignored.
    bool Inflate(base::ByteView packed, PFS::CDataBlock& out);
    bool hasEnded() const { return m_ended; }

private:
    std::unique_ptr<z_stream_s> m_stream;
    bool m_ended = false;
};

/// One raw stream, deflated piece by piece. `Deflate`, `feed` and `End` replace `out`.
class CZipStreamDeflate {
public:
    explicit CZipStreamDeflate(int level);
    ~CZipStreamDeflate();

    /// The most that a stream without flushes makes of so many bytes, at any level.
    static uint64_t Bound(uint64_t plainSize);

    /// Starts a new stream.
    void SetLevel(int level);
    /// Flushed: what has come out so far inflates to all that went in.
    void Deflate(base::ByteView plain, PFS::CDataBlock& out);
    /// Not flushed.
    void feed(base::ByteView plain, PFS::CDataBlock& out);
    /// Ends the stream with `plain`; the next call starts a new one.
    void End(PFS::CDataBlock& out, base::ByteView plain = {});

private:
    std::unique_ptr<z_stream_s> m_stream;
};

} // namespace ZIPFILE::helper
