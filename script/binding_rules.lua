-- Read by the binding generator before each .pkg file. Its code trusts scripts and casts through void*; these rules
-- rewrite it to call binding_support.h, which sees the C++ types.

--- The generator itself would print a mistake, and then succeed.
function tolua_error(message, place)
    local code = _curr_code and " at: " .. _curr_code:match("%S[^\n]*") or ""
    io.stderr:write(flags.f, ": ", message:match("#(.*)") or place .. message, code, "\n")
    os.exit(1)
end

dofile(_extra_parameters.types)

-- An argument of an enumeration must be one of the values that the .pkg file lists.

local enumerators = {}
local makeEnumeration = _Enumerate
function _Enumerate(enumeration, variable)
    local scope, values = getcurrnamespace(), {}
    for _, name in ipairs(enumeration) do
        values[#values + 1] = name ~= "" and "(int)" .. scope .. name or nil
    end
    enumerators[scope .. enumeration.name] = values[1] and table.concat(values, ",")
    return makeEnumeration(enumeration, variable)
end

local checkType = classDeclaration.outchecktype
function classDeclaration:outchecktype(index)
    local values = self.ret == "" and enumerators[(self.type:gsub("^const%s+", ""))]
    if not values then
        return checkType(self, index)
    end
    return ("!script::isOneOf(tolua_S,%d,%s,{%s},&tolua_err)"):format(index, tostring(self.def ~= ""), values)
end

-- `void Shake(...);` declares what does nothing here and takes whatever a script passes.

local takesAnything = {}
local makeFunction = Function
function Function(declaration, arguments, const)
    if not arguments:find("...", 1, true) then
        return makeFunction(declaration, arguments, const)
    end
    local made = makeFunction(declaration, "()", const)
    takesAnything[made.cname] = true
    return made
end

function classArray:supcode()
    error("#the array '" .. self.name .. "' would outlive its owner in a script: bind a method that takes the index")
end

-- Rewriting. Each rule is a pattern and its replacement.

local function rewrite(code, rules)
    for _, rule in ipairs(rules) do
        code = code:gsub(rule[1], rule[2])
    end
    return code
end

local PUSH = "tolua_pushusertype%(tolua_S,%(void%*%)"
local TYPE = ',%s*("[^"]*")%);'
local COLLECT = "%s*tolua_register_gc%b();"

local results = {
    { "#ifdef __cplusplus%s*void%* tolua_obj = .-tolua_obj" .. TYPE .. ".-#endif",
      "    script::pushCopy(tolua_S,std::move(tolua_ret),%1);" },
    { PUSH .. "tolua_ret" .. TYPE .. COLLECT, "script::pushNew(tolua_S,tolua_ret,%1,true);" },
    { "(Mtolua_new%b();%s*)" .. PUSH .. "tolua_ret" .. TYPE, "%1script::pushNew(tolua_S,tolua_ret,%2,false);" },
}
local resultsWithSelf = {
    { PUSH .. "&tolua_ret,", "script::pushReference(tolua_S,tolua_ret," },
    { PUSH .. "&", "script::pushField(tolua_S," },
}
local resultsWithoutSelf = {
    { PUSH .. "&tolua_ret,", "script::pushPointer(tolua_S,&tolua_ret," },
    { PUSH .. '&([^"]-)' .. TYPE, "script::pushObject(tolua_S,&%1,%2,script::identityOf(&%1));" },
}
local others = {
    { PUSH, "script::pushPointer(tolua_S," },
    { "%(%(([^()]-)%*%)%s*tolua_tousertype%(", "(script::objectAt<%1>(" },
    { "tolua_tonumber%(", "script::numberAt(" },
    -- The setter of a pointer.
    { "0(,&tolua_err%)%)%s*tolua_error[^\n]*\n#endif\n%s*)(self%->([%w_]+) = %(script::objectAt)",
      '1%1script::keepAssigned(tolua_S,"%3");\n  %2' },
}

local function rewriteFunction(code)
    local hasSelf = code:find("%* self = ")
    if takesAnything[code:match("static int ([%w_]+)")] then
        code = code:gsub("!tolua_isnoobj%b()", "false")
    end
    return rewrite(rewrite(rewrite(code, results), hasSelf and resultsWithSelf or resultsWithoutSelf), others)
end

local function openContainers()
    local calls = {}
    for _, name in pairs(_extra_parameters.without_containers == "TRUE" and {} or _usertype) do
        local kind, arguments = name:match("^std::(%a+)<(.-)%s*>$")
        if ({ vector = true, list = true, deque = true, map = true })[kind] then
            local element = (kind == "map" and arguments:match(",%s*(.*)") or arguments):gsub("%s*%*$", "")
            calls[#calls + 1] = (' script::ContainerBinding<%s>::open(tolua_S,"%s","%s");\n'):format(name, name, element)
        end
    end
    table.sort(calls)
    return table.concat(calls)
end

--- A class that is named like its base, as gui::Editbox, adds to that.
local function declareClass(declaration, indentation, name, class, base)
    if ('"' .. base:match("[^:]+$") .. '"') == name then
        declaration = ('%sscript::reopenClass(tolua_S,"%s","%s",%s);\n'):format(indentation, base, class, name)
    end
    return ('%s%sscript::describeClass<%s,%s>(tolua_S,"%s",%s);\n'):format(declaration, indentation, class, base, class, name)
end

local function rewriteFile(code)
    local containers = openContainers()
    return rewrite(code, {
        -- The heading holds the date, which would defeat the compiler's cache.
        { "^/%*.-%*/", ('#include "script/%s.h"'):format(containers == "" and "binding_support" or "containers") },
        { "\nstatic int tolua_[^\n]*\n{\n.-\n}\n", rewriteFunction },
        { '\n *tolua_beginmodule%(tolua_S,NULL%);\n', "%0" .. containers },
        { '(( *)tolua_cclass%(tolua_S,("[^"]*"),"([^"]*)","([^"]+)",[^\n]*\n)', declareClass },
        { '(tolua_constant%(tolua_S,"[^"]*",)', "%1(lua_Number)" },
    })
end

local writeToFile, written = write, {}

function pre_output_hook()
    _curr_code = nil -- all is read
    write = function(text) written[#written + 1] = text end
end

function post_output_hook()
    write = writeToFile
    write(rewriteFile(table.concat(written)))
end
