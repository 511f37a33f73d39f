#pragma once

// What the generated sources need to write, read, check and order fields.

#include "net/marshal/containers.h"

#include <array>
#include <utility>

namespace GNET {

/// A fixed array travels without a count.
template <class T, size_t Count>
OctetsStream& operator<<(OctetsStream& out, const std::array<T, Count>& array)
{
    for (const T& element : array)
        out << element;
    return out;
}

template <class T, size_t Count>
const OctetsStream& operator>>(const OctetsStream& in, std::array<T, Count>& array)
{
    for (T& element : array)
        in >> element;
    return in;
}

} // namespace GNET

namespace kestal::gsp {

inline void requireValid(bool checksHold)
{
    if (!checksHold)
        throw GNET::Marshal::Exception();
}

/// The difference, or only its sign where it doesn't fit.
constexpr int compareField(int32_t own, int32_t other)
{
    const int64_t difference = int64_t{own} - other;
    return std::in_range<int>(difference) ? static_cast<int>(difference) : difference < 0 ? -1 : 1;
}

constexpr int compareField(int64_t own, int64_t other)
{
    return own < other ? -1 : own > other;
}

template <std::derived_from<GNET::Marshal> R>
int compareField(const R& own, const R& other)
{
    return own.compareTo(other);
}

} // namespace kestal::gsp
