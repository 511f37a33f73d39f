#include "gui/script/execution.h"

#include "gui/resources/provider.h"
#include "gui/script/methods.h"
#include "script/calls.h"

namespace gui {
namespace {

/// Pushes the compiled file; throws when it is missing, and answers false above its error when it is faulty.
bool loadScript(lua_State* state, const String& file, const String& group)
{
    CEGUI::RawDataContainer code;
    system().resourceProvider().loadRawDataContainer(
        file, code, group.empty() ? CEGUI::ScriptModule::getDefaultResourceGroup() : group);
    if (code.getSize() == 0)
        throw std::runtime_error("there is no script '" + toUtf8(file) + "'");
    const std::string name = "@" + toUtf8(file);
    return luaL_loadbuffer(state, reinterpret_cast<const char*>(code.getDataPtr()), code.getSize(), name.c_str()) == 0;
}

/// (system, file [, resource group])
int executeScriptFile(lua_State* state)
{
    script::checkArgument<String>(state, 2);
    script::checkArgument<String>(state, 3);
    if (!loadScript(state, tolua_toguistring(state, 2, ""), tolua_toguistring(state, 3, "")))
        return lua_error(state);
    lua_call(state, 0, 0);
    return 0;
}

/// (system, function)
int executeScriptGlobal(lua_State* state)
{
    luaL_checkstring(state, 2);
    ::script::pushFunction(state, 2);
    lua_call(state, 0, 1);
    if (!lua_isnumber(state, -1))
        return luaL_error(state, "'%s' has answered no number", lua_tostring(state, 2));
    lua_pushnumber(state, ::script::toNumber<int>(lua_tonumber(state, -1)));
    return 1;
}

/// (system, code)
int executeScriptString(lua_State* state)
{
    size_t size = 0;
    const char* code = luaL_checklstring(state, 2, &size);
    if (luaL_loadbuffer(state, code, size, code) != 0)
        return lua_error(state);
    lua_call(state, 0, 0);
    return 0;
}

constexpr luaL_Reg kExecutionMethods[] = {{"executeScriptFile", executeScriptFile},
                                          {"executeScriptGlobal", executeScriptGlobal},
                                          {"executeScriptString", executeScriptString}};

} // namespace

void installExecution(lua_State* state)
{
    script::addMethods(state, "CEGUI::System", kExecutionMethods);
}

} // namespace gui
