#pragma once

// How native objects get to scripts and back. Using one that is gone is a script error. A `type` is the name of a
// bound class, perhaps after "const ". Each push of a null pointer pushes nil.

#include "script/identity.h"

struct lua_State;

namespace script {

/// An object that native code owns. It is the same value each time.
void pushObject(lua_State* state, const void* object, const char* type, Identity identity);

/// An object that the script has made. `destroy` runs when it is collected, if `collected`.
void pushOwned(lua_State* state, const void* object, const char* type, Identity identity, void (*destroy)(void*),
               bool collected);

/// Counts native memory that goes with a script's object, so that the collector comes by in time.
void countMemory(lua_State* state, size_t bytes);

/// `object:delete()`: destroys the first argument. A script error unless the script has made it.
int deleteOwned(lua_State* state);

/// Tells whether a part that may move, such as an element of a vector, is still within its owner.
using Holds = bool (*)(const void* owner, const void* part);

/// A part of the first argument. It keeps an owner that the script owns alive, and dies with a native one.
void pushPart(lua_State* state, const void* part, const char* type, Identity identity, Holds holds = nullptr);

/// If `object` is one of the arguments, pushes that and answers true.
bool pushArgument(lua_State* state, const void* object, const char* type);

/// Whether the object at `index` was handed over as constant, or is part of one that was.
bool isConstant(lua_State* state, int index);

/// The argument at `index`; a script error unless it is an object of `type`, which may be constant unless `toChange`.
void* objectArgument(lua_State* state, int index, const char* type, bool toChange);

/// Ends the scripts' use of an object that they got by `pushObject`, and of its parts.
void forget(lua_State* state, const void* object);

/// Rules for a class of the GUI library and all that derive from it, whose bindings are not ours to generate.
struct Family {
    /// Null for parts, which end with the object that a script got them from. So do those of classes without a family.
    Identity (*identify)(const void* object) = nullptr;
    /// For small values such as rectangles: pushes what takes the place of one that is constant.
    void (*pushCopy)(lua_State* state, const void* value, const char* type) = nullptr;
    /// A constant pointer to it may be nil.
    bool mayBeNil = false;
};

/// `family` must outlast the state. Throws when there is no class `root`.
void setFamily(lua_State* state, const char* root, const Family& family);

/// Lets scripts cast to the bound class `name`, whose base begins `baseOffset` bytes into it; throws unless that is 0.
void describeClass(lua_State* state, const char* name, const std::type_info& type, size_t baseOffset);

/// For the module on top of the stack: what is bound of the class `type` from now on goes to its base, and so is there
/// for whoever gets an object as that. `name` is the module's name for both.
void reopenClass(lua_State* state, const char* base, const char* type, const char* name);

/// Makes CEGUI.to<name> and CEGUI.Window.to<name>, as the library has them for its own widgets.
void addWindowCast(lua_State* state, const char* type, const char* name);

} // namespace script
