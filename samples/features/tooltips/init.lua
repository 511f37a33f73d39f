-- The reminders that are lit, as a row of seals above the buttons. A tap on one does what it reminds of.
local Reminders = require "ui.dialog".define("reminders.layout", "Reminders")

local PLACES = 8
local UNWORN_EQUIPMENT = 8 -- the bag lights this one itself
local GLYPHS = { "宠", "技", "强", "财", "星", "瓷", "侠", "装", [10] = "血", [12] = "气", [13] = "任", [17] = "擂", [19] = "醒" }

function Reminders:onCreate()
    self.lit = {}
    self.window:setAlwaysOnBottom(true)
    for place = 1, PLACES do
        self:onClick("icon" .. place, function()
            if self.lit[place] == UNWORN_EQUIPMENT then return CMainPackLabelDlg:GetSingletonDialog():Show(0) end
            GetWarningManager():Click(self.lit[place] or 0)
        end)
    end
end

function Reminders:arrange()
    local left = (PLACES - math.min(#self.lit, PLACES)) * 60
    for place = 1, PLACES do
        local icon = self:child("icon" .. place)
        icon:setVisible(self.lit[place] ~= nil)
        icon:setText(GLYPHS[self.lit[place]] or "")
        icon:setXPosition(CEGUI.UDim(0, left + 60 * (place - 1)))
    end
end

require "hud.hud".hideInBattles(Reminders)

WaringButtonDlg = {}

function WaringButtonDlg.InsertWarning(id)
    WaringButtonDlg.RemoveWarning(id) -- the bag lights its own anew for each piece
    local row = Reminders.getInstanceAndShow()
    table.insert(row.lit, id)
    row:arrange()
end

function WaringButtonDlg.RemoveWarning(id)
    local row = Reminders.instance
    if not row then return end
    for place, lit in ipairs(row.lit) do
        if lit == id then table.remove(row.lit, place) end
    end
    row:arrange()
end

-- Where a game's scripts may step in, these leave everything to the client.
local function no() return 0 end
IsNeedRequireData, LuaMakeTips, SetQhEquip = no, no, no
SpecialGoToNpc = { LuaGoToNpc = no }
NotifyManager = NotifyManager or { EventLevelChange = no }
NotifyManager.HandleGotoFunction = no
WorkshopCxNew = WorkshopCxNew or { IsMeetWarning = no }
PetPropertyDlg = PetPropertyDlg or {}
PetPropertyDlg.GetAwakeablePet = PetPropertyDlg.GetAwakeablePet or no
PetPropertyDlg.IsAwakeItem = PetPropertyDlg.IsAwakeItem or no
