-- The game's log, for scripts: Log.error("no such role: %d", id)
Log = {}

local function writer(level)
    return function(format, ...)
        GetZVORLogger():logLuaEvent(level, string.format(format, ...))
    end
end

Log.error = writer(ZVOR.Errors)
Log.warning = writer(ZVOR.Warnings)
Log.info = writer(ZVOR.Informative)

return Log
