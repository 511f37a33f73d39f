-- Calls what a feature has handed over. Its mistake is told like any other, and costs no other feature anything.
return function(action)
    xpcall(action, function(mistake)
        Log.error("[LUA ERROR] %s", debug.traceback(tostring(mistake), 2))
        LuaErrorDialog.showError(tostring(mistake))
    end)
end
