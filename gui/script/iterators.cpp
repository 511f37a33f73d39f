#include "gui/script/iterators.h"

#include <lua.hpp>
#include <string_view>

namespace gui {
namespace {

constexpr std::string_view kIterators = R"lua(
    local classes = ...
    local Iterator = {}
    Iterator.__index = Iterator

    function Iterator:toStart() self.place = 1 end
    function Iterator:toEnd() self.place = #self + 1 end
    function Iterator:isAtStart() return self.place == 1 end
    function Iterator:isAtEnd() return self.place > #self end
    function Iterator:next() if self.place <= #self then self.place = self.place + 1 end end
    function Iterator:previous() if self.place > 1 then self.place = self.place - 1 end end

    local function entry(self)
        return self[self.place] or error("the iterator is at its end", 3)
    end
    function Iterator:key() return entry(self).key end
    function Iterator:value() return entry(self).value end

    local function step(self)
        if self:isAtEnd() then return end
        local key, value = self:key(), self:value()
        self:next()
        return key, value
    end
    function Iterator:iterator() return step, self end

    -- Events and properties end with their window, and have no more than a name.
    local function named(name)
        return { getName = function() return name end }
    end

    local function copying(getIterator, hasNames)
        return function(...)
            local original, copy = getIterator(...), setmetatable({ place = 1 }, Iterator)
            while not original:isAtEnd() do
                local key = original.key and original:key()
                local value = hasNames and named(key) or original:value()
                copy[#copy + 1] = { key = key or value, value = value }
                original:next()
            end
            return copy
        end
    end

    for name, class in pairs(classes) do
        if type(name) == "string" and type(class) == "table" and name:find("^CEGUI::") then
            for method, hasNames in pairs {
                getIterator = false, getFalagardMappingIterator = false, getEventIterator = true, getPropertyIterator = true
            } do
                local getIterator = rawget(class, method)
                if getIterator then rawset(class, method, copying(getIterator, hasNames)) end
            end
        end
    end
)lua";

} // namespace

void installIterators(lua_State* state)
{
    luaL_loadbuffer(state, kIterators.data(), kIterators.size(), "=iterators");
    lua_pushvalue(state, LUA_REGISTRYINDEX);
    lua_call(state, 1, 0);
}

} // namespace gui
