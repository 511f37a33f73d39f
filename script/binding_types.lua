-- For the binding generator: the types that scripts see as plain Lua values.
-- For a kind "x" the generated code calls tolua_isx, tolua_tox and tolua_pushx of binding_support.h.

for _, name in ipairs { "int8_t", "uint8_t", "int16_t", "uint16_t", "int32_t", "uint32_t", "int64_t", "uint64_t",
                        "size_t" } do
    _basic[name] = "number"
end

-- With its length, as it may hold a null character.
_basic["std::string"] = "text"
_basic_ctype.text = "const std::string&"

-- Wide text is a UTF-8 string.
_basic["std::wstring"] = "wide"
_basic["wstring"] = "wide"
_basic_ctype.wide = "const std::wstring&"

-- So is the GUI's.
_basic["gui::String"] = "guistring"
_basic["CEGUI::String"] = "guistring"
_basic["String"] = "guistring"
_basic_ctype.guistring = "const CEGUI::String&"

-- A function that native code keeps and calls later; it arrives as a handler reference.
_basic["LUA_FUNCTION"] = "handler"
_basic_ctype.handler = "int"

-- The same for one that may be missing, or named. It arrives as its place on the stack, or 0. See values.h.
_basic["LUA_HANDLER"] = "anyhandler"
_basic_ctype.anyhandler = "int"

-- Whatever a script leaves with an object, to get it back later.
_basic["LUA_VALUE"] = "anyvalue"
_basic_ctype.anyvalue = "const script::Value&"
