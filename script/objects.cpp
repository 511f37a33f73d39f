/*
 * Wraps native pointers in userdata boxes for scripts and unwraps them with checks of class,
 * constness and life. New boxes come from `pushBox`; arguments return through `livingBoxAt` and
 * `isA`. Two registry tables support this: a weak one finds the box last remembered for an
 * address, so that a native object stays one value, and a strong one holds boxes whose objects can
 * tell of their end. Set families and forget actions before the first push: a box keeps the family
 * it was made with, and `pushObject` decides then whether to hold it.
 */
#include "script/box.h"
#include "script/calls.h"
#include "script/forgetting.h"

#include <tolua++.h>

#include <map>
#include <new>

namespace script {
namespace {

// Their addresses are keys: in the registry, and in a class.
char boxesKey, collectionKey, familyKey;

constexpr Family kNoFamily;

std::map<const Family*, void (*)(void*)> actionsWhenForgotten;

struct Lineage {
    const void* root = nullptr; ///< Null for a class that is not bound.
    const Family* family = &kNoFamily;
};

// Climbs to the topmost bound base. For C over B over A the loop sets `root` to C, B and then A;
// the shared base of all roots has no metatable, so it ends the loop and is not taken. The family
// nearest to `type` wins, since later ones find `family` already set.
Lineage lineageOf(lua_State* state, const char* type)
{
    Lineage lineage;
    const int top = lua_gettop(state);
    luaL_getmetatable(state, type);
    if (lua_istable(state, -1))
        lineage.root = lua_topointer(state, -1);
    // Each class has its base for a metatable, and all roots have one that has none.
    while (lineage.root && lua_getmetatable(state, -1)) {
        lineage.root = lua_topointer(state, -2);
        lua_pushlightuserdata(state, &familyKey);
        lua_rawget(state, -3);
        if (lineage.family == &kNoFamily && lua_islightuserdata(state, -1))
            lineage.family = static_cast<const Family*>(lua_touserdata(state, -1));
        lua_pop(state, 1);
        lua_remove(state, -2);
    }
    lua_settop(state, top);
    return lineage;
}

/// Pushes the weak table from addresses to the boxes of `pushObject`.
void pushBoxes(lua_State* state)
{
    lua_pushlightuserdata(state, &boxesKey);
    lua_rawget(state, LUA_REGISTRYINDEX);
    if (lua_istable(state, -1))
        return;
    lua_pop(state, 1);
    lua_newtable(state);
    lua_newtable(state);
    lua_pushliteral(state, "v");
    lua_setfield(state, -2, "__mode");
    lua_setmetatable(state, -2);
    lua_pushlightuserdata(state, &boxesKey);
    lua_pushvalue(state, -2);
    lua_rawset(state, LUA_REGISTRYINDEX);
}

/// Pushes the box that was last remembered for this address, or nil.
Box* pushRemembered(lua_State* state, const void* object)
{
    pushBoxes(state);
    lua_pushlightuserdata(state, const_cast<void*>(object));
    lua_rawget(state, -2);
    lua_remove(state, -2);
    // Nil gives null here but still stands on the stack, so callers must pop either way. For
    // `collectionKey` the result is no Box and may only be compared with null.
    return static_cast<Box*>(lua_touserdata(state, -1));
}

void rememberTop(lua_State* state, const void* object)
{
    pushBoxes(state);
    lua_pushlightuserdata(state, const_cast<void*>(object));
    lua_pushvalue(state, -3);
    lua_rawset(state, -3);
    lua_pop(state, 1);
}

/// Keeps the collector from the box on top while its object lives: scripts may have given fields to that.
void keepTop(lua_State* state, const void* object)
{
    luaL_findtable(state, LUA_REGISTRYINDEX, "living objects", 1);
    const int living = lua_gettop(state);
    lua_pushlightuserdata(state, const_cast<void*>(object));
    lua_pushvalue(state, living - 1);
    lua_rawset(state, living);

    // Once after each collection, which takes this value, the dead are let go, and what a script turned out to own.
    if (!pushRemembered(state, &collectionKey)) {
        lua_newuserdata(state, 0);
        rememberTop(state, &collectionKey);
        // Without the marker each push would walk the whole table. Setting the current key to nil
        // is allowed during lua_next; adding a key would not be.
        for (lua_pushnil(state); lua_next(state, living); lua_pop(state, 1))
            if (const Box* box = boxAt(state, -1); !box->alive() || box->madeByScript) {
                lua_pushvalue(state, -2);
                lua_pushnil(state);
                lua_rawset(state, living);
            }
    }
    lua_settop(state, living - 1);
}

/// Pushes a new box; or nil, for a null pointer or a class that is not bound.
Box* pushBox(lua_State* state, const void* object, const char* type, const Lineage& lineage, Identity identity)
{
    if (!object || !lineage.root) {
        lua_pushnil(state);
        return nullptr;
    }
    auto* box = new (lua_newuserdata(state, sizeof(Box))) Box{
        .object = const_cast<void*>(object),
        .identity = lineage.family->identify ? lineage.family->identify(object) : std::move(identity),
        .rootClass = lineage.root,
        .family = lineage.family,
        .constant = std::string_view(type).starts_with(kConstant),
    };
    // Only now that the Box is built may it get a metatable: a finalizer must not meet raw memory.
    luaL_getmetatable(state, type);
    lua_setmetatable(state, -2);
    // A new userdata starts with its creator's environment, in which tolua++ would look for the
    // object's own fields.
    lua_pushvalue(state, TOLUA_NOPEER);
    lua_setfenv(state, -2);
    return box;
}

} // namespace

Box* boxAt(lua_State* state, int index)
{
    const bool isBox = lua_type(state, index) == LUA_TUSERDATA && lua_objlen(state, index) == sizeof(Box);
    return isBox ? static_cast<Box*>(lua_touserdata(state, index)) : nullptr;
}

Box* livingBoxAt(lua_State* state, int index)
{
    Box* box = boxAt(state, index);
    if (box && !box->alive())
        luaL_error(state, "this %s is gone", tolua_typename(state, index));
    return box;
}

void handOver(lua_State* state, Box& box)
{
    // The owner may now be collected. luaL_unref ignores LUA_NOREF, so a second call changes
    // nothing.
    luaL_unref(state, LUA_REGISTRYINDEX, box.ownerReference);
    box.ownerReference = LUA_NOREF;
    box.owner = nullptr;
    box.madeByScript = true;
}

bool isA(lua_State* state, int index, const char* type)
{
    // Not by the run-time's table of ancestors, which is right only if every base was opened before what derives from
    // it.
    const int top = lua_gettop(state);
    if (!lua_getmetatable(state, index))
        return false;
    const bool mayBeConstant = std::string_view(type).starts_with(kConstant);
    lua_pushvalue(state, -1);
    lua_rawget(state, LUA_REGISTRYINDEX);
    const char* name = lua_tostring(state, -1);
    bool fits = false;
    if (name && (mayBeConstant || !std::string_view(name).starts_with(kConstant))) {
        // Constness is settled above, so only the class is left to compare: for "const A" the
        // lookup skips the prefix and wants A. An unbound type gives nil, which equals no class.
        luaL_getmetatable(state, type + (mayBeConstant ? kConstant.size() : 0));
        lua_pushvalue(state, top + 1);
        while (!(fits = lua_rawequal(state, -1, -2)) && lua_getmetatable(state, -1))
            lua_remove(state, -2);
    }
    lua_settop(state, top);
    return fits;
}

// Only ever makes the class more exact: a box known as a derived class keeps it when pushed as its
// base. All holders of the value see the change.
void refine(lua_State* state, int index, const char* type)
{
    if (isA(state, index, type))
        return;
    lua_pushvalue(state, index);
    luaL_getmetatable(state, type);
    lua_setmetatable(state, -2);
    lua_pop(state, 1);
}

const Family& familyOf(lua_State* state, const char* type)
{
    return *lineageOf(state, type).family;
}

void setFamily(lua_State* state, const char* root, const Family& family)
{
    luaL_getmetatable(state, root);
    if (!lua_istable(state, -1))
        throw std::logic_error("scripts know no class " + std::string(root));
    lua_pushlightuserdata(state, &familyKey);
    lua_pushlightuserdata(state, const_cast<Family*>(&family));
    lua_rawset(state, -3);
    lua_pop(state, 1);
}

void whenForgotten(const Family& family, void (*act)(void* object))
{
    actionsWhenForgotten[&family] = act;
}

void pushObject(lua_State* state, const void* object, const char* type, Identity identity)
{
    const Lineage lineage = lineageOf(state, type);
    Box* box = pushRemembered(state, object);
    // The address alone proves little: it may have been used again, or belong to a first member as
    // well as to its owner. Hence the tests of life and root class.
    if (box && box->alive() && box->rootClass == lineage.root) {
        if (identity.typeOf && !lineage.family->identify)
            box->identity = std::move(identity);
        return refine(state, -1, type);
    }
    lua_pop(state, 1);
    if (!(box = pushBox(state, object, type, lineage, std::move(identity))))
        return;
    rememberTop(state, object);
    // `keepTop` lets go only of the dead, so an object that cannot tell its end would be held
    // forever. One with an action must stay collectable, or scripts could never forget it.
    if (box->identity.life.mayEnd() && !actionsWhenForgotten.contains(box->family))
        keepTop(state, object);
}

void pushOwned(lua_State* state, const void* object, const char* type, Identity identity, void (*destroy)(void*),
               bool collected)
{
    if (Box* box = pushBox(state, object, type, lineageOf(state, type), std::move(identity))) {
        box->madeByScript = true;
        box->collected = collected;
        box->destroy = destroy;
        rememberTop(state, object);
    }
}

void countMemory(lua_State* state, size_t bytes)
{
    // The collector knows only what it has handed out itself: a block of that size, which it may take back at once.
    lua_newuserdata(state, bytes);
    lua_pop(state, 1);
}

int deleteOwned(lua_State* state)
{
    Box* box = livingBoxAt(state, 1);
    luaL_argcheck(state, box && box->madeByScript, 1, "a script can delete only what it has made");
    destroy(state, *box);
    return 0;
}

// Unless the box has its own `destroy`, the object must be at stack index 1: the collector
// function is called directly, on this same stack, and takes its argument from there.
void destroy(lua_State* state, Box& box)
{
    if (box.destroy) {
        box.destroy(box.object);
    } else {
        const bool hasOwn = luaL_getmetafield(state, 1, ".collector") && lua_iscfunction(state, -1);
        (hasOwn ? lua_tocfunction(state, -1) : tolua_default_collect)(state);
    }
    box.object = nullptr;
}

void leave(lua_State* state, const Box& box)
{
    const auto action = actionsWhenForgotten.find(box.family);
    if (action == actionsWhenForgotten.end() || !box.alive())
        return;
    const Box* latest = pushRemembered(state, box.object);
    lua_pop(state, 1);
    // Null means that the weak entry went with the box. A different box means that scripts still
    // hold the object through that one, so it is not forgotten yet.
    if (!latest || latest == &box)
        action->second(box.object);
}

void pushPart(lua_State* state, const void* part, const char* type, Identity identity, Holds holds)
{
    const Box* owner = boxAt(state, 1);
    Box* box = pushBox(state, part, type, lineageOf(state, type), std::move(identity));
    if (!box || !owner)
        return;
    // The reference keeps the raw `owner` pointer valid. The part is not remembered by address,
    // because a first member shares its owner's and would take over the entry.
    lua_pushvalue(state, 1);
    box->ownerReference = luaL_ref(state, LUA_REGISTRYINDEX);
    box->owner = owner;
    box->holds = holds;
    box->constant |= owner->constant;
}

// Gives back the very same value, with its fields and ownership. The class is checked too, since a
// first member has its owner's address.
bool pushArgument(lua_State* state, const void* object, const char* type)
{
    for (int index = lua_gettop(state); index > 0; --index) {
        const Box* box = boxAt(state, index);
        if (box && box->object == object && isA(state, index, type)) {
            lua_pushvalue(state, index);
            return true;
        }
    }
    return false;
}

bool isConstant(lua_State* state, int index)
{
    const Box* box = boxAt(state, index);
    return box && box->constant;
}

void* objectArgument(lua_State* state, int index, const char* type, bool toChange)
{
    const Box* box = livingBoxAt(state, index);
    bool fits = box && isA(state, index, type);
    if (box && !fits && !toChange) {
        // A constant A fails as "A" but passes as "const A". The pushed name shifts the stack, so
        // `index` must count from the bottom.
        lua_pushfstring(state, "%s%s", kConstant.data(), type);
        fits = isA(state, index, lua_tostring(state, -1));
        lua_pop(state, 1);
    }
    if (!fits)
        luaL_typerror(state, index, type);
    return box->object;
}

bool isHeld(lua_State* state, const void* object)
{
    const Box* box = pushRemembered(state, object);
    lua_pop(state, 1);
    return box && box->alive();
}

void forget(lua_State* state, const void* object)
{
    // What a script made keeps its pointer, which `destroy` still needs.
    if (Box* box = pushRemembered(state, object); box && !box->madeByScript)
        box->object = nullptr;
    lua_pop(state, 1);
}

} // namespace script
