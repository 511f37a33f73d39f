/*
 * Forwards an item's count change to each registered script handler as bag, key and base id.
 */
#include "game/role/notify.h"

#include "app/script/calls.h"

void LuaItemNumChangeNotify::OnItemNumChangeNotify(const ItemIDParameter& item)
{
    m_handlers.forEach(
        [&](const Handler& handler) { CallScriptHandler(handler.id, item.bag, item.key, item.baseid, 0); });
}
