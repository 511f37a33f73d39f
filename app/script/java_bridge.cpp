/*
 * Lets a script call a static method of the host by class, name and signature. The signature is
 * read twice from the front: first to check the arguments and find the result's type, then to copy
 * the values. The script gets back whether the call succeeded, and its result.
 */
#include "app/script/java_bridge.h"

#include "app/bridge/host.h"
#include "script/binding_support.h"

#include <vector>

namespace app {
namespace {

// The positions of callStaticMethod's arguments on the Lua stack, which counts from 1.
enum Argument { className = 1, methodName, argumentTable, signatureText };

/// Takes the next type off a signature.
HostType takeType(lua_State* state, std::string_view& signature)
{
    // The index of the matching code becomes the HostType, so the codes must stand in the order of
    // that enum.
    for (size_t type = 0; type < kHostTypeCodes.size(); ++type) {
        if (signature.starts_with(kHostTypeCodes[type])) {
            signature.remove_prefix(kHostTypeCodes[type].size());
            return static_cast<HostType>(type);
        }
    }
    // Raises a Lua error and doesn't come back; the return below only satisfies the compiler.
    luaL_argerror(state, signatureText, "unsupported signature");
    return HostType::none;
}

/// Pushes the next argument, which has been checked, and answers its type.
HostType pushNextArgument(lua_State* state, std::string_view& signature, int position)
{
    const HostType type = takeType(state, signature);
    luaL_argcheck(state, type != HostType::none, signatureText, "void is no argument type");
    luaL_checktype(state, argumentTable, LUA_TTABLE);
    lua_rawgeti(state, argumentTable, position);
    // Lua's checks let a number pass as text and a numeric string as a number. A boolean isn't
    // checked, so a missing entry counts as false, while for the other types it is an error.
    if (type == HostType::text)
        luaL_checkstring(state, -1);
    else if (type != HostType::boolean)
        luaL_checknumber(state, -1);
    return type;
}

HostValue topAs(lua_State* state, HostType type)
{
    switch (type) {
    case HostType::boolean: return lua_toboolean(state, -1) != 0;
    case HostType::integer: return script::toNumber<int>(lua_tonumber(state, -1));
    case HostType::single: return script::toNumber<float>(lua_tonumber(state, -1));
    case HostType::real: return lua_tonumber(state, -1);
    // Only text is left here, since pushNextArgument has refused void.
    default: return tolua_totext(state, -1, nullptr);
    }
}

struct Pusher {
    lua_State* state;
    void operator()(std::monostate) const { lua_pushnil(state); }
    void operator()(bool value) const { lua_pushboolean(state, value); }
    void operator()(const std::string& text) const { lua_pushlstring(state, text.data(), text.size()); }
    // Takes int, float and double; a bool matches its own overload exactly and doesn't become a
    // number.
    void operator()(auto number) const { lua_pushnumber(state, number); }
};

int callStaticMethod(lua_State* state)
{
    const char* owner = luaL_checkstring(state, className);
    const char* method = luaL_checkstring(state, methodName);
    std::string_view signature = luaL_optstring(state, signatureText, "()V");
    luaL_argcheck(state, signature.starts_with('('), signatureText, "unsupported signature");
    signature.remove_prefix(1);

    // All is checked before anything is made: on ARM a script error runs no destructors.
    int count = 0;
    // A copy, because the second pass needs the signature from its start. For
    // "(Ljava/lang/String;I)F" the loop takes the text and the integer, count becomes 2, and F is
    // left as the result's type.
    std::string_view rest = signature;
    for (; !rest.starts_with(')'); lua_pop(state, 1))
        pushNextArgument(state, rest, ++count);
    rest.remove_prefix(1);
    const HostType resultType = takeType(state, rest);

    std::vector<HostValue> arguments;
    for (int position = 1; position <= count; ++position, lua_pop(state, 1))
        arguments.push_back(topAs(state, pushNextArgument(state, signature, position)));
    HostCall call{owner, method};
    call.arguments = arguments;
    call.resultType = resultType;

    const std::optional<HostValue> result = callHost(call);
    lua_pushboolean(state, result.has_value());
    std::visit(Pusher{state}, result.value_or(HostValue{}));
    return 2;
}

} // namespace

void openJavaBridge(lua_State* state)
{
    // The empty entry ends the list. luaL_register leaves its table on the stack, which
    // ScriptEngine::openBindings clears away.
    static constexpr luaL_Reg functions[] = {{"callStaticMethod", callStaticMethod}, {}};
    luaL_register(state, "JavaBridge", functions);
}

} // namespace app
