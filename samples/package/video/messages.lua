-- Messages as bytes. A feature names its handler, or sends its own:
--
--     local Messages = require "messages"
--     Messages.on(TITLE_WORN, function(fields) wear(fields:unmarshal_int32()) end)
--     Messages.send(WEAR_TITLE, Messages.fields():marshal_int32(title))
--
-- The handler takes the message from the client, unless it answers true. schema/README.md tells how to read one that is
-- declared there by its fields' names.
local Messages, handlers = {}, {}
local registry = ZVOR.CProtocolLuaFunManager:GetInstance()

function Messages.on(kind, handler)
    handlers[kind] = handler
    -- One that the client has a class for comes this way.
    registry:RegisterProtocolScriptHandler(kind, function(message)
        return handler(message:marshal(Messages.fields()))
    end)
end

Messages.fields = GNET.OctetsStream

function Messages.send(kind, fields)
    local frame = GNET.OctetsStream()
    frame:compact_uint32(kind):marshal_octets(fields or GNET.OctetsStream())
    GetNetConnection():luasend(frame)
end

registry:RegisterLuaProtocolHandler(function(message)
    local handler = handlers[message.type]
    if handler then handler(GNET.OctetsStream(message.data)) end
    return handler ~= nil
end)

return Messages
