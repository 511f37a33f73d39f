/*
 * Adapts nettle's hash functions to the Security interface. Update feeds bytes into the nettle
 * context and leaves the buffer alone, and Final replaces the buffer with the digest. Nettle
 * resets a context when it hands out the digest, so the same object can then take a new message,
 * in the keyed class with the same key.
 */
#pragma once

#include "net/security/security.h"

#include <nettle/hmac.h>

namespace GNET {

/// One of nettle's hashes.
template <class Context, const nettle_hash& algorithm>
class Hash final : public Transform<Hash<Context, algorithm>> {
public:
    // The parameter is both input and result: Update reads it, then Final overwrites it.
    static Octets Digest(Octets bytes)
    {
        Hash hash;
        hash.Update(bytes);
        hash.Final(bytes);
        return bytes;
    }

    Hash() { algorithm.init(&m_context); }
    void Update(Octets& buffer) override { algorithm.update(&m_context, buffer.size(), buffer.view().data()); }
    void Final(Octets& digest) override
    {
        // Bytes still in the buffer are overwritten, not hashed; they must go through Update
        // first.
        algorithm.digest(&m_context, algorithm.digest_size, digest.resize(algorithm.digest_size).begin());
    }

private:
    Context m_context;
};

using MD5Hash = Hash<md5_ctx, nettle_md5>;
using SHA1Hash = Hash<sha1_ctx, nettle_sha1>;

class HMAC_MD5Hash final : public Transform<HMAC_MD5Hash> {
public:
    // Setting a key starts the message over, so it has to come before the first Update.
    void SetParameter(const Octets& key) override { hmac_md5_set_key(&m_context, key.size(), key.view().data()); }
    void Update(Octets& buffer) override { hmac_md5_update(&m_context, buffer.size(), buffer.view().data()); }
    void Final(Octets& mac) override
    {
        hmac_md5_digest(&m_context, MD5_DIGEST_SIZE, mac.resize(MD5_DIGEST_SIZE).begin());
    }

private:
    hmac_md5_ctx m_context{};
};

} // namespace GNET
