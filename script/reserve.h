#pragma once

#include <lua.hpp>

namespace script {

/// Memory for scripts to fall back on. LuaJIT asks for large pieces at any time, mostly where native code hands it
/// something outside of a protected call: a refusal there would end the process.
class Reserve {
public:
    explicit Reserve(lua_State* state);
    /// Before the state is closed.
    ~Reserve();
    Reserve(const Reserve&) = delete;

    /// Keeps as much again after it was needed.
    void renew();

private:
    static void* allocate(void* reserve, void* block, size_t size, size_t wanted);

    lua_State* m_state;
    void* m_data = nullptr;
    lua_Alloc m_allocate;
    void* m_kept = nullptr;
};

} // namespace script
