#include "app/script/java_bridge.h"

#include "app/bridge/host.h"

#include <lua.hpp>

#include <vector>

namespace app {
namespace {

enum Argument { className = 1, methodName, argumentTable, signatureText };

/// Takes the next type off a signature.
HostType takeType(lua_State* state, std::string_view& signature)
{
    for (size_t type = 0; type < kHostTypeCodes.size(); ++type) {
        if (signature.starts_with(kHostTypeCodes[type])) {
            signature.remove_prefix(kHostTypeCodes[type].size());
            return static_cast<HostType>(type);
        }
    }
    luaL_argerror(state, signatureText, "unsupported signature");
    return HostType::none;
}

HostValue topAs(lua_State* state, HostType type)
{
    switch (type) {
    case HostType::boolean: return lua_toboolean(state, -1) != 0;
    case HostType::integer: return static_cast<int>(luaL_checkinteger(state, -1));
    case HostType::single: return static_cast<float>(luaL_checknumber(state, -1));
    case HostType::real: return luaL_checknumber(state, -1);
    case HostType::text: return std::string(luaL_checkstring(state, -1));
    case HostType::none: break;
    }
    luaL_argerror(state, signatureText, "void is no argument type");
    return {};
}

struct Pusher {
    lua_State* state;
    void operator()(std::monostate) const { lua_pushnil(state); }
    void operator()(bool value) const { lua_pushboolean(state, value); }
    void operator()(const std::string& text) const { lua_pushlstring(state, text.data(), text.size()); }
    void operator()(auto number) const { lua_pushnumber(state, number); }
};

int callStaticMethod(lua_State* state)
{
    HostCall call{luaL_checkstring(state, className), luaL_checkstring(state, methodName)};
    std::string_view signature = luaL_optstring(state, signatureText, "()V");
    luaL_argcheck(state, signature.starts_with('('), signatureText, "unsupported signature");
    signature.remove_prefix(1);

    std::vector<HostValue> arguments;
    while (!signature.starts_with(')')) {
        const HostType type = takeType(state, signature);
        luaL_checktype(state, argumentTable, LUA_TTABLE);
        lua_rawgeti(state, argumentTable, static_cast<int>(arguments.size()) + 1);
        arguments.push_back(topAs(state, type));
        lua_pop(state, 1);
    }
    signature.remove_prefix(1);
    call.arguments = arguments;
    call.resultType = takeType(state, signature);

    const std::optional<HostValue> result = callHost(call);
    lua_pushboolean(state, result.has_value());
    std::visit(Pusher{state}, result.value_or(HostValue{}));
    return 2;
}

} // namespace

void openJavaBridge(lua_State* state)
{
    static constexpr luaL_Reg functions[] = {{"callStaticMethod", callStaticMethod}, {}};
    luaL_register(state, "JavaBridge", functions);
}

} // namespace app
