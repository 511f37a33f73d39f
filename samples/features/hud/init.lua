local Hud = require "hud.hud"

MainControl = MainControl or {}

local function show(shown)
    if Hud.instance then Hud.instance.window:setVisible(shown) end
end

Hud.on("OnGameStart", Hud.start)
Hud.on("EnterBattle", function() show(false) end)
Hud.on("EndBattle", function() show(true) end)
