local Services = require "npc.services"

local BLOOD_LINE_TAB, REBIRTH_TAB = 2, 3

Services.add(9211, function() PetLabel.Show(REBIRTH_TAB) end)
Services.add(9212, function() PetLabel.Show(BLOOD_LINE_TAB) end)
