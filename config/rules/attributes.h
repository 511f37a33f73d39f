#pragma once

#include <array>

namespace rules {

/// What the base attributes, as `CAddPointToAttr` lists them, bring a derived one. 0 for one that they don't change.
int derivedAttribute(int attribute, const std::array<int, 5>& base);

} // namespace rules
