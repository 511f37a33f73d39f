#pragma once

#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "script/binding_support.h"
#include "script/calls.h"

#include <functional>
#include <span>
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
inline constexpr const char* kClassName<EventArgs> = "CEGUI::EventArgs";
template <>
inline constexpr const char* kClassName<CEGUI::EventSet> = "CEGUI::EventSet";
// Lists hand their items out as these.
template <>
inline constexpr const char* kClassName<CEGUI::ListboxItem> = "CEGUI::ListboxItem";
template <>
inline constexpr const char* kClassName<CEGUI::TreeItem> = "CEGUI::TreeItem";
template <>
inline constexpr const char* kClassName<CEGUI::Font> = "CEGUI::Font";
template <>
inline constexpr const char* kClassName<Sizef> = "CEGUI::Size<float>";
template <>
inline constexpr const char* kClassName<Vector2f> = "CEGUI::Vector2<float>";
template <>
inline constexpr const char* kClassName<CEGUI::Vector3f> = "CEGUI::Vector3<float>";
template <>
inline constexpr const char* kClassName<Colour> = "CEGUI::Colour";

template <class T>
T& requiredObjectAt(lua_State* state, int index)
{
    return *static_cast<T*>(::script::objectArgument(state, index, kClassName<T>, false));
}

/// A pointer may be nil, and a text may be left out; anything else that is no T is a script error.
template <class T>
void checkArgument(lua_State* state, int index)
{
    if constexpr (std::is_same_v<T, bool>)
        luaL_argcheck(state, lua_isboolean(state, index) || lua_isnoneornil(state, index), index, "boolean expected");
    else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>)
        luaL_checknumber(state, index);
    else if constexpr (std::is_same_v<T, String>)
        luaL_argcheck(state, lua_isstring(state, index) || lua_isnone(state, index), index, "string expected");
    else if constexpr (std::is_same_v<T, ::script::Value>)
        luaL_checkany(state, index);
    else if (!std::is_pointer_v<T> || !lua_isnoneornil(state, index))
        requiredObjectAt<std::remove_cv_t<std::remove_pointer_t<T>>>(state, index);
}

template <class T>
decltype(auto) checkedArgumentAt(lua_State* state, int index)
{
    if constexpr (std::is_same_v<T, bool>)
        return lua_toboolean(state, index);
    else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>)
        return ::script::toNumber<T>(lua_tonumber(state, index));
    else if constexpr (std::is_same_v<T, String>)
        return tolua_toguistring(state, index, "");
    else if constexpr (std::is_same_v<T, ::script::Value>)
        return T(state, index);
    else if constexpr (std::is_pointer_v<T>)
        return static_cast<T>(tolua_tousertype(state, index, nullptr));
    else
        return (*static_cast<T*>(tolua_tousertype(state, index, nullptr)));
}

template <class T>
void push(lua_State* state, const T& value)
{
    if constexpr (std::is_same_v<T, bool>)
        lua_pushboolean(state, value);
    else if constexpr (std::is_arithmetic_v<T>)
        lua_pushnumber(state, value);
    else if constexpr (std::is_same_v<T, String>)
        tolua_pushguistring(state, value);
    else if constexpr (std::is_same_v<T, ::script::Value>)
        value.push(state);
    else if constexpr (std::is_pointer_v<T>)
        // Whatever has a class name here belongs to a family, which knows when it dies: see library_rules.cpp.
        ::script::pushObject(state, value, kClassName<std::remove_cv_t<std::remove_pointer_t<T>>>, {});
    else
        ::script::pushCopy(state, value, kClassName<T>);
}

/// Calls `function` with `self` and the Lua arguments after the first, and pushes its result.
/// An exception of the library becomes a Lua error with its message.
template <class Result, class... Arguments, class Function, class Self>
int callWithArguments(lua_State* state, Function function, Self& self)
{
    const auto invoke = [&]<int... Index>(std::integer_sequence<int, Index...>)->Result
    {
        // All are checked before one is made: on ARM a script error runs no destructors.
        (checkArgument<std::decay_t<Arguments>>(state, Index + 2), ...);
        return std::invoke(function, self, checkedArgumentAt<std::decay_t<Arguments>>(state, Index + 2)...);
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

/// A method of the library's class T, which any function that takes one first can be.
template <class T, auto Function>
int on(lua_State* state)
{
    return call(state, Function, requiredObjectAt<T>(state, 1));
}

template <auto Function>
int onSystem(lua_State* state)
{
    if (!isRunning())
        return luaL_error(state, "the GUI has not been started");
    return call(state, Function, system());
}

/// A method that only our subclass `Ours` of the library's class `Bound` has.
template <class Bound, class Ours, auto Function>
int onOurs(lua_State* state)
{
    auto* ours = dynamic_cast<Ours*>(&requiredObjectAt<Bound>(state, 1));
    return ours ? call(state, Function, *ours) : luaL_argerror(state, 1, "it lacks this method");
}

/// Adds to the table on top of the stack, and pops it. Raw, since class tables take assignments for properties.
inline void addFunctions(lua_State* state, std::span<const luaL_Reg> functions)
{
    for (const auto& [name, function] : lua_istable(state, -1) ? functions : functions.first(0)) {
        lua_pushstring(state, name);
        lua_pushcfunction(state, function);
        lua_rawset(state, -3);
    }
    lua_pop(state, 1);
}

inline void addMethods(lua_State* state, const char* className, std::span<const luaL_Reg> methods)
{
    luaL_getmetatable(state, className);
    addFunctions(state, methods);
}

} // namespace gui::script
