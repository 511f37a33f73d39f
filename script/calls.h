#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

struct lua_State;

// The one door through which native code calls scripts.

namespace script {

/// The state's first thread, on which native code calls scripts: a coroutine may end before its handlers do.
lua_State* mainThread(lua_State* state);

/// Calls the function that lies below its `arguments`. They make way for `results` values or, if it fails, for nothing.
///
/// Whatever value the script raised, the failure comes back as text, with the functions, files and lines that led to
/// it. The text is empty while a recursion ends: the outermost call tells of that. `errorHandler` is the place of a
/// script's function that gets the error first, and may answer another text; 0 or nil for none.
std::optional<std::string> call(lua_State* state, int arguments, int results, int errorHandler = 0);

/// Whether scripts have got a living object at that address by `pushObject`.
bool isHeld(lua_State* state, const void* object);

/// Pushes what a dotted name stands for, or nil. It may run scripts: only for functions that `call` calls.
void pushGlobal(lua_State* state, std::string_view name);

/// Pushes the function at `index`; for a name, one that looks it up each time.
void pushFunction(lua_State* state, int index);

/// A script's value that native code keeps. Its last copy must go before the scripts do.
class Value {
public:
    Value() = default;
    Value(lua_State* state, int index);

    /// Nil for an empty one.
    void push(lua_State* state) const;

private:
    std::shared_ptr<const int> m_reference;
};

} // namespace script
