-- The tree's dialog, and its entrance on the main screen. The client keeps the time between two shakes.
local Hud = require "hud.hud"
local Tree = require "ui.dialog".define("moneytree.layout", "MoneyTree")

local SERVICE, WAIT, GLOW = 9130, 30, "ani/guide/spark"

function Tree:onCreate()
    self.window:subscribeEvent("CloseClicked", Tree.DestroyDialog)
    self:onClick("shake", function()
        GetYaoQianShuManager():request(0, 0)
        GetYaoQianShuManager():setCountDown(WAIT)
    end)
    Tree.RefreshTime()
end

function Tree.RefreshTime()
    if not Tree.instance then return end
    local left = GetYaoQianShuManager():getCountDown()
    Tree.instance:setText("time", left > 0 and ("New coins in %d s"):format(math.floor(left)) or "The coins are ripe.")
    Tree.instance:child("shake"):setEnabled(left <= 0)
end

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
    GetYaoQianShuManager():setNoMoreTimes(false)
    Tree.getInstanceAndShow()
end)
