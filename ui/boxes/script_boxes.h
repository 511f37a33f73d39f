#pragma once

// The boxes as scripts ask for them. A handler is two values: a function, and what it gets as `self` unless that is
// nil.

#include "ui/boxes/message_manager.h"

struct lua_State;
/// A place of the script's stack; 0 for none.
using lua_Object = int;

stMessageBoxInfo* addMessageBox(CMessageManager* manager, lua_State* state, const std::wstring& title,
                                const std::wstring& text, lua_Object ok, lua_Object okSelf, lua_Object cancel,
                                lua_Object cancelSelf, eMessageType type, int life, int64_t id, int64_t id2,
                                lua_Object data, const std::wstring& okCaption, const std::wstring& cancelCaption);
stConfirmBoxInfo* addConfirmBox(CMessageManager* manager, lua_State* state, eConfirmType type, const std::wstring& text,
                                lua_Object ok, lua_Object okSelf, lua_Object cancel, lua_Object cancelSelf, int64_t id,
                                int64_t id2, lua_Object data, const std::wstring& okCaption,
                                const std::wstring& cancelCaption);
