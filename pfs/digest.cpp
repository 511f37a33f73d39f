/*
 * Wraps zlib's CRC-32 and nettle's Base64 and MD5 for the rest of the program. The MD5 class takes
 * bytes, numbers and wide text into one running message and gives the digest whole or folded to 64
 * bits. The free MD5 functions at the end forward to such an object, which must already be
 * constructed.
 */
#include "pfs/digest.h"

#include <nettle/base64.h>
#include <nettle/md5.h>
#include <zlib.h>

namespace {

// Stops at the first character that isn't a digit, so padding and everything after it is ignored.
std::string_view base64DigitsOf(std::string_view text)
{
    return text.substr(0, text.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/"));
}

} // namespace

uint32_t crc32_nn(uint32_t crc, const void* data, size_t length)
{
    // For a null pointer zlib answers the initial value instead of `crc`, so an empty piece is
    // handled here.
    return length == 0 ? crc : crc32_z(crc, static_cast<const Bytef*>(data), length);
}

size_t Base64encode_len(size_t byteCount)
{
    return BASE64_ENCODE_RAW_LENGTH(byteCount);
}

size_t Base64decode_len(std::string_view text)
{
    // "TWE=" has three digits: 3 * 3 / 4 = 2 bytes.
    return base64DigitsOf(text).size() * 3 / 4;
}

std::string Base64encode(base::ByteView bytes)
{
    std::string text(Base64encode_len(bytes.size()), '\0');
    base64_encode_raw(text.data(), bytes.size(), bytes.data());
    return text;
}

base::Bytes Base64decode(std::string_view text)
{
    const std::string_view digits = base64DigitsOf(text);
    // An upper bound: three digits make room for 3 bytes, and the resize below cuts that to the 2
    // decoded.
    base::Bytes bytes(BASE64_DECODE_LENGTH(digits.size()));
    base64_decode_ctx context;
    base64_decode_init(&context);
    size_t size = 0;
    // No base64_decode_final follows, so missing padding is no error.
    base64_decode_update(&context, &size, bytes.data(), digits.size(), digits.data());
    bytes.resize(size);
    return bytes;
}

namespace PFS::helper {

struct CMD5Hash::Context : md5_ctx {};

CMD5Hash::CMD5Hash() : m_context(std::make_unique<Context>())
{
    md5_init(m_context.get());
}

// Defined here because unique_ptr needs the complete Context to delete it.
CMD5Hash::~CMD5Hash() = default;

void CMD5Hash::Update(base::ByteView bytes)
{
    if (!bytes.empty())
        md5_update(m_context.get(), bytes.size(), bytes.data());
}

void CMD5Hash::Update(uint64_t number)
{
    // Takes the bytes as they lie in memory, so the hash depends on the machine's byte order.
    Update(base::ByteView(reinterpret_cast<const uint8_t*>(&number), sizeof number));
}

void CMD5Hash::Update(std::wstring_view text)
{
    static_assert(sizeof(wchar_t) == 4);
    Update(base::ByteView(reinterpret_cast<const uint8_t*>(text.data()), text.size() * sizeof(wchar_t)));
}

void CMD5Hash::Final(CDataBlock& digest)
{
    digest.Resize(MD5_DIGEST_SIZE);
    md5_digest(m_context.get(), MD5_DIGEST_SIZE, digest.GetData());
}

void CMD5Hash::Final(uint64_t& hash)
{
    CDataBlock digest;
    Final(digest);
    hash = folded(digest);
}

uint64_t CMD5Hash::folded(const CDataBlock& digest)
{
    // XORs the two halves of the 16-byte digest.
    return base::loadLE<uint64_t>(digest.GetData()) ^ base::loadLE<uint64_t>(digest.GetData() + sizeof(uint64_t));
}

void CFileNameHash::Update(std::wstring_view name, uint64_t extra)
{
    m_md5.Update(name);
    m_md5.Update(extra);
}

} // namespace PFS::helper

void MD5Init(MD5_CTX* context)
{
    uint64_t unfinished;
    // Taking a digest resets nettle's context, which drops any unfinished message.
    context->Final(unfinished);
}

void MD5Update(MD5_CTX* context, const void* data, size_t length)
{
    context->Update(base::ByteView(static_cast<const uint8_t*>(data), length));
}

void MD5Final(uint8_t digest[16], MD5_CTX* context)
{
    PFS::CDataBlock block;
    context->Final(block);
    std::ranges::copy(block.bytes(), digest);
}
