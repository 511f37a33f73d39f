#pragma once

// The insides of objects.h, for the files of this folder.

#include "script/objects.h"

#include <lua.hpp>

#include <string_view>

namespace script {

constexpr std::string_view kConstant = "const ";

/// The user data behind every bound object.
struct Box {
    void* object = nullptr; ///< First, where the binding run-time looks for it.
    Identity identity;
    const void* rootClass = nullptr;
    const Family* family = nullptr;
    bool constant = false;

    const Box* owner = nullptr;
    int ownerReference = LUA_NOREF;
    Holds holds = nullptr;

    bool madeByScript = false;
    bool collected = false;
    void (*destroy)(void*) = nullptr; ///< Null for the library's classes, which have a collector.

    bool alive() const
    {
        return object && identity.life.alive() &&
               (!owner || (owner->alive() && (!holds || holds(owner->object, object))));
    }
};

/// Null when the value at `index` is no bound object.
Box* boxAt(lua_State* state, int index);

/// The same, but a script error when the object is gone.
Box* livingBoxAt(lua_State* state, int index);

/// Makes the object the script's own, and no longer part of another.
void handOver(lua_State* state, Box& box);

/// Destroys the object of the first argument, whose box this is.
void destroy(lua_State* state, Box& box);

/// A script has forgotten this box of an object that it didn't make.
void leave(lua_State* state, const Box& box);

/// Whether the object at `index` is known to scripts as a `type`.
bool isA(lua_State* state, int index, const char* type);

/// Has the object at `index` answer to the methods of `type`, unless it does already.
void refine(lua_State* state, int index, const char* type);

const Family& familyOf(lua_State* state, const char* type);

/// Pushes the class's table `kind`, ".get" or ".set", which it gets if it has none, and answers its stack index.
int pushAccessors(lua_State* state, int classIndex, const char* kind);

/// The finalizer of every bound object.
int collect(lua_State* state);

/// Runs every native function that a script calls.
int callNative(lua_State* state, lua_CFunction function);

/// The message handler of every call: any error value as text, with the way that led to it.
int describeError(lua_State* state);

/// For openRuntime. `state` is the main thread.
void prepareCalls(lua_State* state);

/// Whether a script may resume one more coroutine within those that are running.
int mayResume(lua_State* state);

/// tolua.cast(object, type), which refuses a class that the object isn't of.
int cast(lua_State* state);

} // namespace script
