#include "net/security/security.h"

#include "net/security/ciphers.h"
#include "net/security/hashes.h"

#include <fstream>

namespace GNET {

std::unique_ptr<Security> Security::Create(uint32_t id)
{
    switch (id) {
    case kRandom: return std::make_unique<Random>();
    case kNull: return std::make_unique<NullSecurity>();
    case kARCFour: return std::make_unique<ARCFourSecurity>();
    case kMD5: return std::make_unique<MD5Hash>();
    case kHMAC_MD5: return std::make_unique<HMAC_MD5Hash>();
    case kCompressARCFour: return std::make_unique<CompressARCFourSecurity>();
    case kDecompressARCFour: return std::make_unique<DecompressARCFourSecurity>();
    case kSHA1: return std::make_unique<SHA1Hash>();
    default: return nullptr;
    }
}

void Random::Update(Octets& buffer)
{
    std::ifstream device("/dev/urandom", std::ios::binary);
    if (!device.read(reinterpret_cast<char*>(buffer.begin()), static_cast<std::streamsize>(buffer.size())))
        throw std::runtime_error("the random device can't be read");
}

} // namespace GNET
