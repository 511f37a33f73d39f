-- Lets what native code calls leave the world, each the first time that it is called while `leaving.armed`.
leaving = { tried = {} }

local function note(name)
    return function()
        if not leaving.armed or leaving.tried[name] then return end
        leaving.tried[name], leaving.armed, leaving.from = true, false, name
        leaving.role = GetMainRoleDataManager()
        GetGameApplication():ExitGame(leaving.type)
        GetGameUIManager():AddMessageTip("left from " .. name)
        local function answer()
            leaving.answered = name
            GetMessageManager():CloseConfirmBox(eConfirmNormal)
        end
        leaving.box = GetMessageManager():AddConfirmBox(eConfirmNormal, name, answer, nil, answer)
        leaving.foundWorld = leaving.role == GetMainRoleDataManager()
    end
end

local function wrap(path)
    local owner, key = _G, path
    for part in path:gmatch("(%w+)%.") do
        owner[part] = owner[part] or {}
        owner, key = owner[part], path:match("%w+$")
    end
    local original, leave = owner[key], note(path)
    owner[key] = function(...)
        leave()
        if original then return original(...) end
    end
end

function leaving.isOver()
    return not pcall(function() return leaving.role:GetMainCharacterLevel() end)
end

-- Once for each start.
function leaving.wrapFunctions(names)
    for name in names:gmatch("%S+") do
        if not name:find("()", 1, true) then wrap(name) end
    end
end

-- The managers' events, once for each world.
function leaving.subscribe(names)
    for name in names:gmatch("%S+") do
        local getter, event = name:match("(%w+)%(%)%.(%w+)")
        local owner = getter and _G[getter]()
        if owner then owner[event]:InsertScriptFunctor(note(name)) end
    end
end
