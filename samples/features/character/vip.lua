-- The ranks that a player can buy. The sample server tells the role's with VIP_RANK (32 bits), also in answer to
-- BUY_VIP_RANK, whether that has raised it or not.
local Dialog, Hud, Messages = require "ui.dialog", require "hud.hud", require "messages"

local VIP_RANK, BUY_VIP_RANK, HIGHEST = 0xC04F8, 0xC04F9, 3
local rank, isPaying = 0, false

VipDialog = Dialog.define("vip.layout", "Vip")

local function showRank()
    local portraits, dialog = CPetAndUserIcon:GetSingleton(), VipDialog.instance
    if portraits then portraits:SetVipLevel(rank) end
    if not dialog then return end
    local row = kestal.gsp.game.GetCVIPconfigTableInstance():getRecorder(rank)
    dialog:setText("rank", row.title)
    dialog:setText("about", row.des)
    dialog:child("buy"):setEnabled(rank < HIGHEST and not isPaying)
end

Hud.onStart(showRank)

Messages.on(VIP_RANK, function(told)
    rank, isPaying = told:unmarshal_int32(), false
    showRank()
end)

-- The answer may come before the second tap of an eager hand, so that only a question keeps it from paying again.
local function askToRise()
    local boxes = GetMessageManager()
    boxes:AddConfirmBox(eConfirmNormal, "One rank for 50 ingots?", function()
        boxes:CloseConfirmBox(eConfirmNormal)
        isPaying = true
        showRank()
        Messages.send(BUY_VIP_RANK)
    end)
end

function VipDialog:onCreate()
    self:onClick("buy", askToRise)
    self:onClick("close", VipDialog.DestroyDialog)
    showRank()
end
