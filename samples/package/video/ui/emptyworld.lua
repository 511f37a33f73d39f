-- The screen in the world. The sample game has no map to load, so this also ends the loading screen.
local Roles = require "ui.roles"

local EmptyWorld = require "ui.dialog".define("emptyworld.layout", "EmptyWorld")

-- Long enough for the loading screen not to be a mere flicker.
local LOADING_MS = 900
local loadedMs = 0

function EmptyWorld:onCreate()
    for _, role in ipairs(Roles.all()) do
        if role.id == (Roles.chosenId or GetLoginManager():GetPreLoginRoleID()) then
            self:setText("emblem", role.school.schoolicon)
            self:setText("name", role.name)
            self:setText("about", Roles.describe(role))
        end
    end
    self:onClick("leave", function() GetNetConnection():send(kestal.gsp.CReturnToLogin()) end)
end

-- The ticker runs only in the world.
GetGameApplication():RegisterTickerHandler(function(elapsedMs)
    local game, manager = GetGameApplication(), GetGameUIManager()
    loadedMs = loadedMs + elapsedMs
    if loadedMs >= LOADING_MS and not manager:IsGameStarted() then
        manager:OnGameStart()
        game:SetShowLoginBar(false)
        game:EndDrawServantIntro()
    end
end)

ShowHide = { OnGameStart = EmptyWorld.getInstanceAndShow }

LuaUIManager = {}

function LuaUIManager.Exit()
    loadedMs, Roles.chosenId = 0, nil
end

return EmptyWorld
