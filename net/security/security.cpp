/*
 * Creates transforms by id. GetMap builds one prototype of each kind on first use, and Create
 * clones the one asked for, so no state is shared through the table.
 */
#include "net/security/security.h"

#include "net/security/ciphers.h"
#include "net/security/hashes.h"

#include <fstream>

namespace GNET {

const Security::Prototypes& Security::GetMap()
{
    // Never destroyed: the network thread may open a session while the process exits.
    static const auto* const prototypes = new Prototypes{
        {kRandom, new Random},
        {kNull, new NullSecurity},
        {kARCFour, new ARCFourSecurity},
        {kMD5, new MD5Hash},
        {kHMAC_MD5, new HMAC_MD5Hash},
        {kCompressARCFour, new CompressARCFourSecurity},
        {kDecompressARCFour, new DecompressARCFourSecurity},
        {kSHA1, new SHA1Hash},
    };
    return *prototypes;
}

std::unique_ptr<Security> Security::Create(uint32_t id)
{
    const auto prototype = GetMap().find(id);
    return prototype == GetMap().end() ? nullptr : prototype->second->Clone();
}

void Random::Update(Octets& buffer)
{
    std::ifstream device("/dev/urandom", std::ios::binary);
    // The buffer's size sets how many bytes are read. A device that didn't open fails here too, so
    // both cases end in the exception.
    if (!device.read(reinterpret_cast<char*>(buffer.begin()), static_cast<std::streamsize>(buffer.size())))
        throw std::runtime_error("the random device can't be read");
}

} // namespace GNET
