-- Messages that the client has no classes for. A feature names its handler, or sends its own:
--
--     local Messages = require "messages"
--     Messages.on(TITLE_WORN, function(fields) wear(fields:unmarshal_int32()) end)
--     Messages.send(WEAR_TITLE, Messages.fields():marshal_int32(title))
local Messages, handlers = {}, {}

function Messages.on(kind, handler)
    handlers[kind] = handler
end

Messages.fields = GNET.OctetsStream

function Messages.send(kind, fields)
    local frame = GNET.OctetsStream()
    frame:compact_uint32(kind):marshal_octets(fields or GNET.OctetsStream())
    GetNetConnection():luasend(frame)
end

ZVOR.CProtocolLuaFunManager:GetInstance():RegisterLuaProtocolHandler(function(message)
    local handler = handlers[message.type]
    if handler then handler(GNET.OctetsStream(message.data)) end
    return handler ~= nil
end)

return Messages
