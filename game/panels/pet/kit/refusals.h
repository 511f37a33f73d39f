#pragma once

#include "ui/tips/tips.h"

inline constexpr int kUnlockPetFirstTip = 142665;

/// A reason not to send a request, and the tip that gives it.
struct Refusal {
    bool applies;
    int tip;
};

/// The tip of the first that applies; 0 when none does.
inline int firstRefusal(std::initializer_list<Refusal> refusals)
{
    for (const auto [applies, tip] : refusals)
        if (applies)
            return tip;
    return 0;
}

/// Shows that tip. False when there is none.
inline bool refuses(std::initializer_list<Refusal> refusals)
{
    const int tip = firstRefusal(refusals);
    if (tip != 0)
        ShowTip(tip);
    return tip != 0;
}
