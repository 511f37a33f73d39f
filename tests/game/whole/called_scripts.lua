-- What native code calls of the scripts, by the names that script_calls.py lists.
local called = {}

--- Adds `handler` to an event, or puts it before a function. False when the event's manager isn't there.
function called.handle(name, handler)
    local getter, event = name:match("(%w+)%(%)%.(%w+)")
    if getter then
        local manager = _G[getter]()
        if manager then manager[event]:InsertScriptFunctor(handler) end
        return manager ~= nil
    end
    local owner, key = _G, name
    for part in name:gmatch("([%w_]+)%.") do
        owner[part] = owner[part] or {}
        owner, key = owner[part], name:match("[%w_]+$")
    end
    local original = owner[key]
    owner[key] = function(...)
        handler()
        if original then return original(...) end
    end
    return true
end

return called
