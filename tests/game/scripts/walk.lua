-- Calls bound functions with what they don't expect, in the place of each argument. The client must survive.
-- `calling(name)` and `bindings` (tests/game/fixture/bindings.lua) come from the test.

local functionsOf, makers, objectOf, wrongValues = bindings.functionsOf, bindings.makers, bindings.objectOf, bindings.wrongValues
local registry = debug.getregistry()
local walk = { functions = 0, withObject = 0 }
local wantedBy = {} -- by class, a function that takes one
local lastCalled
local tell = calling
local function calling(name)
    lastCalled = name
    tell(name)
end

--- A value that would do, if the error is about the argument at `position`.
local function valueWantedAt(position, message)
    local wanted = bindings.wantedAt(position, message)
    if not wanted then return nil end
    if wanted == "number" or wanted == "one of its enumeration" then return 0 end
    if wanted == "string" then return "x" end
    if wanted == "boolean" then return false end
    if wanted == "function" then return print end
    -- The elements of a list that a function only reads come from the script.
    local element = tostring(message):match("const std::.-([%w_:]+)>")
    for _, class in ipairs { wanted, element } do
        -- A cast names what it gives.
        if registry[class] and not lastCalled:find("^std::") and not lastCalled:find("%.to%u") then wantedBy[class] = lastCalled end
    end
    return objectOf(wanted)
end

--- What functions take and no script could get: it can neither make one nor is it a result or a field somewhere, as
--- `descriptions`, the text of all .pkg files, says.
function walk.unobtainable(descriptions)
    local results = descriptions:gsub("//[^\n]*", ""):gsub("%b()", ""):gsub("%b<>", ""):gsub("%l+ [%w_]+ : [^{]*{", ""):gsub("%l+ [%w_]+ {", "")
    local function canGet(class)
        if makers[class] or rawget(registry[class], ".call") then return true end
        if results:find("%f[%w_]" .. class:match("[%w_]+$") .. "%f[^%w_]") then return true end
        for _, derived in ipairs(bindings.classNames) do
            if getmetatable(registry[derived]) == registry[class] and canGet(derived) then return true end
        end
        return false
    end
    local classes = {}
    for class, name in pairs(wantedBy) do
        if not canGet(class) then classes[#classes + 1] = class .. " for " .. name end
    end
    return table.concat(classes, ", ")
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
        for _, number in ipairs(bindings.wildNumbers) do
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
    arguments[position] = valueWantedAt(position, callWith({}, 1))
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
            assert(arguments[1][method], "no object has it")
            walk.withObject = walk.withObject + 1
            tryEachPlace(call, arguments)
            extra(call, arguments, name)
        end
    end
    for _, field in ipairs(functionsOf(rawget(class, ".get") or {})) do
        calling(name .. "." .. field)
        local object = objectOf(name)
        for index = 1, object and wrongValues.n or 0 do
            pcall(function() object[field] = wrongValues[index] end)
            local _, value = pcall(function() return object[field] end)
            assert(value == nil or not rawequal(value, wrongValues[index]), "it shows what a script has assigned")
        end
    end
end

--- One class at a time; false when there is none of that number.
function walk.ours(number)
    local name = bindings.classNames[number]
    if not name then
        bindings.eachFreeFunction(function(name, call)
            calling(name)
            walk.functions = walk.functions + 1
            local arguments = {}
            tryEachPlace(call, arguments)
            tryWildNumbers(call, arguments)
        end)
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
    for _, name in ipairs(bindings.classNames) do
        if makers[name] then walkClass(name, tryFewNumbers) end
    end
    walkClass("CEGUI::System", tryWildNumbers)
    walkClass("CEGUI::WindowManager", tryWildNumbers)
end

return walk
