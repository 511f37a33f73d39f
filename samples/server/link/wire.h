/*
 * Writer appends to one growing buffer through calls that chain, and Reader takes the same
 * encodings off the front of a view, so both sides must go through the fields in the same order.
 */
#pragma once

#include "base/bytes.h"

#include <stdexcept>
#include <string>

namespace sample {

/// Builds a payload or a frame.
class Writer {
public:
    // Just the low byte is kept, so -1 becomes FF.
    Writer& int8(int value) { return number(value, 1); }
    Writer& int32(int64_t value) { return number(value, 4); }
    Writer& compact(uint32_t value);
    Writer& raw(base::ByteView bytes);
    Writer& octets(base::ByteView bytes) { return compact(bytes.size()).raw(bytes); }
    Writer& octets(std::string_view text) { return octets(base::bytesOf(text)); }

    // A view, not a copy: it is good until the Writer ends or appends more.
    operator base::ByteView() const { return bytes; }

    base::Bytes bytes;

private:
    Writer& number(uint64_t value, int size);
};

/// Reads from bytes that outlive it; throws std::out_of_range at their end.
class Reader {
public:
    explicit Reader(base::ByteView bytes) : m_rest(bytes) {}

    int32_t int32() { return static_cast<int32_t>(number(4)); }
    uint32_t compact();
    base::ByteView raw(size_t count);
    // The length is read first; one that exceeds the remaining bytes makes raw throw.
    std::string octets() { return std::string(base::textOf(raw(compact()))); }
    size_t remaining() const { return m_rest.size(); }

private:
    uint32_t number(int size);

    base::ByteView m_rest;
};

struct Frame {
    uint32_t type = 0;
    base::Bytes payload;
    bool operator==(const Frame&) const = default;
};

base::Bytes frameBytes(uint32_t type, base::ByteView payload);

} // namespace sample
