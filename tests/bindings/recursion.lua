-- Recurses, without end too, through every function of Lua's libraries that calls a script back, found by trying them
-- all, and in some more ways. Answers the names of those ways. `callNatively(function)` comes from the test.

local type, buffers = type, require("string.buffer")

--- Calls `again`, whatever is done with it.
local function trap(again)
    local events = {}
    for event in ("index newindex call tostring concat len eq lt le unm add"):gmatch("%a+") do
        events["__" .. event] = again
    end
    return setmetatable({}, events)
end

-- What a function that calls back might want.
local arguments = {
    function(again) return again end,
    function(again) return again, again end,
    function(again) return trap(again) end,
    function(again) return "%s", trap(again) end,
    function(again) return "a", "a", again end,
    function(again) return "a", "a", trap(again) end,
    function(again) return { 2, 1 }, again end,
    function(again) return { trap(again), trap(again) } end,
    function(again) return coroutine.create(again) end,
    function(again) return buffers.new(), trap(again) end,
    function(again) return buffers.new(), "%s", trap(again) end,
}

local ways, over = {}, false

local function try(name, call)
    local reached
    local function descend(levels)
        reached = levels == 0
        if reached then return "end" end
        local called
        local result = call(function()
            if called or over then return nil end
            called = true
            return descend(levels - 1)
        end)
        if type(result) == "function" then result() end -- coroutine.wrap gives one. `module` takes the globals away.
        return "way"
    end
    if pcall(descend, 15) and reached then
        pcall(descend, math.huge)
        ways[#ways + 1] = name
    end
end

local libraries = { _G = _G, string = string, table = table, coroutine = coroutine, package = package,
                    buffer = debug.getmetatable(buffers.new()).__index }
local functions = {}
for libraryName, library in pairs(libraries) do
    for name, call in pairs(library) do
        if type(call) == "function" then functions[libraryName .. "." .. name] = call end
    end
end
for name, call in pairs(functions) do
    for _, make in ipairs(arguments) do
        try(name, function(again) return call(make(again)) end)
    end
end

try("finalizer", function(again)
    getmetatable(newproxy(true)).__gc = again
    collectgarbage()
end)
try("require", function(again)
    local name = tostring(again)
    package.preload[name] = again
    return require(name)
end)
try("loader", function(again)
    setmetatable(package.preload, { __index = again })
    return package.loaders[1]("any")
end)
-- Reading and matching calls nothing back, but takes much of the stack itself.
local nested = ("return function() "):rep(90) .. ("end "):rep(90)
local calls = 0
try("native", function(again)
    return callNatively(function()
        calls = calls + 1
        if calls % 16 == 0 then
            assert(loadstring(nested))
            assert(("a"):rep(150):match(("a?"):rep(150)))
        end
        return again()
    end)
end)

over = true -- for the finalizers that haven't run yet
table.sort(ways)
return table.concat(ways, " ")
