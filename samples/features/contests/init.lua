local ARENA = 9302

require "npc.services".add(ARENA, function() GetPKManager():RequestStart() end)
