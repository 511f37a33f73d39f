// What takes the place of functions of the binding run-time, for our bindings and for the GUI library's alike.
// CMakeLists.txt lists them.

#include "script/box.h"
#include "script/runtime.h"

#include <tolua++.h>

using namespace script;

// Of the run-time, but in none of its headers: replaces a table that stands for an object by that object.
extern "C" int push_table_instance(lua_State* state, int index);

namespace {

/// Assignment to a field: (object, key, value). The run-time's own handler is the upvalue.
int assignField(lua_State* state)
{
    if (!lua_istable(state, 1)) {
        lua_pushvalue(state, lua_upvalueindex(1));
        lua_insert(state, 1);
        lua_call(state, 3, 0);
        return 0;
    }
    lua_pushliteral(state, ".set");
    lua_rawget(state, 1);
    if (lua_istable(state, -1)) {
        lua_pushvalue(state, 2);
        lua_rawget(state, -2);
        if (lua_iscfunction(state, -1)) {
            lua_pushvalue(state, 1);
            lua_pushvalue(state, 3);
            lua_call(state, 2, 0);
            return 0;
        }
    }
    lua_settop(state, 3);
    lua_rawset(state, 1);
    return 0;
}

/// `Class:new(...)`, with the bound constructor as its upvalue.
int construct(lua_State* state)
{
    const int results = lua_tocfunction(state, lua_upvalueindex(1))(state);
    if (Box* box = boxAt(state, -1))
        handOver(state, *box);
    return results;
}

Box* argumentAt(lua_State* state, int index)
{
    if (lua_istable(state, index))
        push_table_instance(state, index);
    return livingBoxAt(state, index);
}

/// What assigns to a field that only native code sets: (object, value), with the field's name as the upvalue.
int keepValue(lua_State* state)
{
    const char* name = lua_tostring(state, lua_upvalueindex(1));
    reportMistake(state, lua_pushfstring(state, "'%s' of %s can only be read", name, tolua_typename(state, 1)));
    return 0;
}

int refuse(int index, const char* type, tolua_Error* error)
{
    *error = {.index = index, .array = 0, .type = type};
    return 0;
}

} // namespace

int script::pushAccessors(lua_State* state, int classIndex, const char* kind)
{
    lua_pushstring(state, kind);
    lua_rawget(state, classIndex);
    if (lua_isnil(state, -1)) {
        lua_pop(state, 1);
        lua_newtable(state);
        lua_pushstring(state, kind);
        lua_pushvalue(state, -2);
        lua_rawset(state, classIndex);
    }
    return lua_gettop(state);
}

int script::collect(lua_State* state)
{
    Box* box = boxAt(state, 1);
    if (!box)
        return 0;
    if (!box->collected)
        leave(state, *box);
    else if (box->alive())
        destroy(state, *box);
    luaL_unref(state, LUA_REGISTRYINDEX, box->ownerReference);
    *box = {}; // another finalizer may still come across it
    return 0;
}

extern "C" void __real_tolua_classevents(lua_State* state);

/// Equips a new class. The run-time's assignment to a field of a class table with a base recurses until the stack
/// ends, which on a Java thread is a crash.
extern "C" void __wrap_tolua_classevents(lua_State* state)
{
    __real_tolua_classevents(state);
    lua_pushliteral(state, "__newindex");
    lua_pushvalue(state, -1);
    lua_rawget(state, -3);
    lua_pushcclosure(state, assignField, 1);
    lua_rawset(state, -3);
    tolua_function(state, "__gc", collect);
}

void tolua_function(lua_State* state, const char* name, lua_CFunction function)
{
    lua_pushstring(state, name);
    lua_pushcfunction(state, name == std::string_view("delete") ? deleteOwned : function);
    if (name == std::string_view("new"))
        lua_pushcclosure(state, construct, 1);
    lua_rawset(state, -3);
}

/// Without a setter the run-time would keep what a script assigns, and show that in place of the field.
void tolua_variable(lua_State* state, const char* name, lua_CFunction get, lua_CFunction set)
{
    const int module = lua_gettop(state);
    for (const auto& [kind, function] : {std::pair(".get", get), {".set", set}}) {
        const int accessors = pushAccessors(state, module, kind);
        lua_pushstring(state, name);
        lua_pushstring(state, name);
        lua_pushcclosure(state, function ? function : keepValue, 1);
        lua_rawset(state, accessors);
        lua_settop(state, module);
    }
}

void tolua_pushusertype(lua_State* state, void* object, const char* type)
{
    const Family& family = familyOf(state, type);
    if (family.identify)
        pushObject(state, object, type, {});
    else if (object && family.pushCopy && std::string_view(type).starts_with(kConstant))
        family.pushCopy(state, object, type);
    else if (!pushArgument(state, object, type))
        pushPart(state, object, type, {});
}

int tolua_register_gc(lua_State* state, int index)
{
    Box* box = boxAt(state, index);
    if (box) {
        handOver(state, *box);
        box->collected = true;
    }
    return box != nullptr;
}

/// What a class's own function is called on: the class or, as in C++, one of its objects.
int tolua_isusertable(lua_State* state, int index, const char* type, int, tolua_Error* error)
{
    luaL_getmetatable(state, type);
    const bool isClass = index < lua_gettop(state) && lua_rawequal(state, index, -1);
    lua_pop(state, 1);
    return isClass || (boxAt(state, index) && isA(state, index, type)) || refuse(index, type, error);
}

// The run-time's own checks let nil pass for any text and any object.

int tolua_isusertype(lua_State* state, int index, const char* type, int optional, tolua_Error* error)
{
    if (optional && lua_isnoneornil(state, index))
        return 1;
    const bool fits = lua_isnil(state, index)
                          ? std::string_view(type).starts_with(kConstant) && familyOf(state, type).mayBeNil
                          : argumentAt(state, index) && isA(state, index, type);
    return fits || refuse(index, type, error);
}

void* tolua_tousertype(lua_State* state, int index, void* fallback)
{
    if (lua_isnoneornil(state, index))
        return fallback;
    const Box* box = argumentAt(state, index);
    return box ? box->object : nullptr;
}

int tolua_isstring(lua_State* state, int index, int optional, tolua_Error* error)
{
    return lua_isstring(state, index) || (optional && lua_isnoneornil(state, index)) || refuse(index, "string", error);
}

const char* tolua_tostring(lua_State* state, int index, const char* fallback)
{
    return lua_isnoneornil(state, index) ? fallback : lua_tostring(state, index);
}
