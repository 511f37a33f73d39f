-- What scripts do in the random play. All of it comes from the number that a step hands over, so it can be repeated.
-- `calling(name)`, `calledScripts` (a text of their names), `called` (called_scripts.lua) and `bindings` come from the test.
play = { isCalm = false }

local windows = CEGUI.WindowManager:getSingleton()
local registry = debug.getregistry()

--- Answers whole numbers below a limit.
local function generator(seed)
    seed = seed % 2147483646 + 1
    return function(limit)
        seed = seed * 16807 % 2147483647
        return seed % limit
    end
end

local function pick(below, list)
    return list[below(#list) + 1]
end

--- One that is in use, but not the sheet.
local function anyWindow(below)
    local window = GetGameUIManager():GetRootWindow()
    repeat
        local count = window:getChildCount()
        if count == 0 then return window end
        window = window:getChildAtIdx(below(count))
    until below(4) == 0
    return window
end

-- Calls ---------------------------------------------------------------------------------------------------------------

-- These do what they say, and what comes then is no longer a client.
local leftOut = { ["Lorivane::Engine:Exit"] = true }

local functions = {}
local function addFunction(name, call, class)
    -- What `new` makes is the script's own to delete.
    if not leftOut[name] and not name:find(":new$") and not name:find(":saveLayoutToFile$") then
        functions[#functions + 1] = { name = name, call = call, class = class }
    end
end
local getters = {} -- of managers and tables
bindings.eachFreeFunction(function(name, call)
    addFunction(name, call)
    if name:find("Get%w+$") then getters[#getters + 1] = call end
end)
for _, class in ipairs(bindings.classNames) do
    -- Some of the library's classes are kept from scripts.
    local isHidden = class:find("^CEGUI::[%w_]+$") and not CEGUI[class:sub(8)]
    for _, method in ipairs(isHidden and {} or bindings.functionsOf(registry[class])) do
        addFunction(class .. ":" .. method, rawget(registry[class], method), class)
    end
end

local numbers = { 0, 1, 1, 2, 3, 5, 12, 101, 301, 1001, 5101, 9001, 33001, 111101 }
local texts = { "x", "", "Hud/bag/button", "%s%n", "<T t='x'/><E e='150'/>", "[colour='x'][font='y']\\[", ("long "):rep(500) }
local results = {} -- the latest objects that calls have answered
local makeReaction

local function objectOf(below, class)
    if bindings.makers[class] then
        for _ = 1, 8 do
            local window = anyWindow(below)
            if pcall(tolua.cast, window, class) then return tolua.cast(window, class) end
        end
        local window, parent = bindings.objectOf(class), anyWindow(below)
        if pcall(parent.addChild, parent, window) then return window end
    end
    for _ = 1, 4 do
        local object = results[below(30)]
        if object and pcall(tolua.cast, object, class) then return object end
    end
    for _, getter in ipairs(getters) do
        local answered, object = pcall(getter)
        if answered and type(object) == "userdata" and pcall(tolua.cast, object, class) then return object end
    end
    return bindings.objectOf(class)
end

local function valueOf(below, kind)
    if kind == "number" then return pick(below, below(4) == 0 and bindings.wildNumbers or numbers) end
    if kind == "one of its enumeration" then return below(6) end
    if kind == "string" then return pick(below, texts) end
    if kind == "boolean" then return below(2) == 0 end
    if kind == "function" then return makeReaction(below) end
    return objectOf(below, kind)
end

-- After these the client finds no layout any more, its time stands still, or it is never told that it is logged in.
local lasting = { "setDefaultResourceGroup", "SetGameTimeSpeedScale", "RegisterProtocolScriptHandler" }

local function callSomething(below)
    local chosen = pick(below, functions)
    for _, method in ipairs(lasting) do
        if chosen.name:find(method) then return end
    end
    calling(chosen.name)
    local arguments = { registry[chosen.class] } -- a class has functions of its own
    if chosen.class and bindings.wantedAt(1, select(2, pcall(chosen.call, arguments[1]))) == chosen.class then
        arguments[1] = objectOf(below, chosen.class)
    end
    for position = #arguments + 1, 16 do
        local list = { unpack(arguments) }
        list[position] = {}
        local kind = bindings.wantedAt(position, select(2, pcall(chosen.call, unpack(list))))
        if kind then arguments[position] = valueOf(below, kind) end
        if arguments[position] == nil then break end
    end
    calling(chosen.name)
    local answered, result = pcall(chosen.call, unpack(arguments))
    if answered and debug.getmetatable(result) and type(result) == "userdata" then results[below(30)] = result end
end

-- Reactions -----------------------------------------------------------------------------------------------------------

local dialogs = {}
for _, class in ipairs(bindings.classNames) do
    if rawget(registry[class], "GetSingletonDialogAndShowIt") then dialogs[#dialogs + 1] = registry[class] end
end

local deeds = {
    { "calls", callSomething },
    { "calls thrice", function(below) for _ = 1, 3 do callSomething(below) end end },
    { "opens a dialog", function(below) pick(below, dialogs):GetSingletonDialogAndShowIt() end },
    { "closes a dialog", function(below) pick(below, dialogs):GetSingletonDialogAndShowIt():OnClose() end },
    { "destroys a window", function(below) windows:destroyWindow(anyWindow(below)) end },
    { "destroys its own window", function(_, args) if args then windows:destroyWindow(args.window) end end },
    { "hides a window", function(below) anyWindow(below):hide() end },
    { "moves a window", function(below) anyWindow(below):addChild(anyWindow(below)) end },
    { "asks", function(below)
        GetMessageManager():AddConfirmBox(eConfirmNormal, pick(below, texts), makeReaction(below), nil, makeReaction(below))
    end },
    { "asks in time", function(below)
        GetMessageManager():AddMessageBox("", "", makeReaction(below), nil, makeReaction(below), nil, eMessageNormal, 2)
    end },
    { "fails", function() error("on purpose") end },
    { "leaves", function(below) GetGameApplication():ExitGame(below(eExitToLoginMax)) end },
}

--- A handler that does something once, whenever it is first called.
function makeReaction(below)
    local seed, deed = below(2 ^ 31), pick(below, deeds)
    return function(args)
        if play.isCalm or not deed then return end
        local name, act = unpack(deed)
        deed = nil
        calling("a handler that " .. name)
        act(generator(seed), args)
        return seed % 2 == 0
    end
end

local events = {
    "Clicked", "MouseClick", "MouseButtonDown", "MouseButtonUp", "MouseEntersArea", "MouseLeavesArea", "MouseMove",
    "Shown", "Hidden", "Activated", "Deactivated", "TextChanged", "Sized", "Moved", "Updated", "DestructionStarted",
    "ChildAdded", "ChildRemoved", "SelectStateChanged", "ItemSelectionChanged", "CaptureGained", "CaptureLost",
    "TextAccepted", "ScrollPositionChanged", "PrePage", "NextPage", "ContentPaneScrolled", "CreateWndEffectEnd",
    "CloseWndEffectEnd", "GestureRecognized", "Slide", "LongPress",
}
local names = {}
for name in calledScripts:gmatch("%S+") do names[#names + 1] = name end

-- Steps ---------------------------------------------------------------------------------------------------------------

function play.call(seed)
    callSomething(generator(seed))
end

function play.subscribe(seed)
    local below = generator(seed)
    for _ = 1, 5 do
        local event = pick(below, events)
        anyWindow(below):subscribeEvent(event, makeReaction(below))
    end
end

function play.hook(seed)
    local below = generator(seed)
    called.handle(pick(below, names), makeReaction(below))
end

function play.act(seed)
    local below = generator(seed)
    makeReaction(below)()
end

