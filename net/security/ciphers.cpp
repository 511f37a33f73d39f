/*
 * Applies RC4 and compression to buffers in place. Receiving undoes sending in reverse: decipher,
 * then decompress. The keystream runs on from one `Update` to the next, so buffers must be
 * received in the order they were sent.
 */
#include "net/security/ciphers.h"

#include <algorithm>
#include <stdexcept>

namespace GNET {

void ARCFourSecurity::SetParameter(const Octets& key)
{
    if (key.empty())
        throw std::invalid_argument("an RC4 key can't be empty");
    // No more of it counts, and nettle ends the process over more.
    arcfour_set_key(&m_cipher, std::min<size_t>(key.size(), ARCFOUR_MAX_KEY_SIZE), key.view().data());
}

void ARCFourSecurity::Update(Octets& buffer)
{
    // The non-const `begin` unshares the buffer, so other copies keep their bytes.
    uint8_t* bytes = buffer.begin();
    arcfour_crypt(&m_cipher, buffer.size(), bytes, bytes);
}

void CompressARCFourSecurity::Update(Octets& buffer)
{
    m_compress.Final(buffer);
    m_cipher.Update(buffer);
}

void DecompressARCFourSecurity::Update(Octets& buffer)
{
    m_cipher.Update(buffer);
    m_decompress.Update(buffer);
}

} // namespace GNET
