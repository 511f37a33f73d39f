#pragma once

#include "net/marshal/octets.h"

#include <memory>

namespace GNET {

/// A transform of bytes whose state runs on from one buffer to the next.
class Security {
public:
    enum Type : uint32_t {
        kRandom = 0,
        kNull = 1,
        kARCFour = 2,
        kMD5 = 3,
        kHMAC_MD5 = 4,
        kCompressARCFour = 5,
        kDecompressARCFour = 6,
        kSHA1 = 7,
    };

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
