#pragma once

// Numbers that come from files may be anything. These bring them into a range in which arithmetic is defined.

namespace Lorivane {

/// min(high, max(low, value)); what is not a number becomes `low`.
template <class Number>
constexpr Number NormalizeParam(Number low, Number value, Number high)
{
    const Number atLeastLow = value > low ? value : low;
    return atLeastLow < high ? atLeastLow : high;
}

/// Cuts toward zero, and stops so far short of an int's limits that two results can be added or subtracted.
template <class Number>
constexpr int toInt(Number value)
{
    constexpr Number kLimit = 1 << 29;
    return static_cast<int>(NormalizeParam(-kLimit, value, kLimit));
}

} // namespace Lorivane
