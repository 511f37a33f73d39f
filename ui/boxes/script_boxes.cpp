#include "ui/boxes/script_boxes.h"

#include "app/script/script_engine.h"

#include <CEGUI/ScriptModules/Lua/Functor.h>
#include <lua.hpp>

namespace {

int keep(lua_State* state, int index)
{
    if (lua_isnoneornil(state, index))
        return LUA_NOREF;
    lua_pushvalue(state, index);
    return luaL_ref(state, LUA_REGISTRYINDEX);
}

ui::BoxHandler handlerAt(lua_State* state, int function, int self)
{
    if (!lua_isfunction(state, function))
        return {};
    // `state` may be a coroutine, which ends long before the answer comes.
    const auto functor =
        std::make_shared<CEGUI::LuaFunctor>(GetScriptEngine()->getLuaState(), keep(state, function), keep(state, self));
    return [functor](const gui::EventArgs& args) { return (*functor)(args); };
}

void* dataAt(lua_State* state, int index)
{
    return index ? lua_touserdata(state, index) : nullptr;
}

} // namespace

stMessageBoxInfo* addMessageBox(CMessageManager* manager, lua_State* state, const std::wstring& title,
                                const std::wstring& text, lua_Object ok, lua_Object okSelf, lua_Object cancel,
                                lua_Object cancelSelf, eMessageType type, int life, int64_t id, int64_t id2,
                                lua_Object data, const std::wstring& okCaption, const std::wstring& cancelCaption)
{
    return manager->AddMessageBox(title, text, handlerAt(state, ok, okSelf), handlerAt(state, cancel, cancelSelf), type,
                                  life, id, id2, dataAt(state, data), okCaption, cancelCaption);
}

stConfirmBoxInfo* addConfirmBox(CMessageManager* manager, lua_State* state, eConfirmType type, const std::wstring& text,
                                lua_Object ok, lua_Object okSelf, lua_Object cancel, lua_Object cancelSelf, int64_t id,
                                int64_t id2, lua_Object data, const std::wstring& okCaption,
                                const std::wstring& cancelCaption)
{
    return manager->AddConfirmBox(type, text, handlerAt(state, ok, okSelf), handlerAt(state, cancel, cancelSelf), id,
                                  id2, dataAt(state, data), okCaption, cancelCaption);
}
