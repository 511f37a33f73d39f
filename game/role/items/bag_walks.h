#pragma once

#include "app/session/send.h"
#include "game/role/items/item_manager.h"
#include "protocol/item.h"

// What the item manager's files share. A test takes a `const CRoleItem&`, and mustn't change the bags.

template <class Test>
CRoleItem* CRoleItemManager::first(int bag, Test test) const
{
    for (const auto& [key, item] : itemsOf(bag))
        if (std::invoke(test, *item))
            return item.get();
    return nullptr;
}

template <class Test>
CRoleItemManager::Items CRoleItemManager::all(int bag, Test test) const
{
    Items items;
    for (const auto& [key, item] : itemsOf(bag))
        if (std::invoke(test, *item))
            items.push_back(item.get());
    return items;
}

/// Sends a request that names nothing but the item.
template <class Request>
void sendAbout(const CRoleItem& item)
{
    Request request;
    request.bagid = item.GetBag();
    request.itemkey = item.GetKey();
    Send(request);
}
