/*
 * Passes changed item prices on to the shop window. It uses GetSingleton, so a message that finds
 * no shop window is ignored and does not open one.
 */
#include "game/npc/shop/registration.h"

#include "game/npc/shop/shop_dialog.h"
#include "net/protocol/handlers.h"
#include "protocol/npc.h"

void game::registerShop()
{
    using kestal::gsp::npc::SUpdateModNameFlagPrice;
    ProtocolHandlers::instance().on<SUpdateModNameFlagPrice>([](const SUpdateModNameFlagPrice& message) {
        if (CNpcSellItemDlg* dialog = CNpcSellItemDlg::GetSingleton())
            for (const auto& changed : message.prices)
                dialog->UpdateItemPrice(changed.itemid, changed.price);
    });
}
