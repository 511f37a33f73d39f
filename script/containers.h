#pragma once

// Standard containers as scripts see them. Each is a class in the table `std`, named as the binding generator names
// templates: std.vector_int_() makes a std::vector<int>.
//
//   all:        c:size()  c:clear()  c[k]  c[k] = value
//   sequences:  c:push_back(value); k counts from 0, and one outside the sequence is an error
//   maps:       c:keys(), an ascending Lua array; a missing key reads as nil
//
// An element that is an object is a reference into its container, and ends with it or when it is resized.

#include "script/binding_support.h"

#include <iterator>
#include <span>

namespace script {

/// The names under which the binding run-time knows a container and its elements.
struct ContainerNames {
    const char* container;
    const char* element;
};

/// Makes the class, with these functions.
void addContainerClass(lua_State* state, const char* name, std::span<const luaL_Reg> functions, lua_CFunction collect);

/// The argument at `index`; a script error unless it is an object of `type`, which may be constant unless `toChange`.
void* objectArgument(lua_State* state, int index, const char* type, bool toChange);

/// Pushes `object`, which is as constant as the argument at `ownerIndex`.
void pushPart(lua_State* state, void* object, const char* type, int ownerIndex);

template <class C>
class ContainerBinding {
public:
    static void open(lua_State* state, ContainerNames names)
    {
        s_names = names;
        const luaL_Reg functions[] = {
            {"new", create}, {"new_local", createOwned}, {".call", createOwned}, {"delete", destroy},
            {"size", size},  {"clear", clear},           {".geti", get},         {".seti", set},
            ownOperation(),
        };
        addContainerClass(state, names.container, functions, collect);
    }

private:
    static constexpr bool kIsMap = requires { typename C::mapped_type; };
    static inline ContainerNames s_names;

    static luaL_Reg ownOperation()
    {
        if constexpr (kIsMap)
            return {"keys", keys};
        else
            return {"push_back", append};
    }

    static C& self(lua_State* state, bool toChange = false)
    {
        return *static_cast<C*>(objectArgument(state, 1, s_names.container, toChange));
    }

    template <class T>
    static T argument(lua_State* state, int index)
    {
        if constexpr (std::is_integral_v<T>) {
            return static_cast<T>(luaL_checkinteger(state, index));
        } else if constexpr (std::is_floating_point_v<T>) {
            return static_cast<T>(luaL_checknumber(state, index));
        } else if constexpr (std::is_same_v<T, std::wstring>) {
            luaL_checkstring(state, index);
            return tolua_towide(state, index, nullptr);
        } else {
            return *static_cast<const T*>(objectArgument(state, index, s_names.element, false));
        }
    }

    template <class T>
    static int push(lua_State* state, T& value)
    {
        if constexpr (std::is_arithmetic_v<T>)
            lua_pushnumber(state, static_cast<lua_Number>(value));
        else if constexpr (std::is_same_v<T, std::wstring>)
            tolua_pushwide(state, value);
        else
            pushPart(state, &value, s_names.element, 1);
        return 1;
    }

    static auto& elementAt(lua_State* state, C& sequence)
    {
        const lua_Integer index = luaL_checkinteger(state, 2);
        luaL_argcheck(state, index >= 0 && index < std::ssize(sequence), 2, "index out of range");
        return *std::next(sequence.begin(), index);
    }

    static int create(lua_State* state)
    {
        tolua_pushusertype(state, new C, s_names.container);
        return 1;
    }

    static int createOwned(lua_State* state)
    {
        tolua_pushusertype_and_takeownership(state, new C, s_names.container);
        return 1;
    }

    static int collect(lua_State* state)
    {
        delete static_cast<C*>(tolua_tousertype(state, 1, nullptr));
        return 0;
    }

    static int destroy(lua_State* state)
    {
        delete &self(state, true);
        return 0;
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

    static int set(lua_State* state)
    {
        C& container = self(state, true);
        if constexpr (kIsMap)
            container[argument<typename C::key_type>(state, 2)] = argument<typename C::mapped_type>(state, 3);
        else
            elementAt(state, container) = argument<typename C::value_type>(state, 3);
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
