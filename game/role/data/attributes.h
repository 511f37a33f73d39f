#pragma once

#include "base/numbers.h"
#include "protocol/attr_records.h"

#include <algorithm>
#include <map>

using base::truncated;
using kestal::gsp::attr::AttrType;

/// Values by AttrType.
using Attributes = std::map<int, int>;

/// The value of a key, or `absent`.
template <class Value>
Value valueOr(const std::map<int, Value>& values, int key, std::type_identity_t<Value> absent = {})
{
    const auto found = values.find(key);
    return found == values.end() ? absent : found->second;
}

/// A role's level from the server, which loops and pictures go by: held to more than any role has.
inline int soundLevel(int level)
{
    return std::clamp(level, 0, 1000);
}

/// Stops at the limits of an int.
inline int boundedSum(int a, int b)
{
    return truncated(static_cast<double>(a) + b);
}

/// An attribute that travels as a fraction is kept as rounded hundredths.
inline int hundredthsOf(float fraction)
{
    // Multiplied in single precision: doubles round some values the other way.
    const float hundredths = fraction * 100;
    return truncated(static_cast<double>(hundredths) + 0.5);
}

/// Changes a value and keeps it between 0 and `limit`, which counts as 0 when it is below.
inline void changeWithin(int& value, int change, int limit)
{
    value = std::clamp(boundedSum(value, change), 0, std::max(limit, 0));
}
