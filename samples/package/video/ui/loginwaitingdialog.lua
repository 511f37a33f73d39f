-- Shown from the choice of server until its role list comes, or the login fails.
local Notice = require "ui.notice"

LoginWaitingDialog = require "ui.dialog".define("loginwaiting.layout", "LoginWaiting")

local CANNOT_CONNECT, CONNECTION_LOST = 1135, 1136

function LoginWaitingDialog:onCreate()
    self:setText("text", "Travelling to " .. GetLoginManager():GetSelectServer() .. "…")
    self:onClick("cancel", function() GetGameApplication():ExitGame(eExitToLoginTypeLogout) end)
end

-- Also called for each load probe that ends, but those run only while there is no connection.
function OnAuthError()
    if GetNetConnection() then
        local wasLetIn = GetGameStateManager():getGameState() ~= eGameStateLogin
        Notice.showNextFrame(VARQ_UTILS.GETSTRING(wasLetIn and CONNECTION_LOST or CANNOT_CONNECT))
    end
end

return LoginWaitingDialog
