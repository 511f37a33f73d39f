#pragma once

#include "base/weak.h"
#include "game/role/items/item_manager.h"

/// Items as scripts get them: one that has gone reads as nil.
struct CRoleItemList : base::Life {
    int size() const { return static_cast<int>(items.size()); }
    /// From 0; null outside the list.
    CRoleItem* at(int index) const { return index >= 0 && index < size() ? items[index].get() : nullptr; }

    std::vector<base::Weak<CRoleItem>> items;
};

/// What a lookup of the manager finds, as such a list.
template <auto Lookup>
constexpr auto foundBy = [](const CRoleItemManager* manager, auto... arguments) {
    CRoleItemManager::Items found;
    (manager->*Lookup)(found, arguments...);
    CRoleItemList list;
    list.items.assign(found.begin(), found.end());
    return list;
};
