#pragma once

// What the generated sources need to write, read, check and order fields.

#include "net/marshal/containers.h"

#include <utility>

namespace aio {
class Protocol;
}

namespace kestal::gsp {

[[noreturn]] void refuse(const aio::Protocol& message);

inline void requireValid(const aio::Protocol& message, bool checksHold)
{
    if (!checksHold)
        refuse(message);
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
