#pragma once

// What generated bindings need besides the binding run-time; see binding_types.lua.

#include "script/number.h"
#include "script/objects.h"

#include <cstdint>
#include <initializer_list>
#include <string>

#include <lua.hpp>
#include <tolua++.h>

namespace CEGUI {
class Font;
class Image;
class String;
class Window;
} // namespace CEGUI

using LUA_FUNCTION = int;

/// Keeps the function at `index` in the registry and answers its handler reference, or `fallback` for any other value.
int tolua_ref_function(lua_State* state, int index, int fallback);

int tolua_ishandler(lua_State* state, int index, int optional, tolua_Error* error);
inline int tolua_tohandler(lua_State* state, int index, int fallback)
{
    return tolua_ref_function(state, index, fallback);
}

inline int tolua_istext(lua_State* state, int index, int optional, tolua_Error* error)
{
    return tolua_isstring(state, index, optional, error);
}
std::string tolua_totext(lua_State* state, int index, const char* fallback);
void tolua_pushtext(lua_State* state, const std::string& text);

inline int tolua_iswide(lua_State* state, int index, int optional, tolua_Error* error)
{
    return tolua_isstring(state, index, optional, error);
}
std::wstring tolua_towide(lua_State* state, int index, const wchar_t* fallback);
void tolua_pushwide(lua_State* state, const std::wstring& text);

inline int tolua_isguistring(lua_State* state, int index, int optional, tolua_Error* error)
{
    return tolua_isstring(state, index, optional, error);
}
CEGUI::String tolua_toguistring(lua_State* state, int index, const char* fallback);
void tolua_pushguistring(lua_State* state, const CEGUI::String& text);

namespace script {

/// A .pkg file sets this for a class whose objects never die while scripts run.
template <class T>
constexpr bool kOutlivesScripts = std::is_same_v<T, CEGUI::Font> || std::is_same_v<T, CEGUI::Image>;

template <class T>
concept Widget = std::is_base_of_v<CEGUI::Window, T>;

/// Scripts may keep its address: they learn of its end, or it has none.
template <class T>
concept Keepable = Mortal<T> || Widget<T> || kOutlivesScripts<std::remove_const_t<T>>;

/// Becomes whichever kind of number it is cast to.
struct Number {
    double value;

    template <class T>
    explicit operator T() const
    {
        return toNumber<T>(value);
    }
};

Number numberAt(lua_State* state, int index, auto fallback)
{
    return {tolua_tonumber(state, index, static_cast<double>(fallback))};
}

bool isOneOf(lua_State* state, int index, bool optional, std::initializer_list<int> values, tolua_Error* error);

template <class T>
T* objectAt(lua_State* state, int index, void* fallback)
{
    static_assert(std::is_class_v<T>, "this .pkg file must declare the enum or typedef itself: see script/README.md");
    return static_cast<T*>(tolua_tousertype(state, index, fallback));
}

/// For the setter of a field that is a pointer: its object lives at least as long as the field points to it.
void keepAssigned(lua_State* state, const char* field);

/// A guess at the memory that an object takes: a class with texts and lists owns some ten times its own size.
template <class T>
size_t weightOf(const T& object)
{
    constexpr size_t kOwnedSizes = 16;
    if constexpr (requires {
                      typename T::value_type;
                      object.size();
                      object.begin();
                  }) {
        size_t weight = sizeof(T);
        for (const auto& element : object)
            weight += weightOf(element);
        return weight;
    } else {
        return std::is_trivially_destructible_v<T> ? sizeof(T) : kOwnedSizes * sizeof(T);
    }
}

template <class T>
void pushNew(lua_State* state, const T* object, const char* type, bool collected)
{
    pushOwned(
        state, object, type, identityOf(object), [](void* address) { delete static_cast<T*>(address); }, collected);
    if (object && collected)
        countMemory(state, weightOf(*object));
}

template <class T>
void pushCopy(lua_State* state, T value, const char* type)
{
    static_assert(std::is_class_v<T>, "this .pkg file must declare the enum or typedef itself: see script/README.md");
    pushNew(state, new T(std::move(value)), type, true);
}

template <class T>
void pushPointer(lua_State* state, T* object, const char* type)
{
    static_assert(sizeof(T) > 0, "the .pkg file must include this class's header");
    if constexpr (Keepable<T>) {
        pushObject(state, object, type, identityOf(object));
    } else {
        static_assert(std::is_const_v<T> && std::is_copy_constructible_v<T>,
                      "a script would not learn that this has died: derive it from base::Life, see script/README.md");
        object ? pushCopy(state, *object, type) : lua_pushnil(state);
    }
}

/// A field of the first argument.
template <class T>
void pushField(lua_State* state, T& field, const char* type)
{
    static_assert(std::is_class_v<T>, "this .pkg file must declare the enum or typedef itself: see script/README.md");
    if constexpr (Mortal<T>)
        pushPointer(state, &field, type);
    else
        pushPart(state, &field, type, identityOf(&field));
}

/// What a method of the first argument has returned.
template <class T>
void pushReference(lua_State* state, T& object, const char* type)
{
    if constexpr (Keepable<T>) {
        pushPointer(state, &object, type);
    } else if (!pushArgument(state, &object, type)) {
        if constexpr (std::is_const_v<T> && std::is_copy_constructible_v<T>)
            pushCopy(state, object, type); // it may be an element of something that moves
        else
            pushField(state, object, type);
    }
}

template <class T, class Base>
void describeClass(lua_State* state, const char* type, const char* name)
{
    static_assert(std::is_base_of_v<Base, T>);
    constexpr uintptr_t kAnyAddress = 4096;
    const auto base = reinterpret_cast<uintptr_t>(static_cast<Base*>(reinterpret_cast<T*>(kAnyAddress)));
    describeClass(state, type, typeid(T), base - kAnyAddress);
    if constexpr (Widget<T>)
        addWindowCast(state, type, name);
}

} // namespace script
