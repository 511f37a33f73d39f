#pragma once

#include "base/bytes.h"

#include <memory>

namespace Lorivane {

/// Where the bytes of an `XBuffer` lie.
class XOctets {
public:
    virtual ~XOctets() = default;

    virtual base::ByteView bytes() const = 0;
    virtual size_t capacity() const { return bytes().size(); }
    /// Null for a store that can only be read.
    virtual base::Bytes* writable() { return nullptr; }
};

/// A block of its own on the heap.
class XBufferOctets final : public XOctets {
public:
    explicit XBufferOctets(base::Bytes bytes) : m_bytes(std::move(bytes)) {}

    base::ByteView bytes() const override { return m_bytes; }
    size_t capacity() const override { return m_bytes.capacity(); }
    base::Bytes* writable() override { return &m_bytes; }

private:
    base::Bytes m_bytes;
};

/// Shows a file's image, which `owner` keeps alive and unchanged, without copying it.
class XFileOctets final : public XOctets {
public:
    XFileOctets(base::ByteView image, std::shared_ptr<const void> owner) : m_image(image), m_owner(std::move(owner)) {}

    base::ByteView bytes() const override { return m_image; }

private:
    base::ByteView m_image;
    std::shared_ptr<const void> m_owner;
};

} // namespace Lorivane
