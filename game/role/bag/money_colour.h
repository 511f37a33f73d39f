#pragma once

#include "config/rules/pets.h"

/// AARRGGBB: the larger the amount, the rarer the colour.
inline uint32_t GetMoneyColor(int64_t amount)
{
    constexpr int kHighestGrade = 5;
    if (amount < 0)
        return 0xFFFFFFFF;
    int grade = 1;
    for (amount /= 10'000; amount > 0 && grade < kHighestGrade; amount /= 10)
        ++grade;
    return rules::petNameColours(grade).name;
}
