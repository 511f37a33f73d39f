-- Calls bound functions with what they don't expect, in the place of each argument. The client must survive.
-- `calling(name)`, `standard` (the names of Lua's own globals) and `windowTypes` come from the test.

local windows = CEGUI.WindowManager:getSingleton()
local walk = { functions = 0, withObject = 0 }

local function sortedKeys(entries, accepts)
    local keys = {}
    for key, value in next, entries do
        if type(key) == "string" and accepts(value, key) then keys[#keys + 1] = key end
    end
    table.sort(keys)
    return keys
end

local function isNative(value)
    return type(value) == "function" and debug.getinfo(value, "S").what == "C"
end

local registry = debug.getregistry()
local classNames = sortedKeys(registry, function(class, name)
    return type(class) == "table" and registry[class] == name and not name:find("^const ")
end)

local function functionsOf(class)
    return sortedKeys(class, function(value, name)
        -- These are the run-time's own, like the functions of a metatable.
        return isNative(value) and not name:find("^__") and name ~= ".collector"
    end)
end

local gone = windows:createWindow("DefaultWindow")
windows:destroyWindow(gone)
local wrongValues = { n = 5, nil, {}, io.stdout, GNET.Octets(), gone }
local wildNumbers = { -1, 65535, 1e6, 2e9, 2 ^ 31 - 1, -2 ^ 31, 1e30, 0 / 0 }

-- Gets an object for a class, or nil.
local makers = {}
for _, windowType in ipairs(windowTypes) do
    local window = windows:createWindow(windowType)
    for _, name in ipairs(classNames) do
        if not makers[name] and pcall(tolua.cast, window, name) then
            makers[name] = function() return tolua.cast(windows:createWindow(windowType), name) end
        end
    end
end
makers["CEGUI::Window"] = function() return windows:createWindow("DefaultWindow") end

local function objectOf(name)
    local class = registry[name]
    if makers[name] then return makers[name]() end
    for _, accessor in ipairs { ".call", "GetInstance", "getSingleton", "GetSingletonDialog", "GetSingletonDialogAndShowIt" } do
        local made, object = pcall(class and rawget(class, accessor), class)
        if made and object then return object end
    end
    local getter = rawget(_G, "Get" .. name:gsub(".*::", ""):gsub("^C(%u)", "%1"))
    local made, object = pcall(getter)
    return made and object or nil
end

--- A value that would do, if the error is about the argument at `position`.
local function wantedAt(position, message)
    message = tostring(message)
    local index, wanted = message:match("argument #(%d+) is '[^']*'; '([^']*)' expected")
    if not index then index, wanted = message:match("bad argument #(%d+) .-%((%S+) expected") end
    if tonumber(index) ~= position then return nil end
    if wanted == "number" or wanted == "one of its enumeration" then return 0 end
    if wanted == "string" then return "x" end
    if wanted == "boolean" then return false end
    if wanted == "function" then return print end
    return objectOf((wanted:gsub("^const ", "")))
end

--- `number` in place of a number; of an object that a script can make, one with that number in all its fields.
local function wildened(value, number)
    if type(value) == "number" then return number end
    local class = type(value) == "userdata" and getmetatable(value)
    local made, object = pcall(class and rawget(class, ".call"), class)
    for field in next, made and rawget(class, ".set") or {} do pcall(function() object[field] = number end) end
    return made and object or nil
end

--- Tries wild numbers in the place of each of these arguments, which are sound.
local function tryWildNumbers(call, arguments)
    -- Of the processor's time; a sound call takes a fiftieth of it. ARM is emulated.
    local longestSeconds = jit.arch == "arm" and 60 or 2
    for position = 1, #arguments do
        for _, number in ipairs(wildNumbers) do
            local list, start = { unpack(arguments) }, os.clock()
            list[position] = wildened(list[position], number)
            if list[position] ~= nil then pcall(call, unpack(list)) end
            assert(os.clock() - start < longestSeconds, "it takes too long with " .. number)
        end
    end
end

--- Tries each wrong value behind `arguments`, then goes on behind a right one, which it adds.
local function tryEachPlace(call, arguments)
    local position = #arguments + 1
    local function callWith(value, count)
        local list = { unpack(arguments) }
        for index = position, position + count - 1 do list[index] = value end
        return select(2, pcall(call, unpack(list, 1, position + count - 1)))
    end
    for index = 1, wrongValues.n do
        for count = 1, 3 do callWith(wrongValues[index], count) end
    end
    arguments[position] = wantedAt(position, callWith({}, 1))
    if arguments[position] ~= nil and position < 16 then tryEachPlace(call, arguments) end
end

local function walkClass(name, extra)
    local class = registry[name]
    for _, method in ipairs(functionsOf(class)) do
        local call = rawget(class, method)
        calling(name .. ":" .. method)
        walk.functions = walk.functions + 1
        tryEachPlace(call, { class })
        for index = 1, wrongValues.n do
            if index ~= 4 or not name:find("^GNET::Octets") then pcall(call, wrongValues[index]) end
        end
        local arguments = { objectOf(name) }
        if arguments[1] then
            walk.withObject = walk.withObject + 1
            tryEachPlace(call, arguments)
            extra(call, arguments, name)
        end
    end
    for _, field in ipairs(functionsOf(rawget(class, ".set") or {})) do
        calling(name .. "." .. field)
        local object = objectOf(name)
        for index = 1, object and wrongValues.n or 0 do
            pcall(function() object[field] = wrongValues[index] end)
        end
    end
end

local function walkNamespace(namespace, path, seen)
    seen[namespace] = true
    local function isOurs(name) return path ~= "" or not (standard[name] or name == "calling" or name == "tolua") end
    for _, name in ipairs(sortedKeys(namespace, function(_, name) return isOurs(name) and not name:find("^[_.]") end)) do
        local value = rawget(namespace, name)
        if isNative(value) then
            calling(path .. name)
            walk.functions = walk.functions + 1
            local arguments = {}
            tryEachPlace(value, arguments)
            tryWildNumbers(value, arguments)
        elseif type(value) == "table" and not seen[value] and not registry[value] then
            walkNamespace(value, path .. name .. ".", seen)
        end
    end
end

--- One class at a time; false when there is none of that number.
function walk.ours(number)
    local name = classNames[number]
    if not name then
        walkNamespace(_G, "", {})
    elseif not name:find("^CEGUI::") and not makers[name] then
        walkClass(name, tryWildNumbers)
    end
    return name ~= nil
end

function walk.windows()
    local function tryFewNumbers(call, _, name)
        for _, number in ipairs { -1, 7 } do
            pcall(call, objectOf(name), number)
            pcall(call, objectOf(name), number, number)
        end
    end
    for _, name in ipairs(classNames) do
        if makers[name] then walkClass(name, tryFewNumbers) end
    end
    walkClass("CEGUI::System", tryWildNumbers)
    walkClass("CEGUI::WindowManager", tryWildNumbers)
end

return walk
