#pragma once

#include "game/role/items/item_manager.h"
#include "protocol/item.h"
#include "samples/server/game/role/goods.h"
#include "tests/game/fixture/in_world.h"

namespace test {

/// In the world, with items that the test makes up.
class WithItems : public InWorld {
protected:
    /// In the main bag, unless told; its tips data is still missing.
    CRoleItem& own(int baseId, int key, int number = 1, int bag = BagTypes::BAG)
    {
        kestal::gsp::Item item;
        item.id = baseId;
        item.key = key;
        item.number = number;
        item.position = bag == BagTypes::BAG ? 10 + key % 10 : 0;
        GetRoleItemManager()->AddItem(bag, item, false);
        return *GetRoleItemManager()->FindItemByBagAndThisID(key, bag);
    }

    /// A script function that notes its calls in the global `calls`.
    static void record(const std::string& table, const std::string& function)
    {
        evaluate("(function() calls = calls or '' " + table + " = " + table + " or {} " + table + "." + function +
                 " = function(...) calls = calls .. '" + function + "(' .. table.concat({...}, ',') .. ')' end end)()");
    }
};

} // namespace test
