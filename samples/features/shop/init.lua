local Messages = require "messages"

local BUY_ITEM, QUICK_PURCHASE = 0xC232C, 6

ShopcheckDlg = ShopcheckDlg or {}

-- The sample game has no store of its own for ingots: it sends the order of an NPC's shop.
function ShopcheckDlg.BuyRMBItemByYuanbao(_, _, item, count)
    local order = Messages.fields()
    order:marshal_int64(0):marshal_int32(item):marshal_int32(count):marshal_int32(QUICK_PURCHASE)
    Messages.send(BUY_ITEM, order)
end

ChargeDialog = ChargeDialog or {}

function ChargeDialog.GeneralReqCharge()
    GetGameUIManager():AddMessageTip("Nobody sells ingots here.")
end
