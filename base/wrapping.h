#pragma once

#include <concepts>
#include <type_traits>

// Sums of numbers that scripts, messages and tables choose freely. One that the type cannot hold wraps round, where C++
// would leave the result open.

namespace base {

template <std::signed_integral Number>
constexpr Number wrappingSum(Number a, std::type_identity_t<Number> b)
{
    using Unsigned = std::make_unsigned_t<Number>;
    return static_cast<Number>(static_cast<Unsigned>(a) + static_cast<Unsigned>(b));
}

template <std::signed_integral Number>
constexpr Number wrappingDifference(Number a, std::type_identity_t<Number> b)
{
    using Unsigned = std::make_unsigned_t<Number>;
    return static_cast<Number>(static_cast<Unsigned>(a) - static_cast<Unsigned>(b));
}

} // namespace base
