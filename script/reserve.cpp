/*
 * Stands between Lua and its allocator, holding back 256 << 10 = 262144 bytes that are released
 * when a request is refused.
 */
#include "script/reserve.h"

#include "base/log.h"

#include <utility>

namespace script {
namespace {

/// Twice what LuaJIT asks for at a time.
constexpr size_t kSize = 256 << 10;

} // namespace

// `m_data` must stay declared before `m_allocate`, or its initializer would wipe what
// lua_getallocf stored.
Reserve::Reserve(lua_State* state) : m_state(state), m_allocate(lua_getallocf(state, &m_data))
{
    renew();
    lua_setallocf(state, allocate, this);
}

Reserve::~Reserve()
{
    m_allocate(m_data, m_kept, kSize, 0);
    lua_setallocf(m_state, m_allocate, m_data);
}

void Reserve::renew()
{
    if (!m_kept)
        m_kept = m_allocate(m_data, nullptr, 0, kSize);
}

void* Reserve::allocate(void* reserve, void* block, size_t size, size_t wanted)
{
    Reserve& self = *static_cast<Reserve*>(reserve);
    void* given = self.m_allocate(self.m_data, block, size, wanted);
    if (given || wanted == 0 || !self.m_kept)
        return given;
    base::log(base::LogPriority::Error, "main", "Memory runs short: scripts live on their reserve");
    // Emptied first, so another shortage before `renew` just gets null. A refused resize leaves
    // `block` intact for the retry.
    self.m_allocate(self.m_data, std::exchange(self.m_kept, nullptr), kSize, 0);
    return self.m_allocate(self.m_data, block, size, wanted);
}

} // namespace script
