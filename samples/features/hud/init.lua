local Hud = require "hud.hud"

ShowHide = ShowHide or {}
MainControl = MainControl or {}

-- Other features may want to hear of the same moments.
local function on(moment, action)
    local earlier = ShowHide[moment]
    ShowHide[moment] = function(...)
        if earlier then earlier(...) end
        action()
    end
end

local function show(shown)
    if Hud.instance then Hud.instance.window:setVisible(shown) end
end

on("OnGameStart", Hud.start)
on("EnterBattle", function() show(false) end)
on("EndBattle", function() show(true) end)
