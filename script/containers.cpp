#include "script/containers.h"

#include <algorithm>
#include <cctype>
#include <string_view>

namespace script {
namespace {

/// "vector_int_" for "std::vector<int>".
std::string scriptNameOf(std::string_view type)
{
    std::string name(type.substr(std::string_view("std::").size()));
    std::ranges::replace_if(
        name, [](unsigned char c) { return !std::isalnum(c); }, '_');
    return name;
}

} // namespace

void addContainerClass(lua_State* state, const char* name, const char* element, std::span<const luaL_Reg> functions)
{
    const std::string scriptName = scriptNameOf(name);
    tolua_open(state);
    tolua_usertype(state, name);
    tolua_beginmodule(state, nullptr);
    tolua_module(state, "std", 0);
    tolua_beginmodule(state, "std");
    tolua_cclass(state, scriptName.c_str(), name, "", nullptr);
    tolua_beginmodule(state, scriptName.c_str());
    for (const luaL_Reg& function : functions) {
        lua_pushstring(state, function.name);
        lua_pushstring(state, name);
        lua_pushstring(state, element);
        lua_pushcclosure(state, function.func, 2);
        lua_rawset(state, -3);
    }
    tolua_endmodule(state);
    tolua_endmodule(state);
    tolua_endmodule(state);
}

} // namespace script
