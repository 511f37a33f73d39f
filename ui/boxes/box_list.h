#pragma once

#include "base/weak.h"

#include <algorithm>
#include <memory>
#include <vector>

// For lists of boxes whose handlers change the list.
namespace ui {

/// Null when the box isn't in the list.
template <class T>
std::unique_ptr<T> takeFrom(std::vector<std::unique_ptr<T>>& boxes, const T* box)
{
    const auto found = std::ranges::find(boxes, box, &std::unique_ptr<T>::get);
    if (found == boxes.end())
        return nullptr;
    std::unique_ptr<T> taken = std::move(*found);
    boxes.erase(found);
    return taken;
}

/// Those that match now; each turns null when it goes.
template <class T>
std::vector<base::Weak<T>> selectFrom(const std::vector<std::unique_ptr<T>>& boxes, const auto& matches)
{
    std::vector<base::Weak<T>> selected;
    for (const auto& box : boxes)
        if (matches(*box))
            selected.emplace_back(box.get());
    return selected;
}

/// The first that matches and isn't abandoned, or null.
template <class T>
T* findIn(const std::vector<std::unique_ptr<T>>& boxes, const auto& matches)
{
    const auto found = std::ranges::find_if(boxes, [&](auto& box) { return !box->isAbandoned() && matches(*box); });
    return found != boxes.end() ? found->get() : nullptr;
}

} // namespace ui
