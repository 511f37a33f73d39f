#include "script/containers.h"

#include <algorithm>
#include <cctype>
#include <string_view>

namespace script {
namespace {

constexpr std::string_view kConstant = "const ";

/// "vector_int_" for "std::vector<int>".
std::string scriptNameOf(std::string_view type)
{
    std::string name(type.substr(std::string_view("std::").size()));
    std::ranges::replace_if(
        name, [](unsigned char c) { return !std::isalnum(c); }, '_');
    return name;
}

std::string constant(const char* type)
{
    return std::string(kConstant) + type;
}

} // namespace

void addContainerClass(lua_State* state, const char* name, std::span<const luaL_Reg> functions, lua_CFunction collect)
{
    const std::string scriptName = scriptNameOf(name);
    tolua_open(state);
    tolua_usertype(state, name);
    tolua_beginmodule(state, nullptr);
    tolua_module(state, "std", 0);
    tolua_beginmodule(state, "std");
    tolua_cclass(state, scriptName.c_str(), name, "", collect);
    tolua_beginmodule(state, scriptName.c_str());
    for (const luaL_Reg& function : functions)
        tolua_function(state, function.name, function.func);
    tolua_endmodule(state);
    tolua_endmodule(state);
    tolua_endmodule(state);
}

void* objectArgument(lua_State* state, int index, const char* type, bool toChange)
{
    tolua_Error error;
    const bool fits = tolua_isusertype(state, index, type, 0, &error) ||
                      (!toChange && tolua_isusertype(state, index, constant(type).c_str(), 0, &error));
    void* object = fits ? tolua_tousertype(state, index, nullptr) : nullptr;
    if (!object)
        luaL_typerror(state, index, type);
    return object;
}

void pushPart(lua_State* state, void* object, const char* type, int ownerIndex)
{
    const bool isConstant = std::string_view(tolua_typename(state, ownerIndex)).starts_with(kConstant);
    lua_pop(state, 1);
    tolua_pushusertype(state, object, isConstant ? constant(type).c_str() : type);
}

} // namespace script
