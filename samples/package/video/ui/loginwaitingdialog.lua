-- Shown from the choice of server until its role list comes, or the login fails.
LoginWaitingDialog = require "ui.dialog".define("loginwaiting.layout", "LoginWaiting")

function LoginWaitingDialog:onCreate()
    self:setText("text", "Travelling to " .. GetLoginManager():GetSelectServer() .. "…")
    self:onClick("cancel", function() GetGameApplication():ExitGame(eExitToLoginTypeLogout) end)
end

return LoginWaitingDialog
