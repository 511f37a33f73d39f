-- The services of NPCs that a script runs. Any feature's init.lua adds its own:
--
--     require "npc.services".add(9100, function(npcKey) SomeDialog:GetSingletonDialogAndShowIt() end)
--
-- The NPC's menu closes, unless the function answers a text: that is what the NPC says then. The service also needs
-- its row, and a place in a menu: see samples/server/game/npc/services.h.
local Services, handlers = {}, {}

function Services.add(service, handler)
    handlers[service] = handler
end

NpcServiceManager = {}

function NpcServiceManager.DispatchHandler(npcKey, service)
    if not handlers[service] then return 0 end
    local words, menu = handlers[service](npcKey), CNpcDialog:GetSingleton()
    if menu and type(words) == "string" then menu:FormatNpcTalk(words) else CNpcDialog:OnExit() end
    return 1
end

return Services
