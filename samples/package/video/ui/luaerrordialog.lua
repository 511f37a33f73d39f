-- The client calls this with every script error, after it has logged it.
LuaErrorDialog = {}

function LuaErrorDialog.showError(message)
    io.stderr:write("Script error: ", message, "\n")
end

return LuaErrorDialog
