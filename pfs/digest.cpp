#include "pfs/digest.h"

#include <nettle/base64.h>
#include <nettle/md5.h>
#include <zlib.h>

uint32_t crc32_nn(uint32_t crc, const void* data, size_t length)
{
    return length == 0 ? crc : crc32_z(crc, static_cast<const Bytef*>(data), length);
}

std::string Base64encode(base::ByteView bytes)
{
    std::string text(BASE64_ENCODE_RAW_LENGTH(bytes.size()), '\0');
    base64_encode_raw(text.data(), bytes.size(), bytes.data());
    return text;
}

base::Bytes Base64decode(std::string_view text)
{
    base64_decode_ctx context;
    base64_decode_init(&context);
    base::Bytes bytes;
    for (const char c : text.substr(0, text.find_first_of("= \t\r\n"))) {
        uint8_t byte;
        const int produced = base64_decode_single(&context, &byte, c);
        if (produced < 0)
            break;
        if (produced > 0)
            bytes.push_back(byte);
    }
    return bytes;
}

namespace PFS::helper {

struct CMD5Hash::Context : md5_ctx {};

CMD5Hash::CMD5Hash() : m_context(std::make_unique<Context>())
{
    md5_init(m_context.get());
}

CMD5Hash::~CMD5Hash() = default;

void CMD5Hash::Update(base::ByteView bytes)
{
    if (!bytes.empty())
        md5_update(m_context.get(), bytes.size(), bytes.data());
}

void CMD5Hash::Update(uint64_t number)
{
    Update(base::ByteView(reinterpret_cast<const uint8_t*>(&number), sizeof number));
}

void CMD5Hash::Update(std::wstring_view text)
{
    static_assert(sizeof(wchar_t) == 4);
    Update(base::ByteView(reinterpret_cast<const uint8_t*>(text.data()), text.size() * sizeof(wchar_t)));
}

CMD5Hash::Digest CMD5Hash::Final()
{
    Digest digest;
    md5_digest(m_context.get(), digest.size(), digest.data());
    return digest;
}

uint64_t CMD5Hash::finalFolded()
{
    const Digest digest = Final();
    return base::loadLE<uint64_t>(&digest[0]) ^ base::loadLE<uint64_t>(&digest[8]);
}

uint64_t fileNameHash(std::wstring_view name, uint64_t extra)
{
    CMD5Hash md5;
    md5.Update(name);
    md5.Update(extra);
    return md5.finalFolded();
}

} // namespace PFS::helper
