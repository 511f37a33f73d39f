-- The ranks that a player can buy. The sample server tells the role's with VIP_RANK (32 bits), and raises it on
-- BUY_VIP_RANK.
local Dialog, Hud, Messages = require "ui.dialog", require "hud.hud", require "messages"

local VIP_RANK, BUY_VIP_RANK, HIGHEST = 0xC04F8, 0xC04F9, 3
local rank = 0

VipDialog = Dialog.define("vip.layout", "Vip")

local function showRank()
    local portraits, dialog = CPetAndUserIcon:GetSingleton(), VipDialog.instance
    if portraits then portraits:SetVipLevel(rank) end
    if not dialog then return end
    local row = kestal.gsp.game.GetCVIPconfigTableInstance():getRecorder(rank)
    dialog:setText("rank", row.title)
    dialog:setText("about", row.des)
    dialog:child("buy"):setEnabled(rank < HIGHEST)
end

Hud.onStart(showRank)

Messages.on(VIP_RANK, function(told)
    rank = told:unmarshal_int32()
    showRank()
end)

function VipDialog:onCreate()
    self:onClick("buy", function() Messages.send(BUY_VIP_RANK) end)
    self:onClick("close", VipDialog.DestroyDialog)
    showRank()
end
