#pragma once

// The boxes as scripts ask for them. A handler is two values: a function or its name, and what it gets as `self` unless
// that is nil.

#include "script/values.h"
#include "ui/boxes/message_manager.h"

/// A place of the script's stack; 0 for none.
using lua_Object = int;

stMessageBoxInfo* addMessageBox(CMessageManager* manager, lua_State* state, const std::wstring& title,
                                const std::wstring& text, LUA_HANDLER ok, lua_Object okSelf, LUA_HANDLER cancel,
                                lua_Object cancelSelf, eMessageType type, int life, int64_t id, int64_t id2,
                                const script::Value& data, const std::wstring& okCaption,
                                const std::wstring& cancelCaption);
stConfirmBoxInfo* addConfirmBox(CMessageManager* manager, lua_State* state, eConfirmType type, const std::wstring& text,
                                LUA_HANDLER ok, lua_Object okSelf, LUA_HANDLER cancel, lua_Object cancelSelf,
                                int64_t id, int64_t id2, const script::Value& data, const std::wstring& okCaption,
                                const std::wstring& cancelCaption);
