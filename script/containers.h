#pragma once

// Standard containers as scripts see them. Each is a class in the table `std`, named as the binding generator names
// templates: std.vector_int_() makes a std::vector<int>.
//
//   all:        c:size()  c:clear()  c[k]  c[k] = value
//   sequences:  c:push_back(value); k counts from 0, and one outside the sequence is an error
//   maps:       c:keys(), an ascending Lua array; a missing key reads as nil, and so does a text that names a method
//               as that
//
// An element that is an object is a part of its container, and ends with it or when it moves. One of a constant
// container is a copy.

#include "script/binding_support.h"

#include <algorithm>
#include <iterator>
#include <span>

namespace script {

/// Makes the class, with these functions.
void addContainerClass(lua_State* state, const char* name, const char* element, std::span<const luaL_Reg> functions);
/// The run-time asks a container only for numbers. From now on it gets texts, too.
void takeTextKeys(lua_State* state, const char* name);

// Within those functions: the names under which the binding run-time knows the container and its elements.
inline const char* containerName(lua_State* state)
{
    return lua_tostring(state, lua_upvalueindex(1));
}
inline const char* elementName(lua_State* state)
{
    return lua_tostring(state, lua_upvalueindex(2));
}

template <class C>
class ContainerBinding {
public:
    static void open(lua_State* state, const char* name, const char* element)
    {
        const luaL_Reg functions[] = {
            {"new", create<false>},  {"new_local", create<true>},
            {".call", create<true>}, {"delete", deleteOwned},
            {"size", size},          {"clear", clear},
            {".geti", get},          {".seti", set},
            ownOperation(),
        };
        addContainerClass(state, name, element, functions);
        if constexpr (kHasTextKeys)
            takeTextKeys(state, name);
    }

private:
    static constexpr bool kIsMap = requires { typename C::mapped_type; };
    static constexpr bool kHasTextKeys = kIsMap && requires(const C& map) { map.begin()->first.c_str(); };

    static luaL_Reg ownOperation()
    {
        if constexpr (kIsMap)
            return {"keys", keys};
        else
            return {"push_back", append};
    }

    static C& self(lua_State* state, bool toChange = false)
    {
        return *static_cast<C*>(objectArgument(state, 1, containerName(state), toChange));
    }

    template <class T>
    static T argument(lua_State* state, int index)
    {
        if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
            return toNumber<T>(luaL_checknumber(state, index));
        } else if constexpr (std::is_same_v<T, std::string>) {
            luaL_checkstring(state, index);
            return tolua_totext(state, index, nullptr);
        } else if constexpr (std::is_same_v<T, std::wstring>) {
            luaL_checkstring(state, index);
            return tolua_towide(state, index, nullptr);
        } else if constexpr (std::is_pointer_v<T>) {
            luaL_argerror(state, index, "a script cannot store pointers");
            return nullptr;
        } else {
            return *static_cast<const T*>(objectArgument(state, index, elementName(state), false));
        }
    }

    static bool holds(const void* owner, const void* element)
    {
        const C& container = *static_cast<const C*>(owner);
        if constexpr (kIsMap)
            return std::ranges::any_of(container, [&](const auto& entry) { return &entry.second == element; });
        else if constexpr (std::contiguous_iterator<typename C::iterator>)
            return contains(container.data(), container.size(), element);
        else
            return std::ranges::any_of(container, [&](const auto& entry) { return &entry == element; });
    }

    template <class T>
    static bool contains(const T* first, size_t count, const void* element)
    {
        const uintptr_t offset = reinterpret_cast<uintptr_t>(element) - reinterpret_cast<uintptr_t>(first);
        return offset < count * sizeof(T) && offset % sizeof(T) == 0;
    }

    template <class T>
    static int push(lua_State* state, const T& value)
    {
        if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>)
            lua_pushnumber(state, static_cast<lua_Number>(value));
        else if constexpr (std::is_same_v<T, std::string>)
            lua_pushlstring(state, value.data(), value.size());
        else if constexpr (std::is_same_v<T, std::wstring>)
            tolua_pushwide(state, value);
        else if constexpr (std::is_pointer_v<T>)
            pushPointer(state, value, elementName(state));
        else if (isConstant(state, 1))
            pushCopy(state, value, elementName(state));
        else
            pushPart(state, &value, elementName(state), identityOf(&value), holds);
        return 1;
    }

    static auto& elementAt(lua_State* state, C& sequence)
    {
        const lua_Number index = luaL_checknumber(state, 2);
        luaL_argcheck(state, index >= 0 && index < static_cast<lua_Number>(sequence.size()), 2, "index out of range");
        return *std::next(sequence.begin(), static_cast<ptrdiff_t>(index));
    }

    template <bool Collected>
    static int create(lua_State* state)
    {
        pushNew(state, new C, containerName(state), Collected);
        return 1;
    }

    static int size(lua_State* state)
    {
        lua_pushinteger(state, std::ssize(self(state)));
        return 1;
    }

    static int clear(lua_State* state)
    {
        self(state, true).clear();
        return 0;
    }

    static int get(lua_State* state)
    {
        C& container = self(state);
        if constexpr (kIsMap) {
            const auto found = container.find(argument<typename C::key_type>(state, 2));
            if (found != container.end())
                return push(state, found->second);
            lua_pushnil(state);
            return 1;
        } else {
            return push(state, elementAt(state, container));
        }
    }

    // The place is checked before the value is made, which a script error would leak on ARM.
    static int set(lua_State* state)
    {
        C& container = self(state, true);
        if constexpr (kIsMap) {
            const auto key = argument<typename C::key_type>(state, 2);
            container.insert_or_assign(key, argument<typename C::mapped_type>(state, 3));
        } else {
            auto& element = elementAt(state, container);
            element = argument<typename C::value_type>(state, 3);
        }
        return 0;
    }

    static int append(lua_State* state)
    {
        self(state, true).push_back(argument<typename C::value_type>(state, 2));
        return 0;
    }

    static int keys(lua_State* state)
    {
        const C& map = self(state);
        lua_createtable(state, static_cast<int>(map.size()), 0);
        int position = 0;
        for (const auto& entry : map) {
            push(state, entry.first);
            lua_rawseti(state, -2, ++position);
        }
        return 1;
    }
};

} // namespace script
