-- The map's name in the top left corner, and a button that walks to the other map.
local Place = require "ui.dialog".define("place.layout", "Place")

local VILLAGE, HILLS, CELL = 1001, 1002, 16
local WAYS = {
    [VILLAGE] = { text = "To hills", map = HILLS, column = 24, row = 52 },
    [HILLS] = { text = "To village", map = VILLAGE, column = 44, row = 54 },
}

local function way()
    return WAYS[GetScene():GetMapID()]
end

function Place:onCreate()
    self.window:setAlwaysOnBottom(true)
    self:onClick("travel", function()
        GetMainCharacter():GetMapWalker():SetTarget(way().column * CELL, way().row * CELL, way().map)
    end)
end

function Place.refresh()
    local place = Place.getInstanceAndShow()
    place:setText("name", GetScene():GetMapName())
    place:setText("travel", way() and way().text or "")
    place:child("travel"):setVisible(way() ~= nil)
end

return Place
