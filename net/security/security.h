#pragma once

#include "net/marshal/octets.h"

#include <map>
#include <memory>

namespace GNET {

/// A transform of bytes whose state runs on from one buffer to the next.
class Security {
public:
    // The ids.
    static constexpr uint32_t kRandom = 0;
    static constexpr uint32_t kNull = 1;
    static constexpr uint32_t kARCFour = 2;
    static constexpr uint32_t kMD5 = 3;
    static constexpr uint32_t kHMAC_MD5 = 4;
    static constexpr uint32_t kCompressARCFour = 5;
    static constexpr uint32_t kDecompressARCFour = 6;
    static constexpr uint32_t kSHA1 = 7;

    using Prototypes = std::map<uint32_t, const Security*>;
    /// An unused transform of each id, for as long as the process lives.
    static const Prototypes& GetMap();
    /// A fresh transform; null for an unknown id.
    static std::unique_ptr<Security> Create(uint32_t id);

    virtual ~Security() = default;

    /// Sets the key of a transform that has one. The ciphers throw std::invalid_argument for an empty key.
    virtual void SetParameter(const Octets& /*key*/) {}
    /// Transforms `buffer`; a hash takes it in and leaves it as it is.
    virtual void Update(Octets& buffer) = 0;
    /// A hash replaces `buffer` with its digest.
    virtual void Final(Octets& /*buffer*/) {}
    /// True once Update has met input it can't go on from. What came before that was delivered.
    virtual bool IsBroken() const { return false; }
    virtual std::unique_ptr<Security> Clone() const = 0;
};

/// Gives the transform `T` its Clone.
template <class T>
class Transform : public Security {
public:
    std::unique_ptr<Security> Clone() const override { return std::make_unique<T>(static_cast<const T&>(*this)); }
};

class NullSecurity final : public Transform<NullSecurity> {
public:
    void Update(Octets&) override {}
};

class Random final : public Transform<Random> {
public:
    /// Fills the whole buffer from the system's random device, or throws std::runtime_error.
    void Update(Octets& buffer) override;
};

} // namespace GNET
