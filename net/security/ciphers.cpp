#include "net/security/ciphers.h"

#include <numeric>
#include <stdexcept>

namespace GNET {

void ARCFourSecurity::SetParameter(const Octets& key)
{
    if (key.empty())
        throw std::invalid_argument("an RC4 key can't be empty");
    std::iota(m_permutation.begin(), m_permutation.end(), 0);
    uint8_t j = 0;
    for (size_t k = 0; k < m_permutation.size(); ++k) {
        j += m_permutation[k] + key.view()[k % key.size()];
        std::swap(m_permutation[k], m_permutation[j]);
    }
    m_i = m_j = 0;
}

void ARCFourSecurity::Update(Octets& buffer)
{
    auto& s = m_permutation;
    uint8_t i = m_i;
    uint8_t j = m_j;
    for (uint8_t& byte : buffer) {
        const uint32_t atI = s[++i];
        j += atI;
        const uint32_t atJ = s[j];
        s[i] = atJ;
        s[j] = atI;
        byte ^= s[static_cast<uint8_t>(atI + atJ)];
    }
    m_i = i;
    m_j = j;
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
