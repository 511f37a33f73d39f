#pragma once

#include "gui/text/strings.h"
#include "script/binding_support.h"

#include <functional>
#include <type_traits>
#include <utility>

// Turns C++ functions into methods of classes that the GUI library's script module has already bound.

namespace gui::script {

template <class T>
inline constexpr const char* kClassName = nullptr;
template <>
inline constexpr const char* kClassName<Window> = "CEGUI::Window";
template <>
inline constexpr const char* kClassName<CEGUI::Editbox> = "CEGUI::Editbox";
template <>
inline constexpr const char* kClassName<Vector2f> = "CEGUI::Vector2<float>";
template <>
inline constexpr const char* kClassName<CEGUI::Vector3f> = "CEGUI::Vector3<float>";
template <>
inline constexpr const char* kClassName<Colour> = "CEGUI::Colour";

/// Null for nil; a Lua error for anything else that is no T.
template <class T>
T* objectAt(lua_State* state, int index)
{
    if (lua_isnoneornil(state, index))
        return nullptr;
    tolua_Error error;
    const bool fits = tolua_isusertype(state, index, lua_pushfstring(state, "const %s", kClassName<T>), 0, &error);
    lua_pop(state, 1);
    if (!fits)
        luaL_typerror(state, index, kClassName<T>);
    return static_cast<T*>(tolua_tousertype(state, index, nullptr));
}

template <class T>
T& requiredObjectAt(lua_State* state, int index)
{
    T* object = objectAt<T>(state, index);
    if (!object)
        luaL_typerror(state, index, kClassName<T>);
    return *object;
}

template <class T>
T argumentAt(lua_State* state, int index)
{
    if constexpr (std::is_same_v<T, bool>)
        return lua_toboolean(state, index);
    else if constexpr (std::is_floating_point_v<T>)
        return static_cast<T>(luaL_checknumber(state, index));
    else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>)
        return static_cast<T>(luaL_checkinteger(state, index));
    else if constexpr (std::is_same_v<T, String>)
        return fromUtf8(luaL_optstring(state, index, ""));
    else if constexpr (std::is_pointer_v<T>)
        return objectAt<std::remove_cv_t<std::remove_pointer_t<T>>>(state, index);
    else
        return requiredObjectAt<T>(state, index);
}

template <class T>
void push(lua_State* state, const T& value)
{
    if constexpr (std::is_same_v<T, bool>)
        lua_pushboolean(state, value);
    else if constexpr (std::is_arithmetic_v<T>)
        lua_pushnumber(state, value);
    else if constexpr (std::is_same_v<T, String>)
        lua_pushstring(state, toUtf8(value).c_str());
    else if constexpr (std::is_pointer_v<T>)
        tolua_pushusertype(state, value, kClassName<std::remove_pointer_t<T>>);
    else
        tolua_pushusertype_and_takeownership(state, new T(value), kClassName<T>);
}

/// Calls `function` with `self` and the Lua arguments after the first, and pushes its result.
/// An exception of the library becomes a Lua error with its message.
template <class Result, class... Arguments, class Function, class Self>
int callWithArguments(lua_State* state, Function function, Self& self)
{
    const auto invoke = [&]<int... Index>(std::integer_sequence<int, Index...>)->Result
    {
        return std::invoke(function, self, argumentAt<std::decay_t<Arguments>>(state, Index + 2)...);
    };
    constexpr auto indices = std::make_integer_sequence<int, sizeof...(Arguments)>();
    try {
        if constexpr (std::is_void_v<Result>)
            invoke(indices);
        else
            push(state, invoke(indices));
        return std::is_void_v<Result> ? 0 : 1;
    } catch (const CEGUI::Exception& exception) {
        push(state, exception.getMessage());
    }
    return lua_error(state);
}

template <class Self, class Result, class Class, class... Arguments>
int call(lua_State* state, Result (Class::*function)(Arguments...), Self& self)
{
    return callWithArguments<Result, Arguments...>(state, function, self);
}

template <class Self, class Result, class Class, class... Arguments>
int call(lua_State* state, Result (Class::*function)(Arguments...) const, Self& self)
{
    return callWithArguments<Result, Arguments...>(state, function, self);
}

template <class Self, class Result, class... Arguments>
int call(lua_State* state, Result (*function)(Self&, Arguments...), Self& self)
{
    return callWithArguments<Result, Arguments...>(state, function, self);
}

} // namespace gui::script
