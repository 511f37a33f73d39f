/*
 * Turns the handlers that a script passes on its Lua stack into native ones and hands the request
 * to the manager. Both handlers are built before the manager is called, so a name that is no
 * function throws before any box is added.
 */
#include "ui/boxes/script_boxes.h"

#include "gui/script/subscriptions.h"

#include <stdexcept>

namespace {

/// With a misspelt name nothing would close the box.
void requireFunction(lua_State* state, const std::string& name)
{
    script::pushGlobal(state, name);
    const bool exists = lua_isfunction(state, -1);
    // The value is popped before the throw, so the stack is level either way.
    lua_pop(state, 1);
    if (!exists)
        throw std::invalid_argument("'" + name + "' is no function");
}

ui::BoxHandler handlerAt(lua_State* state, LUA_HANDLER function, lua_Object self)
{
    if (function == 0)
        return {};
    // lua_isstring would accept numbers too, hence the comparison of the type. Only names are
    // checked here; other values go to the handler as they are.
    if (lua_type(state, function) == LUA_TSTRING)
        requireFunction(state, lua_tostring(state, function));
    // A self that is nil or absent becomes 0, which stands for none.
    const gui::ScriptHandler handler(state, function, lua_isnoneornil(state, self) ? 0 : self);
    return [handler](const gui::EventArgs& args) {
        // One that fails each time would never let the player leave a modal box.
        const std::optional<bool> answer = handler.answer(args);
        // No answer means that the call failed, and the box is then treated as cancelled. An
        // answer of false is still an answer and is returned unchanged.
        return answer ? *answer : CMessageManager::HandleDefaultCancelEvent(args);
    };
}

} // namespace

stMessageBoxInfo* addMessageBox(CMessageManager* manager, lua_State* state, const std::wstring& title,
                                const std::wstring& text, LUA_HANDLER ok, lua_Object okSelf, LUA_HANDLER cancel,
                                lua_Object cancelSelf, eMessageType type, int life, int64_t id, int64_t id2,
                                const script::Value& data, const std::wstring& okCaption,
                                const std::wstring& cancelCaption)
{
    return manager->AddMessageBox(title, text, handlerAt(state, ok, okSelf), handlerAt(state, cancel, cancelSelf), type,
                                  life, id, id2, data, okCaption, cancelCaption);
}

stConfirmBoxInfo* addConfirmBox(CMessageManager* manager, lua_State* state, eConfirmType type, const std::wstring& text,
                                LUA_HANDLER ok, lua_Object okSelf, LUA_HANDLER cancel, lua_Object cancelSelf,
                                int64_t id, int64_t id2, const script::Value& data, const std::wstring& okCaption,
                                const std::wstring& cancelCaption)
{
    return manager->AddConfirmBox(type, text, handlerAt(state, ok, okSelf), handlerAt(state, cancel, cancelSelf), id,
                                  id2, data, okCaption, cancelCaption);
}
