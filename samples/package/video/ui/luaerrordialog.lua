-- The client calls showError with every script error, after it has logged it and told the terminal.
LuaErrorDialog = require "ui.dialog".define("luaerror.layout", "LuaError")

function LuaErrorDialog:onCreate()
    self.window:subscribeEvent("CloseClicked", LuaErrorDialog.DestroyDialog)
end

function LuaErrorDialog.showError(message)
    local manager = GetGameUIManager()
    local dialog = manager and manager:GetRootWindow() and LuaErrorDialog.getInstanceAndShow()
    if dialog then
        -- The client puts a backslash before a message that begins with a bracket.
        dialog:setText("text", (message:gsub("^\\", "")))
    end
end

return LuaErrorDialog
