/*
 * Checks script values and converts them between the Lua stack and C++ for bindings. The checks
 * fill in the error when they refuse a value, and the conversions put a fallback in place of one
 * that doesn't fit. Wide and CEGUI texts reach scripts as UTF-8.
 */
#include "script/binding_support.h"

#include "base/utf8.h"
#include "script/values.h"

#include <CEGUI/String.h>

#include <algorithm>

int tolua_ref_function(lua_State* state, int index, int fallback)
{
    if (!lua_isfunction(state, index))
        return fallback;
    // luaL_ref pops what it stores, so it gets a copy and the argument stays. Each call makes a
    // new reference, which lasts until luaL_unref.
    lua_pushvalue(state, index);
    return luaL_ref(state, LUA_REGISTRYINDEX);
}

int tolua_ishandler(lua_State* state, int index, int optional, tolua_Error* error)
{
    // 0 is how a script says "no handler".
    const bool none = lua_type(state, index) == LUA_TNUMBER && lua_tonumber(state, index) == 0;
    if (lua_isfunction(state, index) || none || (optional && lua_isnoneornil(state, index)))
        return 1;
    *error = {.index = index, .array = 0, .type = "function"};
    return 0;
}

int tolua_isanyhandler(lua_State* state, int index, int, tolua_Error* error)
{
    // Nil passes whether or not the argument is optional, and so does a text, but 0 doesn't.
    if (lua_isfunction(state, index) || lua_type(state, index) == LUA_TSTRING || lua_isnoneornil(state, index))
        return 1;
    *error = {.index = index, .array = 0, .type = "function"};
    return 0;
}

std::string tolua_totext(lua_State* state, int index, const char* fallback)
{
    size_t size = 0;
    // The size comes along because a Lua text may hold zero bytes.
    if (const char* text = lua_tolstring(state, index, &size))
        return {text, size};
    return fallback ? fallback : "";
}

void tolua_pushtext(lua_State* state, const std::string& text)
{
    lua_pushlstring(state, text.data(), text.size());
}

std::wstring tolua_towide(lua_State* state, int index, const wchar_t* fallback)
{
    size_t size = 0;
    if (const char* text = lua_tolstring(state, index, &size))
        return base::toWide({text, size});
    return fallback ? fallback : L"";
}

void tolua_pushwide(lua_State* state, const std::wstring& text)
{
    tolua_pushtext(state, base::toUtf8(text));
}

CEGUI::String tolua_toguistring(lua_State* state, int index, const char* fallback)
{
    // At once: the library's text moves whenever it grows.
    const std::wstring wide = base::toWide(tolua_totext(state, index, fallback));
    CEGUI::String text(wide.size(), 0);
    std::ranges::copy(wide, text.ptr());
    return text;
}

void tolua_pushguistring(lua_State* state, const CEGUI::String& text)
{
    tolua_pushwide(state, {text.ptr(), text.ptr() + text.size()});
}

namespace script {

bool isOneOf(lua_State* state, int index, bool optional, std::initializer_list<int> values, tolua_Error* error)
{
    if (!tolua_isnumber(state, index, optional, error))
        return false;
    *error = {.index = index, .array = 0, .type = "one of its enumeration"};
    // An omitted argument passes; with the values 1, 2 and 4, a 3 is refused with the error set
    // above.
    return lua_isnone(state, index) || std::ranges::count(values, toNumber<int>(lua_tonumber(state, index))) > 0;
}

void keepAssigned(lua_State* state, const char* field)
{
    // Among the fields that scripts have added to the object.
    lua_getfenv(state, 1);
    // TOLUA_NOPEER marks an object that has no table of its own yet, so it gets one before
    // anything is stored.
    if (lua_rawequal(state, -1, TOLUA_NOPEER)) {
        lua_newtable(state);
        lua_pushvalue(state, -1);
        lua_setfenv(state, 1);
    }
    // The dot keeps the entry apart from a field that a script adds under the plain name: "font"
    // goes to ".font". The next assignment replaces it and so lets go of the earlier object.
    lua_pushfstring(state, ".%s", field);
    lua_pushvalue(state, 2);
    lua_rawset(state, -3);
}

} // namespace script
