-- Lets what native code calls leave the world, each the first time that it is called while `leaving.armed`. While
-- `leaving.isShared` each leaves by only one of the types. `called` is called_scripts.lua.
leaving = { tried = {} }
local order, count = {}, 0

local function note(name)
    if not order[name] then order[name], count = count, count + 1 end
    local isForOtherType = order[name] % eExitToLoginMax ~= leaving.type
    return function()
        if not leaving.armed or leaving.tried[name] or leaving.isShared and isForOtherType then return end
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

function leaving.isOver()
    return not pcall(function() return leaving.role:GetMainCharacterLevel() end)
end

-- Once for each start.
function leaving.begin(type, names)
    leaving.type, leaving.names = type, names
    for name in names:gmatch("%S+") do
        if not name:find("()", 1, true) then called.handle(name, note(name)) end
    end
end

-- The managers' events and what else calls a handler, once for each world.
function leaving.subscribe()
    local boxes, late, message = GetMessageManager(), note("a request out of time"), note("a message's handler")
    GetGameApplication():RegisterTickerHandler(note("the ticker"))
    ZVOR.CProtocolLuaFunManager:GetInstance():RegisterProtocolScriptHandler(
        kestal.gsp.SRoleList.PROTOCOL_TYPE, function() message() return true end)
    boxes:AddMessageBox("", "", late, nil, late, nil, eMessageNormal, 1)
    boxes:AddConfirmBox(eConfirmFreePet, "", nil, nil, note("a replaced question"))
    boxes:AddMessageBox("", "", nil, nil, function()
        boxes:AddConfirmBox(eConfirmFreePet, "", nil, nil, CMessageManager.HandleDefaultCancelEvent, CMessageManager)
    end, nil, eMessageNormal, 1)

    for name in leaving.names:gmatch("%S+") do
        if name:find("()", 1, true) then called.handle(name, note(name)) end
    end
end
