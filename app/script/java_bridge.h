#pragma once

struct lua_State;

namespace app {

/// Gives scripts the host's static methods:
///
///     local ok, result = JavaBridge.callStaticMethod("com/example/Shop", "price", {"sword", 2},
///     "(Ljava/lang/String;I)F")
///
/// The signature may hold boolean, int, float, double, String and void; left out, it is "()V".
void openJavaBridge(lua_State* state);

} // namespace app
