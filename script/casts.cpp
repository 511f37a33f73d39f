#include "base/type_name.h"
#include "script/box.h"

#include <tolua++.h>

#include <span>
#include <stdexcept>
#include <string>
#include <unordered_map>

namespace script {
namespace {

/// Its address is the key under which a class of ours keeps its type_info.
char typeKey;

// The type_info of a class goes on with its bases, in a form that the C++ ABI of Linux and of phones fixes. Not every
// standard library declares it.
struct TypeInfo {
    const void* methods;
    const char* name;
};
struct BaseCount {
    unsigned flags;
    unsigned count;
};
struct Base {
    const std::type_info* type;
    long offsetAndFlags;

    bool beginsTheClass() const { return offsetAndFlags >> 8 == 0 && (offsetAndFlags & 1) == 0; } // 1 is for virtual
};
struct TypeInfoWithBase : TypeInfo {
    const std::type_info* base;
};
struct TypeInfoWithBases : TypeInfo, BaseCount {
    Base bases[1];
};

/// The base that begins where the class does, or null.
const std::type_info* firstBaseOf(const std::type_info& type)
{
    // Each of the two structures is itself a class of the kind that it describes.
    if (typeid(type) == typeid(typeid(TypeInfoWithBase)))
        return reinterpret_cast<const TypeInfoWithBase&>(type).base;
    if (typeid(type) == typeid(typeid(TypeInfoWithBases))) {
        const auto& info = reinterpret_cast<const TypeInfoWithBases&>(type);
        for (const Base& base : std::span(info.bases, info.count))
            if (base.beginsTheClass())
                return base.type;
    }
    return nullptr;
}

const std::string& nameOf(const std::type_info& type)
{
    static std::unordered_map<const std::type_info*, std::string> names;
    std::string& name = names[&type];
    if (name.empty())
        name = base::nameOf(type);
    return name;
}

/// Our classes have been described; the library's are bound under their C++ names.
bool isReally(lua_State* state, const Box& box, const char* name)
{
    if (!box.identity.typeOf)
        return false;
    luaL_getmetatable(state, name);
    lua_pushlightuserdata(state, &typeKey);
    lua_rawget(state, -2);
    const auto* wanted = static_cast<const std::type_info*>(lua_touserdata(state, -1));
    lua_pop(state, 2);
    for (const std::type_info* type = &box.identity.typeOf(box.object); type; type = firstBaseOf(*type))
        if (wanted ? *type == *wanted : nameOf(*type) == name)
            return true;
    return false;
}

int castToUpvalue(lua_State* state)
{
    lua_settop(state, 1);
    lua_pushvalue(state, lua_upvalueindex(1));
    return cast(state);
}

} // namespace

int cast(lua_State* state)
{
    const char* type = luaL_checkstring(state, 2);
    const char* name = type + (std::string_view(type).starts_with(kConstant) ? kConstant.size() : 0);
    luaL_getmetatable(state, name);
    luaL_argcheck(state, lua_istable(state, -1), 2, "no such class");
    if (lua_isnil(state, 1) || lua_islightuserdata(state, 1)) {
        pushObject(state, lua_touserdata(state, 1), type, {});
        return 1;
    }
    const Box* box = livingBoxAt(state, 1);
    if (!box)
        return luaL_typerror(state, 1, name);
    const char* constant = lua_pushfstring(state, "%s%s", kConstant.data(), name);
    if (!isA(state, 1, constant) && !isReally(state, *box, name))
        return luaL_error(state, "this %s is no %s", tolua_typename(state, 1), name);
    refine(state, 1, type);
    lua_settop(state, 1);
    return 1;
}

void describeClass(lua_State* state, const char* name, const std::type_info& type, size_t baseOffset)
{
    // The run-time takes one address for an object and all its bases.
    if (baseOffset != 0)
        throw std::logic_error(std::string(name) + " is bound with a base class that is not its first");
    luaL_getmetatable(state, name);
    lua_pushlightuserdata(state, &typeKey);
    lua_pushlightuserdata(state, const_cast<std::type_info*>(&type));
    lua_rawset(state, -3);
    lua_pop(state, 1);
}

void reopenClass(lua_State* state, const char* base, const char* type, const char* name)
{
    for (const char* constant : {kConstant.data(), ""}) {
        lua_pushfstring(state, "%s%s", constant, type);
        luaL_getmetatable(state, lua_pushfstring(state, "%s%s", constant, base));
        lua_remove(state, -2);
        lua_rawset(state, LUA_REGISTRYINDEX);
    }
    lua_pushstring(state, name);
    luaL_getmetatable(state, base);
    lua_rawset(state, -3);
}

void addWindowCast(lua_State* state, const char* type, const char* name)
{
    lua_getglobal(state, "CEGUI");
    luaL_getmetatable(state, "CEGUI::Window");
    for (int table = 0; table < 2; ++table) {
        lua_pushfstring(state, "to%s", name);
        lua_pushstring(state, type);
        lua_pushcclosure(state, castToUpvalue, 1);
        lua_rawset(state, -3);
        lua_pop(state, 1);
    }
}

} // namespace script
