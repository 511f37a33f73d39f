#pragma once

#include "net/security/mppc.h"
#include "net/security/security.h"

#include <nettle/arcfour.h>

namespace GNET {

/// RC4, with no keystream discarded.
class ARCFourSecurity final : public Transform<ARCFourSecurity> {
public:
    void SetParameter(const Octets& key) override;
    void Update(Octets& buffer) override;

private:
    arcfour_ctx m_cipher{};
};

/// What a server sends through: each buffer becomes whole compressed blocks, enciphered.
class CompressARCFourSecurity final : public Transform<CompressARCFourSecurity> {
public:
    void SetParameter(const Octets& key) override { m_cipher.SetParameter(key); }
    void Update(Octets& buffer) override;

private:
    ARCFourSecurity m_cipher;
    Compress m_compress;
};

/// What the client receives through.
class DecompressARCFourSecurity final : public Transform<DecompressARCFourSecurity> {
public:
    void SetParameter(const Octets& key) override { m_cipher.SetParameter(key); }
    void Update(Octets& buffer) override;
    bool IsBroken() const override { return m_decompress.IsBroken(); }

private:
    ARCFourSecurity m_cipher;
    Decompress m_decompress;
};

} // namespace GNET
