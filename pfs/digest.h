#pragma once

#include "pfs/data_block.h"

#include <string>

/// The CRC-32 of ZIP, continued from `crc`; 0 starts one.
uint32_t crc32_nn(uint32_t crc, const void* data, size_t length);

/// The standard alphabet, with padding.
std::string Base64encode(base::ByteView bytes);
/// Stops at the first character outside the alphabet.
base::Bytes Base64decode(std::string_view text);
/// The lengths of what these two answer.
size_t Base64encode_len(size_t byteCount);
size_t Base64decode_len(std::string_view text);

namespace PFS::helper {

/// MD5. After a `Final` it starts anew.
class CMD5Hash {
public:
    CMD5Hash();
    ~CMD5Hash();

    void Update(base::ByteView bytes);
    void Update(const CDataBlock& block) { Update(block.bytes()); }
    /// Its 8 bytes, little-endian.
    void Update(uint64_t number);
    /// Each character as 4 bytes, little-endian.
    void Update(std::wstring_view text);

    /// Its 16 bytes.
    void Final(CDataBlock& digest);
    /// The same, folded.
    void Final(uint64_t& hash);
    /// The exclusive or of a digest's halves: the hash of meta records and names.
    static uint64_t folded(const CDataBlock& digest);

private:
    struct Context;
    std::unique_ptr<Context> m_context;
};

/// The 64-bit hash of a name together with a number.
class CFileNameHash {
public:
    void Update(std::wstring_view name, uint64_t extra);
    void Final(uint64_t& hash) { m_md5.Final(hash); }

private:
    CMD5Hash m_md5;
};

} // namespace PFS::helper

// MD5 as plain functions.
using MD5_CTX = PFS::helper::CMD5Hash;
void MD5Init(MD5_CTX* context);
void MD5Update(MD5_CTX* context, const void* data, size_t length);
void MD5Final(uint8_t digest[16], MD5_CTX* context);
