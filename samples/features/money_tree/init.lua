-- The tree's dialog, and its entrance on the main screen, which the server brings back to whoever has looked at the
-- tree: RIPENS holds the seconds until it can be shaken (32 bits). The client counts them.
local Hud, Messages = require "hud.hud", require "messages"
local Tree = require "ui.dialog".define("moneytree.layout", "MoneyTree")

local SERVICE, GLOW = 9130, "ani/guide/spark"
local LOOK, RIPENS = 0xC7930, 0xC7931

function Tree:onCreate()
    self.window:subscribeEvent("CloseClicked", Tree.DestroyDialog)
    self:onClick("shake", function() GetYaoQianShuManager():request(0, 0) end)
    Tree.RefreshTime()
end

function Tree.RefreshTime()
    if not Tree.instance then return end
    local left = GetYaoQianShuManager():getCountDown()
    Tree.instance:setText("time", left > 0 and ("New coins in %d s"):format(math.floor(left)) or "The coins are ripe.")
    Tree.instance:child("shake"):setEnabled(left <= 0)
    Tree.instance:child("tree"):setProperty("Image", "set:MoneyTree image:" .. (left > 0 and "bare" or "tree"))
end

Messages.on(RIPENS, function(told)
    local tree = GetYaoQianShuManager()
    if not tree then return end
    tree:setNoMoreTimes(false)
    tree:setCountDown(told:unmarshal_int32())
end)

YaoQianShuDlg = Tree
YaoQianShuEntrance = {
    getInstance = function() Hud.showButton("moneytree", true) end,
    DestroyDialog = function() Hud.showButton("moneytree", false) end,
    setVisible = function(shown) Hud.showButton("moneytree", shown) end,
    RefreshEffect = function()
        local button = Hud.windowOf("moneytree")
        if not button then return end
        GetGameUIManager():RemoveUIEffect(button)
        if GetYaoQianShuManager():getEffectEnabel() then GetGameUIManager():AddUIEffect(button, GLOW) end
    end,
}

Hud.addButton { name = "moneytree", text = "Tree", glyph = "财", hidden = true, onClick = Tree.getInstanceAndShow }
require "npc.services".add(SERVICE, function()
    Messages.send(LOOK)
    Tree.getInstanceAndShow()
end)
